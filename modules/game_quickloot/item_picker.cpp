/*
 * Runs a crosshair mode in which the next mouse release picks an item. start() gives the mouse to
 * a temporary widget, whose release handler ends the mode, works out what lies under the pointer
 * and hands it to the caller. end() undoes cursor, grab and widget together, and does no harm when
 * no pick is running, as start() itself relies on.
 */
#include "modules/game_quickloot/item_picker.h"

#include "engine/game/tile.h"
#include "engine/toolkit/input_router.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_quickloot {
namespace {

ItemPicker::Choice choiceAt(Point point) {
  const auto* screen = loaded<GameInterface>();
  Widget* clicked = screen ? InputRouter::widgetAt(screen->rootPanel(), point) : nullptr;
  // A virtual slot is no map either, so it falls through to a choice that is not made.
  if (const auto* slot = dynamic_cast<ItemView*>(clicked); slot && !slot->isVirtual()) return {true, slot->item()};
  const auto* map = dynamic_cast<game_interface::GameMap*>(clicked);
  const Tile* tile = map ? map->tileAt(point) : nullptr;
  return {tile != nullptr, tile ? dynamic_cast<Item*>(tile->topMoveThing()) : nullptr};
}

}  // namespace

bool ItemPicker::start(Object* owner, std::function<void(const Choice&)> chosen) {
  if (InputRouter::the().mouseGrabber()) return false;
  end();
  mouseGrabberWidget_ = Widget::createNeeded("UIWidget");
  connect(owner, mouseGrabberWidget_->mouseReleased, [this, chosen](Point point, MouseButton button) {
    // The grab is released before the callback runs, because start() refuses while the mouse is
    // held and the callback may want to pick again.
    end();
    chosen(button == MouseButton::Left ? choiceAt(point) : Choice());
    return true;
  });
  InputRouter::the().grabMouse(*mouseGrabberWidget_);
  cursor_.show("cross", "target");
  return true;
}

void ItemPicker::end() {
  cursor_.restore();
  // The member is emptied first, so a nested end() finds nothing to release twice.
  if (const Ref<Widget> grabber = std::exchange(mouseGrabberWidget_, nullptr)) {
    InputRouter::the().releaseMouse(*grabber);
    grabber->destroy();
  }
}

}  // namespace qn::game_quickloot
