#include "modules/game_interface/aiming.h"

#include "engine/game/session.h"
#include "engine/toolkit/input_router.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_map.h"

namespace qn::game_interface {

Aiming::Aiming(Object* owner, Widget& screen, Widget& grabber) : screen_(&screen), grabber_(&grabber) {
  connect(owner, grabber.mouseReleased, [this](Point point, MouseButton button) {
    if (!item_) return false;
    if (button == MouseButton::Left) useAt(point);
    end();
    return true;
  });
}

void Aiming::start(Item& item) {
  if (!item_) {
    if (InputRouter::the().mouseGrabber()) return;
    InputRouter::the().grabMouse(*grabber_);
    cursor_.show("cross", "target");
  }
  item_ = &item;
}

void Aiming::end() {
  if (!item_) return;
  item_ = nullptr;
  cursor_.restore();
  InputRouter::the().releaseMouse(*grabber_);
}

void Aiming::useAt(Point point) {
  Widget* clicked = InputRouter::widgetAt(*screen_, point);
  Thing* target = nullptr;
  if (const auto* map = dynamic_cast<GameMap*>(clicked)) {
    const Tile* tile = map->tileAt(point);
    const bool reachesOut = item_->has(ThingAttribute::MultiUse) || item_->has(ThingAttribute::FluidContainer);
    if (tile) target = reachesOut ? tile->topMultiUseThing() : tile->topUseThing();
  } else if (const auto* view = dynamic_cast<ItemView*>(clicked)) {
    target = view->item();
  }
  if (target) session().send(request::UseWith{item_->reference(), target->reference()});
}

}  // namespace qn::game_interface
