/*
 * Turns the wish to use, aim or equip an item of some kind into requests to the server. Where the
 * server can find the item itself, the request carries only its id and subtype; otherwise find
 * looks it up among what the client knows and tells the player when it is not there. The variants
 * for a target, the player or the pointer settle on a thing and then go through useOn, or fall
 * back to aim. equip follows a path of its own, with moves as the second choice.
 */
#include "modules/game_interface/item_uses.h"

#include "engine/game/known_messages.h"
#include "engine/game/world.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/input_router.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/players.h"

namespace qn {

using namespace game_interface;

namespace {

constexpr int kFullStack = 100;

/// Two-handed weapons name none.
InventorySlot slotOf(const ThingType& type) {
  const auto own = static_cast<InventorySlot>(type.equipment().clothSlot);
  return own == InventorySlot::Other ? InventorySlot::Left : own;
}

/// On the character's floor.
const Thing* thingUnderPointer(bool reachesOut) {
  const auto* screen = loaded<GameInterface>();
  const LocalPlayer* player = session().localPlayer();
  const Point pointer = InputRouter::the().pointer();
  if (!screen || !player || !screen->mapPanel().isHovered()) return nullptr;
  const Creature* creature = reachesOut ? screen->mapPanel().creatureAt(pointer) : nullptr;
  // A creature on another floor does not count; the search goes on with the square projected to
  // the player's floor.
  if (creature && creature->position().z == player->position().z) return creature;
  const std::optional<Position> seen = screen->mapPanel().positionAt(pointer);
  const Tile* tile = seen ? World::the().tile(projectedToFloor(*seen, player->position().z)) : nullptr;
  // Items that work on something else need a target of their own kind, and only for them are
  // creatures considered above.
  return !tile ? nullptr : reachesOut ? tile->topMultiUseThing() : tile->topUseThing();
}

}  // namespace

bool WantedItem::serverFinds() const { return !isLocated && gameKnows<request::UseInventoryItem>(); }

Item* WantedItem::find() const {
  // A null result has already been explained to the player, so callers simply do nothing.
  Item* found = session().findPlayerItem(id, subType);
  auto* messages = found ? nullptr : loaded<TextMessages>();
  if (messages) messages->displayFailure(tr("It must be worn, or lie in an open container."));
  return found;
}

void WantedItem::use() const {
  if (serverFinds())
    session().send(request::UseInventoryItem{id, subType});
  else if (const Item* found = find())
    session().send(request::Use{found->reference()});
}

void WantedItem::useOn(const Thing& target) const {
  if (serverFinds())
    session().send(request::UseInventoryItemWith{id, target.reference(), subType});
  else if (const Item* found = find())
    session().send(request::UseWith{found->reference(), target.reference(), subType});
}

void WantedItem::useOnSelf() const {
  if (const LocalPlayer* player = session().localPlayer()) useOn(*player);
}

void WantedItem::aim() const {
  auto* screen = loaded<GameInterface>();
  // If the server does the searching, a new item with just the id is enough to aim with.
  const Ref<Item> aimed = serverFinds() ? Item::create(id) : Ref<Item>(find());
  if (screen && aimed) screen->startUseWith(*aimed);
}

/// What the crosshair was for is done.
static void endAimingWith(std::uint16_t id) {
  auto* screen = loaded<GameInterface>();
  // Only aiming with the same kind of item ends; a crosshair for another one stays.
  if (screen && screen->isAiming() && screen->aimedItem()->id() == id) screen->endAiming();
}

void WantedItem::useOnTarget() const {
  if (const Creature* target = session().attackedCreature()) {
    endAimingWith(id);
    // A target without a tile gets no request, and the player is not made to aim instead.
    if (target->tile()) useOn(*target);
  } else {
    aim();
  }
}

bool WantedItem::useAtPointer() const {
  const ThingType* type = ThingTypes::the().thingType(id);
  // The type may be unknown, and then the item is treated as one that does not reach out.
  const bool reachesOut = type && (type->has(ThingAttribute::MultiUse) || type->has(ThingAttribute::FluidContainer));
  const Thing* target = thingUnderPointer(reachesOut);
  if (!target) {
    aim();
    return false;
  }
  endAimingWith(id);
  useOn(*target);
  return true;
}

bool WantedItem::addTo(const Item& worn) const {
  if (worn.count() >= kFullStack) return true;
  // The worn items lie in no container and are passed over. One stack is moved for each call, the
  // first that is found in an open bag.
  for (const Item* more : carriedItems(id, subType))
    if (more->container())
      return session().send(
          request::Move{more->reference(), worn.reference().pos, static_cast<std::uint16_t>(more->count())});
  // No stack was in sight. With 40 worn and 40 counted in all, nothing is left to add; with 60
  // counted, 20 must lie in closed bags and the answer is false.
  return std::cmp_less_equal(needed(session().localPlayer()).inventoryCount(id), worn.count());
}

bool WantedItem::equip(int tier) const {
  // If this request cannot be sent, the item is moved by hand below.
  if (session().send(request::EquipItem{id, static_cast<std::uint8_t>(tier)})) return true;
  const Item* found = find();
  if (!found) return false;
  // Arrows and spears are never taken off: without them he would stop shooting.
  if (!found->container() && found->has(ThingAttribute::Stackable)) return addTo(*found);
  // An item in a container goes to its slot on the body; a worn one has no container and goes to
  // the back slot, which takes it off.
  const InventorySlot to = found->container() ? slotOf(found->thingType()) : InventorySlot::Back;
  return session().send(
      request::Move{found->reference(), Position::ofSlot(to), static_cast<std::uint16_t>(found->count())});
}

}  // namespace qn
