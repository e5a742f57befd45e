#include "engine/game/slot_requests.h"

#include "engine/game/session.h"

namespace qn {
namespace {

Container* containerOf(const Position& slot) {
  return slot.isInContainer() ? session().container(slot.container()) : nullptr;
}

/// Whether the server's answers to pings tell when it has read a request. Where they do not, slots are taken as they
/// are shown.
bool tellsWhenItHasRead() { return session().ping() && session().isConnectionSound(); }

}  // namespace

Item* itemIn(const Position& slot) {
  const Container* container = containerOf(slot);
  return container ? container->item(slot.z) : nullptr;
}

MeantPlace::MeantPlace(const Position& place) : place_(place), item_(itemIn(place)) {}

Position MeantPlace::now() const {
  if (item_ && session().isInPlace(*item_)) return item_->position();
  return itemIn(place_) ? containerOf(place_)->looseSlot() : place_;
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

/// What waits already waits for no more, or who holds the key down would never get his things moved.
void SlotRequests::expectLoot() {
  if (!isWaiting()) lootPinged_ = session().measurePing();
}

bool SlotRequests::mayGetLoot(const Position& slot) const {
  return lootPinged_ && containerOf(slot) && tellsWhenItHasRead();
}

void SlotRequests::expectTurn(int container) {
  turning_[container] = {session().container(container), session().measurePing()};
}

bool SlotRequests::isTurning(const Position& slot) const {
  const Container* container = containerOf(slot);
  const auto turn = container ? turning_.find(container->number()) : turning_.end();
  return turn != turning_.end() && turn->second.before == container && tellsWhenItHasRead();
}

bool SlotRequests::mayChange(const Position& slot) const {
  const Container* container = containerOf(slot);
  if (!container || !tellsWhenItHasRead()) return false;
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
  const auto coming =
      std::ranges::count_if(openMoves_, [&](const OpenMove& each) { return goesInto(each, container); });
  const int free = static_cast<int>(container.items().size() + coming);
  const bool isOnPage = !container.hasPages() || free < container.capacity();
  return free > to.z && isOnPage ? container.slotPosition(free) : to;
}

void SlotRequests::goOn() {
  std::erase_if(openMoves_, [](const OpenMove& move) { return session().hasAnswered(move.pinged); });
  if (lootPinged_ && session().hasAnswered(*lootPinged_)) lootPinged_.reset();
  std::erase_if(turning_, [](const auto& turn) { return session().hasAnswered(turn.second.pinged); });
  for (const auto& [slot, send] : std::exchange(waiting_, {})) send();
}

}  // namespace qn
