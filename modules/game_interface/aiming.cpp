/*
 * Lets the player pick a target for a chosen item and sends the request to use it there or to
 * offer it in trade. start() keeps the item and shows the crosshair; a press then remembers its
 * target, and the release of that button acts on it and ends the aiming. The target is thus the
 * thing under the press, even if the mouse or the creature has moved since.
 */
#include "modules/game_interface/aiming.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/trade.h"
#include "engine/toolkit/input_router.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/item_gestures.h"
#include "modules/game_interface/thing_requests.h"
#include "modules/gamelib/creature_button.h"

namespace qn::game_interface {

namespace {

/// Its picture and its bars belong to the row.
Creature* creatureListed(Widget* widget) {
  // The click may land on a child of the row, so the search climbs until a row is found or the
  // parents run out.
  for (; widget; widget = widget->parent())
    if (const auto* button = dynamic_cast<CreatureButton*>(widget)) return button->creature();
  return nullptr;
}

Thing* targetIn(Widget& clicked, Point point, const Item& item, Aiming::Purpose purpose) {
  const auto* map = dynamic_cast<GameMap*>(&clicked);
  Creature* creature = map ? map->creatureAt(point) : creatureListed(&clicked);
  if (purpose == Aiming::Purpose::Trade) return creature;
  const bool reachesOut = item.has(ThingAttribute::MultiUse) || item.has(ThingAttribute::FluidContainer);
  // On the map, an item that is neither multi-use nor a fluid container passes over the creature
  // to the tile's thing. In a creature list the row stands for the creature whatever the item is.
  if (creature && (reachesOut || !map)) return creature;
  if (const Tile* tile = map ? map->tileAt(point) : nullptr) return tile->topUseThing();
  return isSlotOfGame(clicked) ? static_cast<ItemView&>(clicked).item() : nullptr;
}

}  // namespace

Aiming::Aiming(Object* owner, Widget& screen, Widget& grabber) : screen_(&screen), grabber_(&grabber) {
  connect(owner, grabber.mousePressed, [this](Point point, MouseButton button) {
    const Widget* clicked = InputRouter::widgetAt(root(), point);
    if (clicked && clicked != screen_ && !clicked->isInside(screen_)) {  // the window over the game has the click
      end();
      return false;
    }
    if (Crosshair::isOnScrollBar(point)) return false;
    pressed_ = {button, targetAt(point)};
    return true;
  });
  // A button that was down already ends what it has begun, such as a drag.
  connect(owner, grabber.mouseReleased, [this](Point point, MouseButton button) {
    return pressed_ && pressed_->button == button && release(point, button);
  });
}

Ref<Thing> Aiming::targetAt(Point point) const {
  Widget* clicked = InputRouter::widgetAt(*screen_, point);
  return item_ && clicked ? targetIn(*clicked, point, *item_, *purpose_) : nullptr;
}

bool Aiming::release(Point point, MouseButton button) {
  if (!item_) return false;
  const Ref<Thing> target = pressed_ ? pressed_->target : targetAt(point);
  // The request must go out before end(), which drops the item that hit() reads.
  if (button == MouseButton::Left && hit(target.get(), *purpose_)) InputRouter::the().changeMouseMeaning();
  end();
  return true;
}

void Aiming::start(Item& item, Purpose purpose) {
  if (InputRouter::the().isRepeatHeard()) return;  // a key still held after his click starts no second crosshair
  // The crosshair is asked for just once; a second start() while aiming merely swaps the item and
  // purpose and forgets the press.
  if (!item_ && !crosshair_.show(*grabber_, [this] { end(); })) return;
  item_ = &item;
  purpose_ = purpose;
  pressed_.reset();
}

void Aiming::end() {
  item_ = nullptr;
  pressed_.reset();
  crosshair_.hide();
}

void Aiming::hit(Widget& clicked, Point point, Purpose purpose) const {
  if (item_) hit(targetIn(clicked, point, *item_, purpose), purpose);
}

// Both things must still be in place, as either may have moved or gone since it was chosen. The
// cast below relies on targetIn() giving nothing but creatures for a trade.
bool Aiming::hit(const Thing* target, Purpose purpose) const {
  if (!target || !session().isInPlace(*target) || !session().isInPlace(*item_)) return false;
  if (purpose == Purpose::Use)
    session().send(request::UseWith{item_->reference(), target->reference()});
  else
    session().send(request::OfferTrade{item_->reference(), static_cast<const Creature*>(target)->creatureId()});
  return true;
}

}  // namespace qn::game_interface
