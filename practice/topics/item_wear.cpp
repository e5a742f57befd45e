/*
 * Runs down the seconds of the ring on a finger and the charges of worn items, and swaps the life
 * ring's kind as it goes on or off. An item's Wear state overrides the figures of a new one, and
 * leftOf joins the two for item descriptions and for both countdowns. The tick leads to passSecond
 * once a second, while useCharge is called from outside. Belongings takes the item away when the
 * last second or charge goes, and otherwise may be told that it changed.
 */
#include "practice/topics/item_wear.h"

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

struct Lasting {
  std::uint16_t item;
  std::uint32_t seconds = 0, charges = 0;
};
constexpr Lasting kLasting[] = {
    {3048, 0, 20},  // might ring
    {3049, 600},    // stealth ring
    {3050, 1800},   // power ring
    {3051, 600},    // energy ring
    {3052, 1200},   // life ring
    {3089, 1200},   // and its glowing twin
    {3053, 600},    // time ring
    {3081, 0, 5},   // stone skin amulet
};
constexpr std::uint16_t kLifeRing = 3052, kWornLifeRing = 3089;
constexpr int kTicksInSecond = 10;

// A kind that is not in the table gets 0 for both, which the countdowns take as nothing to run
// down.
Lasting leftOf(const Item& item) {
  const auto* found = std::ranges::find(kLasting, item.id(), &Lasting::item);
  Lasting left = found == std::end(kLasting) ? Lasting{item.id()} : *found;
  if (const Wear* wear = item.findState<Wear>())
    left = {item.id(), wear->seconds.value_or(left.seconds), wear->charges.value_or(left.charges)};
  return left;
}

Place wornAt(const Player& player, InventorySlot slot) {
  return {.slot = slot, .item = player.worn[static_cast<std::size_t>(slot)]};
}

}  // namespace

void ItemWear::start() {
  game().itemMoved.add([this](Player& player, const Item& item, const Place&, Place to) {
    const bool isWorn = to.slot == InventorySlot::Finger && !to.container;
    if (item.id() != (isWorn ? kLifeRing : kWornLifeRing)) return;
    // The event hands over a const item, but a Place needs a mutable one.
    to.item = const_cast<Item*>(&item);
    topic<Belongings>().become(player, to, isWorn ? kWornLifeRing : kLifeRing);
  });
  game().describingItem.add([](const Item& item, ItemData& data) {
    const Lasting left = leftOf(item);
    data.duration = left.seconds;
    data.charges = left.charges;
    if (const Wear* wear = item.findState<Wear>()) data.tier = wear->tier.value_or(0);
  });
}

void ItemWear::tick() {
  if (++ticks_ % kTicksInSecond != 0) return;
  for (const Ref<Player>& player : game().players()) passSecond(*player);
}

void ItemWear::passSecond(Player& player) {
  const Place ring = wornAt(player, InventorySlot::Finger);
  const std::uint32_t before = ring.item ? leftOf(*ring.item).seconds : 0;
  if (before == 0) return;
  // A new stealth ring goes from 600 to 599 and is reported; the next report comes as it goes from
  // 540 to 539.
  ring.item->state<Wear>().seconds = before - 1;
  if (before == 1)
    topic<Belongings>().take(player, ring);
  else if (before <= 60 || before % 60 == 0)  // a slot shows whole minutes until the last one
    topic<Belongings>().changed(player, ring);
}

void ItemWear::useCharge(Player& player, InventorySlot slot) {
  const Place place = wornAt(player, slot);
  const std::uint32_t before = place.item ? leftOf(*place.item).charges : 0;
  if (before == 0) return;
  place.item->state<Wear>().charges = before - 1;
  if (before == 1)
    topic<Belongings>().take(player, place);
  else
    topic<Belongings>().changed(player, place);
}

TOPIC(item_wear, ItemWear)

}  // namespace qn::practice
