/*
 * Checks which hunters are read from a text, in what order, and which transfers their balances
 * lead to. The texts are built from one block per hunter, usually behind a common head, and a text
 * without that head is no session.
 */
#include "modules/game_lootsplitter/split.h"

#include <gtest/gtest.h>

namespace qn::game_lootsplitter {
namespace {

std::string block(const std::string& name, const std::string& balance, const std::string& gap = "\n\t") {
  return name + gap + "Loot: 1" + gap + "Supplies: 1" + gap + "Balance: " + balance + gap + "Damage: 0" + gap +
         "Healing: 0" + gap[0];
}
const std::string kHead = "Session data: From 1 to 2\nLoot Type: Market\nLoot: 9\nSupplies: 1\nBalance: 8\n";

std::string namesIn(const std::string& blocks) {
  const auto hunters = readHunters(kHead + blocks);
  std::string names;
  for (const Hunter& hunter : hunters.value()) names += hunter.name + ";";
  return names;
}

TEST(LootSplit, FindsItsHunters) {
  EXPECT_EQ(namesIn(block("Ann", "1") + block("Bo (Leader)", "1") + block("Cy (Leader)", "1")), "Bo;Ann;");
  // A bracket after the name is cut off even when it names no leader; one that is never closed
  // stays in the name, yet Bo still comes first.
  EXPECT_EQ(namesIn(block("R2 Ren\xe9 (the Bold)", "1") + block("Bo (Leader", "1")), "Bo (Leader;R2 Ren\xe9;");
  EXPECT_EQ(namesIn(block("Ann", "1", " ") + block("O'Neil the-Old (Leader)", "1", " ")), "O'Neil the-Old;Ann;");
  EXPECT_FALSE(readHunters(block("Ann", "1")));
  EXPECT_THROW(readHunters(kHead + block("Ann", "1-2")), std::invalid_argument);
}

TEST(LootSplit, LeavesAllWithTheSameProfit) {
  const auto hunters = *readHunters(kHead + block("Ann", "1,100") + block("Bo", "0") + block("Cy", "-100"));
  const std::string head = "- Loot Splitter -\n\n- Bank transfers:\n";
  // 1,100 + 0 - 100 makes 1,000, a third of which is 333.33. Ann gives Bo 333 and Cy 333 + 100.
  EXPECT_EQ(splitText(hunters, {}), head +
                                        "- Ann should transfer 333 to Bo\n- Ann should transfer 433 to Cy\n\n"
                                        "- Total profit: 1,000 $ (333 $ each)");
  // Ann's cost leaves her 1,100 - 1,105 = -5, and Cy is out, his cost of 50 too. Half of -5 is
  // -2.5, shown as -2.
  EXPECT_EQ(splitText(hunters, {{"Ann", {1105}}, {"Cy", {50, true}}}),
            head + "- Bo should transfer 2 to Ann\n\n- Total profit: -5 $ (-2 $ each)");
  EXPECT_EQ(splitText({hunters[1]}, {}), head + "No transfers needed.\n\n- Total profit: 0 $ (0 $ each)");
  EXPECT_FALSE(splitText({hunters[1]}, {{"Bo", {0, true}}}));
}

}  // namespace
}  // namespace qn::game_lootsplitter
