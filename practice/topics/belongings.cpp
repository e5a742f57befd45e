/*
 * Moves items between the map, containers and the slots that a player wears, and keeps his client
 * informed. find() and destination() turn the positions of a request into a Place. checkRoom()
 * then refuses by throwing while nothing has changed yet; remove() and insert() do the work
 * without such checks, so they must come after it. Neither of these two raises carriedChanged:
 * their callers do so once the items are in place, and start() ties it to sending the free
 * capacity and the item counts.
 */
#include "practice/topics/belongings.h"

#include <fmt/format.h>

#include "engine/protocol/messages/player.h"
#include "engine/protocol/step.h"
#include "practice/topics/browsing.h"
#include "practice/topics/containers.h"
#include "practice/topics/notices.h"
#include "practice/topics/walking.h"
#include "practice/weapon.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

using enum ThingAttribute;

// The reach to either side on the same floor, so a throw can land within 15 by 11 squares around
// the player.
constexpr int kThrowX = 7, kThrowY = 5;  // squares
constexpr int kDeepest = 8;              // containers in each other
// On a square. Messages count its things in a byte, and what is not thrown there needs room, too.
constexpr std::size_t kMostOnSquare = 200;

bool fits(const Item& item, InventorySlot slot) {
  // Hands hold anything.
  return slot == InventorySlot::Left || slot == InventorySlot::Right ||
         item.type().equipment().clothSlot == static_cast<std::uint8_t>(slot);
}

// Weights are whole numbers, Item::kOunce of them to the ounce that the client is shown. An
// overloaded player sees 0, not a negative capacity.
event::FreeCapacityChange freeCapacityOf(std::int64_t weight) {
  return {static_cast<double>(std::max<std::int64_t>(weight, 0)) / Item::kOunce};
}

// How many pieces the stack can still take; 0 for no stack, another id or a thing that does not
// stack. The item itself is excluded, or a stack could be merged into itself.
int roomOnStack(const Item* stack, const Item& item) {
  return stack && stack != &item && stack->isStackable() && stack->id() == item.id() ? Item::kFullStack - stack->count()
                                                                                     : 0;
}

/// The item that a request means on a square. If the client's stack position is out of date, the topmost of that id.
Ref<Item> itemOn(const Land::Square* square, const ThingRef& wanted) {
  if (!square) return nullptr;
  // The position is trusted only while the id there matches; otherwise the search runs from the
  // top down.
  if (wanted.stackPos < square->size() && (*square)[wanted.stackPos]->id() == wanted.itemId)
    return (*square)[wanted.stackPos];
  const auto top =
      std::find_if(square->rbegin(), square->rend(), [&](auto& item) { return item->id() == wanted.itemId; });
  return top == square->rend() ? nullptr : *top;
}

/// In a bag, or in one within it: a stack that takes so many pieces of the item, or else a free slot.
std::optional<Place> roomIn(const Ref<Item>& bag, const Item& item, int pieces) {
  if (!bag || !bag->isContainer()) return {};
  // Stacks in this bag come first, then a free slot in it, and only then the bags within. The
  // Place names an item only when a stack was found; without one it means a free slot.
  for (const Ref<Item>& each : bag->contents())
    if (roomOnStack(each.get(), item) >= pieces) return Place{.container = bag, .item = each};
  if (bag->contents().size() < bag->capacity()) return Place{.container = bag};
  for (const Ref<Item>& each : bag->contents())
    if (const auto room = roomIn(each, item, pieces)) return room;
  return {};
}

/// The same in all bags that he wears. The purse is none: he looks for nothing there, and older clients cannot show it.
std::optional<Place> roomWith(const Player& player, const Item& item, int pieces) {
  for (const Ref<Item>& worn : player.worn)
    if (worn != player.purse())
      if (const auto room = roomIn(worn, item, pieces)) return room;
  return {};
}

/// Where all of the item has room, or else a stack that takes a part of it.
std::optional<Place> bestRoomWith(const Player& player, const Item& item) {
  // Asking for one piece finds a stack with any room at all, so callers must be ready for a part
  // to be left over.
  const auto room = roomWith(player, item, item.count());
  return room ? room : roomWith(player, item, 1);
}

}  // namespace

void Belongings::start() {
  hear(&Belongings::onMove);
  hear(&Belongings::onEquip);
  hear(&Belongings::onMoveUp);
  game().carriedChanged.add([this](Player& player) { sendCarried(player); });
  game().levelChanged.add([this](Player& player, std::uint16_t) { sendCapacity(player); });
}

void Belongings::login(Player& player) {
  // The purse is the last slot, so leaving out one at the end hides it from clients that do not
  // know it.
  const std::size_t known = Player::kSlots - (player.dialect().has(Feature::GamePurseSlot) ? 0 : 1);
  for (std::size_t slot = 0; slot < known; ++slot)
    if (player.worn[slot]) tellOf(player, {.slot = static_cast<InventorySlot>(slot), .item = player.worn[slot]});
  sendCapacity(player);
}

void Belongings::sendCapacity(Player& player) const {
  player.send(event::TotalCapacityChange{player.capacity()});
  player.send(event::BaseCapacityChange{player.capacity()});
  sendCarried(player);
}

void Belongings::sendCarried(Player& player) const {
  player.send(freeCapacityOf(player.freeCapacity()));
  std::map<std::pair<std::uint16_t, std::uint8_t>, std::uint32_t> counts;  // by id and tier
  // Walks through the contents at every depth and adds up equal kinds: stacks of 40 and 60 of the
  // same id and tier are reported as 100. Things that do not stack count as one each.
  const auto count = [&](const auto& self, const Item& item) -> void {
    counts[{item.id(), game().describe(item).tier.value}] +=
        static_cast<std::uint32_t>(item.isStackable() ? item.count() : 1);
    for (const Ref<Item>& inside : item.contents()) self(self, *inside);
  };
  for (const Ref<Item>& each : player.worn)
    if (each) count(count, *each);
  event::UpdateInventoryItems carried;
  for (const auto& [kind, pieces] : counts) carried.carried.push_back({kind.first, kind.second, pieces});
  player.send(carried);
}

// Finding things

Place Belongings::find(Player& player, const ThingRef& wanted) const {
  const Position& at = wanted.pos;
  Place place{.square = at};
  if (at.isOnMap()) {
    if (!isNear(player.position(), at)) throw TooFar(at);
    place.item = itemOn(game().reach(at), wanted);
  } else if (const auto browsed = topic<Browsing>().placeOf(player, at)) {
    place = *browsed;
  } else if (at.isInContainer()) {
    place = topic<Containers>().placeAt(player, at);
  } else if (at.y > 0 && at.y < Player::kSlots) {
    place.slot = static_cast<InventorySlot>(at.y);
    place.item = player.worn[at.y];
  } else {
    // With no usable slot number the id alone decides, and the first match among his things is
    // taken.
    return findCarried(player, wanted.itemId);
  }
  // The client may be behind the game, so the thing found must still have the id that it named.
  if (!place.item || place.item->id() != wanted.itemId) throw Refusal("That is not possible.");
  return place;
}

// Like find(), but on the map it is enough to see the square. No id check is needed afterwards, as
// itemOn() returns only a matching item or null.
Place Belongings::findInSight(Player& player, const ThingRef& wanted) const {
  if (!wanted.pos.isOnMap()) return find(player, wanted);
  if (!sees(player.position(), wanted.pos)) throw Refusal("That is too far away.");
  const Place place{.square = wanted.pos, .item = itemOn(game().reach(wanted.pos), wanted)};
  if (!place.item) throw Refusal("That is not possible.");
  return place;
}

Place Belongings::findCarried(Player& player, std::uint16_t itemId) const {
  return findCarried(player, [itemId](const Item& item) { return item.id() == itemId; });
}

// Worn things are tested before the contents of any of them, so what he wears wins over the same
// thing in a bag. Contents are searched depth first. The result is never empty: without a match it
// throws.
Place Belongings::findCarried(Player& player, const std::function<bool(const Item&)>& isWanted) const {
  const auto inside = [&](const auto& self, const Ref<Item>& container) -> Place {
    for (const Ref<Item>& item : container->contents()) {
      if (isWanted(*item)) return {.container = container, .item = item};
      if (Place found = self(self, item); found.item) return found;
    }
    return {};
  };
  for (std::size_t slot = 0; slot < Player::kSlots; ++slot)
    if (player.worn[slot] && isWanted(*player.worn[slot]))
      return {.slot = static_cast<InventorySlot>(slot), .item = player.worn[slot]};
  for (const Ref<Item>& worn : player.worn)
    if (worn)
      if (Place found = inside(inside, worn); found.item) return found;
  throw Refusal("You have none of these.");
}

// The item of the returned Place is what already lies at the goal. insert() merges with it if it
// is a fitting stack; otherwise checkRoom() decides whether it is in the way.
Place Belongings::destination(Player& player, const Position& at) const {
  // A browsed square is treated like a throw on to the square itself, with the same limits of
  // distance and sight.
  if (const auto browsed = topic<Browsing>().placeOf(player, at)) return destination(player, browsed->square);
  Place place{.square = at};
  if (at.isOnMap()) {
    const Position& from = player.position();
    if (from.z != at.z || std::abs(from.x - at.x) > kThrowX || std::abs(from.y - at.y) > kThrowY)
      throw Refusal("That is too far away.");
    if (!game().land().canHoldItems(at) || !game().land().isSightClear(from, at))
      throw Refusal("You cannot throw there.");
    const Land::Square& square = *game().reach(at);
    const std::size_t top = Land::belowCreatures(square);
    if (top > 0 && !square[top - 1]->isContainer()) place.item = square[top - 1];  // things lie on a chest, not in it
    return place;
  }
  if (at.isInContainer()) {
    place = topic<Containers>().placeAt(player, at);
  } else {
    if (at.y == 0 || at.y >= Player::kSlots) throw Refusal("That is not possible.");
    place.slot = static_cast<InventorySlot>(at.y);
    place.item = player.worn[at.y];
  }
  // What is dropped on a bag goes into it.
  if (place.item && place.item->isContainer()) place = {.container = place.item};
  return place;
}

// Moving them

/// Whether the container that he moves it to has a slot for it, or it leaves its own there.
bool Belongings::hasSlot(const Player& player, const Item& item, int count, const Place& from, const Place& to) const {
  // Moving all 40 of a stack within its bag frees the slot it needs. Moving 10 of them leaves 30
  // behind, so another slot must be free. The goal must be a container.
  return (from.container == to.container && (!item.isStackable() || count == item.count())) ||
         to.container->contents().size() < topic<Containers>().capacityFor(player, *to.container);
}

// Throws if the item cannot go there and moves nothing itself. The count must already be limited
// to what the item has.
void Belongings::checkRoom(Player& player, const Item& item, int count, const Place& from, const Place& to) const {
  const bool fitsOnStack = roomOnStack(to.item.get(), item) >= count;
  if (to.isOnMap()) {
    // Pieces that merge with the top stack add no thing to the square, so the limit does not
    // concern them.
    if (!fitsOnStack && game().land().square(to.square)->size() >= kMostOnSquare)
      throw Refusal("There is not enough room.");
    return;
  }
  if (!item.has(Pickupable)) throw Refusal("You cannot take this.");
  if (to.container) {
    // Without this a bag could be put into itself or into a bag that it holds, and walks along the
    // holders would not end.
    if (item.holds(*to.container)) throw Refusal("It cannot lie in itself.");
    if (!fitsOnStack && !hasSlot(player, item, count, from, to)) throw Refusal("There is not enough room.");
    // Adds the item's own depth to the containers around the goal: an item of depth 3 put into a
    // bag within a backpack makes 3 + 2 = 5.
    int depth = item.depth();
    for (const Item* each = to.container.get(); each; each = each->holder()) ++depth;
    if (depth > kDeepest) throw Refusal("There is not enough room.");
  } else if (!fits(item, to.slot)) {
    throw Refusal("You cannot wear it there.");
  } else if (to.item && !fitsOnStack) {
    throw Refusal("There is something already.");
  }
  // With a worn slot there is no container, so the slot has to be tested before the container is
  // used.
  const bool isTaken = to.slot != InventorySlot::Other || player.carries(*to.container);
  const std::int64_t weight = item.isStackable() ? std::int64_t{item.type().record().weight} * count : item.weight();
  // Weight matters only when it is newly borne. Things in the purse do not count as borne: taking
  // them out needs free capacity, putting things in needs none.
  const bool isBorne = player.carries(item) && !(player.purse() && player.purse()->holds(item));
  const bool isPutAway = to.container && player.purse() && player.purse()->holds(*to.container);
  if (isTaken && !isBorne && !isPutAway && weight > player.freeCapacity()) {
    giveHint(player, Hint::TooHeavy);
    throw Refusal("It is too heavy for you.");
  }
}

// Takes the pieces out and hands them to the caller, who has to place them. For a part of a stack
// the old item stays with the rest, and a new item made from its kept data carries the part.
Ref<Item> Belongings::remove(Player& player, const Place& from, int count) {
  const Ref<Item> item = from.item;
  if (item->isStackable() && count < item->count()) {
    item->setCount(item->count() - count);
    tellOf(player, from);
    const Ref<Item> part = Item::restore(game().land().types(), item->kept());
    part->setCount(count);
    return part;
  }
  if (from.container) {
    topic<Containers>().remove(*from.container, *item);
  } else if (from.slot != InventorySlot::Other) {
    player.worn[static_cast<std::size_t>(from.slot)] = nullptr;
    player.send(event::InventoryChange{from.slot, {}});
  } else {
    game().removeItem(from.square, *item);
  }
  return item;
}

// Merges first and places what remains: 50 pieces on a stack with room for 30 leave 20 for a new
// slot or the square. For a worn slot the count must fit on the stack beforehand, as the remainder
// would replace the worn item.
void Belongings::insert(Player& player, const Place& to, const Ref<Item>& item, bool inFront) {
  if (const int more = std::min(roomOnStack(to.item.get(), *item), item->count()); more > 0) {
    to.item->setCount(to.item->count() + more);
    tellOf(player, to);
    // Fully merged pieces live on in the stack; the item handed in is then placed nowhere.
    if (more == item->count()) return;
    item->setCount(item->count() - more);
  }
  if (to.container) {
    topic<Containers>().add(*to.container, item, inFront);
  } else if (to.slot != InventorySlot::Other) {
    player.worn[static_cast<std::size_t>(to.slot)] = item;
    player.send(event::InventoryChange{to.slot, game().describe(*item)});
  } else {
    game().addItem(to.square, item);
  }
}

// The Place must name an item, as each branch describes it.
void Belongings::tellOf(Player& player, const Place& place) {
  if (place.container) {
    topic<Containers>().changed(*place.container, *place.item);
  } else if (place.slot != InventorySlot::Other) {
    player.send(event::InventoryChange{place.slot, game().describe(*place.item)});
  } else {
    game().itemChanged(place.square, *place.item);
  }
}

std::optional<Place> Belongings::roomFor(const Item& item, const Ref<Item>& bag) {
  return roomIn(bag, item, item.count());
}

int Belongings::piecesWithRoom(const Player& player, const Item& item) {
  const auto count = [&](const auto& self, const Ref<Item>& bag) -> int {
    if (!bag || !bag->isContainer()) return 0;
    // For a stackable item each free slot counts as a full stack, and gaps on matching stacks are
    // added, also in inner bags. Weight is not considered. A bag holding more than its capacity
    // counts as having no free slot, not a negative number.
    const int slots = static_cast<int>(bag->capacity()) - static_cast<int>(bag->contents().size());
    int pieces = std::max(slots, 0) * (item.isStackable() ? Item::kFullStack : 1);
    for (const Ref<Item>& inside : bag->contents()) pieces += roomOnStack(inside.get(), item) + self(self, inside);
    return pieces;
  };
  int pieces = 0;
  for (const Ref<Item>& worn : player.worn)
    if (worn != player.purse()) pieces += count(count, worn);
  return pieces;
}

// For callers that only remove something; move() and putOn() use remove() instead, so that
// carriedChanged is raised once, after the goal is filled too.
Ref<Item> Belongings::take(Player& player, const Place& from, int count) {
  const Ref<Item> item = remove(player, from, count);
  game().carriedChanged(player);
  return item;
}

void Belongings::put(Player& player, const Place& to, const Ref<Item>& item) {
  insert(player, to, item);
  game().carriedChanged(player);
}

// Places as much as he can hold and drops the rest at his feet. If the whole item is too heavy,
// all of it is dropped, not just the excess.
void Belongings::give(Player& player, const Ref<Item>& item) {
  if (item->has(Pickupable) && item->weight() <= player.freeCapacity())
    while (const auto room = bestRoomWith(player, *item)) {
      // A place without an item is a free slot, which takes everything. With 70 pieces and a stack
      // that has room for 30, that stack becomes full and 40 go round again. A filled stack is not
      // found again, so the loop ends.
      const int part = room->item ? roomOnStack(room->item.get(), *item) : item->count();
      if (part >= item->count()) return put(player, *room, item);
      room->item->setCount(Item::kFullStack);
      item->setCount(item->count() - part);
      changed(player, *room);
    }
  put(player, {.square = player.position()}, item);
  player.tell(MessageMode::Status,
              fmt::format("You drop {}, as you cannot carry more.", counted(item->count(), item->type().name())));
}

// False means that the id is unknown and the item is unchanged.
bool Belongings::become(Player& player, const Place& place, std::uint16_t id) {
  const Ref<ThingType> type = game().land().types().thingType(id);
  if (!type) return false;
  place.item->become(type);
  changed(player, place);
  return true;
}

void Belongings::changed(Player& player, const Place& place) {
  tellOf(player, place);
  game().carriedChanged(player);
}

void Belongings::move(Player& player, const Place& from, const Place& to, int count) {
  const Item& item = *from.item;
  if (item.has(NotMoveable) || from.slot == InventorySlot::Purse) throw Refusal("You cannot move this.");
  // Dropping a thing on itself, into itself or on the square where it lies is no error; nothing
  // happens.
  if (to.item == from.item || to.container == from.item || (from.isOnMap() && to.isOnMap() && from.square == to.square))
    return;
  // A request for 0 pieces moves one, and one for too many moves the whole stack.
  count = item.isStackable() ? std::clamp(count, 1, item.count()) : 1;
  // What does not fit on a stack stays where it is, unless there is a slot for it.
  if (const int room = roomOnStack(to.item.get(), item);
      room > 0 && !to.isOnMap() && !(to.container && hasSlot(player, item, count, from, to)))
    count = std::min(count, room);
  checkRoom(player, item, count, from, to);
  // A gained item goes into the bag's first slot, and the new capacity is sent before it: that is how clients recognise
  // loot.
  const bool isGained =
      !player.carries(item) && to.container && !to.container->hasPages() && player.carries(*to.container);
  const Ref<Item> moved = remove(player, from, count);
  // The item has left its old place but is not yet carried, so its weight is taken off by hand to
  // announce the capacity that he is about to have.
  if (isGained) player.send(freeCapacityOf(player.freeCapacity() - moved->weight()));
  insert(player, to, moved, isGained);
  game().carriedChanged(player);
  // Raised last, when both places are settled. The moved item may by now have been merged into a
  // stack.
  game().itemMoved(player, *moved, from, to);
}

void Belongings::onMove(Player& player, const request::Move& move) {
  if (move.thing.itemId == 0) throw Refusal("That does not let itself be moved.");
  // Into which bag it goes is settled when he lets go, also where he has to walk to the thing first.
  std::optional<Place> to;
  // A goal on the map is left open until he has arrived, since distance and sight depend on where
  // he then stands.
  if (!move.toPos.isOnMap()) to = destination(player, move.toPos);
  // The request is captured by value, because its body is destroyed when Topics::answer() goes on,
  // while the walk may take longer.
  topic<Walking>().reachAnd(player, [this, &player, move, to] { this->move(player, move, to); });
}

// Brings a goal chosen before the walk up to date. A slot is read anew, a container must still be
// in reach, and a stack that has left it is forgotten, which turns the goal into a free slot.
Place Belongings::presentPlace(const Player& player, Place chosen) const {
  if (!chosen.container) {
    chosen.item = player.worn[static_cast<std::size_t>(chosen.slot)];
    return chosen;
  }
  if (!topic<Containers>().isInReach(player, *chosen.container)) throw Refusal("You are too far away.");
  if (chosen.item && chosen.item->holder() != chosen.container.get()) chosen.item = nullptr;
  return chosen;
}

void Belongings::move(Player& player, const request::Move& move, const std::optional<Place>& carriedTo) {
  const Place from = find(player, move.thing);
  // A thing on the map that is moved to its own square is picked up into his bags.
  if (from.isOnMap() && move.toPos == move.thing.pos) return pickUp(player, from);
  const Place to = carriedTo ? presentPlace(player, *carriedTo) : destination(player, move.toPos);
  // Something else is worn there, so the two are exchanged; checkRoom() would refuse a plain move
  // on to an occupied slot.
  if (from.container && to.slot != InventorySlot::Other && to.item && to.item->id() != from.item->id())
    return putOn(player, from, to.slot,
                 from.item->isStackable() ? std::clamp<int>(move.count, 1, from.item->count()) : 1);
  this->move(player, from, to, move.count);
}

/// Takes it off when he wears it. Else he puts it on, and what he wore there goes where it lay.
void Belongings::onEquip(Player& player, const request::EquipItem& equip) {
  // The tier is compared only if the client's dialect has the feature; for others the id is
  // enough.
  const auto isWanted = [&](const Item& item) {
    return item.id() == equip.itemId && (!player.dialect().has(Feature::GameThingUpgradeClassification) ||
                                         *game().describe(item).tier == equip.tier);
  };
  const Place from = findCarried(player, isWanted);
  // findCarried() names either a container or a worn slot, so no container means that he wears it.
  // It then goes into the bag on his back or one within it, and nowhere else.
  if (!from.container) {
    const Ref<Item>& bag = player.worn[static_cast<std::size_t>(InventorySlot::Back)];
    const std::optional<Place> room = roomFor(*from.item, bag);
    if (!room) throw Refusal("There is not enough room.");
    return move(player, from, *room, from.item->count());
  }
  const Equipment equipment = from.item->type().equipment();
  // A weapon without a slot of its own goes to the left hand. Anything else without one is refused
  // below, as are the purse's slot and those after it.
  const auto slot = equipment.clothSlot ? static_cast<InventorySlot>(equipment.clothSlot) : InventorySlot::Left;
  if ((!equipment.clothSlot && !isWeapon(equipment)) || slot >= InventorySlot::Purse)
    throw Refusal("You cannot wear this.");
  putOn(player, from, slot, from.item->count());
}

// The thing must come from a container, as both callers make sure. The room for the old item is
// found before the first change, so a refusal leaves everything where it was.
void Belongings::putOn(Player& player, const Place& from, InventorySlot slot, int count) {
  if (from.item->has(NotMoveable)) throw Refusal("You cannot move this.");
  // The goal names no item, so that checkRoom() does not refuse the slot for being occupied; the
  // old item is dealt with here.
  const Place to{.slot = slot}, old{.slot = slot, .item = player.worn[static_cast<std::size_t>(slot)]};
  // When he wears a bag and puts on something out of it, the bag could end up in itself.
  if (old.item && old.item->holds(*from.item)) throw Refusal("It cannot lie in itself.");
  checkRoom(player, *from.item, count, from, to);
  std::optional<Place> room;
  // The old item may take the slot that the new one leaves, but only in his own container and if a
  // slot is free or becomes so. Otherwise it needs room for all of it in one of his bags.
  if (old.item && topic<Containers>().isHisOwn(player, *from.container) &&
      hasSlot(player, *from.item, count, from, from))
    room = Place{.container = from.container};
  else if (old.item)
    room = roomWith(player, *old.item, old.item->count());
  if (old.item && !room) throw Refusal("There is not enough room.");
  // The order matters: the new item leaves its slot first, the old one can then take it, and only
  // then is the worn slot filled. put() raises carriedChanged once for the whole exchange.
  const Ref<Item> item = remove(player, from, count);
  if (old.item) insert(player, *room, remove(player, old, old.item->count()));
  put(player, to, item);
  if (old.item) game().itemMoved(player, *old.item, old, *room);
  game().itemMoved(player, *item, from, to);
}

void Belongings::onMoveUp(Player& player, const request::MoveToParentContainer& move) {
  const Place from = find(player, move.item);
  // An outermost container has no holder, so there is nothing to move up into.
  if (!from.container || !from.container->holder()) throw Refusal("That is not possible.");
  this->move(player, from, {.container = from.container->holder()}, move.count);
}

void Belongings::pickUp(Player& player, const Place& from) {
  const auto room = bestRoomWith(player, *from.item);
  if (!room) throw Refusal("There is not enough room.");
  // If only a stack with room for a part was found, move() lowers the count to that, and the rest
  // stays on the square.
  move(player, from, *room, from.item->count());
}

TOPIC(belongings, Belongings)

}  // namespace qn::practice
