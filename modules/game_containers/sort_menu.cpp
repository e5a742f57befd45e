/*
 * Builds the popup menu from its style, sets each entry by the current settings, and passes the id
 * of a clicked one to the caller. It changes no setting itself; that is up to the callback.
 */
#include "modules/game_containers/sort_menu.h"

#include "engine/toolkit/library/popup_menu.h"

namespace qn::game_containers {
namespace {
constexpr int kRoomBesideText = 44;  // for the check mark, the margins and the frame
}

bool showSortMenu(Object* owner, const Widget& button, const SortSettings& settings, bool canPutAway,
                  const std::function<void(const std::string&)>& chosen) {
  const Ref<PopupMenu> menu = Widget::create<PopupMenu>("ContainersSubMenu");
  if (!menu) return false;
  menu->setGameMenu(true);
  const bool isManual = settings.isOn(kManualMode);
  for (const Ref<Widget>& entry : menu->children()) {
    const std::string id = entry->id();
    if (id.empty() || id == "HorizontalSeparator") continue;
    const bool isOrder = itemOrderNamed(id).has_value();
    const bool sorts = isOrder || id == kContainersFirst || id == kFilledFirst;
    // Manual mode disables the orders and both grouping switches, but not the entry that ends it.
    entry->setEnabled(id == kPutAway ? canPutAway : !(sorts && isManual));
    entry->setOn(isOrder && id == settings.orderName());
    entry->setChecked(settings.isOn(id));
    menu->setWidth(std::max(menu->width(), entry->textSize().width + kRoomBesideText));
    // A plain pointer, because a Ref kept by the menu's own entry would hold the menu alive.
    connect(owner, entry->clicked, [menu = menu.get(), chosen, id] {
      menu->destroy();
      chosen(id);
    });
  }
  const Point middle = button.rect().center();
  // The right edge meets the button's centre: with the centre at 500 and a width of 180, it opens
  // at 320. So the width must be final by now.
  return menu->display(Point{middle.x - menu->width(), middle.y});
}

}  // namespace qn::game_containers
