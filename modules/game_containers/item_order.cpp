/*
 * Turns the name of an order into a key and a direction, and works out from these which slots a
 * window shows one after the other. Names come from a fixed table without grouping, which the
 * caller adds before sorting. The result is a list of slot numbers, so the items themselves are
 * never moved.
 */
#include "modules/game_containers/item_order.h"

#include <algorithm>
#include <numeric>

namespace qn::game_containers {
namespace {

using enum ItemOrder::Key;

constexpr std::pair<std::string_view, ItemOrder> kOrders[] = {
    {"sortAscByName", {Name, false}},           {"sortDescByName", {Name, true}},
    {"sortAscByWeight", {Weight, false}},       {"sortDescByWeight", {Weight, true}},
    {"sortAscByExpiry", {Expiry, false}},       {"sortDescByExpiry", {Expiry, true}},
    {"sortAscByStackSize", {StackSize, false}}, {"sortDescByStackSize", {StackSize, true}},
};

bool isNameBefore(std::string_view a, std::string_view b) {
  // Only A to Z are folded. As unsigned values, bytes above 127 come after all ASCII letters,
  // whatever the locale.
  const auto lower = [](unsigned char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; };
  return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

/// Of the whole stack. What lies in a closed bag is not known here.
std::uint64_t weightOf(const Item& item) { return std::uint64_t{item.thingType().record().weight} * item.count(); }

std::uint32_t stackSizeOf(const Item& item) {
  // Charges take the place of the count: one ring with 3 charges ranks as 3, above a stack of 2.
  return *item.data().charges > 0 ? *item.data().charges : static_cast<std::uint32_t>(item.count());
}

bool isBefore(const Item& a, const Item& b, ItemOrder::Key key) {
  switch (key) {
    case Name:
      return isNameBefore(a.name(), b.name());
    case Weight:
      return weightOf(a) < weightOf(b);
    case Expiry:
      return *a.data().duration < *b.data().duration;
    case StackSize:
      return stackSizeOf(a) < stackSizeOf(b);
  }
  return false;
}

/// Lower groups come first, in both directions.
int groupOf(const Item& item, ItemOrder::Grouping grouping) {
  // Without grouping everything is in group 2, so the key alone decides. Otherwise containers get
  // 1, or 0 when they are filled and that matters.
  if (grouping == ItemOrder::Grouping::None || !item.has(ThingAttribute::Container)) return 2;
  return grouping == ItemOrder::Grouping::FilledContainersFirst && item.data().contents.value_or(0) > 0 ? 0 : 1;
}

}  // namespace

std::optional<ItemOrder> itemOrderNamed(std::string_view name) {
  for (const auto& [known, order] : kOrders)
    if (known == name) return order;
  return {};
}

std::vector<int> sortedSlots(std::span<const Ref<Item>> items, const ItemOrder& order) {
  std::vector<int> slots(items.size()), groups;
  std::iota(slots.begin(), slots.end(), 0);
  // Id 0 marks an empty slot. The result may therefore be shorter than the list of items.
  std::erase_if(slots, [&](int slot) { return items[slot]->id() == 0; });
  // Depot boxes all look the same: he knows them by their places.
  if (std::ranges::all_of(items, [](const auto& item) { return item->has(ThingAttribute::NotMoveable); })) return slots;
  // Looked up by slot below, so it needs an entry for every item, even for those just left out.
  for (const Ref<Item>& item : items) groups.push_back(groupOf(*item, order.grouping));
  std::ranges::stable_sort(slots, [&](int a, int b) {
    if (groups[a] != groups[b]) return groups[a] < groups[b];
    // Swapping keeps the comparison strict: two equal items are still not before each other, as a
    // stable sort needs. Negating the result would break that.
    if (order.isDescending) std::swap(a, b);
    return isBefore(*items[a], *items[b], order.key);
  });
  return slots;
}

}  // namespace qn::game_containers
