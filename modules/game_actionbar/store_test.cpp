/*
 * Checks Store against a file on the disk: tests write JSON, call the store's methods and compare
 * what it then shows or has written. The fixture's store plays one client and a second
 * make<Store>() another on the same file, so the work of one reaches the other by way of the disk.
 * Where one saves and the other goes on, ageFile() in between gives the file a new time stamp.
 * Other tests cover chat modes, presets, failed writes and drops between slots.
 */
#include "modules/game_actionbar/store.h"

#include "engine/graphics/window.h"
#include "engine/system/data.h"
#include "modules/game_actionbar/action_bars.h"
#include "modules/game_actionbar/slot_moves.h"
#include "modules/module_test.h"

namespace qn::game_actionbar {
namespace {

struct ActionStoreTest : ModuleTest {
  ActionStoreTest() { load({}); }
  static void write(const std::string& text) { ASSERT_TRUE(Files::the().write(Store::kFile, text)); }
  static std::string written() { return Files::the().read(Store::kFile).value_or(""); }
  // The given JSON becomes set "A". The file names no current set, and "stray" is there to see
  // what becomes of an unknown field at the top.
  static std::string withSet(const std::string& set) {
    return R"({"stray": 1, "profiles": ["A"], "hotkeyOptions": {"hotkeySets": {"A": )" + set + "}}}";
  }
  static std::filesystem::path file() { return Files::the().writeFolder() + Store::kFile; }
  /// Backdates the file: real clients do not write within one tick of the file system's clock.
  void ageFile() { last_write_time(file(), last_write_time(file()) + std::chrono::seconds(++writes)); }
  static Action say(const char* text) { return Action::ofText(text, true); }

  // Made before a test writes its file, so the tests count on a store that reads at its first use
  // and not when it is made.
  Ref<Store> store = make<Store>();
  // Makes each call of ageFile() add one second more than the call before.
  int writes = 0;
};

TEST_F(ActionStoreTest, TheDefaultsSuitTheirVocations) {
  using enum Vocation;
  for (const auto& [name, vocation] :
       {std::pair{"Druid", Druid}, {"Knight", Knight}, {"Paladin", Paladin}, {"Sorcerer", Sorcerer}, {"Monk", Monk}}) {
    ASSERT_TRUE(store->setCurrentHotkeySetName(name));
    for (const ChatMode mode : {ChatMode::On, ChatMode::Off}) EXPECT_EQ(store->slotKeys(mode).size(), 12u);
    for (int slot = 1; slot <= 12; ++slot) {
      // A text has to be a spell for the vocation; another kind of action just has to be there.
      const Action action = store->content({1, slot}).own;
      EXPECT_TRUE(action.isText() ? action.spell && action.spell->isFor(vocation) : !action.isEmpty()) << name << slot;
    }
  }
}

TEST_F(ActionStoreTest, ADamagedFileIsKeptAside) {
  write("{\"hotkeyOptions\": {\"months of work");
  expectLog("clientoptions.json");
  EXPECT_TRUE(store->bootstrap());
  // The damaged file must still exist beside the new one, hence two.
  EXPECT_EQ(Files::the().list("/settings")->size(), 2u);
}

TEST_F(ActionStoreTest, ReadsLenientlyAndKeepsWhatItDoesNotKnow) {
  // 7 is no mapping, "2" and "7" are numbers written as text, "Juggle" is no known use and 9 no
  // known passive ability. The item must still be found in slot 2.7 with the plain Use, and slot
  // 1.1 must count as empty.
  write(withSet(R"({"note": "mine", "actionBarOptions": {"mappings": [7,
      {"actionBar": "2", "actionButton": "7", "actionsetting": {"useObject": 266, "useType": "Juggle"}},
      {"actionBar": 1, "actionButton": 1, "actionsetting": {"passiveAbility": 9, "multiActions": [[], 3]}}]},
    "chatOn": [{"keysequence": "F1", "secondarySequence": "F2"},
               {"actionsetting": {"action": "TriggerActionButton_1.1"}, "keysequence": "F3"}]})"));
  EXPECT_EQ(store->content({2, 7}).own, Action::ofItem(UseType::Use, 266));
  EXPECT_TRUE(store->content({1, 1}).own.isEmpty() && !store->content({1, 1}).isMulti());

  // F2 works in both modes, so both calls put it in the open chat's list, and the custom entry
  // loses its second sequence. The empty combination then frees slot 1.10, which leaves F3 alone.
  store->setKey({1, 10}, "F2", ChatMode::On);
  store->setKey({1, 10}, "F2", ChatMode::Off);
  store->setKey({1, 10}, "", ChatMode::On);
  store->saveData();
  EXPECT_EQ(store->slotKeys(ChatMode::On), (std::map<SlotId, std::string>{{{1, 1}, "F3"}}));
  EXPECT_TRUE(store->slotKeys(ChatMode::Off).empty());
  for (const char* kept : {"mine", "Juggle", "\"secondarySequence\":\"\""})
    EXPECT_NE(written().find(kept), std::string::npos) << kept;
  // Unknown fields inside a set survive a save, but not one at the top of the file.
  EXPECT_EQ(written().find("stray"), std::string::npos);
}

TEST_F(ActionStoreTest, FunctionKeysWorkInBothModes) {
  write(withSet(R"({"chatOn": [{"actionsetting": {"action": "TriggerActionButton_1.1"}, "keysequence": "F1"},
                               {"actionsetting": {"action": "TriggerActionButton_1.2"}, "keysequence": "F2"},
                               {"actionsetting": {"action": "TriggerActionButton_1.3"}, "keysequence": "Ctrl+D"}],
                    "chatOff": [{"actionsetting": {"action": "TriggerActionButton_1.1"}, "keysequence": "1"},
                                {"actionsetting": {"action": "TriggerActionButton_1.4"}, "keysequence": "F2"}]})"));
  const auto keys = [&] {
    std::string all;
    for (const auto& [id, key] : store->keysInForce(ChatMode::Off)) all += id.text() + " " + key + ", ";
    return all;
  };
  // F2 of slot 1.2 is missing because the closed chat's list gives it to 1.4, and Ctrl+D because
  // it works with the open chat alone.
  EXPECT_EQ(keys(), "1.1 F1, 1.1 1, 1.4 F2, ");
  EXPECT_TRUE(store->isHotkeyUsed("F1", ChatMode::Off));
  store->removeKey("1", ChatMode::Off);
  // The open chat's list has F1 too, so this leaves a "None" entry in the closed chat's list.
  // Removing "1" needed no such entry.
  store->removeKey("F1", ChatMode::Off);
  EXPECT_EQ(keys(), "1.4 F2, ");
  EXPECT_EQ(store->slotKeys(ChatMode::On).size(), 3u) << "the key is gone while the chat is on";
  EXPECT_FALSE(store->isHotkeyUsed("F1", ChatMode::Off));
  // Drops the "None" entry again and moves F1 from slot 1.1 to 1.5 in the open chat's list, which
  // then counts for both modes.
  store->setKey({1, 5}, "F1", ChatMode::Off);
  EXPECT_EQ(keys(), "1.5 F1, 1.4 F2, ");
  EXPECT_EQ(store->slotKeys(ChatMode::On)[SlotId(1, 5)], "F1") << "with the chat on it does something else";
}

TEST_F(ActionStoreTest, WithoutASetChangesAreRefused) {
  write(withSet("{}"));
  int refusals = 0;
  connect(owner.get(), store->refused, [&] { ++refusals; });
  ASSERT_TRUE(store->removeHotkeySet("A"));
  // The second call runs just if the first returns false, so two refusals show that both were
  // turned down.
  EXPECT_FALSE(store->assign({{1, 1}}, say("hi")) || store->setKey({1, 1}, "F1", ChatMode::On));
  EXPECT_EQ(refusals, 2);
  EXPECT_FALSE(store->createHotkeySet("B", "A"));
  // Without a source the set gets the built-in content. Creating it does not make it current,
  // hence the second call.
  EXPECT_TRUE(store->createHotkeySet("B", {}) && store->setCurrentHotkeySetName("B") &&
              store->assign({{1, 1}}, say("hi")));
}

TEST_F(ActionStoreTest, TwoClientsKeepEachOthersWork) {
  const auto other = make<Store>();
  ASSERT_TRUE(store->bootstrap() && other->setCurrentHotkeySetName("Knight"));
  other->assign({{3, 1}}, say("other"));
  other->saveData();
  ageFile();
  // This client has changed nothing yet, and its save must not wipe out what the other wrote.
  store->saveData();
  EXPECT_NE(written().find("other"), std::string::npos);
  // The same slot as the other client's, but in the Druid set, so both texts have to survive.
  store->assign({{3, 1}}, say("mine"));
  store->saveData();

  const auto later = make<Store>();
  for (const auto& [set, text] : {std::pair{"Knight", "other"}, {"Druid", "mine"}}) {
    later->setCurrentHotkeySetName(set);
    EXPECT_EQ(later->content({3, 1}).own.text, text);
  }
}

TEST_F(ActionStoreTest, APlayerGoesQuicklyBetweenTwoClients) {
  load({"game_interface", "game_actionbar"});
  Store& own = loaded<ActionBars>()->store();
  own.assign({{3, 1}}, say("first"));
  // The test does not save own by hand: it leaves that to the change of focus, as when a player
  // switches windows.
  Window::the().focusChanged(false);
  store->assign({{3, 2}}, say("second"));
  store->saveData();
  ageFile();
  Window::the().focusChanged(true);
  EXPECT_EQ(own.content({3, 1}).own.text + own.content({3, 2}).own.text, "firstsecond");
}

TEST_F(ActionStoreTest, BeginsWithTheSetOfThePreset) {
  const auto other = make<Store>();
  other->assign({{3, 1}}, say("druid"));
  // The file now names Knight as current, yet a store that starts goes by the preset, which is
  // Druid.
  other->setCurrentHotkeySetName("Knight");
  other->saveData();
  EXPECT_EQ(store->content({3, 1}).own.text, "druid");
}

TEST_F(ActionStoreTest, APresetWithoutASetBeginsWithTheOneThatIsShown) {
  ASSERT_EQ(keybind().presets().current(), "Druid");
  store->setCurrentHotkeySetName("Knight");
  store->assign({{3, 1}}, say("knight"));
  store->removeHotkeySet("Druid");
  store->removeHotkeySet("Monk");
  store->saveData();

  const auto later = make<Store>();
  const auto shown = [&] { return later->content({3, 1}).own.text; };
  // Druid has no set any more, so its new one starts as a copy of Knight, the set that was shown.
  // Monk later copies Druid in the same way.
  EXPECT_EQ(shown(), "knight");
  later->assign({{3, 1}}, say("druid"));
  EXPECT_TRUE(later->followPreset("Monk"));
  EXPECT_EQ(shown(), "druid");
  later->assign({{3, 1}}, say("monk"));
  // Going round once more shows that the copies are independent: a change to one has not reached
  // the set it came from.
  for (const auto& [preset, text] : {std::pair{"Knight", "knight"}, {"Druid", "druid"}, {"Monk", "monk"}}) {
    later->followPreset(preset);
    EXPECT_EQ(shown(), text);
  }
}

TEST_F(ActionStoreTest, APresetThatAnotherClientRemovesStaysWhileItIsInUse) {
  const std::string preset = keybind().presets().current();
  store->setCurrentHotkeySetName(preset);
  store->assign({{3, 1}}, say("first"));
  store->saveData();
  const auto other = make<Store>();
  EXPECT_TRUE(other->removeHotkeySet(preset));
  other->saveData();
  ageFile();
  // The set in use is gone from the file by now, but the earlier action has to remain along with
  // the new one.
  store->assign({{3, 2}}, say("second"));
  EXPECT_EQ(store->content({3, 1}).own.text + store->content({3, 2}).own.text, "firstsecond");
}

TEST_F(ActionStoreTest, ReadersOfTheFileFindTheSetInForceAndEmptiedSlots) {
  // "Gone" has no set, so the store has to fall back on "A" and write that name.
  write(R"({"profiles": ["A"], "hotkeyOptions": {"currentHotkeySetName": "Gone", "hotkeySets": {"A": {}}}})");
  store->assign({{1, 1}, 1}, say("a"));
  store->assign({{1, 1}, 1}, {});
  store->saveData();
  const Record kept = jsonDecode(written()).record().get("hotkeyOptions").record();
  EXPECT_EQ(kept.get("currentHotkeySetName"), Value("A"));
  const Record set = kept.get("hotkeySets").record().get("A").record();
  const List slots = set.get("actionBarOptions").record().get("mappings").list();
  // An emptied slot keeps its mapping, with an "actionsetting" in it, instead of vanishing from
  // the file.
  ASSERT_EQ(slots.size(), 1u);
  EXPECT_TRUE(slots[0].record().has("actionsetting"));
}

TEST_F(ActionStoreTest, AFailedWriteIsReportedAndMadeUpFor) {
  store->assign({{3, 1}}, say("precious"));
  std::filesystem::remove_all(file().parent_path());
  // A file where the folder belongs makes the next write fail.
  ASSERT_TRUE(Files::the().write("/settings", "in the way"));
  expectLog("Cannot write");
  store->saveData();
  Files::the().removeFile("/settings");
  // Nothing has changed since the failure, so this writes the action just if the failed save left
  // it pending.
  store->saveData();
  EXPECT_NE(written().find("precious"), std::string::npos);
}

TEST_F(ActionStoreTest, DropsLoseNothingThatIsHidden) {
  const SlotId text{2, 1}, multi{2, 2}, special{2, 3}, empty{2, 4};
  // Gives each slot's content and a "|", in the order text, multi, special, empty. A multi-action
  // shows its three positions, with "-" for a free one, so each case starts from "t|a-c|s||".
  const auto shown = [&] {
    std::string all;
    for (const SlotId id : {text, multi, special, empty}) {
      const SlotContent content = store->content(id);
      for (const Action& sub : content.subs) all += !content.isMulti() ? "" : sub.isEmpty() ? "-" : sub.text;
      all += (content.isMulti() ? "" : content.own.text + content.own.special) + "|";
    }
    return all;
  };
  // Whole slots swap, and so do a position and a text slot: "t" and "a" change places in
  // "a|t-c|s||". Results equal to the start are refused or pointless moves, such as a special
  // action into a position or a multi-action into itself.
  const struct {
    Place from, to;
    const char* result;
  } cases[] = {
      {{text}, {multi}, "a-c|t|s||"},       {{text}, {text}, "t|a-c|s||"},        {{multi}, {text}, "t|a-c|s||"},
      {{multi}, {empty}, "t||s|a-c|"},      {{multi}, {special}, "t|s|a-c||"},    {{text}, {multi, 2}, "|atc|s||"},
      {{special}, {multi, 2}, "t|a-c|s||"}, {{multi}, {multi, 2}, "t|a-c|s||"},   {{multi, 1}, {multi, 2}, "t|-ac|s||"},
      {{multi, 1}, {text}, "a|t-c|s||"},    {{multi, 3}, {special}, "t|a-c|s||"}, {{multi, 1}, {multi}, "t|a-c|s||"},
      {{text}, {multi, 1}, "a|t-c|s||"},
  };
  for (const auto& [from, to, result] : cases) {
    // The cases share one store, so what the last move left in these two slots has to go first.
    // The other two are overwritten below.
    for (const SlotId id : {multi, empty}) store->assign({id}, {});
    store->assign({text}, say("t"));
    store->assign({multi, 1}, say("a"));
    store->assign({multi, 3}, say("c"));
    store->assign({special}, Action::ofSpecial("s"));
    moveAction(*store, from, to);
    EXPECT_EQ(shown(), result) << from.slot.text() << "/" << from.sub << " to " << to.slot.text() << "/" << to.sub;
  }
  // The same move succeeds in the table above, so it is the lock that refuses it, even within one
  // slot.
  setSideLocked(sideOf(multi.bar), true);
  EXPECT_FALSE(moveAction(*store, {multi, 1}, {multi, 2}));
}

}  // namespace
}  // namespace qn::game_actionbar
