/*
 * Keeps one item widget under the root, shows it at the pointer during a drag and hides it
 * afterwards for the next.
 */
#include "engine/view/drag_icon.h"

#include "engine/toolkit/input_router.h"
#include "engine/view/item_view.h"

namespace qn {

namespace {

struct Icon {
  Weak<ItemView> view;  // the root keeps it from one drag to the next
  Ref<Slot> following;
};
// Never deleted, so no destructor runs at exit.
Icon& icon() {
  static auto* icon = new Icon;
  return *icon;
}

}  // namespace

void DragIcon::display(Item& item) {
  if (!isWanted) return;
  // Drops the previous connection, so that displaying twice leaves only one follower.
  hide();
  if (!icon().view) {
    const auto made = Widget::create<ItemView>("UIDragIcon", &root());
    if (!made) return;
    made->setVirtual(true);
    made->setCountShown(false);
    icon().view = Weak<ItemView>(made.get());
  }
  ItemView* view = icon().view.get();
  if (!view) return;
  view->setItem(&item);
  // mouseMoved tells only of the next movement, so the first position is set here.
  view->setPosition(InputRouter::the().pointer());
  view->show();
  view->raise();
  icon().following = connect(view, root().mouseMoved, [view](Point point, Point) { view->setPosition(point); });
}

void DragIcon::hide() {
  if (icon().following) icon().following->disconnect();
  icon().following = nullptr;
  if (ItemView* view = icon().view.get()) view->hide();
}

void DragIcon::destroy() {
  hide();
  if (ItemView* view = icon().view.get()) view->destroy();
}

}  // namespace qn
