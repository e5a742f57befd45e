#include "engine/game/slot_requests.h"

#include "engine/game/session.h"

namespace qn {
namespace {

Container* containerOf(const Position& slot) {
  return slot.isInContainer() ? session().container(slot.container()) : nullptr;
}

Position behindAll(const Container& container, std::ptrdiff_t more = 0) {
  return container.slotPosition(static_cast<int>(container.items().size() + more));
}

}  // namespace

Item* itemIn(const Position& slot) {
  const Container* container = containerOf(slot);
  return container ? container->item(slot.z) : nullptr;
}

MeantPlace::MeantPlace(const Position& place) : place_(place), item_(itemIn(place)) {}

Position MeantPlace::now() const {
  if (item_ && session().isInPlace(*item_)) return item_->position();
  return itemIn(place_) ? behindAll(*containerOf(place_)) : place_;
}

void SlotRequests::expectMove(const ThingRef& thing, const Position& to, int count) {
  const auto* item = dynamic_cast<const Item*>(session().find(thing));
  if (!item) return;
  // What is picked up goes into the bag that he wears.
  const bool isPickedUp = to.isOnMap() && to == thing.pos;
  const Thing* there = session().find({isPickedUp ? Position::ofSlot(InventorySlot::Back) : to});
  OpenMove move{Position::invalid(), Position::invalid(), 0, 0};
  if (thing.pos.isInContainer() && count >= item->count()) move.from = thing.pos;
  if (there && there->has(ThingAttribute::Container))
    move.bag = there->id();
  else if (to.isInContainer())
    move.to = to;
  if (!move.from.isValid() && !move.to.isValid() && move.bag == 0) return;
  move.pinged = session().measurePing();
  openMoves_.push_back(move);
}

/// Which bag is open in which window is not known, only its kind.
bool SlotRequests::goesInto(const OpenMove& move, const Container& container) {
  return move.bag ? container.containerItem()->id() == move.bag : containerOf(move.to) == &container;
}

bool SlotRequests::mayChange(const Position& slot) const {
  const Container* container = containerOf(slot);
  if (!container || !session().ping() || !session().isConnectionSound()) return false;
  return std::ranges::any_of(openMoves_, [&](const OpenMove& move) {
    return (containerOf(move.from) == container && move.from.z <= slot.z) || goesInto(move, *container);
  });
}

Position SlotRequests::placeFor(const ThingRef& thing, const Position& to) const {
  if (!mayChange(to)) return to;
  const Item* there = itemIn(to);
  if (there &&
      (there->has(ThingAttribute::Container) || (there->has(ThingAttribute::Stackable) && there->id() == thing.itemId)))
    return to;
  const Container& container = *containerOf(to);
  const Position free = behindAll(
      container, std::ranges::count_if(openMoves_, [&](const OpenMove& move) { return goesInto(move, container); }));
  return free.z > to.z ? free : to;
}

void SlotRequests::goOn() {
  std::erase_if(openMoves_, [](const OpenMove& move) { return session().hasAnswered(move.pinged); });
  for (const auto& [slot, send] : std::exchange(waiting_, {})) send();
}

}  // namespace qn
