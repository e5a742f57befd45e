/*
 * Ties ten equipment slots to their widgets once, in the constructor, and redraws them from the
 * local player's inventory whenever it is told to. Each redraw decides between the worn item, a
 * mirrored weapon and the picture of an empty slot. The entries hold bare pointers into the view,
 * so the view must outlive the calls made here.
 */
#include "modules/game_inventory/equipment_slots.h"

#include "engine/game/session.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/item_worth.h"
#include "modules/gamelib/players.h"

namespace qn::game_inventory {
namespace {

using enum InventorySlot;

constexpr std::pair<InventorySlot, const char*> kPanels[] = {
    {Head, "helmet"}, {Neck, "amulet"}, {Back, "backpack"}, {Body, "armor"},  {Right, "shield"},
    {Left, "sword"},  {Leg, "legs"},    {Feet, "boots"},    {Finger, "ring"}, {Ammo, "tools"},
};

Item* mirroredWeapon(const LocalPlayer& player) {
  const bool isMonk =
      session().hasFeature(Feature::GameVocationMonk) && baseVocation(player.vocation()) == Vocation::Monk;
  // Null as well when the left hand is empty, so the right slot then looks like any other empty
  // one.
  return isMonk && !player.inventoryItem(Right) ? player.inventoryItem(Left) : nullptr;
}

}  // namespace

EquipmentSlots::EquipmentSlots(Object* owner, Widget& view) {
  for (const auto& [slot, id] : kPanels) {
    Widget& panel = view.find(id);
    auto& item = panel.find<ItemView>("item");
    item.setSlotPosition(Position::ofSlot(slot));
    // The picture for the empty slot lies inside the panel and bears the same id as the panel.
    slots_.push_back({slot, &panel, &item, &panel.find(id)});
    // The mirrored weapon is only a picture: a drop on it goes to the free hand.
    connect(owner, panel.dropped, [&item](Widget&, Widget& dragged, Point) {
      // The view is disabled only while it shows the mirror image; in other cases this handler
      // returns false and leaves the drop alone.
      auto* screen = loaded<GameInterface>();
      return screen && !item.isEnabled() && screen->dropOn(item, dragged);
    });
  }
}

void EquipmentSlots::show(InventorySlot changed) {
  for (const Slot& slot : slots_)
    if (slot.slot == changed || (slot.slot == Right && changed == Left)) show(slot);
}

void EquipmentSlots::showAll() {
  for (const Slot& slot : slots_) show(slot);
}

void EquipmentSlots::show(const Slot& slot) {
  const LocalPlayer* player = session().localPlayer();
  Item* worn = player ? player->inventoryItem(slot.slot) : nullptr;
  Item* mirrored = player && slot.slot == Right ? mirroredWeapon(*player) : nullptr;
  ItemView& view = *slot.view;
  view.setItem(worn ? worn : mirrored);
  view.setMirrored(mirrored);
  view.setEnabled(!mirrored);
  view.setDraggable(!mirrored);
  slot.emptyPicture->setEnabled(!view.item());

  // Expiry and tier depend on the worn item alone, so a mirrored weapon shows neither.
  const bool showsExpiry = worn && options().showExpiryInInvetory;
  view.setDurationShown(showsExpiry && session().hasFeature(Feature::GameThingClock));
  view.setChargesShown(showsExpiry && session().hasFeature(Feature::GameThingCounter));
  showTier(view, worn ? worn->tier() : 0);
}

void EquipmentSlots::setFramed(bool on) {
  for (const Slot& slot : slots_) slot.panel->setOn(on);
}

}  // namespace qn::game_inventory
