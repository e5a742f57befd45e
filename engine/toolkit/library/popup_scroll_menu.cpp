/*
 * Keeps a menu's options in a scroll area from the start, where a plain menu moves them into one
 * only when it is too high. The area is made when list() is first asked for, during setup at the
 * latest, and what needs the bar relies on that.
 */
#include "engine/toolkit/library/popup_scroll_menu.h"

#include "engine/toolkit/library/scroll_area.h"

namespace qn {

Class& PopupScrollMenu::type() {
  static Class c = Class::of<PopupScrollMenu>("UIPopupScrollMenu", PopupMenu::type())
                       // Unlike those of a plain menu, its callbacks get no arguments.
                       .operation("addOption",
                                  [](PopupScrollMenu& menu, const std::string& text, std::function<void()> chosen,
                                     const std::optional<std::string>& shortcut) {
                                    menu.addOption(text, std::move(chosen), shortcut.value_or(""));
                                  })
                       .operation("setScrollbarStep", &PopupScrollMenu::setScrollbarStep);
  return c;
}

Widget& PopupScrollMenu::list() {
  if (Widget* area = childById("scrollArea")) return *area;
  ScrollArea& area = addScrollArea();
  if (ScrollBar* bar = area.verticalScrollBar()) bar->setPixelsScroll(false);
  return area;
}

void PopupScrollMenu::setScrollbarStep(int pixels) {
  // Called for its effect: the bar exists only once the list has been made.
  list();
  find<ScrollBar>("scrollBar").setStep(pixels);
}

void PopupScrollMenu::onGeometryChange(const Rect& now, const Rect& before) {
  if (parent()) {
    const Rect room = parent()->rect();
    Point at = now.position();
    // With 200 of height at 700 in a room from 0 to 800, the menu moves up to 500. If it would not
    // fit above either, it stays, and the base class pushes it inside.
    if (now.bottom() > room.bottom() && at.y - now.height > room.y) at.y -= now.height;
    if (now.right() > room.right() && at.x - now.width > room.x) at.x -= now.width;
    if (at != now.position()) return setPosition(at);
  }
  PopupMenu::onGeometryChange(now, before);
}

}  // namespace qn
