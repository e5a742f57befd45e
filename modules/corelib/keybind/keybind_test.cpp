/*
 * Drives the keybind service with simulated key presses and checks its presets both in memory and
 * as a newly made KeyPresets reads them back. The fixture registers actions under one owner
 * object, and each callback adds its action's name to a string that press() returns and empties,
 * so a test compares plain text to see who answered. Chat mode, presets and hotkeys live in the
 * service rather than in the fixture, so TearDown has to bring them back to a known state. A test
 * that renames "Druid" or gives it hotkeys undoes that itself.
 */
#include "modules/corelib/keybind/keybind.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/toolkit_test.h"
#include "modules/testing.h"

namespace qn::corelib {
namespace {

class KeybindTest : public ToolkitTest {
 protected:
  void SetUp() override { useModules({}); }
  // The owner goes first, which takes its actions along. "Druid" must be selected before the loop,
  // so that the preset in force is not among those removed.
  void TearDown() override {
    owner->destroy();
    keybind().setChatMode(ChatMode::On);
    keybind().presets().select("Druid");
    // The names are copied because remove() changes the list that the loop would otherwise walk.
    for (const std::string& name : std::vector(keybind().presets().names()))
      if (name != "Druid") keybind().presets().remove(name);
    ToolkitTest::TearDown();
  }

  // The name is captured by value, since the description is usually a temporary that is gone when
  // the key is pressed. The space after it keeps two answers to one press apart.
  Ref<KeyAction> add(const KeyAction::Description& description) {
    return keybind().add(owner.get(), description, [this, name = description.name] { heard += name + " "; });
  }
  // Emptying the string with each press means a result holds only what that press caused.
  std::string press(int key, int modifiers = 0) {
    this->key(key, modifiers);
    return std::exchange(heard, {});
  }

  Ref<Object> owner = make<Object>();
  std::string heard;
};

TEST_F(KeybindTest, AnActionAnswersToItsKeysInItsChatMode) {
  // Two plain strings are the primary and the secondary key, for both chat modes. The lower-case
  // spelling must work like "Ctrl+L".
  const auto logout = add({"Misc", "Logout", "ctrl+l", "Ctrl+Q"});
  // A braced pair gives one key per chat mode, on first and then off, so Enter does nothing once
  // chat mode is off.
  add({"Chat", "Write", {"Enter", ""}});
  EXPECT_EQ(press('L', CtrlModifier), "Logout ");
  EXPECT_EQ(press('Q', CtrlModifier), "Logout ");
  EXPECT_EQ(press(KeyEnter), "Write ");
  keybind().setChatMode(ChatMode::Off);
  EXPECT_EQ(press('Q', CtrlModifier), "Logout ");
  EXPECT_EQ(press(KeyEnter), "");

  // Destroying the owner withdraws the action, so the same category and name can be added again
  // below without a complaint in the log.
  owner->destroy();
  EXPECT_EQ(press('L', CtrlModifier), "");
  owner = make<Object>();
  add({"Misc", "Logout", "Ctrl+L"});
  EXPECT_EQ(press('L', CtrlModifier), "Logout ");
  EXPECT_EQ(logged, "");
}

TEST_F(KeybindTest, ADefaultKeyBelongsToWhoeverCameFirst) {
  expectLog("is already in use");
  add({"Windows", "Reports", "Ctrl+J", "Ctrl+R"});
  // Reload asks for Ctrl+R with chat mode off only, but Reports already holds it as its secondary
  // key in both modes.
  const auto late = add({"Debug", "Reload", {"", "Ctrl+R"}});
  EXPECT_EQ(
      logged,
      "Default primary key (Chat Mode Off) assigned to [Debug: Reload] is already in use by [Windows: Reports]\n");
  // The same category and name a second time is refused too, so Ctrl+Y stays without effect.
  add({"Windows", "Reports", "Ctrl+Y"});
  EXPECT_THAT(logged, testing::EndsWith("Keybind for [Windows: Reports] is already in use\n"));
  keybind().setChatMode(ChatMode::Off);
  EXPECT_EQ(press('R', CtrlModifier), "Reports ");
  EXPECT_EQ(press('Y', CtrlModifier), "");
  // One action is left: a clash over a default key keeps the whole action out, not just the key.
  EXPECT_EQ(keybind().actions().size(), 1u);
}

TEST_F(KeybindTest, KeysAreThePresets) {
  auto& presets = keybind().presets();
  const auto map = add({"Windows", "Map", "Ctrl+M", "F9"});
  const auto skills = add({"Windows", "Skills", "Alt+S"});
  presets.add("Sir Robin");
  EXPECT_TRUE(
      keybind().setKey(*map, Keybind::Place::Primary, "f9", ChatMode::On, "Druid"));  // it was the secondary one
  // False is no failure here: Ctrl+M was free by now, and the press below shows that Skills got
  // it. The call above gave true when F9 had to leave the other place of the same action.
  EXPECT_FALSE(keybind().setKey(*skills, Keybind::Place::Secondary, "Ctrl+M", ChatMode::On, "Druid"));
  // The codes of the function keys follow one another, so F1 + 8 is F9.
  EXPECT_EQ(press(KeyF1 + 8), "Map ");
  EXPECT_EQ(press('M', CtrlModifier), "Skills ");
  EXPECT_EQ(keybind().keys(*map, ChatMode::On, "Druid"), (KeyPair{"F9", ""}));
  // Keys are kept per chat mode, so the change made for chat mode on leaves this pair at its
  // defaults.
  EXPECT_EQ(keybind().keys(*map, ChatMode::Off, "Druid"), (KeyPair{"Ctrl+M", "F9"}));

  EXPECT_TRUE(presets.select("Sir Robin"));
  // "Sir Robin" was never changed and still has the default, while "Druid" gives Ctrl+M to Skills.
  EXPECT_EQ(press('M', CtrlModifier), "Map ");
  EXPECT_TRUE(presets.rename("Druid", "Merlin"));
  EXPECT_EQ(KeyPresets().keys("Merlin", map->index())->chatOn.primary, "F9");  // as the next start reads it
  EXPECT_TRUE(presets.remove("Sir Robin"));                                    // in force: the first one follows
  EXPECT_EQ(press('M', CtrlModifier), "Skills ");
  keybind().resetKeys("Merlin");
  EXPECT_EQ(press('M', CtrlModifier), "Map ");
  // TearDown selects "Druid" and removes all other names, so the preset needs its old name back.
  presets.rename("Merlin", "Druid");
}

TEST_F(KeybindTest, ACrashAfterAChangeOfPresetsLosesNoKeys) {
  auto& presets = keybind().presets();
  // Reads the file anew at each call, so the checks see what is on disk and not what the settings
  // hold in memory.
  const auto written = [] { return Files::the().read("/config.qnml").value_or(""); };
  presets.add("Old");
  presets.add("Other");
  presets.setKeys("Old", "Misc_Logout", {{"F1", ""}, {}});
  // Puts "Old" and "Other" on disk. No save follows the rename and the removal below, so those
  // calls must update the file themselves.
  settings().save();
  presets.rename("Old", "New");
  EXPECT_THAT(written(), testing::AllOf(testing::HasSubstr("New"), testing::Not(testing::HasSubstr("Old"))));
  presets.remove("Other");
  EXPECT_THAT(written(), testing::Not(testing::HasSubstr("Other")));
}

TEST_F(KeybindTest, KnowsWhatIsTaken) {
  const auto map = add({"Windows", "Map", "Ctrl+M", "F9"});
  const auto skills = add({"Windows", "Skills", "Alt+S"});
  keybind().presets().setHotkeys(ChatMode::On, {{HotkeyAction::SendText, {.text = "hi"}, {"F2", ""}}});
  // "Up" is taken although no action here asks for it. F9 is Map's own key, so it is taken for
  // Skills but not for Map. F2 belongs to a hotkey, which isTaken() counts and isTakenFor() does
  // not. An empty combination is never taken.
  struct {
    const char* combo;
    bool isTaken, forMap, forSkills;
  } cases[] = {{"Up", true, true, true},   {"F9", true, false, true},   {"Alt+S", true, true, false},
               {"F2", true, false, false}, {"F3", false, false, false}, {"", false, false, false}};
  for (const auto& c : cases) {
    EXPECT_EQ(keybind().isTaken(c.combo, ChatMode::On), c.isTaken) << c.combo;
    EXPECT_EQ(keybind().isTakenFor(*map, c.combo, ChatMode::On), c.forMap) << c.combo;
    EXPECT_EQ(keybind().isTakenFor(*skills, c.combo, ChatMode::On), c.forSkills) << c.combo;
  }
  EXPECT_FALSE(keybind().isTaken("F2", ChatMode::Off));
  // The hotkeys went into the preset that TearDown keeps, so they are cleared here.
  keybind().presets().setHotkeys(ChatMode::On, {});
}

TEST_F(KeybindTest, PresetsOfAnotherClientStay) {
  auto& presets = keybind().presets();
  const std::string inUse = presets.current();
  // A second Config on the same path plays the other client, which knows nothing of the presets
  // held here.
  make<Config>("/config.qnml")->set("controls-presets", List{"Theirs"});
  settings().mergeFromDisk();
  presets.add("Ours");
  EXPECT_EQ(presets.names(), (std::vector<std::string>{"Theirs", inUse, "Ours"}));

  // They remove the one in use here, which then gets another key.
  settings().save();
  make<Config>("/config.qnml")->set("controls-presets", List{"Theirs"});
  // After the next save "Ours", untouched since the last one, is gone with the other client's
  // list, while the preset that is in use and was changed stays.
  presets.setKeys(inUse, "Misc_Logout", {{"F1", ""}, {}});
  settings().save();
  const KeyPresets later;
  EXPECT_EQ(later.names(), (std::vector<std::string>{"Theirs", inUse}));
  EXPECT_EQ(later.current(), inUse);
}

TEST_F(KeybindTest, PresetNamesAreNeverPaths) {
  auto& presets = keybind().presets();
  // Each slash becomes %2F and the leading dot %2E, so "../../config" turns into one file name
  // inside the folder of keybinds instead of a way out of it.
  const std::string escape = "../../config", file = "/controls/keybinds/%2E.%2F..%2Fconfig.qnml";
  EXPECT_TRUE(presets.copy("Druid", escape));
  presets.setKeys(escape, "Misc_Logout", {{"F1", ""}, {}});
  EXPECT_EQ(KeyPresets().keys(escape, "Misc_Logout")->chatOn.primary, "F1");
  EXPECT_TRUE(Files::the().exists(file));

  // Refused are an empty name, a name in use as the target of add, copy or rename, and an unknown
  // name as the source of a copy or as a selection.
  EXPECT_FALSE(presets.add(""));
  EXPECT_FALSE(presets.add("Druid"));
  EXPECT_FALSE(presets.copy("Druid", escape));
  EXPECT_FALSE(presets.copy("nobody", "somebody"));
  EXPECT_FALSE(presets.rename(escape, "Druid"));
  EXPECT_FALSE(presets.select("nobody"));
  EXPECT_TRUE(presets.remove(escape));
  EXPECT_FALSE(Files::the().exists(file));
}

TEST_F(KeybindTest, HotkeysComeBackAsTheyWere) {
  // The outer 1 is chat mode on, as the checks for both modes show. Action 8 must come back as
  // CastSpell and "ctrl+f5" as "Ctrl+F5".
  Files::the().write("/controls/hotkeys/Wild.qnml", R"(
1:
  1:
    action: 8
    primary: ctrl+f5
    data:
      words: exura sio
      parameter: Ann
  2:
    action: 3
    secondary: F6
    data:
      itemId: 266
  4:
    action: 5
)");
  auto& presets = keybind().presets();
  presets.add("Wild");
  presets.select("Wild");
  const auto check = [](const std::vector<Hotkey>& hotkeys) {
    // ASSERT leaves only this lambda, but that is enough to keep the lines below from indexing a
    // list that is too short.
    ASSERT_EQ(hotkeys.size(), 2u);  // the fourth has no third before it
    EXPECT_EQ(hotkeys[0].action, HotkeyAction::CastSpell);
    EXPECT_EQ(hotkeys[0].keys, (KeyPair{"Ctrl+F5", ""}));
    EXPECT_EQ(hotkeys[0].data.parameter, "Ann");
    EXPECT_EQ(hotkeys[1].data.itemId, 266);
    EXPECT_FALSE(hotkeys[1].data.subType);
  };
  check(presets.hotkeys(ChatMode::On));
  EXPECT_TRUE(presets.hotkeys(ChatMode::Off).empty());
  // Writes back what was just read, so the second check covers the written form as well as the
  // hand-made one.
  presets.setHotkeys(ChatMode::On, presets.hotkeys(ChatMode::On));
  // A new KeyPresets takes its current preset from the settings, so this makes it open "Wild".
  settings().set("controls-preset-current", "Wild");
  check(KeyPresets().hotkeys(ChatMode::On));
}

}  // namespace
}  // namespace qn::corelib
