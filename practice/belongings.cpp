/*
 * Carries out a request to move an item between the map, containers and worn slots. on() has
 * find() work out where the item lies and destination() where it is to go, each as a Place, which
 * is read as a container first, then a slot, then a square. All refusals come before take(),
 * because nothing puts an item back once it has been taken. take() and put() then report each
 * change as they make it.
 */
#include "practice/belongings.h"

#include <algorithm>

#include "engine/protocol/step.h"

namespace qn::practice {
namespace {

using enum ThingAttribute;

// Counted each way from the player: from x 100 one can throw to x 93 to 107.
constexpr int kThrowX = 7, kThrowY = 5;  // squares
constexpr int kDeepest = 8;              // containers in each other

bool fits(const Item& item, InventorySlot slot) {
  // Hands hold anything.
  return slot == InventorySlot::Left || slot == InventorySlot::Right ||
         item.type().equipment().clothSlot == static_cast<std::uint8_t>(slot);
}

int roomOnStack(const Item* stack, const Item& item) {
  return stack && stack != &item && stack->isStackable() && stack->id() == item.id() ? Item::kFullStack - stack->count()
                                                                                     : 0;
}

std::uint8_t slotOf(const Item& container, const Ref<Item>& item) {
  return static_cast<std::uint8_t>(std::ranges::find(container.contents(), item) - container.contents().begin());
}

}  // namespace

Belongings::Belongings(Game& game) : game_(game) {
  game_.onPlayerMoved = [this](Player& player) { closeWhatIsFar(player); };
}

// Finding things

Belongings::Place Belongings::find(Player& player, const ThingRef& wanted) const {
  // Off the map, pos names an open container with the place in z, or a worn slot in y. With
  // neither, the item is looked for by its kind alone in all that is carried.
  const Position& at = wanted.pos;
  Place place{.square = at};
  if (at.isOnMap()) {
    if (!isNear(player.position(), at)) throw Refusal("You are too far away.");
    const Land::Square* square = game_.reach(at);
    if (square) {
      // The client may count from before a change: then it means the topmost of its kind.
      if (wanted.stackPos < square->size()) place.item = (*square)[wanted.stackPos];
      if (!place.item || place.item->id() != wanted.itemId) {
        const auto top =
            std::find_if(square->rbegin(), square->rend(), [&](auto& item) { return item->id() == wanted.itemId; });
        place.item = top == square->rend() ? nullptr : *top;
      }
    }
  } else if (at.isInContainer()) {
    const auto open = player.open.find(at.container());
    if (open != player.open.end()) {
      place.container = open->second;
      if (at.z < open->second->contents().size()) place.item = open->second->contents()[at.z];
    }
  } else if (at.y > 0 && at.y < Player::kSlots) {
    place.slot = static_cast<InventorySlot>(at.y);
    place.item = player.worn[at.y];
  } else {
    return findCarried(player, wanted.itemId);
  }
  // In a container or slot there is no second search: another kind than the client named is
  // refused.
  if (!place.item || place.item->id() != wanted.itemId) throw Refusal("That is not possible.");
  return place;
}

Belongings::Place Belongings::findCarried(Player& player, std::uint16_t itemId) const {
  // Gets itself as self, since a lambda cannot call itself by name. Each container is searched to
  // its depth before the item after it.
  const auto inside = [&](const auto& self, const Ref<Item>& container) -> Place {
    for (const Ref<Item>& item : container->contents()) {
      if (item->id() == itemId) return {.container = container, .item = item};
      if (Place found = self(self, item); found.item) return found;
    }
    return {};
  };
  for (std::size_t slot = 0; slot < Player::kSlots; ++slot)
    if (player.worn[slot] && player.worn[slot]->id() == itemId)
      return {.slot = static_cast<InventorySlot>(slot), .item = player.worn[slot]};
  for (const Ref<Item>& worn : player.worn)
    if (worn)
      if (Place found = inside(inside, worn); found.item) return found;
  throw Refusal("You have none of these.");
}

Belongings::Place Belongings::destination(Player& player, const Position& at) const {
  Place place{.square = at};
  if (at.isOnMap()) {
    const Position& from = player.position();
    if (from.z != at.z || std::abs(from.x - at.x) > kThrowX || std::abs(from.y - at.y) > kThrowY)
      throw Refusal("That is too far away.");
    if (!game_.land().canHoldItems(at) || !game_.land().isSightClear(from, at))
      throw Refusal("You cannot throw there.");
    const Land::Square& square = *game_.reach(at);
    const std::size_t top = Land::belowCreatures(square);
    if (top > 0 && !square[top - 1]->isContainer()) place.item = square[top - 1];  // things lie on a chest, not in it
    return place;
  }
  if (at.isInContainer()) {
    const auto open = player.open.find(at.container());
    if (open == player.open.end()) throw Refusal("That is not possible.");
    place.container = open->second;
    if (at.z < open->second->contents().size()) place.item = open->second->contents()[at.z];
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

void Belongings::checkRoom(const Player& player, const Item& item, int count, const Place& from,
                           const Place& to) const {
  if (to.isOnMap()) return;
  if (!item.has(Pickupable)) throw Refusal("You cannot take this.");
  const bool fitsOnStack = roomOnStack(to.item.get(), item) >= count;
  if (to.container) {
    if (item.holds(*to.container)) throw Refusal("It cannot lie in itself.");
    // An item moved whole within its container frees its own place, so a full container does not
    // matter. Part of a stack leaves the rest behind and needs one place more.
    const bool staysInside = from.container == to.container && (!item.isStackable() || count == item.count());
    if (!fitsOnStack && !staysInside && to.container->contents().size() >= to.container->capacity())
      throw Refusal("There is not enough room.");
    // Adds one for the target and one for each container around it. A bag of depth 2 going into
    // one with six around it gives 2 + 1 + 6 = 9, which is too deep.
    int depth = item.depth();
    for (const Item* each = to.container.get(); each; each = each->holder()) ++depth;
    if (depth > kDeepest) throw Refusal("There is not enough room.");
  } else if (!fits(item, to.slot)) {
    throw Refusal("You cannot wear it there.");
  } else if (to.item && !fitsOnStack) {
    // A worn stack takes all the pieces or none, for put() would lay a remainder over what is
    // worn.
    throw Refusal("There is something already.");
  }
  // Weight matters only when the item ends up on the player and was not there before.
  const bool isTaken = to.slot != InventorySlot::Other || player.carries(*to.container);
  // Only the pieces that move count: 10 of 50 weigh ten times one. The 64 bits keep the product
  // from overflowing.
  const std::int64_t weight = item.isStackable() ? std::int64_t{item.type().record().weight} * count : item.weight();
  if (isTaken && !player.carries(item) && weight > player.freeCapacity()) throw Refusal("It is too heavy for you.");
}

Ref<Item> Belongings::take(Player& player, const Place& from, int count) {
  const Ref<Item> item = from.item;
  if (item->isStackable() && count < item->count()) {
    item->setCount(item->count() - count);
    changed(player, from);
    return new Item(game_.land().types().thingType(item->id()), count);
  }
  if (from.container) {
    // Read before remove(), after which the item has no number left to tell the clients.
    const std::uint8_t slot = slotOf(*from.container, item);
    from.container->remove(*item);
    tellOpen(*from.container, [&](std::uint8_t number) { return event::RemoveItem{number, slot}; });
  } else if (from.slot != InventorySlot::Other) {
    player.worn[static_cast<std::size_t>(from.slot)] = nullptr;
    player.send(event::InventoryChange{from.slot, {}});
  } else {
    game_.removeItem(from.square, *item);
  }
  return item;
}

void Belongings::put(Player& player, const Place& to, const Ref<Item>& item) {
  // Fills the stack first: with room for 5 of 10 pieces, 5 go there and the other 5 are laid down
  // below as an item of their own.
  if (const int more = std::min(roomOnStack(to.item.get(), *item), item->count()); more > 0) {
    to.item->setCount(to.item->count() + more);
    changed(player, to);
    if (more == item->count()) return;
    item->setCount(item->count() - more);
  }
  if (to.container) {
    to.container->add(item);
    const auto slot = static_cast<std::uint8_t>(to.container->contents().size() - 1);
    tellOpen(*to.container, [&](std::uint8_t number) { return event::AddItem{number, slot, item->data()}; });
  } else if (to.slot != InventorySlot::Other) {
    player.worn[static_cast<std::size_t>(to.slot)] = item;
    player.send(event::InventoryChange{to.slot, item->data()});
  } else {
    game_.addItem(to.square, item);
  }
}

void Belongings::changed(Player& player, const Place& place) {
  if (place.container) {
    const std::uint8_t slot = slotOf(*place.container, place.item);
    tellOpen(*place.container, [&](std::uint8_t number) {
      return event::ContainerUpdateItem{number, slot, place.item->data()};
    });
  } else if (place.slot != InventorySlot::Other) {
    player.send(event::InventoryChange{place.slot, place.item->data()});
  } else {
    game_.itemChanged(place.square, *place.item);
  }
}

void Belongings::on(Player& player, const request::Move& move) {
  if (move.thing.itemId == 0) throw Refusal("That does not let itself be moved.");
  const Place from = find(player, move.thing), to = destination(player, move.toPos);
  const Item& item = *from.item;
  if (item.has(NotMoveable)) throw Refusal("You cannot move this.");
  // An item dropped on itself stays put. For a bag it is to.container that shows this, as
  // destination() has already gone inside it.
  if (to.item == from.item || to.container == from.item || (move.toPos.isOnMap() && from.square == to.square)) return;
  // A count of 0 from the client becomes 1, and 200 of a stack of 50 becomes 50.
  const int count = item.isStackable() ? std::clamp<int>(move.count, 1, item.count()) : 1;
  checkRoom(player, item, count, from, to);
  // The target keeps the container and stack themselves, not numbers within the container, so it
  // still fits after take() has moved the contents up.
  put(player, to, take(player, from, count));
  player.sendCarried();
  // A bag that moved may now be out of reach for anyone who has it open, not just for the mover.
  for (const Ref<Player>& other : game_.players()) closeWhatIsFar(*other);
}

}  // namespace qn::practice
