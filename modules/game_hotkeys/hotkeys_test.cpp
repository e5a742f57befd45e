/*
 * Tests when hotkeys may fire and where their texts go. The first test checks the key filter
 * against chat typing, the second the naming and the end of blocks, and the third the choice
 * between public and private talk.
 */
#include <gtest/gtest.h>

#include "engine/graphics/keys.h"
#include "engine/toolkit/text_edit.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/module_test.h"

namespace qn::game_hotkeys {
namespace {

class HotkeysTest : public ModuleTest {
 protected:
  HotkeysTest() { load({"game_hotkeys"}); }
  ~HotkeysTest() override {
    // The chat mode and the key names outlive the fixture, so they are put back for the tests that
    // follow.
    keybind().setChatMode(ChatMode::On);
    nameKeysFor("X11");
  }
};

TEST_F(HotkeysTest, TypingInTheChatSetsOffNoHotkey) {
  const Ref<TextEdit> line = Widget::create<TextEdit>("UITextEdit", &root());
  const auto isWritten = [&](const std::string& combo, ChatMode mode) {
    const KeyPress press = keyPressOf(combo);
    // The line claims a key only with chat on and with no modifier but Shift. Ctrl+A therefore
    // passes as a hotkey, even if the line has a use for it.
    return mode == ChatMode::On && !(press.modifiers & ~ShiftModifier) && line->uses(press.key, press.modifiers);
  };
  keybind().holders.add(line.get(), "writing", 1, {isWritten, ""});
  // True means that the hotkey may fire with chat on. PageUp passes because the line has no use
  // for it, while Home does not.
  const std::pair<const char*, bool> cases[] = {
      {"F1", true},     {"Shift+F12", true}, {"Ctrl+A", true}, {"Alt+A", true},      {"Mouse4", true},
      {"PageUp", true}, {"F", false},        {"1", false},     {"Shift+F", false},   {"Numpad1", false},
      {"Home", false},  {"Space", false},    {"Pause", true},  {"Backspace", false}, {"Shift+Insert", true},
  };
  for (const auto& [combo, passes] : cases) {
    // With chat off every key must pass, which shows that the refusals below come from typing and
    // not from the key itself.
    keybind().setChatMode(ChatMode::Off);
    EXPECT_TRUE(hotkeyBlocks().canPerformKeyCombo(combo)) << combo;
    keybind().setChatMode(ChatMode::On);
    EXPECT_EQ(hotkeyBlocks().canPerformKeyCombo(combo), passes) << combo;
  }
  // The chat is still on from the loop, so Cmd and Option must be recognised as modifiers under
  // their names here.
  nameKeysFor("MACOS");
  for (const char* combo : {"Cmd+A", "Option+A"}) EXPECT_TRUE(hotkeyBlocks().canPerformKeyCombo(combo)) << combo;
}

TEST_F(HotkeysTest, BlocksAreNamedAfterTheirAskerAndEndWithTheirDialog) {
  // The path given to the script makes its folder the asker, which appears without its underscore
  // in the names. Three calls give two blocks, since 'key' is asked for twice. The returned list
  // was taken before the releases, and it is sorted.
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

TEST_F(HotkeysTest, SpellsAreSaidAloudWhileAPrivateTalkIsInFront) {
  load({"game_interface", "game_textmessage", "game_walk", "game_console"});
  play();
  session().send(request::OpenPrivateChannel{"Mira"});
  // Takes away what opening the channel sent, so that each later sent() holds only the spoken
  // text.
  sent();
  // A spell counts despite a leading space, a capital or a parameter, but not when cut short or in
  // the middle of a sentence.
  const std::pair<const char*, const char*> cases[] = {
      {"exura", "talk"},         {"exura gran", "talk"},
      {" Exura \"Ann", "talk"},  {"heal me", "talkPrivately"},
      {"exur", "talkPrivately"}, {"I say exura", "talkPrivately"},
  };
  for (const auto& [text, request] : cases) {
    sayByKey(text);
    const std::string said = sent();
    EXPECT_EQ(said.substr(0, said.find(' ')), request) << text;
  }
}

}  // namespace
}  // namespace qn::game_hotkeys
