/*
 * Grabs the mouse with a widget of its own and reports what lies under the pointer when a button
 * that was pressed during the pick comes up. start connects the handlers and shows the crosshair;
 * a pick or Escape runs through the same end step, which cancels first and then calls back.
 */
#include "modules/game_interface/item_picker.h"

#include "engine/toolkit/input_router.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

namespace {

ItemPicker::Pick pickAt(Point point, MouseButton button) {
  const auto* screen = loaded<GameInterface>();
  // Without a screen or a widget there the pick still has its button, but isOnScreen is false and
  // the rest stays empty.
  Widget* widget = screen ? InputRouter::widgetAt(screen->rootPanel(), point) : nullptr;
  ItemPicker::Pick pick{button, widget != nullptr};
  if (const auto* map = dynamic_cast<game_interface::GameMap*>(widget)) pick.tile = map->tileAt(point);
  if (const auto* view = dynamic_cast<ItemView*>(widget); view && !view->isVirtual()) {
    pick.isSlot = true;
    pick.item = view->item();
  }
  return pick;
}

}  // namespace

bool ItemPicker::start(std::function<void(const Pick&)> picked) {
  if (InputRouter::the().mouseGrabber()) return false;
  cancel();
  grabber_ = Widget::createNeeded("UIWidget");
  const auto end = [this, picked = std::move(picked)](const Pick& pick) {
    cancel();
    picked(pick);
  };
  pressed_.reset();
  connect(grabber_.get(), grabber_->mousePressed, [this](Point point, MouseButton button) {
    // A press on a scroll bar is not noted, so its release picks nothing and the crosshair stays.
    if (game_interface::Crosshair::isOnScrollBar(point)) return false;
    pressed_ = button;
    return true;
  });
  // A button that was down already picks nothing.
  connect(grabber_.get(), grabber_->mouseReleased, [this, end](Point point, MouseButton button) {
    const bool isPick = pressed_ == button;
    if (isPick) end(pickAt(point, button));
    return isPick;
  });
  return crosshair_.show(*grabber_, [end] { end({MouseButton::Right}); });
}

void ItemPicker::cancel() {
  if (!grabber_) return;
  crosshair_.hide();
  // The member is emptied before the widget is destroyed, so a repeated cancel returns at once.
  std::exchange(grabber_, nullptr)->destroy();
}

}  // namespace qn
