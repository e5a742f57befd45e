#include "engine/toolkit/library/drag_icon.h"

#include "engine/toolkit/input_router.h"

namespace qn {

namespace {

struct Icon {
  Weak<Widget> widget;  // the root keeps it from one drag to the next
  Ref<Slot> following;
};
Icon& icon() {
  static auto* icon = new Icon;
  return *icon;
}

}  // namespace

void DragIcon::display(Object& item) {
  if (!isWanted) return;
  hide();
  Widget* widget = icon().widget.get();
  if (!widget) {
    const Ref<Widget> made = Widget::create("UIDragIcon", &root());
    if (!made) return;
    widget = made.get();
    icon().widget = Weak<Widget>(widget);
    // It only shows the item, and not how many there are.
    widget->set("virtual", true);
    widget->set("countShown", false);
  }
  widget->set("item", Value(&item));
  widget->setPosition(InputRouter::the().pointer());
  widget->show();
  widget->raise();
  icon().following = connect(widget, root().mouseMoved, [widget](Point point, Point) { widget->setPosition(point); });
}

void DragIcon::hide() {
  if (icon().following) icon().following->disconnect();
  icon().following = nullptr;
  if (Widget* widget = icon().widget.get()) widget->hide();
}

void DragIcon::destroy() {
  hide();
  if (Widget* widget = icon().widget.get()) widget->destroy();
}

}  // namespace qn
