/*
 * Chooses target positions for moving items: one function merges half-filled stacks within a
 * container, the other finds room for loot in a list of bags. Both just compute a position from
 * the present contents; the caller does the moving.
 */
#include "mods/game_bot/panels/item_moves.h"

namespace qn::game_bot {
namespace {

constexpr int kFullStack = 100;

bool isOpenStack(const Item& item) { return item.has(ThingAttribute::Stackable) && item.count() != kFullStack; }

// The slot just behind the last item: with 3 items and a capacity of 8 that is slot 3.
std::optional<Position> freeSlot(const Container& bag) {
  const int count = static_cast<int>(bag.items().size());
  return count < bag.capacity() ? std::optional(bag.slotPosition(count)) : std::nullopt;
}

}  // namespace

std::optional<ItemMove> stacksToJoin(const Container& container) {
  std::map<std::uint16_t, Position> firstStacks;
  for (const Ref<Item>& item : container.items()) {
    if (!isOpenStack(*item)) continue;
    // Keeps the first position seen for an id, so with open stacks of 40 and 30 the 30 goes onto
    // the 40.
    const auto [first, isFirst] = firstStacks.try_emplace(item->id(), item->position());
    if (!isFirst) return ItemMove{item.get(), first->second};
  }
  return std::nullopt;
}

std::optional<Position> placeForLoot(const Item& item, const std::vector<Container*>& bags) {
  for (const Container* bag : bags)
    for (const Ref<Item>& like : bag->items()) {
      if (like->id() != item.id()) continue;
      if (isOpenStack(*like)) return like->position();
      // Things that do not stack are kept together with their kind while that bag has room.
      if (!item.has(ThingAttribute::Stackable) && freeSlot(*bag)) return freeSlot(*bag);
    }
  for (const Container* bag : bags)
    if (const auto slot = freeSlot(*bag)) return slot;
  return std::nullopt;
}

}  // namespace qn::game_bot
