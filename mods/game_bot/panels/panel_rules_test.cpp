/*
 * Pins down how the text formats of routes, loot lists and target lists are read and written, and
 * how a target is chosen from rules. The cases work on literal texts and hand-made records,
 * without a game session. Where a list is read and written again, the expected text shows what
 * survives the round trip.
 */
#include <gtest/gtest.h>

#include "mods/game_bot/panels/target_rules.h"

namespace qn::game_bot {
namespace {

// White space after the mark is skipped, line breaks included, which is why an empty name takes up
// the text below it.
TEST(ConfigTexts, TheNameFollowsTheFirstMark) {
  EXPECT_EQ(configName("label:a\nname:  Rat cave \r\nname:other"), "Rat cave");
  EXPECT_EQ(configName("name:\n\nbelow"), "below");
  EXPECT_EQ(configName("goto:1,2,3"), std::nullopt);
}

// Text before the first command is dropped, and so is Goto with a capital letter. A function takes
// in lines until its code compiles; if it never does, it keeps its first line and the rest are
// read as commands of their own.
TEST(ConfigTexts, ARouteKeepsItsCommandsAndTheirFurtherLines) {
  const std::pair<const char*, const char*> cases[] = {
      {"stray\nname:A\nGoto:1,2,3\nsay: hi\n\n   there now\n ^label:start\n", "say: hi\nthere now|label:start|"},
      {"function:f()\n npc:setText()\nend\nsay:hi", "function:f()\nnpc:setText()\nend|say:hi|"},
      {"function:broken(\nsay:hi\nnpc:hi", "function:broken(|say:hi|npc:hi|"}};
  for (const auto& [text, expected] : cases) {
    std::string lines;
    // Stands in for the compiler: code counts as complete once it ends with "end".
    for (const RouteCommand& command : readRoute(text, [](const std::string& code) { return code.ends_with("end"); }))
      lines += command.line() + '|';
    EXPECT_EQ(lines, expected);
  }
}

// Two leftover numbers after a full group do no harm, but six numbers make two groups and give
// none. The minus sign is passed over, so -1 is read as 1.
TEST(ConfigTexts, ACommandHasExactlyOneGroupOfNumbers) {
  const std::pair<const char*, std::vector<int>> cases[] = {
      {"100,200,7", {100, 200, 7}}, {"x=-1 y=2 z=3, 4, 5", {1, 2, 3}}, {"1,2", {}}, {"1,2,3,4,5,6", {}}};
  for (const auto& [text, numbers] : cases)
    EXPECT_EQ((RouteCommand{RouteCommand::Kind::Goto, text}.numbers(3).value_or(std::vector<int>())), numbers) << text;
}

// Reading keeps the second 3031 and writing drops it. The container 0 added by hand is not written
// either.
TEST(ConfigTexts, ALootListIsWrittenWithEachIdOnce) {
  LootList list = LootList::read("name:A\n3031 gold\n99\nrubbish\ncontainer: 2854\ncontainer:5\n3031\n3035");
  EXPECT_EQ(list.items, (std::vector{3031, 3031, 3035}));
  list.containers.push_back(0);
  EXPECT_EQ(list.text(), "name:A\ncontainer:5\n\n3031\n3035\ncontainer:2854");
}

// Setting bat replaces the unreadable Bat entry, while the broken Wolf entry is written back with
// its further line. Rules are found without regard to case and written with the spelling set last.
TEST(ConfigTexts, ARewrittenTargetListKeepsWhatCouldNotBeRead) {
  TargetList list = TargetList::read("lost\nname:Cave\n\nCave Rat:{\"priority\":1}\nWolf:{broken\nmore\nBat:[\n");
  ASSERT_EQ(list.unreadable.size(), 2u);
  EXPECT_TRUE(list.rules.contains("cave rat"));
  list.setRule("bat", true);
  list.setRule("CAVE RAT", 2);
  EXPECT_EQ(list.text(), "name:Cave\n\nCAVE RAT:2\n\nbat:true\n\nWolf:{broken\nmore\n");
}

// The least that TargetRule::of accepts; the changes are laid over it. Each rule gets its own
// priority, so the tests can tell by it which one was chosen.
Value rule(int priority, const Record& changes = {}) {
  Record rule{{"priority", priority}, {"danger", 1}, {"minHealth", 0}, {"maxHealth", 100}, {"attack", true}};
  for (const auto& [name, value] : changes) rule.set(name, value);
  return rule;
}

// Priority 0 stands for no rule. At 24 percent the chase rule reaches 5 + 2 = 7 squares, at 25 it
// stays at 5. Dog and Bat have unusable rules of their own and still do not fall back to "*".
TEST(TargetRules, TheFirstOwnRuleThatAppliesIsChosen) {
  TargetList list;
  list.rules = {{"rat", rule(1, {{"minHealth", 50}})},       {"rat2", rule(2, {{"chase", true}})},
                {"dog", rule(3, {{"attack", false}})},       {"bat", rule(4, {{"danger", "high"}})},
                {"ann", rule(5, {{"monstersOnly", false}})}, {"*", rule(6)}};
  const std::pair<TargetCandidate, double> cases[] = {
      {{"Rat", false, 50, 5}, 1},  {{"Rat", false, 49, 5}, 2},  {{"Rat", false, 24, 7}, 2}, {{"Rat", false, 25, 7}, 0},
      {{"Dog", false, 100, 1}, 0}, {{"Bat", false, 100, 1}, 0}, {{"Ann", true, 100, 1}, 5}, {{"Bob", true, 100, 1}, 0},
      {{"Cat", false, 100, 1}, 6}, {{"Cat", false, 100, 6}, 0}};
  for (const auto& [prospect, priority] : cases)
    EXPECT_EQ(TargetRules(list).select(prospect, [](int) { return true; }).value_or(TargetRule()).priority, priority)
        << prospect.name << " at " << prospect.healthPercent;
  EXPECT_FALSE(TargetRules(list).select({"Rat"}, [](int) { return false; }));
}

// First 2 + 3 for the single step + 2 for health is 7, then 1 for being attacked + 3 for the chase
// + 3 for health is 7 as well; both are multiplied by ten.
TEST(TargetRules, TheNearAndTheWeakComeFirst) {
  EXPECT_EQ(targetPriority(*TargetRule::of(rule(2)), 40, 1, false), 70);
  EXPECT_EQ(targetPriority(*TargetRule::of(rule(0, {{"chase", true}})), 25, 5, true), 70);
}

}  // namespace
}  // namespace qn::game_bot
