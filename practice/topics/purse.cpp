// The store inbox in the purse slot. A character gets it with his first client that has one, filled with more than a
// page of things to try on.

#include "practice/topics/belongings.h"
#include "practice/topics/item_wear.h"

namespace qn::practice {
namespace {

struct Gift {
  std::uint16_t item;
  int pieces = 1;
  std::uint8_t tier = 0;
};
constexpr Gift kGifts[] = {
    {3276, 1, 2}, {3277, 1, 1}, {3417, 1, 3}, {3360, 1, 1}, {3381, 1, 4}, {3556, 1, 2},  // arms and armour
    {23544},      {3081, 3},    {3082},       {3084},       {3079},                      // ember boots, amulets
    {3048, 3},    {3049, 3},    {3050, 4},    {3051, 4},    {3052, 4},    {3053, 4},     // rings
    {3054},       {23721},
};

class Purse : public Topic {
  void login(Player& player) override {
    const ThingTypes& types = game().land().types();
    if (player.purse() || !player.dialect().has(Feature::GamePurseSlot) || !types.thingType(Item::kStoreInbox)) return;
    const Ref<Item> inbox = game().newItem(Item::kStoreInbox);
    for (const Gift& gift : kGifts)
      for (int piece = 0; piece < gift.pieces; ++piece) {
        const Ref<Item> item = game().newItem(gift.item);
        if (gift.tier) item->state<Wear>().tier = gift.tier;
        inbox->add(item);
      }
    topic<Belongings>().put(player, {.slot = InventorySlot::Purse}, inbox);
  }
};

}  // namespace

TOPIC(purse, Purse)

}  // namespace qn::practice
