/*
 * Carries out what players ask to do with items. A request is first turned into a Place by find(),
 * findCarried() or destination(), which throw a Refusal when it cannot be; then take(), put() and
 * become() change the items and tell those who see them. A Place with a container means inside it,
 * one with a slot means worn, and otherwise its square counts. Open windows are kept in
 * player.open by number, and closeWhatIsFar() has to follow each move of a player or item, so that
 * none stays open out of reach.
 */
#include "world/belongings.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/game/step.h"

namespace qn::practice {
namespace {

using enum ThingAttribute;

/// Using one turns it into the other, and back.
constexpr std::pair<std::uint16_t, std::uint16_t> kSwitched[] = {
    {1629, 1630}, {1632, 1633}, {5116, 5117}, {5125, 5126}, {1642, 1643},  // doors and gates: closed, open
    {2920, 2921}, {2914, 2915},                                            // lights: out, lit
};
// Stands in no pair of kSwitched, so using it cannot open it.
constexpr std::uint16_t kLockedDoor = 5007;

/// Each turns into the next one, the last into the first.
const std::vector<std::uint16_t> kTurned[] = {{2330, 2331, 2332, 2333}, {2334, 2335}};

constexpr int kThrowX = 7, kThrowY = 5;  // squares
// The numbers of windows go from 0 to 15.
constexpr std::size_t kMostOpen = 16;    // windows of containers
constexpr int kDeepest = 8;              // containers in each other
// Weights are whole hundredths of an ounce: 1550 is shown as 15.50.
constexpr int kHundredths = 100;

bool isNear(const Position& a, const Position& b) { return a.z == b.z && stepsBetween(a, b) <= 1; }

// Goes by the first letter, in lower case only; an empty name gets "a ".
std::string withArticle(const std::string& name) {
  const bool startsWithVowel = !name.empty() && std::string_view("aeiou").find(name[0]) != std::string_view::npos;
  return (startsWithVowel ? "an " : "a ") + name;
}

// Nearness decides only about the weight; description and writing are told from afar too. Five
// coins become "5 pieces of" their name, a single one gets an article.
std::string describe(const Item& item, bool isClose) {
  std::string text =
      "You see " +
      (item.isStackable() && item.count() > 1 ? fmt::format("{} pieces of {}", item.count(), item.type().name())
                                              : withArticle(item.type().name())) +
      ".";
  if (isClose && item.has(Pickupable))
    text += fmt::format("\nWeight: {:.2f} oz.", static_cast<double>(item.weight()) / kHundredths);
  if (!item.type().description().empty()) text += "\n" + item.type().description();
  if (!item.text.empty()) text += "\nYou read: " + item.text;
  return text;
}

bool fits(const Item& item, InventorySlot slot) {
  // Hands hold anything.
  return slot == InventorySlot::Left || slot == InventorySlot::Right ||
         item.type().equipment().clothSlot == static_cast<std::uint8_t>(slot);
}

// How many more of the item the stack can take; 0 means that they do not join at all. A stack is
// no target for itself, or moving it would count its pieces twice.
int roomOnStack(const Item* stack, const Item& item) {
  return stack && stack != &item && stack->isStackable() && stack->id() == item.id() ? Item::kFullStack - stack->count()
                                                                                     : 0;
}

}  // namespace

Belongings::Belongings(Game& game) : game_(game) {
  // The handler keeps this object's address, so the object must live as long as the game may call
  // it.
  game_.onPlayerMoved = [this](Player& player) { closeWhatIsFar(player); };
}

// Finding things

Belongings::Place Belongings::find(Player& player, const ThingRef& wanted) const {
  const Position& at = wanted.pos;
  Place place{.square = at};
  if (at.isOnMap()) {
    if (!isNear(player.position(), at)) throw Refusal("You are too far away.");
    const Land::Square* square = game_.reach(at);
    if (square) {
      // The client may count from before a change: then it means the topmost of its kind.
      if (wanted.stackPos < square->size()) place.item = (*square)[wanted.stackPos];
      // An index from the client is trusted only if the id fits as well; otherwise the search goes
      // from the top down.
      if (!place.item || place.item->id() != wanted.itemId) {
        const auto top =
            std::find_if(square->rbegin(), square->rend(), [&](auto& item) { return item->id() == wanted.itemId; });
        place.item = top == square->rend() ? nullptr : *top;
      }
    }
  } else if (at.isInContainer()) {
    const auto open = player.open.find(at.container());
    if (open != player.open.end()) {
      // For a place in a container, at.z is the index within it and not a floor.
      place.container = open->second;
      if (at.z < open->second->contents().size()) place.item = open->second->contents()[at.z];
    }
  } else if (at.y > 0 && at.y < Player::kSlots) {
    place.slot = static_cast<InventorySlot>(at.y);
    place.item = player.worn[at.y];
  } else {
    // The place names no slot, so anything carried with this id will do.
    return findCarried(player, wanted.itemId);
  }
  // Also catches an empty slot, a closed window and an index past the end. Without the comparison
  // of ids, a late request could act on a different thing than the one the player saw.
  if (!place.item || place.item->id() != wanted.itemId) throw Refusal("That is not possible.");
  return place;
}

Belongings::Place Belongings::findCarried(Player& player, std::uint16_t itemId) const {
  // Takes itself as an argument, since a lambda has no name by which to call itself. It goes deep
  // first: of a bag with a rope in it and a rope beside it, the one in the bag is found if the bag
  // comes first.
  const auto inside = [&](const auto& self, const Ref<Item>& container) -> Place {
    for (const Ref<Item>& item : container->contents()) {
      if (item->id() == itemId) return {.container = container, .item = item};
      if (Place found = self(self, item); found.item) return found;
    }
    return {};
  };
  // What is worn or held comes before the same thing inside a container.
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
    // Reach alone is not enough: a wall between the player and the square stops the throw.
    if (!game_.land().canHoldItems(at) || !game_.land().isSightClear(from, at))
      throw Refusal("You cannot throw there.");
    const Land::Square& square = *game_.reach(at);
    // The topmost thing below the creatures is kept as the target, so that put() can join a stack
    // that lies there.
    const std::size_t top = Land::belowCreatures(square);
    if (top > 0) place.item = square[top - 1];
    if (place.item->isContainer()) place.item = nullptr;  // things lie on a chest, not in it
    return place;
  }
  if (at.isInContainer()) {
    const auto open = player.open.find(at.container());
    if (open == player.open.end()) throw Refusal("That is not possible.");
    place.container = open->second;
    // An index past the end is allowed here, unlike in find(): the item then has no target to join
    // and goes to the end.
    if (at.z < open->second->contents().size()) place.item = open->second->contents()[at.z];
  } else {
    // Unlike find(), this does not take slot 0 to mean "anywhere", as a thing needs a definite
    // place to go.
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
  // What lands on the ground needs neither a free slot nor strength, so the rest is skipped.
  const bool isThrown = !to.container && to.slot == InventorySlot::Other;
  if (isThrown) return;
  if (!item.has(Pickupable)) throw Refusal("You cannot take this.");
  // Only a full fit counts: of 50 coins on a stack with room for 40, ten are left over, and these
  // need a place of their own.
  const bool fitsOnStack = roomOnStack(to.item.get(), item) >= count;
  if (to.container) {
    // A bag inside its own contents would make a ring, and the loops over holder() would never
    // end.
    if (item.holds(*to.container)) throw Refusal("It cannot lie in itself.");
    // A whole item frees its place before it takes the new one, so a full container is no
    // hindrance. A part split from a stack does need one more place.
    const bool staysInside = from.container == to.container && (!item.isStackable() || count == item.count());
    if (!fitsOnStack && !staysInside && to.container->contents().size() >= to.container->capacity())
      throw Refusal("There is not enough room.");
    // Adds the levels within the item to those around the target: a thing of depth 1 put into a
    // bag in a backpack makes 3.
    int depth = item.depth();
    for (const Item* each = to.container.get(); each; each = each->holder()) ++depth;
    if (depth > kDeepest) throw Refusal("There is not enough room.");
  } else if (!fits(item, to.slot)) {
    throw Refusal("You cannot wear it there.");
  } else if (to.item && !fitsOnStack) {
    // Things are not exchanged: a used slot takes more only when all of it fits on the stack.
    // put() relies on this, as it overwrites what is worn.
    throw Refusal("There is something already.");
  }
  // The container is there to be looked at: with neither slot nor container, the method has
  // already returned.
  const bool isTaken = to.slot != InventorySlot::Other || player.carries(*to.container);
  const std::int64_t weight = item.isStackable() ? std::int64_t{item.type().record().weight} * count : item.weight();
  // What the player carries already counts in his load, so moving it about is free even when he
  // can bear nothing more.
  if (isTaken && !player.carries(item) && weight > player.freeCapacity()) throw Refusal("It is too heavy for you.");
}

// Takes the item, or part of a stack, from its place and tells who sees it. Of 100 pieces with 30
// wanted, the old item stays with 70 and a new one gets 30.
Ref<Item> Belongings::take(Player& player, const Place& from, int count) {
  const Ref<Item> item = from.item;
  if (item->isStackable() && count < item->count()) {
    item->setCount(item->count() - count);
    changed(player, from);
    return new Item(game_.land().types().thingType(item->id()), count);
  }
  if (from.container) {
    const auto& all = from.container->contents();
    // The index is looked up before the removal, as clients know the item only by its place in the
    // window.
    const auto slot = static_cast<std::uint8_t>(std::ranges::find(all, item) - all.begin());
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

// Expects that checkRoom() has agreed. Fills up the stack at the target first and puts down the
// rest as an item of its own: with room for 40, 50 pieces become 40 and 10.
void Belongings::put(Player& player, const Place& to, const Ref<Item>& item) {
  if (const int more = std::min(roomOnStack(to.item.get(), *item), item->count()); more > 0) {
    to.item->setCount(to.item->count() + more);
    changed(player, to);
    // The pieces have all joined the stack, so the moved item itself is no longer needed.
    if (more == item->count()) return;
    item->setCount(item->count() - more);
  }
  if (to.container) {
    to.container->add(item);
    // Names the last place in the container, so add() must append.
    const auto slot = static_cast<std::uint8_t>(to.container->contents().size() - 1);
    tellOpen(*to.container, [&](std::uint8_t number) { return event::AddItem{number, slot, item->data()}; });
  } else if (to.slot != InventorySlot::Other) {
    player.worn[static_cast<std::size_t>(to.slot)] = item;
    player.send(event::InventoryChange{to.slot, item->data()});
  } else {
    game_.addItem(to.square, item);
  }
}

// Tells those who see the place that its item has changed. The item must still be there, since its
// index is looked up anew.
void Belongings::changed(Player& player, const Place& place) {
  if (place.container) {
    const auto& all = place.container->contents();
    const auto slot = static_cast<std::uint8_t>(std::ranges::find(all, place.item) - all.begin());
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
  // An id of 0 names no item, so there is nothing to look for.
  if (move.thing.itemId == 0) throw Refusal("That does not let itself be moved.");
  const Place from = find(player, move.thing), to = destination(player, move.toPos);
  const Item& item = *from.item;
  if (item.has(NotMoveable)) throw Refusal("You cannot move this.");
  // Dropped where it already is, on itself or into itself: nothing happens, and no refusal is
  // sent.
  if (to.item == from.item || to.container == from.item || (move.toPos.isOnMap() && from.square == to.square)) return;
  // A count of 0 becomes 1 and one too large the whole stack, so what follows can rely on 1 to
  // item.count().
  const int count = item.isStackable() ? std::clamp<int>(move.count, 1, item.count()) : 1;
  checkRoom(player, item, count, from, to);
  // Everything that can be refused has been checked before this; a refusal between take() and
  // put() would lose the item.
  put(player, to, take(player, from, count));
  player.sendCarried();
  // Others may have the moved bag open as well, or one that lies in it, so each player is checked.
  for (const Ref<Player>& other : game_.players()) closeWhatIsFar(*other);
}

// Looking and using

void Belongings::on(Player& player, const request::Look& look) {
  const Position& at = look.thing.pos;
  if (look.thing.creatureId) {
    const Creature* creature = game_.creature(look.thing.creatureId);
    // No answer at all for a creature that is gone or out of sight.
    if (!creature || !sees(player.position(), creature->position())) return;
    return player.tell(MessageMode::Look, "You see " + (creature == &player ? "yourself" : creature->data.name) + ".");
  }
  if (!at.isOnMap() || isNear(player.position(), at))
    return player.tell(MessageMode::Look, describe(*find(player, look.thing).item, true));
  const Land::Square* square = sees(player.position(), at) ? game_.land().square(at) : nullptr;
  if (!square) return;
  // From afar the topmost thing with this id is described, without regard to the position in the
  // stack that the client gave.
  for (auto item = square->rbegin(); item != square->rend(); ++item)
    if ((*item)->id() == look.thing.itemId) return player.tell(MessageMode::Look, describe(**item, false));
}

// The parameter hides the method of the same name, hence this->.
void Belongings::on(Player& player, const request::Use& use) { this->use(player, find(player, use.thing)); }

void Belongings::on(Player& player, const request::UseInventoryItem& use) {
  this->use(player, findCarried(player, use.itemId));
}

// The first use that fits wins: a passage on the square, a container, a switch to the other form,
// then reading. Each ends the method, and what has no use is refused.
void Belongings::use(Player& player, const Place& place) {
  const Item& item = *place.item;
  const bool isOnMap = !place.container && place.slot == InventorySlot::Other;
  if (isOnMap)
    if (const auto way = game_.land().passage(place.square, true)) return game_.move(player, *way);
  // Without a number, open() picks the window.
  if (item.isContainer()) return open(player, place.item, {});
  for (const auto& [one, other] : kSwitched) {
    // Must return at once: the item has its new id now, and going on could compare that with
    // further pairs.
    if (item.id() == one && become(player, place, other)) return;
    if (item.id() != other) continue;
    // An open door does not close on somebody; the same holds for the other things that switch on
    // the map.
    if (isOnMap && game_.creatureAt(place.square)) throw Refusal("Somebody stands in the way.");
    if (become(player, place, one)) return;
  }
  if (item.id() == kLockedDoor) throw Refusal("It is locked.");
  if (!item.text.empty()) return player.tell(MessageMode::Look, describe(item, true));
  throw Refusal("You cannot use this.");
}

void Belongings::on(Player& player, const request::Rotate& rotate) {
  const Place place = find(player, rotate.item);
  for (const auto& turned : kTurned) {
    const auto now = std::ranges::find(turned, place.item->id());
    if (now == turned.end()) continue;
    // Past the end it begins again: 2333 turns into 2330.
    become(player, place, now + 1 == turned.end() ? turned.front() : now[1]);
    return;
  }
  throw Refusal("You cannot turn this.");
}

// Gives the item another type but keeps the object, so it stays where it is. An unknown id changes
// nothing and returns false, on which use() goes on looking.
bool Belongings::become(Player& player, const Place& place, std::uint16_t id) {
  const Ref<ThingType> type = game_.land().types().thingType(id);
  if (!type) return false;
  place.item->become(type);
  changed(player, place);
  return true;
}

// Open containers

void Belongings::on(Player& player, const request::OpenContainer& open) {
  const Place place = find(player, open.item);
  if (!place.item->isContainer()) throw Refusal("That cannot be opened.");
  this->open(player, place.item, open.container);
}

// Shows a container in the window with the given number, in place of what was there. Without a
// number it uses the window that already shows this container, or else the lowest free one: with 0
// and 2 in use, that is 1.
void Belongings::open(Player& player, const Ref<Item>& container, std::optional<std::uint8_t> number) {
  if (!number)
    for (const auto& [used, item] : player.open)
      if (item == container) number = used;
  if (!number) {
    number = 0;
    while (player.open.contains(*number)) ++*number;
  }
  // Holds for a number from the client too, so no larger one ever gets into player.open.
  if (*number >= kMostOpen) throw Refusal("You have opened too many things.");
  player.open[*number] = container;
  event::ContainerOpen open{.container = *number,
                            .item = container->data(),
                            .name = container->type().name(),
                            .capacity = static_cast<std::uint8_t>(container->capacity()),
                            .size = static_cast<std::uint16_t>(container->contents().size()),
                            .hasParent = container->holder() != nullptr,
                            .unlocked = true};
  for (const Ref<Item>& item : container->contents()) open.items.push_back(item->data());
  player.send(open);
}

void Belongings::on(Player& player, const request::CloseContainer& close) {
  // Answers only if the window was open, so closing it twice sends one message.
  if (player.open.erase(close.container) > 0) player.send(event::ContainerClose{close.container});
}

void Belongings::on(Player& player, const request::OpenParentContainer& open) {
  const auto found = player.open.find(open.container);
  if (found == player.open.end() || !found->second->holder()) return;
  // Keeps the window's number, so the outer container takes the place of the inner one.
  this->open(player, found->second->holder(), open.container);
}

// The message is made anew for each window, since players may have the same container open under
// different numbers.
template <class Message>
void Belongings::tellOpen(const Item& container, Message&& message) const {
  for (const Ref<Player>& player : game_.players())
    for (const auto& [number, item] : player->open)
      if (item == &container) player->send(message(number));
}

bool Belongings::isInReach(const Player& player, const Item& item) const {
  if (player.carries(item)) return true;
  // Only the outermost container lies on a square; what is inside it is as near as that one. If
  // another player wears it, it is on no square and so out of reach.
  const Item* outermost = &item;
  while (outermost->holder()) outermost = outermost->holder();
  const Position& at = player.position();
  for (int y = at.y - 1; y <= at.y + 1; ++y)
    for (int x = at.x - 1; x <= at.x + 1; ++x) {
      const Land::Square* square =
          game_.land().square({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), at.z});
      // Compares addresses, not ids, as a similar bag next to the player does not count.
      if (square && std::ranges::find(*square, outermost, &Ref<Item>::get) != square->end()) return true;
    }
  return false;
}

void Belongings::closeWhatIsFar(Player& player) const {
  for (auto open = player.open.begin(); open != player.open.end();) {
    // Number and answer are taken before erase(), after which the entry can no longer be read;
    // erase() itself gives the next one to go on with.
    const std::uint8_t number = open->first;
    const bool isFar = !isInReach(player, *open->second);
    open = isFar ? player.open.erase(open) : std::next(open);
    if (isFar) player.send(event::ContainerClose{number});
  }
}

}  // namespace qn::practice
