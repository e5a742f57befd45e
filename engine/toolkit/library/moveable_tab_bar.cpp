/*
 * Keeps a row of tabs that may be longer than its bar. tabs_ holds them all in order, and first_
 * and end_ mark the stretch that is seen, end_ being the first one behind it. Adding, choosing,
 * arranging and removing tabs end in fillRow(), which settles the layout, fits the stretch to the
 * bar, places the tabs by their left margins and updates the navigation buttons. Dragging swaps
 * tabs within the stretch, and blinking runs on an event kept in a field of the tab.
 */
#include "engine/toolkit/library/moveable_tab_bar.h"

#include <algorithm>
#include <limits>

#include "engine/toolkit/in_reach.h"
#include "engine/toolkit/layout_pass.h"

namespace qn {

namespace {

constexpr std::size_t kShortText = 13;
constexpr int kRoomBesideText = 10;
constexpr int kBlinkMs = 500, kBlinks = 5;

const Name kBlinking("blinkEvent");

void endBlinking(Widget& tab) {
  if (auto* event = dynamic_cast<Event*>(tab.field(kBlinking).object())) event->cancel();  // scripts can write it
  tab.setField(kBlinking, {});
}

}  // namespace

Class& MoveableTabBar::type() {
  static Class c =
      Class::of<MoveableTabBar>("UIMoveableTabBar", TabBar::type())
          .operation("addTab",
                     [](MoveableTabBar& bar, const std::string& text, Ref<Widget> panel,
                        const std::function<void(Widget*, Point, MouseButton)>& menu) -> Widget* {
                       // An empty menu has to be caught here: wrapped in the lambda it would pass
                       // for a real one in addTab(), and a right click would call an empty
                       // function.
                       if (!menu) return &bar.addTab(text, panel);
                       return &bar.addTab(text, panel,
                                          [menu](Widget& tab, Point at, MouseButton with) { menu(&tab, at, with); });
                     })
          .operation("moveTab",
                     [](MoveableTabBar& bar, Widget* tab, int places) {
                       const auto place = bar.moveTab(tab, places);
                       return place ? std::optional(*place + 1) : std::nullopt;
                     })
          // Those that are seen, and those hidden before and behind them.
          .property("tabs", [](MoveableTabBar& bar) { return bar.tabsBetween(bar.first_, bar.end_); })
          .property("preTabs", [](MoveableTabBar& bar) { return bar.tabsBetween(0, bar.first_); })
          .property("postTabs", [](MoveableTabBar& bar) { return bar.tabsBetween(bar.end_, bar.tabs_.size()); })
          .operation("blinkTab", &MoveableTabBar::blinkTab)
          .property(
              "tabSpacing", [](MoveableTabBar& bar) { return bar.spacing_; }, &MoveableTabBar::setTabSpacing)
          .property(
              "movable", [](MoveableTabBar& bar) { return bar.isMoveable_; }, &MoveableTabBar::setMoveable)
          .property(
              "tabsMoveable", [](MoveableTabBar& bar) { return bar.isMoveable_; }, &MoveableTabBar::setMoveable)
          .operation("setNavigation", &MoveableTabBar::setNavigation)
          .operation("setDropTarget",
                     [](MoveableTabBar& bar, Widget* widget, Ref<Callable> dropped) {
                       bar.setDropTarget(widget, [&bar, dropped](Widget& tab) {
                         const Value given[] = {Value(&bar), Value(&tab)};
                         if (dropped) dropped->call(given);
                       });
                     })
          .signal(&MoveableTabBar::tabDropped);
  return c;
}

void MoveableTabBar::onDestroy() {
  // The buttons and the drop target are other widgets and may live on, so they are disabled, unlit
  // and disconnected before the bar goes.
  setNavigation(nullptr, nullptr);
  setDropTarget(nullptr);
  TabBar::onDestroy();
  first_ = end_ = 0;
}

// Tabs

Widget& MoveableTabBar::addTab(const std::string& text, Ref<Widget> panel, Menu menu) {
  const Tab tab = makeTab(text, std::move(panel));
  Widget& button = *tab.button;
  const auto fitToText = [&button] {
    const Value& width = button.field("tabWidth");
    // A text of up to 13 bytes gets the width from the field, if that is a number; a longer one
    // gets its own width plus 10.
    const bool isShort = button.text().size() <= kShortText && width.isNumber();
    button.setWidth(isShort ? fromValue<int>(width) : button.textSize().width + kRoomBesideText);
  };
  fitToText();
  connect(this, button.textChanged, [this, fitToText] {
    fitToText();
    fillRow();
  });
  connect(this, button.mousePressed, [this, &button, menu = std::move(menu)](Point at, MouseButton with) {
    if (with != MouseButton::Right) return false;
    if (menu) menu(button, at, with);
    return true;
  });
  if (isMoveable_) letDrag(button);

  end_ = std::min(end_, tabs_.size());  // a handler may be amid a removal
  first_ = std::min(first_, end_);
  // The new tab goes right behind the seen ones, not behind all: with first_ 2 and end_ 5 it gets
  // index 5, and the hidden tab that was there becomes 6.
  tabs_.insert(tabs_.begin() + static_cast<std::ptrdiff_t>(end_), tab);
  newest_ = &button;
  if (!currentTab()) selectTab(&button);
  fillRow();
  return button;
}

void MoveableTabBar::selectTab(Widget* tab) {
  if (LayoutPass::isDue()) LayoutPass::settle();
  const std::size_t at = positionOf(tab);
  if (at == kNone) return;
  bringIntoRow(at);
  endBlinking(*tab);
  TabBar::selectTab(tab);
  fillRow();
}

std::optional<std::size_t> MoveableTabBar::moveTab(Widget* tab, int places) {
  const std::size_t at = positionOf(tab);
  if (at == kNone || !isSeen(at)) return std::nullopt;
  const auto seen = static_cast<std::ptrdiff_t>(end_ - first_);
  // With first_ 2 and end_ 5, the tab at 3 moved by 5 would get place 1 + 5 = 6; it stops at 2,
  // the last seen place, which is index 4.
  const auto place = std::clamp<std::ptrdiff_t>(static_cast<std::ptrdiff_t>(at - first_) + places, 0, seen - 1);
  moveTo(at, first_ + static_cast<std::size_t>(place));
  layOut();
  return static_cast<std::size_t>(place);
}

void MoveableTabBar::arrange(const std::vector<Widget*>& order) {
  if (LayoutPass::isDue()) LayoutPass::settle();
  // Tabs before this place are done, so one that is named twice is passed over, and those not
  // named follow in their old order: A B C D arranged by C, A, C becomes C A B D.
  std::size_t place = 0;
  for (const Widget* tab : order)
    if (const std::size_t at = positionOf(tab); at != kNone && at >= place) moveTo(at, place++);
  if (currentTab()) bringIntoRow(positionOf(currentTab()));
  fillRow();
}

void MoveableTabBar::moveTo(std::size_t from, std::size_t to) {
  const auto begin = tabs_.begin();
  const auto a = static_cast<std::ptrdiff_t>(from), b = static_cast<std::ptrdiff_t>(to);
  // The tabs between shift by one: moving 1 to 3 turns A B C D into A C D B.
  if (a < b) std::rotate(begin + a, begin + a + 1, begin + b + 1);
  if (b < a) std::rotate(begin + b, begin + a, begin + a + 1);
  updateNavigation();
}

void MoveableTabBar::tabRemoved(std::size_t from) {
  // The same tabs stay in sight: from first_ 2 and end_ 5, removing 1 gives 1 and 4, removing 3
  // gives 2 and 4, and removing 5 changes neither.
  if (from < first_) --first_;
  if (from < end_) --end_;
  highlightTarget(false);  // it may have been dragged there
  fillRow();
}

// The row

std::vector<Widget*> MoveableTabBar::tabsBetween(std::size_t from, std::size_t end) const {
  std::vector<Widget*> tabs;
  for (std::size_t i = from; i < std::min(end, tabs_.size()); ++i) tabs.push_back(tabs_[i].button.get());
  return tabs;
}

int MoveableTabBar::widthOf(std::size_t at) const {
  return at < tabs_.size() ? LayoutPass::box(*tabs_[at].button).width : 0;
}

int MoveableTabBar::room() const {
  const Rect& own = LayoutPass::box(*this);
  // A bar without height counts as endless, so its tabs are not cut.
  return own.height > 0 ? own.width : std::numeric_limits<int>::max();
}

int MoveableTabBar::leftOf(std::size_t at) const {
  int left = 0;
  // No spacing follows the last seen tab, so leftOf(end_) is where the row ends: widths of 50, 60
  // and 70 with a spacing of 5 give 0, 55, 120 and then 190.
  for (std::size_t i = first_; i < at; ++i) left += widthOf(i) + (i + 1 < end_ ? spacing_ : 0);
  return left;
}

/// Hides tabs at the end of the row; at its beginning where the chosen one is the last.
void MoveableTabBar::makeRoom(int more) {
  // A chosen tab that is in the row is never hidden here, even if it is too wide all alone.
  const std::size_t current = positionOf(currentTab());
  while (end_ > first_ && isFull(more)) {
    if (end_ - 1 != current)
      --end_;
    else if (end_ - first_ > 1)
      ++first_;
    else
      return;
  }
}

/// Moves the row so far that it includes this tab.
void MoveableTabBar::bringIntoRow(std::size_t at) {
  // A new tab that did not fit is moved to the end of the row when it is first chosen, instead of
  // the row sliding to it. With A B C seen, A chosen and N new, hiding C may be enough, and the
  // row reads A B N with C behind it.
  if (at >= end_ && tabs_[at].button.get() == newest_.get()) {
    makeRoom(spacing_ + widthOf(at));
    moveTo(std::exchange(at, end_), end_);
    newest_ = nullptr;
  }
  if (at < first_) {
    first_ = at;
    while (end_ > first_ + 1 && isFull(0)) --end_;
  } else if (at >= end_) {
    end_ = at + 1;
    while (end_ > first_ + 1 && isFull(0)) ++first_;
  }
}

/// Shows as many tabs as fit, first those behind the row. None is wider than the bar: a longer name is cut.
void MoveableTabBar::fillRow() {
  if (LayoutPass::isDue()) LayoutPass::settle();
  for (const Tab& tab : tabs_) tab.button->setMaximumSize({room(), tab.button->maximumSize().height});
  // The new limits can change widths, which the steps below read from the settled layout.
  // makeRoom() comes first, as the two loops after it only add tabs; the first of them shows one
  // tab even if it does not fit.
  if (LayoutPass::isDue()) LayoutPass::settle();
  makeRoom(0);
  while (end_ < tabs_.size() && (end_ == first_ || !isFull(spacing_ + widthOf(end_)))) ++end_;
  while (first_ > 0 && !isFull(spacing_ + widthOf(first_ - 1))) --first_;
  layOut();
  updateNavigation();
}

void MoveableTabBar::layOut() {
  for (std::size_t i = 0; i < tabs_.size(); ++i) {
    Widget& tab = *tabs_[i].button;
    tab.setVisible(isSeen(i));
    if (isSeen(i)) tab.setMargin(&Borders::left, leftOf(i));
  }
}

void MoveableTabBar::setTabSpacing(int pixels) {
  spacing_ = inReach(pixels);
  fillRow();
}

void MoveableTabBar::onGeometryChange(const Rect& now, const Rect& before) {
  if (now.width != before.width) fillRow();
}

// Navigation

void MoveableTabBar::setNavigation(Widget* previous, Widget* next) {
  // The old buttons are let go first, or a replaced one would still change the tab.
  for (Ref<Slot>* clicked : {&previousClicked_, &nextClicked_})
    if (*clicked) std::exchange(*clicked, nullptr)->disconnect();
  for (const Weak<Widget>& button : {previous_, next_})
    if (button) button->setEnabled(false);
  previous_ = Weak<Widget>(previous);
  next_ = Weak<Widget>(next);
  if (previous) previousClicked_ = connect(this, previous->clicked, [this] { selectPrevTab(); });
  if (next) nextClicked_ = connect(this, next->clicked, [this] { selectNextTab(); });
  updateNavigation();
}

void MoveableTabBar::updateNavigation() {
  const std::size_t current = positionOf(currentTab());
  auto update = [this](Widget* button, bool isTabThere) {
    if (!button) return;
    // A layout may show the button only while the tabs overflow the bar; this field gives the tab width for that test.
    const Value& width = button->field("dynamicNavigation");
    // With a bar 300 wide and a field of 100, three seen tabs count as full and two do not. A
    // field below 1 turns the test off, which also keeps the divisor from being 0.
    const bool isFull = width.number() < 1 || double(end_ - first_) >= this->width() / static_cast<int>(width.number());
    button->setEnabled(isTabThere && isFull);
  };
  update(previous_.get(), current != kNone && current > 0);
  update(next_.get(), current != kNone && current + 1 < tabs_.size());
}

// Dragging

void MoveableTabBar::letDrag(Widget& tab) {
  tab.setDraggable(true);
  connect(this, tab.dragEntered, [this, &tab](Point pointer) {
    tab.raise();
    // The pointer less this value is the margin during the drag, so the tab does not jump: grabbed
    // at 430 with a margin of 120 it is 310, and the pointer at 450 gives 140.
    grabbedAt_ = pointer.x - tab.margin().left;
    return true;
  });
  connect(this, tab.dragMoved, [this, &tab](Point pointer, Point) { drag(tab, pointer); });
  connect(this, tab.dragLeft, [this] {
    highlightTarget(false);
    layOut();
  });
}

/// The tab floats under the pointer. It changes places with a neighbour whose middle its own middle has passed.
void MoveableTabBar::drag(Widget& tab, Point pointer) {
  std::size_t at = positionOf(&tab);
  if (at == kNone || !isSeen(at)) return;
  const int width = tab.width();
  int left = pointer.x - grabbedAt_;
  // The edges count too, or a wide tab could not pass a narrow one at the end: 200 wide at left 0
  // has its middle at 100, which never gets before the middle at 25 of a neighbour 50 wide.
  while (at > first_ && (left <= leftOf(at - 1) || left + width / 2 < leftOf(at - 1) + widthOf(at - 1) / 2)) {
    moveTo(at, at - 1);
    --at;
  }
  while (at + 1 < end_ && (left + width >= leftOf(at + 1) + widthOf(at + 1) ||
                           left + width / 2 > leftOf(at + 1) + widthOf(at + 1) / 2)) {
    moveTo(at, at + 1);
    ++at;
  }
  // This moves the dragged tab into its place as well, so its floating margin has to be set
  // afterwards.
  layOut();

  int farthest = std::max(rowWidth() - width, parent() ? parent()->width() - width : 0);
  if (const Widget* target = target_.get()) {
    highlightTarget(target->containsPoint(pointer));
    farthest = std::max(farthest, target->rect().right() - rect().x);
  }
  tab.setMargin(&Borders::left, std::clamp(left, 0, farthest));
}

void MoveableTabBar::setDropTarget(Widget* widget, std::function<void(Widget&)> dropped) {
  // Has to run while target_ is still the old one, or that would keep its frame.
  highlightTarget(false);
  if (targetDropped_) std::exchange(targetDropped_, nullptr)->disconnect();
  target_ = Weak<Widget>(widget);
  if (!widget) return;
  targetDropped_ = connect(this, widget->dropped, [this, dropped = std::move(dropped)](Widget& tab, Point) {
    if (positionOf(&tab) == kNone) return false;
    // The handler may remove the tab, and tabDropped still needs it.
    const Ref<Widget> kept(&tab);
    highlightTarget(false);
    if (dropped) dropped(tab);
    tabDropped(*this, tab);
    return true;
  });
}

void MoveableTabBar::highlightTarget(bool on) {
  Widget* target = target_.get();
  if (!target || std::exchange(isHighlighted_, on) == on) return;
  target->set("borderWidth", on ? 1 : 0);
  target->set("borderColor", on ? "#ffffff" : "alpha");
}

// Blinking

void MoveableTabBar::blinkTab(Widget* tab) {
  if (positionOf(tab) == kNone || tab->isChecked()) return;
  endBlinking(*tab);
  blink(tab, 0);
}

void MoveableTabBar::blink(const Ref<Widget>& tab, int flips) {
  // A tab that is off goes on, off, on, off, on at steps of 500 ms; the fifth time sets it on in
  // any case and plans no further event, so it stays lit.
  tab->setOn(flips + 1 >= kBlinks || !tab->isOn());
  if (flips + 1 < kBlinks)
    tab->setField(kBlinking, Value(Ref<Object>(scheduleEvent(
                                 tab.get(), [this, tab = tab.get(), flips] { blink(tab, flips + 1); }, kBlinkMs))));
}

}  // namespace qn
