// The dialog for an object, and its choice by crosshair.

#include "engine/base/translation_marker.h"
#include "engine/game/tile.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/view/item_view.h"
#include "modules/game_actionbar/offered_uses.h"
#include "modules/game_actionbar/slot_editor.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_actionbar {
namespace {

// Ids up to and including 100 can be shown in the dialog but leave Ok and Apply disabled; 101 is
// the first that can be assigned.
constexpr int kHighestUnusableId = 100;

}  // namespace

// A real item brings its own tier, so nothing is taken over from the slot's present action. A
// subType of -1 means that the kind of fluid does not matter.
void SlotEditor::assignItem(Place place, const Item& item) {
  assignItem(place, item.id(), item.tier(), item.has(ThingAttribute::FluidContainer) ? item.subType() : -1);
}

// Without givenTier the caller knows only the id; tier and subType then come from the slot if it
// already holds this item.
void SlotEditor::assignItem(Place place, std::uint16_t itemId, std::optional<int> givenTier, int subType) {
  const Ref<Item> item = Item::create(itemId);
  if (!item || !mayChange(place.slot)) return;
  const ThingType& type = item->thingType();
  const Action before = actionAt(place);
  const bool isSame = before.itemId == itemId;
  if (isSame && !givenTier) subType = before.subType;
  // An item stored with tier 3 and opened again without a tier keeps 3, while a different item
  // starts at 0. A given tier counts only for items with a classification, else it becomes 0.
  const int tier = !givenTier ? (isSame ? before.tier : 0) : type.equipment().classification > 0 ? *givenTier : 0;

  Widget& dialog = openDialog("object", titleOf(N_("Assign Object to Action Button %s"), place));
  auto& view = dialog.find<ItemView>("item");
  view.setItem(item.get());
  showTier(view, tier, false);
  connect(&dialog, dialog.find("selectObject").clicked, [this, &dialog, place] {
    dialog.destroy();
    assignItemEvent(place);
  });

  const std::vector<UseType> offered = offeredUses(type, session().hasFeature(Feature::GameEnterGameShowAppearance));
  // The stored use is passed on only for the same item; what was chosen for another says nothing
  // about this one.
  const UseType first = preselectedUse(type, offered, isSame ? before.type : UseType::None);
  // The handler passed to connectButtons holds the group too, so the selection can still be read
  // after this method has returned.
  const auto uses = make<RadioGroup>();
  for (const UseType use : kItemUses) {
    Widget& box = dialog.find(useTypeName(use));
    // Unsuitable uses stay visible but disabled. When none is offered, first is None, no box is
    // selected and Ok is disabled below.
    box.setEnabled(std::ranges::count(offered, use) > 0);
    uses->addWidget(box);
    if (use == first) uses->selectWidget(&box);
  }
  for (const char* id : {"buttonOk", "buttonApply"})
    dialog.find(id).setEnabled(itemId > kHighestUnusableId && !offered.empty());
  connectButtons(dialog, place, [uses, itemId, tier, subType] {
    const Widget* box = uses->selectedWidget();
    return box ? Action::ofItem(itemUseOf(box->id()), itemId, tier, false, subType) : Action();
  });
}

void SlotEditor::assignItemEvent(Place place) {
  // Checked before the crosshair appears and again in assignItem, since the slot may become
  // unchangeable in between.
  if (!mayChange(place.slot)) return;
  picker_.start([this, place](const ItemPicker::Pick& pick) {
    // The top thing of a tile need not be an item; the cast then gives null, which is handled like
    // an item that cannot be picked up. The failure is reported only for a pick on the screen.
    const Item* item = pick.tile ? dynamic_cast<Item*>(pick.tile->topUseThing()) : pick.item;
    if (item && item->has(ThingAttribute::Pickupable))
      assignItem(place, *item);
    else if (auto* messages = loaded<TextMessages>(); messages && pick.isOnScreen)
      messages->displayFailure(tr("Invalid object"));
  });
}

}  // namespace qn::game_actionbar
