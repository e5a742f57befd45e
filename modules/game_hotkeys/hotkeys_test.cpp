#include <gtest/gtest.h>

#include "engine/graphics/keys.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/module_test.h"

namespace qn::game_hotkeys {
namespace {

class HotkeysTest : public ModuleTest {
 protected:
  HotkeysTest() { load({"game_hotkeys"}); }
  ~HotkeysTest() override {
    keybind().setChatMode(ChatMode::On);
    nameKeysFor("X11");
  }
};

TEST_F(HotkeysTest, TypingInTheChatSetsOffNoHotkey) {
  const std::tuple<const char*, bool, bool> cases[] = {
      {"F1", true, true},        {"Shift+F12", true, true}, {"Ctrl+A", true, true},    {"Alt+A", true, true},
      {"F", false, false},       {"Shift+F", false, false}, {"Escape", false, false},  {"Ctrl", false, false},
      {"Super+A", false, false}, {"Cmd+A", false, true},    {"Option+A", false, true},
  };
  for (const auto& [combo, passes, passesOnMac] : cases) {
    keybind().setChatMode(ChatMode::Off);
    EXPECT_TRUE(hotkeyBlocks().canPerformKeyCombo(combo)) << combo;
    keybind().setChatMode(ChatMode::On);
    nameKeysFor("MACOS");
    EXPECT_EQ(hotkeyBlocks().canPerformKeyCombo(combo), passesOnMac) << combo;
    nameKeysFor("X11");
    EXPECT_EQ(hotkeyBlocks().canPerformKeyCombo(combo), passes) << combo;
  }
}

TEST_F(HotkeysTest, BlocksAreNamedAfterTheirAskerAndEndWithTheirDialog) {
  const Value held = runScript(R"(
    local hotkeys = modules.game_hotkeys
    local first, same = hotkeys.createHotkeyBlock('key'), hotkeys.createHotkeyBlock('key')
    local unnamed = hotkeys.createHotkeyBlock()
    local count, held = hotkeys.getHotkeyBlockingInfo()
    assert(count == 2 and not hotkeys.canPerformKeyCombo('F1'))
    same:release()
    hotkeys.enableHotkeys(unnamed:getId())
    assert(not hotkeys.areHotkeysDisabled())
    return held[1] .. ' ' .. held[2])",
                               "/modules/game_actionbar/keys.lua");
  EXPECT_EQ(held.text(), "auto_gameactionbar_3 key_gameactionbar");

  const Ref<Widget> dialog = Widget::create("UIWidget", &root());
  hotkeyBlocks().holdWhile(*dialog);
  EXPECT_TRUE(hotkeyBlocks().areHotkeysDisabled());
  dialog->destroy();
  EXPECT_FALSE(hotkeyBlocks().areHotkeysDisabled());
}

}  // namespace
}  // namespace qn::game_hotkeys
