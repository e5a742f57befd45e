// Hotkey blocks and the key filter as scripts know them.

#include <filesystem>

#include "engine/base/log.h"
#include "engine/script/script_host.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/game_hotkeys/hotkeys.h"

namespace qn::game_hotkeys {
namespace {

using Identifier = std::optional<std::string>;

/// A script's handle of a block. Dropping it leaves the block held.
class Block : public Object {
  OBJECT(Block)
 public:
  explicit Block(std::string identity) : identity_(std::move(identity)) {}

 private:
  // The handle keeps only the name, so two handles made with the same id by the same asker stand
  // for one block, and releasing either ends it.
  std::string identity_;
};

Class& Block::type() {
  static Class c = Class::of<Block>("HotkeyBlock", Object::type())
                       .nameSpace()
                       .operation("release", [](Block& block) { hotkeyBlocks().release(block.identity_); })
                       .operation("getId", [](Block& block) { return block.identity_; });
  return c;
}

/// The module folder of the script that calls, else the name of its file; empty when neither can be told.
std::string askingScript() {
  // The place ends in a colon and the line number. Searching from the end keeps any earlier colon
  // as part of the file name.
  const std::string place = ScriptHost::the().callerPlace();
  const std::size_t line = place.rfind(':');
  if (line == std::string::npos) return {};
  const std::string file = place.substr(0, line);
  for (const std::string_view home : {"/modules/", "/mods/"}) {
    // For "/modules/game_actionbar/keys.lua" the search starts after the 9 characters of
    // "/modules/" and yields "game_actionbar". A script lying directly in "/modules/" has no
    // further slash and is named after its file below.
    const std::size_t end = file.find('/', home.size());
    if (file.starts_with(home) && end != std::string::npos) return file.substr(home.size(), end - home.size());
  }
  return std::filesystem::path(file).stem().string();
}

void printBlocks() {
  // The set is sorted, so the numbers printed follow the order of the names, not the order in
  // which the blocks were made.
  const std::set<std::string>& held = hotkeyBlocks().held();
  info("=== Hotkey Blocking Info ===");
  info("Total blocks: {}", held.size());
  info("{}", held.empty() ? "No active blocks" : "Active sources:");
  for (int position = 1; const std::string& identity : held) info("  {}. {}", position++, identity);
  info("{}", std::string(27, '='));
}

}  // namespace
}  // namespace qn::game_hotkeys

namespace qn {

using namespace game_hotkeys;

// Adds the block operations to the description that type() starts with. Their handlers ignore the
// Hotkeys object, since the blocks live in the shared hotkeyBlocks() and not in the manager.
// askingScript() runs inside the call, while the asking script is still the caller.
Class Hotkeys::withBlocks(Class described) {
  return std::move(described)
      .operation("createHotkeyBlock",
                 [](Hotkeys&, Identifier id) { return make<Block>(hotkeyBlocks().create(id, askingScript())); })
      .operation("disableHotkeys", [](Hotkeys&, Identifier identity) { return hotkeyBlocks().hold(identity); })
      .operation("enableHotkeys",
                 [](Hotkeys&, Identifier identity) {
                   // Without an identity nothing is released; clearAllHotkeyBlocks is the
                   // operation that ends them all.
                   if (identity) hotkeyBlocks().release(*identity);
                 })
      .operation("areHotkeysDisabled", [](Hotkeys&) { return hotkeyBlocks().areHotkeysDisabled(); })
      .operation("clearAllHotkeyBlocks", [](Hotkeys&) { hotkeyBlocks().clear(); })
      .operation("getHotkeyBlocks",
                 [](Hotkeys&) { return std::vector(hotkeyBlocks().held().begin(), hotkeyBlocks().held().end()); })
      .operation("printHotkeyBlockingInfo", [](Hotkeys&) { printBlocks(); })
      .operation("canPerformKeyCombo",
                 [](Hotkeys&, const std::string& combo) { return hotkeyBlocks().canPerformKeyCombo(combo); });
}

void Hotkeys::offerBlockingInfo() {
  // Only a script can give two results.
  constexpr const char* kInfo = "local held = modules.game_hotkeys.getHotkeyBlocks() return #held, held";
  // The chunk looks up the module whenever it is called, so it gives the count and the names held
  // at that moment, not those at the time of compiling.
  setField("getHotkeyBlockingInfo", ScriptHost::the().compile(kInfo, folder()).function);
}

}  // namespace qn
