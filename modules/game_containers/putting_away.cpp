/*
 * Finds out where the items of an open container should go, and builds the requests to move them
 * without sending any. For each item a bag is looked up by its loot category among the worn bags
 * and what lies in them, with the backpack as the last resort. CarriedContainers has to hear of
 * every opening, since its marks decide which open containers count as the character's own.
 */
#include "modules/game_containers/putting_away.h"

#include "engine/game/session.h"
#include "engine/protocol/messages/loot.h"
#include "rules/quick_loot.h"

namespace qn::game_containers {
namespace {

/// A container of the character. The server knows them by their item's id only.
struct Bag {
  std::uint16_t id;
  Position mouth;  // the position to which items are moved to put them in
};

// None without a player, for an empty slot, or for a worn thing that is no container, such as a
// shield.
std::optional<Bag> wornBag(InventorySlot slot) {
  const LocalPlayer* player = session().localPlayer();
  const Item* item = player ? player->inventoryItem(slot) : nullptr;
  if (!item || !item->has(ThingAttribute::Container)) return {};
  return Bag{item->id(), Position::ofSlot(slot)};
}

constexpr InventorySlot kBagSlots[] = {InventorySlot::Back, InventorySlot::Ammo, InventorySlot::Right,
                                       InventorySlot::Left};

/// Whether it is one of the worn bags that is open there. What lies on the floor may be open too.
bool isWorn(const Container& open, const CarriedContainers& carried) {
  return !open.hasParent() && carried.has(open) && std::ranges::any_of(kBagSlots, [&](InventorySlot slot) {
    const auto bag = wornBag(slot);
    return bag && bag->id == open.containerItem()->id();
  });
}

// Worn bags come first, and their mouth is the slot itself. After that come the items directly
// inside an open worn bag, with their own position as the mouth. Anything deeper is not found,
// because isWorn turns down containers that have a parent.
std::optional<Bag> bagAtHand(std::uint16_t id, const CarriedContainers& carried) {
  for (InventorySlot slot : kBagSlots)
    if (const auto bag = wornBag(slot); bag && bag->id == id) return bag;
  for (const Container* open : session().containers())
    if (isWorn(*open, carried))
      for (const Ref<Item>& item : open->items())
        if (item->id() == id) return Bag{id, item->position()};
  return {};
}

std::optional<Bag> bagFor(const Item& item, const CarriedContainers& carried) {
  // The category is the outer loop, so every container chosen for the item's own category is tried
  // before one for unassigned loot. Without a report it falls through to the backpack.
  if (const auto* report = session().latest<event::QuickLootContainers>())
    for (const std::uint8_t category : {lootCategoryOf(item.thingType()), kUnassignedLoot})
      for (const event::LootContainer& chosen : report->containers)
        if (chosen.category == category)
          if (const auto bag = bagAtHand(chosen.obtainerId, carried)) return bag;
  return wornBag(InventorySlot::Back);
}

}  // namespace

void CarriedContainers::onOpen(const Container& container, const Container* previous,
                               const game_interface::ContainerRequest* request) {
  // A place inside a container is carried if that container is. Any other place is carried unless
  // it is on the map, which leaves the worn slots.
  const auto wasCarried = [&](const Position& place) {
    return place.isInContainer() ? !elsewhere_.contains(place.container()) : !place.isOnMap();
  };
  // Without a request, the container takes after the previous one, or counts as carried if there
  // is none. The answer is read before the set changes, since the previous one may have the same
  // number. Erasing matters because a number can come back for another container.
  if (request ? wasCarried(request->place) : !previous || has(*previous))
    elsewhere_.erase(container.number());
  else
    elsewhere_.insert(container.number());
}

std::optional<request::Move> moveToPutAway(const Item& item, const CarriedContainers& carried) {
  const Container* around = item.container();
  const std::optional<Bag> bag = bagFor(item, carried);
  // Both the kind and being carried must match: a backpack on the floor is still emptied into a
  // worn one of the same id.
  if (!around || !bag || (bag->id == around->containerItem()->id() && carried.has(*around))) return {};
  return request::Move{item.reference(), bag->mouth, static_cast<std::uint16_t>(item.count())};
}

std::vector<Ref<Item>> itemsToPutAway(const Container& container, const CarriedContainers& carried,
                                      bool withContainers) {
  std::vector<Ref<Item>> items;
  for (const Ref<Item>& item : container.items())
    if ((withContainers || !item->has(ThingAttribute::Container)) && moveToPutAway(*item, carried))
      items.push_back(item);
  return items;
}

}  // namespace qn::game_containers
