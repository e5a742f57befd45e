/*
 * Sorts one fixed set of six items by every named order, then by some of them with grouping, and
 * compares the slots. The set is small but has a tie, a filled and an empty container, charges, a
 * duration and names in mixed case, so that each rule decides at least one place.
 */
#include "modules/game_containers/item_order.h"

#include <gtest/gtest.h>

#include "engine/things/definitions.h"

namespace qn::game_containers {
namespace {

TEST(ItemOrderTest, EveryOrderWithAndWithoutGroups) {
  using enum ThingAttribute;
  using enum ItemOrder::Grouping;
  enum : std::uint16_t { kAxe = 100, kCoin, kRing, kBag, kSack };
  Definitions definitions;
  // "Coin" and "Sack" have capitals on purpose: if case counted, they would come before "axe".
  definitions.things[0] = {{.id = kAxe, .name = "axe", .weight = 400},
                           {.id = kCoin, .name = "Coin", .attributes = {Stackable}, .weight = 10},
                           {.id = kRing, .name = "ring", .weight = 5},
                           {.id = kBag, .name = "bag", .attributes = {Container}, .weight = 80},
                           {.id = kSack, .name = "Sack", .attributes = {Container}, .weight = 90}};
  ThingTypes::the().setDefinitions(std::move(definitions));
  std::vector<Ref<Item>> items;
  // By slot: a ring, 100 coins, a filled sack, an axe, an empty bag, 2 coins.
  for (const ItemData& data :
       {ItemData{.id = kRing, .duration = 60, .charges = 3}, ItemData{kCoin, 100}, ItemData{.id = kSack, .contents = 2},
        ItemData{kAxe}, ItemData{kBag}, ItemData{kCoin, 2}})
    items.push_back(make<Item>(data));

  // By weight the stacks count whole: 5, 1000, 90, 400, 80 and 20 for slots 0 to 5, hence 0, 5, 4,
  // 2, 3, 1.
  const struct {
    const char* name;
    ItemOrder::Grouping grouping;
    std::vector<int> slots;
  } cases[] = {
      {"sortAscByName", None, {3, 4, 1, 5, 0, 2}},
      {"sortDescByName", None, {2, 0, 1, 5, 4, 3}},  // equals do not change places
      {"sortAscByWeight", None, {0, 5, 4, 2, 3, 1}},
      {"sortDescByWeight", None, {1, 3, 2, 4, 5, 0}},
      {"sortAscByExpiry", None, {1, 2, 3, 4, 5, 0}},
      {"sortDescByExpiry", None, {0, 1, 2, 3, 4, 5}},
      {"sortAscByStackSize", None, {2, 3, 4, 5, 0, 1}},
      {"sortDescByStackSize", None, {1, 0, 5, 2, 3, 4}},
      {"sortAscByName", ContainersFirst, {4, 2, 3, 1, 5, 0}},
      {"sortDescByWeight", ContainersFirst, {2, 4, 1, 3, 5, 0}},
      {"sortAscByName", FilledContainersFirst, {2, 4, 3, 1, 5, 0}},
  };
  for (const auto& [name, grouping, slots] : cases) {
    ItemOrder order = itemOrderNamed(name).value();
    order.grouping = grouping;
    EXPECT_EQ(sortedSlots(items, order), slots) << name << " " << static_cast<int>(grouping);
  }
  // The settings store "none" while no order is chosen, so it must not name one.
  EXPECT_FALSE(itemOrderNamed("none"));
}

}  // namespace
}  // namespace qn::game_containers
