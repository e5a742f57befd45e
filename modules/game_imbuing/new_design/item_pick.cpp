/*
 * Starts a pick with the mouse and turns its result into a request to the server, or brings the
 * window back with or without a message.
 */
#include "modules/game_imbuing/new_design/item_pick.h"

#include "engine/base/translate.h"
#include "engine/game/tile.h"
#include "engine/protocol/messages/imbuing.h"

namespace qn::game_imbuing {

void ItemPick::selectItem() {
  // A second call leaves the running pick and its callback alone.
  if (isPicking()) return;
  if (!picker_.start([this](const ItemPicker::Pick& pick) { onPick(pick); })) design_.show();
}

void ItemPick::onPick(const ItemPicker::Pick& pick) {
  if (!pick.isOnScreen) return design_.show();
  // Over the map the topmost movable thing counts; it may be a creature, which the cast turns into
  // null and so into the refusal below.
  const Item* item = pick.tile ? dynamic_cast<const Item*>(pick.tile->topMoveThing()) : pick.item;
  // One on the action bar lies nowhere.
  if (pick.button == MouseButton::Left && item && item->position().isValid() && item->has(ThingAttribute::Pickupable)) {
    const ThingRef picked = item->reference();
    // The window stays hidden here; the server's answer brings it back.
    design_.sendAndWait(request::SelectImbuementItem{picked.itemId, picked.pos, picked.stackPos});
    return;
  }
  design_.showMessage(tr("Sorry, not possible."));
}

}  // namespace qn::game_imbuing
