#include "modules/game_imbuing/new_design/item_pick.h"

#include "engine/base/translate.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/imbuing.h"
#include "engine/toolkit/input_router.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/item_gestures.h"

namespace qn::game_imbuing {
namespace {

const Item* itemAt(Point point) {
  const auto* screen = loaded<GameInterface>();
  Widget* clicked = screen ? InputRouter::widgetAt(screen->rootPanel(), point) : nullptr;
  if (const auto* map = dynamic_cast<game_interface::GameMap*>(clicked)) {
    const Tile* tile = map->tileAt(point);
    return tile ? dynamic_cast<const Item*>(tile->topMoveThing()) : nullptr;
  }
  return clicked && game_interface::isSlotOfGame(*clicked) ? static_cast<ItemView*>(clicked)->item() : nullptr;
}

bool isAnyButtonHeld() {
  using enum MouseButton;
  return std::ranges::any_of(std::array{Left, Right, Middle},
                             [](MouseButton button) { return Window::the().isButtonPressed(button); });
}

}  // namespace

void ItemPick::selectItem() {
  if (isPicking()) return;
  shutdown();
  pickItem_ = Widget::createNeeded("ImbuingItemPick", &root());
  connect(pickItem_.get(), pickItem_->mouseReleased, [this](Point point, MouseButton button) {
    onRelease(point, button);
    return true;
  });
  // Moves go on to what is below, so that the map marks the square.
  connect(pickItem_.get(), pickItem_->mouseMoved, [] { return false; });
  const auto giveUp = [this] {
    shutdown();
    design_.show();
  };
  if (isAnyButtonHeld() || !crosshair_.show(*pickItem_, giveUp)) giveUp();
}

void ItemPick::onRelease(Point point, MouseButton button) {
  shutdown();
  const Item* item = button == MouseButton::Left ? itemAt(point) : nullptr;
  if (item && item->has(ThingAttribute::Pickupable)) {
    const ThingRef picked = item->reference();
    design_.sendAndWait(request::SelectImbuementItem{picked.itemId, picked.pos, picked.stackPos});
    return;
  }
  design_.showMessage(tr("Sorry, not possible."));
}

void ItemPick::shutdown() {
  crosshair_.hide();
  if (const Ref<Widget> grabber = std::exchange(pickItem_, nullptr)) grabber->destroy();
}

}  // namespace qn::game_imbuing
