/*
 * Presses function keys through the input router and compares what the client sends before, during
 * and after a game. The hotkeys are set for ChatMode::On alone.
 */
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/module_test.h"

namespace qn::game_preset_hotkeys {
namespace {

class PresetHotkeysTest : public ModuleTest {
 protected:
  PresetHotkeysTest() { load({"game_interface", "game_preset_hotkeys"}); }
  // The presets belong to keybind() and not to the tested module, so the hotkeys set here are
  // taken out again.
  ~PresetHotkeysTest() override { keybind().presets().setHotkeys(ChatMode::On, {}); }
  // The press includes a repeat, and the spell below is still expected just once.
  std::string press(int key) {
    InputRouter::the().pressKey(key, 0);
    InputRouter::the().repeatKey(key, 0, 0);
    InputRouter::the().releaseKey(key, 0);
    return sent();
  }
};

TEST_F(PresetHotkeysTest, WorkWhileAGameRuns) {
  const int f1 = KeyF1;
  keybind().presets().setHotkeys(ChatMode::On,
                                 {{HotkeyAction::CastSpell, {.words = "exura sio", .parameter = "Ann"}, {"F1", ""}},
                                  {HotkeyAction::UseOnYourself, {.itemId = kSword}, {"F2", "F3"}},
                                  {HotkeyAction::UseOnTarget, {.itemId = kSword}, {"F4", ""}},
                                  {HotkeyAction::Equip, {.itemId = kSword}, {"F5", ""}}});
  EXPECT_EQ(press(f1), "");
  enter();
  EventLoop::the().turn();
  // Discards what entering the game sent, so that the next press is compared alone.
  sent();
  EXPECT_EQ(press(f1), "talk {text: exura sio \"Ann\"}\n");
  // F3 is the second key of the hotkey on F2, so both have to send the same.
  const std::string used = press(f1 + 2);
  EXPECT_NE(used.find("useInventoryItemWith {itemId: 106, target: "), used.npos) << used;
  EXPECT_EQ(press(f1 + 1), used);
  EXPECT_EQ(press(f1 + 3), "");  // nobody is attacked: the player aims
  ASSERT_TRUE(loaded<GameInterface>()->aimedItem());
  EXPECT_EQ(loaded<GameInterface>()->aimedItem()->id(), kSword);
  EXPECT_EQ(press(f1 + 4), "");  // this version cannot equip

  keybind().setChatMode(ChatMode::Off);
  EXPECT_EQ(press(f1), "");
  keybind().setChatMode(ChatMode::On);
  session().forceLogout();
  EXPECT_EQ(press(f1), "");
}

}  // namespace
}  // namespace qn::game_preset_hotkeys
