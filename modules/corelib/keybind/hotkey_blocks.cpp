/*
 * Holds a set of identities, and the hotkeys are off while it has any: holdWhile goes through
 * create to hold and ties the release to the end of the dialog.
 */
#include "modules/corelib/keybind/hotkey_blocks.h"

#include "engine/graphics/keys.h"
#include "engine/modules/module_loader.h"
#include "modules/corelib/keybind/keybind.h"

namespace qn {

HotkeyBlocks& hotkeyBlocks() {
  static auto* blocks = new HotkeyBlocks;
  return *blocks;
}

void HotkeyBlocks::holdWhile(Widget& dialog, const std::optional<std::string>& identifier) {
  // The release hangs on the destroyed signal, so a dialog already gone gets no block.
  if (dialog.isDestroyed()) return;
  const Module* asker = ModuleLoader::the().calling();
  const std::string identity = create(identifier, asker ? asker->name() : "");
  const CodeOwnerScope nobody(nullptr);  // the dialog may go after its module
  connect(
      nullptr, dialog.destroyed, [this, identity] { release(identity); }, Order::First);
}

std::string HotkeyBlocks::create(const std::optional<std::string>& identifier, std::string asker) {
  std::erase(asker, '_');
  if (asker.empty()) asker = "unknown";
  // "key_editor" from "game_hotkeys" gives "key_editor_gamehotkeys". Without an identifier the
  // present number makes the name unique, and hold then counts on.
  return hold(identifier ? *identifier + "_" + asker : fmt::format("auto_{}_{}", asker, nextSourceId_));
}

std::string HotkeyBlocks::hold(const std::optional<std::string>& identity) {
  const int number = nextSourceId_++;
  return *held_.insert(identity.value_or(fmt::format("auto_{}", number))).first;
}

bool HotkeyBlocks::canPerformKeyCombo(std::string_view combo) const {
  return !areHotkeysDisabled() && !keybind().isWriting(std::string(combo));
}

}  // namespace qn
