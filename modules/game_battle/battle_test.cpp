/*
 * Plays server events, clicks and pointer moves into the loaded battle module and checks what its
 * lists then show. Creatures enter through an AddThing event, and names() reads a list back as one
 * string from the top row down, so that a whole order or filter is compared in one step. The
 * character starts at 100, 100, and the positions in the tests are to be read against that.
 * Covered are sorting and filters, rows held in place under the pointer, the choice of the next
 * target, and what remains of a list after a restart.
 */
#include "modules/game_battle/battle.h"

#include <random>

#include "engine/protocol/messages/combat.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/saved_windows.h"
#include "engine/view/creature_marks.h"
#include "modules/game_battle/battle_list_manager.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/side_columns.h"
#include "modules/module_test.h"

namespace qn::game_battle {
namespace {

struct BattleTest : ModuleTest {
  BattleTest() {
    load({"game_interface", "game_mainpanel", "game_battle"});
    // The name is the same before and after restart(), so windows saved by one run are looked up
    // for the same character in the next.
    SavedWindows::the().character = [] { return session().isOnline() ? "Ann" : ""; };
    root().setSize({1280, 1200});
    play(1525);
    pass(1000);
  }
  static Battle& battle() { return *loaded<Battle>(); }
  static BattleListManager& lists() { return battle().lists(); }
  static BattleListInstance& main() { return lists().mainInstance(); }

  // The event makes the creature, and the reference is then fetched from the world, so a test
  // changes the very object that the lists read.
  static Creature& add(std::uint32_t id, const std::string& name, int x, int y = 100) {
    server(event::AddThing{at(x, y), 255, creature(id, name)});
    return *world().creature(id);
  }
  static void sortBy(const std::string& flag, BattleListInstance& instance = main()) {
    instance.setFilter(flag);
    pass(50);
  }
  // Empty rows and hidden buttons add nothing to the string, so "564" may stand for four rows with
  // a gap among them.
  static std::string names(BattleListInstance& instance = main()) {
    std::string all;
    for (const CreatureButton* button : instance.list().shownButtons()) all += button->creature()->name();
    return all;
  }
  // Nothing comes back both for a creature without marks and for one whose marks hold no frame.
  static std::optional<Color> frameOf(const Creature& creature) {
    return CreatureMarks::find(creature) ? CreatureMarks::find(creature)->frame : std::nullopt;
  }
  // Unloading comes before saving, so that what the module stores on its way out is saved as well.
  // The reload in between makes the new module start from the saved settings and not from values
  // still in memory.
  void restart() {
    session().forceLogout();
    ModuleLoader::the().unload("game_battle");
    settings().save();
    settings().reload();
    load({"game_battle"});
    play(1525);
  }
};

// Ties are part of the test. "a" at 96 and "b" at 104 both have distance 3, so the lower id puts
// "a" first when ascending; "C" and "b" share full health in the same way. The capital C shows
// that names are compared without regard to case.
TEST_F(BattleTest, EachSortFlagHasItsOrder) {
  add(3, "b", 104);
  add(1, "C", 102);
  add(2, "a", 96).setHealthPercent(40);
  EXPECT_EQ(names(), "bCa");
  const std::pair<const char*, const char*> cases[] = {{"sortDescByDisplayTime", "aCb"}, {"sortAscByDistance", "Cab"},
                                                       {"sortDescByDistance", "baC"},    {"sortAscByHitPoints", "aCb"},
                                                       {"sortDescByHitPoints", "bCa"},   {"sortDescByName", "Cba"},
                                                       {"sortDescByName", "abC"}};  // chosen again, no flag is left
  for (const auto& [flag, order] : cases) {
    sortBy(flag);
    EXPECT_EQ(names(), order) << flag;
  }
  battle().close();
  battle().open();
  pass(100);
  // Reopened without a sort flag, the list is back in the order it had at the start.
  EXPECT_EQ(names(), "bCa");
  EXPECT_FALSE(main().setFilter("hidePlayers"));
}

// Two lists take 300 random changes one at a time, and after each the order they kept must equal
// the one a full check produces. Neither sorts by age, because a rebuild hands out new ages;
// distance and health with the id as tie-breaker give one possible order only.
TEST_F(BattleTest, SingleChangesGiveTheOrderOfARebuild) {
  BattleListInstance& byHealth = lists().createNewInstance();
  sortBy("sortDescByDistance");
  sortBy("sortAscByHitPoints", byHealth);
  // The fixed seed repeats the same numbers in every run, so a failing step can be found again by
  // its index.
  std::mt19937 random(1);
  // Gives 96 to 104, at most 4 fields from where the character starts.
  const auto near = [&] { return static_cast<int>(96 + random() % 9); };
  for (int i = 0; i < 300; ++i) {
    const std::uint32_t id = 1 + random() % 12;
    if (!world().creature(id))
      add(id, std::string(1, static_cast<char>('a' + id)), near(), near());
    else if (i % 3 == 0)
      server(event::CreatureHealthPercentChange{id, static_cast<std::uint8_t>(25 + random() % 4 * 25)});
    else
      server(event::CreatureMove{i % 7 == 0 ? kPlayer : id, at(near(), near())});
    pass(2000);
    const std::string kept = names() + " " + names(byHealth);
    battle().checkCreatures();
    ASSERT_EQ(kept, names() + " " + names(byHealth)) << i;
  }
}

// One creature of each kind stands in the list, named by a letter, and every filter is switched on
// alone to see who is left.
TEST_F(BattleTest, EachFilterHidesItsKind) {
  const auto person = [](std::uint32_t id, const char* name, Vocation vocation) -> Creature& {
    Creature& made = add(id, name, 101);
    made.setCreatureType(CreatureType::Player);
    made.setVocation(vocation);
    return made;
  };
  person(1, "K", Vocation::EliteKnight).setSkull(Skull::White);
  person(2, "P", Vocation::Paladin).setShield(Shield::BlueNoSharedExp);
  // This shield does not count as being in the party: "hideParty" takes away P alone and leaves D.
  person(3, "D", Vocation::Druid).setShield(Shield::WhiteYellow);
  person(4, "S", Vocation::Sorcerer).setEmblem(Emblem::Green);
  person(5, "M", Vocation::Monk);
  add(6, "n", 101).setCreatureType(CreatureType::Npc);
  add(7, "m", 101);
  // The master is set in the data before the creature enters, so the list knows it as a summon
  // from the first moment.
  ThingData summon = creature(8, "s");
  summon.creature->masterId = 1;
  server(event::AddThing{at(101, 100), 255, summon});
  // The second click switches the filter off again, so each case starts from the full list.
  const auto leftBy = [](const char* filter) {
    Widget& button = main().window().find(filter);
    button.click();
    const std::string left = names();
    button.click();
    return left;
  };
  // The character has no emblem yet, so he has no guild to hide and S stays. With the same emblem
  // as S, below, the filter takes S away.
  EXPECT_EQ(leftBy("hideMembersOwnGuild"), "KPDSMnms");
  player().setEmblem(Emblem::Green);
  const std::pair<const char*, const char*> cases[] = {
      {"hidePlayers", "nms"},       {"hideNPCs", "KPDSMms"},    {"hideMonsters", "KPDSMn"},
      {"hideSkulls", "Knms"},       {"hideParty", "KDSMnms"},   {"hideKnights", "PDSMnms"},
      {"hidePaladins", "KDSMnms"},  {"hideDruids", "KPSMnms"},  {"hideMonks", "KPDSnms"},
      {"hideSorcerers", "KPDMnms"}, {"hideSummons", "KPDSMnm"}, {"hideMembersOwnGuild", "KPDMnms"}};
  for (const auto& [filter, left] : cases) EXPECT_EQ(leftBy(filter), left) << filter;
}

// "far" is 8 fields away and out of reach at first. The character's step to 101 makes it 7, which
// is within reach, while the ghost without an outfit can no longer be seen.
TEST_F(BattleTest, OnlyWhatIsInSightShows) {
  add(1, "far", 108);
  Creature& ghost = add(2, "ghost", 101);
  battle().checkCreatures();
  EXPECT_EQ(names(), "ghost");
  ghost.setOutfit({});
  server(event::CreatureMove{kPlayer, at(101, 100)});
  pass(2000);
  EXPECT_EQ(names(), "far");
}

// Wolf leaves an empty first row and Bob keeps the second, though he now belongs at the top. Only
// when the pointer goes elsewhere is the gap removed, and Bob moves up from under the old point.
TEST_F(BattleTest, UnderThePointerEveryRowStaysInPlace) {
  sortBy("sortAscByDistance");
  add(1, "Wolf", 101);
  Creature& bob = add(2, "Bob", 103);
  add(3, "Rat", 104);
  root().updateLayout();
  const Point second = main().list().buttonOf(bob)->rect().center();
  InputRouter::the().moveMouse(second);
  server(event::CreatureMove{2, at(100, 101)});  // now he is the nearest
  server(event::CreatureMove{1, at(150, 100)});  // out of sight
  root().updateLayout();
  EXPECT_EQ(names(), "BobRat");
  EXPECT_TRUE(main().list().buttonOf(bob)->containsPoint(second));
  InputRouter::the().moveMouse({0, 0});
  root().updateLayout();
  EXPECT_FALSE(main().list().buttonOf(bob)->containsPoint(second));
}

// Three rows are emptied while the pointer rests on the second. 5 takes the first row and 6 the
// third, passing over the second, which gives "564"; 7 finds no other gap and goes to the end.
TEST_F(BattleTest, ANewcomerTakesAnEmptyRowThatIsNotUnderThePointer) {
  for (std::uint32_t id : {1, 2, 3, 4}) add(id, std::to_string(id), 101);
  root().updateLayout();
  InputRouter::the().moveMouse(main().list().buttonOf(*world().creature(2))->rect().center());
  for (std::uint32_t id : {3, 2, 1}) server(event::CreatureMove{id, at(150, 100)});
  add(5, "5", 101);
  add(6, "6", 101);
  EXPECT_EQ(names(), "564");
  add(7, "7", 101);
  EXPECT_EQ(names(), "5647");
  for (std::uint32_t id : {4, 5, 6, 7}) server(event::CreatureMove{id, at(150, 100)});
  Creature& next = add(8, "8", 101);
  root().updateLayout();
  EXPECT_FALSE(main().list().buttonOf(next)->containsPoint(InputRouter::the().pointer()));
}

// Five rows fit into the window, so 6 is the first creature below the visible part. It changes
// places with the gap that 1 leaves, and 2 to 5 do not move.
TEST_F(BattleTest, AnEmptyRowIsTakenByTheFirstOutOfSight) {
  for (std::uint32_t id = 1; id < 10; ++id) add(id, std::to_string(id), 101);
  const auto leave = [](std::uint32_t id) {
    server(event::CreatureMove{id, at(150, 100)});
    root().updateLayout();
    return names();
  };
  const auto pointAt = [](std::uint32_t id) {
    InputRouter::the().moveMouse(main().list().buttonOf(*world().creature(id))->rect().center());
  };
  root().updateLayout();
  pointAt(2);
  EXPECT_EQ(leave(1), "62345789");
  EXPECT_EQ(leave(2), "6345789");  // its row is the one under the pointer
  // 7 takes the row of 3, while the second row stays empty under the pointer.
  EXPECT_EQ(leave(3), "674589");
  pointAt(4);
  // With the pointer on 4, the second row is free to be filled: 8 goes there and 9 takes the row
  // of 5.
  EXPECT_EQ(leave(5), "68749");  // now that one, too
}

// Choosing an order is a wish of the player, so the rows are sorted although the pointer is still
// on them, and the gap of 1 goes as well.
TEST_F(BattleTest, AChosenOrderHoldsAtOnceUnderThePointerToo) {
  for (std::uint32_t id : {1, 2, 3}) add(id, std::to_string(id), 101);
  root().updateLayout();
  InputRouter::the().moveMouse(main().list().buttonOf(*world().creature(2))->rect().center());
  server(event::CreatureMove{1, at(150, 100)});
  main().setFilter("sortDescByName");
  EXPECT_EQ(names(), "32");
}

TEST_F(BattleTest, AttackNextGoesRoundTheMainList) {
  EXPECT_FALSE(battle().attackNext());
  for (std::uint32_t id : {1, 2, 3}) add(id, std::to_string(id), 101);
  std::string attacked;
  // Without a target the search begins at the top, even backwards, hence the first "1". Then it
  // goes 2, 3, round to 1, and back over 3 to 2.
  for (bool previous : {true, false, false, false, true, true}) {
    EXPECT_TRUE(battle().attackNext(previous));
    attacked += session().attackedCreature()->name();
  }
  EXPECT_EQ(attacked, "123132");
  // A full column hides the list, which goes on saying who is next.
  const Ref<MiniWindow> high = Widget::create<MiniWindow>("MiniWindow");
  high->disableResize();
  high->setEssential(true);
  high->setHeight(1200);
  high->setParent(main().window().parent());
  high->open();
  EXPECT_FALSE(main().window().isShown());
  EXPECT_TRUE(battle().attackNext());
  high->destroy();
  // A second list is open when the main one closes, and it does not take over: there is no next
  // target.
  lists().createNewInstance();
  battle().close();
  EXPECT_FALSE(battle().attackNext());
}

// 1 is an NPC, 5 the character's own summon and 3 a player under safe fight, so only 2 and 4
// remain. A folded window changes nothing about that.
TEST_F(BattleTest, AttackNextPassesOverWhomItMayNotAttack) {
  for (std::uint32_t id : {1, 2, 3, 4, 5}) add(id, std::to_string(id), 101);
  world().creature(1)->setCreatureType(CreatureType::Npc);
  world().creature(5)->setCreatureType(CreatureType::SummonOwn);
  world().creature(3)->setCreatureType(CreatureType::Player);
  const auto next = [] {
    battle().attackNext();
    return session().attackedCreature()->name();
  };
  main().window().minimize();
  EXPECT_EQ(next(), "2");
  // The refusal clears the target, yet the search goes on behind 2 and does not offer it again at
  // once.
  server(event::AttackingCreatureChange{0});  // refused
  EXPECT_EQ(next(), "4");
  session().attack(nullptr);
  session().send(request::SetSafeFight{false});
  world().creature(4)->setCreatureType(CreatureType::Npc);
  EXPECT_EQ(next(), "2");
  // With safe fight off a player may be attacked, so 3 now follows 2.
  EXPECT_EQ(next(), "3");
}

// A summon is judged by its master. 3 belongs to 1, who is in the party, 4 belongs to 2, and 5 to
// the monster 6. So 4 is spared and attacked together with 2, while 5 can be attacked throughout.
TEST_F(BattleTest, AttackNextPassesOverFriendsAndTheirSummons) {
  for (std::uint32_t id : {1, 2}) add(id, std::to_string(id), 101).setCreatureType(CreatureType::Player);
  for (std::uint32_t id : {3, 4, 5}) {  // the last one is called by a monster
    ThingData summon = creature(id, std::to_string(id));
    summon.creature->type = CreatureType::SummonOther;
    summon.creature->masterId = id == 5 ? 6 : id - 2;
    server(event::AddThing{at(101, 100), 255, summon});
  }
  add(6, "6", 101);
  world().creature(1)->setShield(Shield::BlueNoSharedExp);
  const auto attacked = [] {
    std::set<std::string> names;
    // Six steps are enough to pass all six creatures, and the set drops whoever is met twice.
    for (int i = 0; i < 6; ++i) {
      battle().attackNext();
      names.insert(session().attackedCreature()->name());
    }
    return names;
  };
  EXPECT_EQ(attacked(), (std::set<std::string>{"5", "6"}));
  session().send(request::SetSafeFight{false});
  EXPECT_EQ(attacked(), (std::set<std::string>{"2", "4", "5", "6"}));
  world().creature(2)->setEmblem(Emblem::Green);
  EXPECT_EQ(attacked(), (std::set<std::string>{"5", "6"}));
  world().creature(2)->setEmblem(Emblem::Member);
  // Equal emblems make 2 a guild mate, which spares him and his summon just as the green emblem
  // does.
  player().setEmblem(Emblem::Member);
  EXPECT_EQ(attacked(), (std::set<std::string>{"5", "6"}));
}

// A click on the target ends the attack, but the second click of a double click must not undo what
// the first began. The pause before the last click makes it a click of its own.
TEST_F(BattleTest, ADoubleClickAttacks) {
  Creature& rat = add(1, "Rat", 101);
  root().updateLayout();
  pass(1000);
  const Point row = main().list().buttonOf(rat)->rect().center();
  const auto click = [&] {
    InputRouter::the().pressMouse(row, MouseButton::Left);
    InputRouter::the().releaseMouse(row, MouseButton::Left);
    return session().attackedCreature();
  };
  EXPECT_EQ(click(), &rat);
  pass(200);
  EXPECT_EQ(click(), &rat);
  pass(1000);
  EXPECT_FALSE(click());
}

// The filter hides players without a skull, so Bob appears when he gets one, with no full check in
// between.
TEST_F(BattleTest, AChangedStandingIsFilteredAtOnce) {
  Creature& bob = add(1, "Bob", 101);
  bob.setCreatureType(CreatureType::Player);
  main().window().find("hideSkulls").click();
  EXPECT_EQ(names(), "");
  server(event::SkullChange{1, Skull::White});
  EXPECT_EQ(names(), "Bob");
}

// The frame belongs to the creature and not to its row: with the monsters hidden, the other list
// destroyed and the main one closed, the rat is still framed red. Following gives green, and
// ending the attack removes the red frame.
TEST_F(BattleTest, ATargetKeepsItsFrameWithoutAnEntry) {
  Creature &rat = add(1, "Rat", 101), &wolf = add(2, "Wolf", 102);
  BattleListInstance& other = lists().createNewInstance();
  session().attack(&rat);
  EXPECT_TRUE(other.list().buttonOf(rat)->isTarget());
  main().window().find("hideMonsters").click();
  lists().destroyInstance(other.id());
  battle().close();
  EXPECT_EQ(frameOf(rat), (Color{255, 0, 0}));
  session().follow(&wolf);
  session().attack(nullptr);
  EXPECT_EQ(frameOf(wolf), (Color{0, 255, 0}));
  EXPECT_FALSE(frameOf(rat));
}

TEST_F(BattleTest, ListsComeBackWithAllTheirSettings) {
  for (int i = 0; i < 3; ++i) lists().createNewInstance();
  BattleListInstance& third = *lists().instances().at(3);
  third.setName("Twelve bytes");
  third.window().setHeight(155);
  // Folded after its height is set, so the restart has to bring back both the folded state and the
  // height of 155 behind it.
  third.window().minimize();
  sortBy("sortAscByName", third);
  // The close button gives a list up for good, unlike close() on the window: 2 does not come back.
  lists().instances().at(2)->window().find("closeButton").click();

  restart();
  EXPECT_FALSE(lists().instances().contains(2));
  BattleListInstance& kept = *lists().instances().at(3);
  EXPECT_EQ(kept.window().find("miniwindowTitle").text(), "Twelve bytes");
  EXPECT_TRUE(kept.stored().getFilter("sortAscByName"));
  EXPECT_TRUE(kept.window().isVisible() && kept.window().isMinimized());
  kept.window().maximize();
  EXPECT_EQ(kept.window().height(), 155);
  EXPECT_EQ(lists().createNewInstance().stored().name(), "Battle List");
}

TEST_F(BattleTest, ListsOfAnotherClientStay) {
  // This entry is written behind the back of the running module. A new list must therefore skip id
  // 1 and take 2, or it would overwrite the stored one.
  make<Config>("/config.qnml")->set("BattleListInstances", Record{{"1", Record{{"id", 1}}}});
  EXPECT_EQ(lists().createNewInstance().id(), 2);
  restart();
  EXPECT_TRUE(lists().instances().contains(1) && lists().instances().contains(2));
}

TEST_F(BattleTest, AListThatItsColumnClosesIsNotForgotten) {
  lists().createNewInstance().setName("Healers");
  lists().instances().at(1)->window().close();
  restart();
  BattleListInstance& kept = *lists().instances().at(1);
  EXPECT_FALSE(kept.window().isShown());
  // The button brings back the hidden list with its name instead of making another one.
  main().window().find("newWindowButton").click();
  EXPECT_TRUE(kept.window().isVisible());
  EXPECT_EQ(kept.stored().name(), "Healers");
}

// The window refuses 30 and stops at 80 with the panel folded. Unfolding raises the least height
// by 60, and the window grows to 140 without being asked.
TEST_F(BattleTest, TheLeastHeightFollowsTheFilterPanel) {
  main().toggleFilterPanel();
  main().window().setHeight(30);
  EXPECT_EQ(main().window().height(), 80);
  main().toggleFilterPanel();
  EXPECT_EQ(main().window().height(), 140);
}

// The old calls only turn the rows over until the list next changes: "ba" is shown as "ab", and
// when c enters, the order in force is back as "bac".
TEST_F(BattleTest, TheOlderOperationsOfScriptsLeaveTheSortFlagsInForce) {
  add(1, "b", 101);
  add(2, "a", 102);
  runScript(
      "modules.game_battle.onChangeSortType(nil, 'Distance') modules.game_battle.onChangeSortOrder(nil, 'Desc.')");
  EXPECT_EQ(settings().node("BattleList").get("sortType"), Value("distance"));
  EXPECT_EQ(names(), "ab");
  add(3, "c", 103);
  EXPECT_EQ(names(), "bac");
  // The result is (5 - 1) + (7 - 1), the distance to a position of 0, 0.
  EXPECT_EQ(runScript("return modules.game_battle.getDistanceBetween({x = 5, y = 7, z = 7})").number(), 10);
  EXPECT_TRUE(runScript("return modules.game_battle.attackNext()").isTrue());
}

}  // namespace
}  // namespace qn::game_battle
