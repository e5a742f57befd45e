/*
 * Fills a context menu with entries, shows it once and destroys it on a choice, a press outside,
 * Escape or a change of the window's size. Entries are made inside list(), which a derived menu
 * can redirect, and each text entry may widen the menu. Filling has to come before display, which
 * refuses an empty menu, then puts it into the root, limits its height, places it and grabs the
 * mouse. The grab ends in onDestroy, so the ways of closing need only call destroy.
 */
#include "engine/toolkit/library/popup_menu.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/scroll_area.h"

namespace qn {

namespace {
constexpr int kRoomBesideText = 15;
constexpr int kRoomForCheckMark = 30;
}  // namespace

Class& PopupMenu::type() {
  static Class c = Class::of<PopupMenu>("UIPopupMenu", Widget::type())
                       .operation("addOption",
                                  [](PopupMenu& menu, const std::string& text, Ref<Callable> chosen,
                                     const std::optional<std::string>& shortcut, bool disabled) {
                                    const auto act = [&menu, chosen] {
                                      const Value at = toValue(menu.position());
                                      if (chosen) chosen->call({&at, 1});
                                    };
                                    menu.addOption(text, act, shortcut.value_or(""), disabled);
                                  })
                       .operation("addSeparator", &PopupMenu::addSeparator)
                       .operation("addText", &PopupMenu::addText)
                       .operation("addCheckBox",
                                  [](PopupMenu& menu, const std::string& text, bool checked, Ref<Callable> changed) {
                                    // The script is to hear the box as well as its state, which
                                    // the plain callback does not carry. So that one stays empty
                                    // and a second handler is connected.
                                    Widget& box = menu.addCheckBox(text, checked, {});
                                    connect(nullptr, box.clicked, [&box, changed] {
                                      const Value state[] = {Value(&box), box.isChecked()};
                                      if (changed) changed->call(state);
                                    });
                                    return &box;
                                  })
                       .property(
                           "isGameMenu", [](PopupMenu& menu) { return menu.isGameMenu_; }, &PopupMenu::setGameMenu)
                       .operation("setGameMenu", &PopupMenu::setGameMenu)
                       .operation("display", &PopupMenu::display);
  return c;
}

PopupMenu::PopupMenu() { setLayout(std::make_shared<BoxLayout>(BoxLayout{.fitChildren = true})); }

// Entries

void PopupMenu::widenFor(const Widget& entry, int more, int least) {
  // A text 100 wide with margins of 5 and 5 and 25 more wants 135, but a least width of 190 makes
  // it 190.
  const int wanted = std::max(entry.textSize().width + entry.margin().left + entry.margin().right + more, least);
  // widest_ only grows, so the order in which entries are added does not matter.
  if (wanted <= widest_) return;
  widest_ = wanted;
  // A menu that is wider already, such as by its style, keeps its width.
  if (wanted > width()) setWidth(wanted);
}

Widget& PopupMenu::addOption(const std::string& text, Action chosen, const std::string& shortcut, bool disabled) {
  Widget& option = *Widget::createNeeded(styleName() + "Button", &list());
  option.setText(text);
  option.setEnabled(!disabled);
  // The entry lies inside the menu's padding and beside what shares the row with the list, so the
  // menu must be wider by both.
  int more = kRoomBesideText + padding().left + padding().right + roomBesideList();
  if (!shortcut.empty()) {
    const Ref<Widget> label = Widget::createNeeded(styleName() + "ShortcutLabel", &option);
    label->setText(shortcut);
    label->setEnabled(!disabled);
    // The shortcut shares the line with the text, so its width is added to the text's instead of
    // being compared with it.
    more += label->textSize().width + label->margin().left + label->margin().right;
  }
  widenFor(option, more, leastWidth());
  connect(&option, option.clicked, [menu = Weak<Widget>(this), chosen = std::move(chosen)] {
    menu->destroy();
    if (chosen) chosen();
  });
  return option;
}

void PopupMenu::addSeparator() { Widget::createNeeded(separatorStyle(), &list()); }

void PopupMenu::addText(const std::string& text) {
  Widget& line = *Widget::createNeeded("PopupMenuText", &list());
  line.setText(text);
  widenFor(line, kRoomBesideText);
}

Widget& PopupMenu::addCheckBox(const std::string& text, bool checked, std::function<void(bool)> changed) {
  Widget& box = *Widget::createNeeded(styleName() + "CheckBox", &list());
  box.setText(text);
  box.setChecked(checked);
  widenFor(box, kRoomForCheckMark);
  // The box itself has changed its state by then.
  connect(&box, box.clicked, [menu = Weak<Widget>(this), &box, changed = std::move(changed)] {
    menu->destroy();
    if (changed) changed(box.isChecked());
  });
  return box;
}

// Life

bool PopupMenu::display(std::optional<Point> at) {
  InputRouter& router = InputRouter::the();
  if (list().children().empty() || router.mouseGrabber()) {
    destroy();
    return false;
  }
  // Remembered for closeGameMenu, whatever kind of menu it is; the kind is looked at only there.
  shown_ = Weak<PopupMenu>(this);
  root().addChild(this);
  // The height is settled before the menu is placed, since keeping it inside the window depends on
  // its height.
  if (const int most = root().height(); height() > most) letScroll(most);
  setPosition(at.value_or(router.pointer()));
  router.grabMouse(*this);
  focus();
  // Height and place were worked out for the root's present size, so the menu closes when that
  // changes.
  connect(this, root().geometryChanged, [this] { destroy(); });
  return true;
}

ScrollArea& PopupMenu::addScrollArea() {
  const auto bar = fromValue<Ref<ScrollBar>>(Value(Widget::createNeeded("VerticalScrollBar", this).get()));
  const auto area = make<ScrollArea>();
  addChild(area.get());
  bar->setId("scrollBar");
  area->setId("scrollArea");
  area->setLayout(std::make_shared<BoxLayout>());
  for (AnchorEdge edge : {AnchorEdge::Top, AnchorEdge::Bottom}) {
    bar->anchor(edge, "parent", edge);
    area->anchor(edge, "parent", edge);
  }
  bar->anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
  area->anchor(AnchorEdge::Right, *bar, AnchorEdge::Left);
  area->anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
  area->setVerticalScrollBar(bar.get());
  return *area;
}

void PopupMenu::letScroll(int height) {
  // A copy is needed: in a plain menu the list is the menu itself, whose children change as the
  // scroll area comes in and the entries move out. The references also keep the entries alive on
  // the way.
  const std::vector<Ref<Widget>> entries = list().children();
  // The box layout would stack the area and its bar as if they were entries and fit the height to
  // them again. Anchors place them from here on.
  setLayout(nullptr);
  ScrollArea& area = addScrollArea();
  for (const Ref<Widget>& entry : entries) area.addChild(entry.get());
  setHeight(height);
}

void PopupMenu::closeGameMenu() {
  // The weak reference is empty once the menu is gone, and then there is nothing to close. A menu
  // that is not the game's stays open.
  if (const Ref<PopupMenu> menu = shown_.get(); menu && menu->isGameMenu_) menu->destroy();
}

void PopupMenu::onDestroy() { InputRouter::the().releaseMouse(*this); }

void PopupMenu::onGeometryChange(const Rect&, const Rect&) { keepInsideParent(); }

bool PopupMenu::onMousePress(Point point, MouseButton) {
  // Through the grab, presses outside the menu arrive here too. They close it and count as
  // handled, like those inside.
  if (!containsPoint(point)) destroy();
  return true;
}

bool PopupMenu::onKeyDown(int key, int) {
  if (key != KeyEscape) return false;
  destroy();
  return true;
}

}  // namespace qn
