#include "modules/game_interface/aiming.h"

#include "engine/game/session.h"
#include "engine/protocol/messages/trade.h"
#include "engine/toolkit/input_router.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/item_gestures.h"
#include "modules/gamelib/creature_button.h"

namespace qn::game_interface {

namespace {

const Tile* tileShown(Widget& widget, Point point) {
  const auto* map = dynamic_cast<GameMap*>(&widget);
  return map ? map->tileAt(point) : nullptr;
}

/// Its picture and its bars belong to the row.
Creature* creatureListed(Widget* widget) {
  for (; widget; widget = widget->parent())
    if (const auto* button = dynamic_cast<CreatureButton*>(widget)) return button->creature();
  return nullptr;
}

}  // namespace

Aiming::Aiming(Object* owner, Widget& screen, Widget& grabber) : screen_(&screen), grabber_(&grabber) {
  connect(owner, grabber.mouseReleased, [this](Point point, MouseButton button) { return release(point, button); });
  // Moves go on to what is below, so that the map marks the square that would be hit.
  connect(owner, grabber.mouseMoved, [] { return false; });
}

bool Aiming::release(Point point, MouseButton button) {
  if (!item_) return false;
  if (Widget* clicked = InputRouter::widgetAt(*screen_, point); clicked && button == MouseButton::Left)
    purpose_ == Purpose::Use ? useOn(*clicked, point) : offerTo(*clicked, point);
  end();
  return true;
}

void Aiming::start(Item& item, Purpose purpose) {
  if (!item_ && !crosshair_.show(*grabber_)) return;
  item_ = &item;
  purpose_ = purpose;
}

void Aiming::end() {
  item_ = nullptr;
  crosshair_.hide();
}

void Aiming::useOn(Widget& clicked, Point point) const {
  if (!item_) return;
  Thing* target = creatureListed(&clicked);
  if (const Tile* tile = tileShown(clicked, point)) {
    const bool reachesOut = item_->has(ThingAttribute::MultiUse) || item_->has(ThingAttribute::FluidContainer);
    target = reachesOut ? tile->topMultiUseThing() : tile->topUseThing();
  } else if (isSlotOfGame(clicked)) {
    target = static_cast<ItemView&>(clicked).item();
  }
  if (target) session().send(request::UseWith{item_->reference(), target->reference()});
}

void Aiming::offerTo(Widget& clicked, Point point) const {
  const Tile* tile = tileShown(clicked, point);
  const Creature* partner = tile ? tile->topCreature() : creatureListed(&clicked);
  if (item_ && partner) session().send(request::OfferTrade{item_->reference(), partner->creatureId()});
}

}  // namespace qn::game_interface
