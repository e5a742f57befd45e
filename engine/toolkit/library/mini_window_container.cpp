/*
 * Divides the height of a column among its windows and keeps their order. Requests meet in fit(),
 * which either holds the windows still under the pointer with keepPlaces() or collects their
 * wishes and hands out heights in shareRoom(). places_ remembers where they stood after the last
 * sharing, and isWaiting_ that another is due once the pointer has left. Order comes from drops,
 * swaps and the saved index of each window.
 */
#include "engine/toolkit/library/mini_window_container.h"

#include <algorithm>

#include "engine/base/scoped_flag.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/column_heights.h"
#include "engine/toolkit/library/floating_place.h"
#include "engine/toolkit/library/mini_window.h"

namespace qn {

Class& MiniWindowContainer::type() {
  static Class c =
      Class::of<MiniWindowContainer>("UIMiniWindowContainer", Widget::type())
          .property("onlyPhantomDrop", &MiniWindowContainer::isMain, &MiniWindowContainer::setMain)
          .property("ignoreFillAll", &MiniWindowContainer::isOverflowing, &MiniWindowContainer::setOverflowing)
          .operation("fitAll", &MiniWindowContainer::fitAll)
          .operation("fits", &MiniWindowContainer::heightFor)
          .operation("swapInsert", &MiniWindowContainer::swapInsert)
          .operation("scheduleInsert", &MiniWindowContainer::insertAtSavedPlace)
          .operation("order", &MiniWindowContainer::order)
          .operation("saveChildren", &MiniWindowContainer::saveChildren);
  return c;
}

MiniWindowContainer::MiniWindowContainer() {
  setFocusable(false);
  setPhantom(true);
  connect(this, InputRouter::the().hoverChanged, [this] {
    // The sharing that was put off happens as soon as the pointer is outside the column.
    if (isWaiting_ && !containsPoint(InputRouter::the().pointer())) fit(true);
  });
}

void MiniWindowContainer::onLayoutUpdate() {
  // All are as wide as the column, which the bot's window may have widened.
  if (!isMain_ && width() > 0)
    for (const Ref<Widget>& child : std::vector(children()))
      if (dynamic_cast<MiniWindow*>(child.get()) && child->isShown() && child->width() != width())
        child->setWidth(width());
  fit(false);
}

void MiniWindowContainer::fitAll(Widget* latest) {
  if (auto* window = dynamic_cast<MiniWindow*>(latest)) window->becomeLatest();
  fit(true);
}

void MiniWindowContainer::fit(bool isOwnDoing) {
  // Showing, hiding and resizing windows leads back here through fitInColumn(); isFitting_ stops
  // that second round.
  if (!isShared() || isFitting_) return;
  const ScopedFlag fitting(isFitting_);
  const InputRouter& router = InputRouter::the();
  const bool isDragging = dynamic_cast<MiniWindow*>(router.draggedWidget());
  // Changes that the player did not ask for wait while the pointer is over the column, so that
  // nothing moves under it. His own actions and a window being dragged are served at once.
  isWaiting_ = !isOwnDoing && !isDragging && containsPoint(router.pointer());
  isWaiting_ ? keepPlaces() : shareRoom();
}

/// What stood below something that has gone stays where it is.
void MiniWindowContainer::keepPlaces() {
  for (Place& place : places_) {
    MiniWindow* window = place.window.get();
    if (!window || window->column() != this || !window->isShown()) continue;
    // If a window 40 high above it has gone, one that stood at 120 is now at 80: its top margin
    // grows by 40, and gap notes the 40 so that shareRoom() can take it back. Windows that moved
    // down are left alone.
    const int up = place.top - rectWithin(*this, *window).y;
    if (up <= 0) continue;
    place.gap += up;
    window->setMargin(&Borders::top, window->margin().top + up);
  }
}

void MiniWindowContainer::shareRoom() {
  // The margins from keepPlaces() go first, and emptying places_ ensures that they are not taken
  // off twice.
  for (const Place& place : std::exchange(places_, {}))
    if (MiniWindow* window = place.window.get(); window && place.gap > 0)
      window->setMargin(&Borders::top, window->margin().top - place.gap);
  int room = height() - padding().top - padding().bottom;
  std::vector<Ref<MiniWindow>> windows;
  for (const Ref<Widget>& child : children()) {
    auto* window = dynamic_cast<MiniWindow*>(child.get());
    // Windows that the column has hidden are counted too, or they could never return. Other
    // children keep their full height, which is taken from the room.
    if (window && window->isWanted()) windows.emplace_back(window);
    if (!window && child->isShown()) room -= child->height();
  }
  // In an empty column this is the end iterator, which is not read because the loop below has no
  // windows to go through.
  const auto latest = std::ranges::max_element(windows, {}, [](const auto& window) { return window->openedAs_; });
  std::vector<ColumnWish> wishes;
  for (const Ref<MiniWindow>& window : windows) {
    wishes.push_back(window->inColumn());
    if (window == *latest && window->openedAs_ > 0 && wishes.back().claim != ColumnWish::Claim::Stays)
      wishes.back().claim = ColumnWish::Claim::Latest;
  }
  // A column out of sight gives each window 0: they are hidden as crowded out, not closed, and a
  // later sharing can bring them back.
  std::vector<int> heights = isShown() ? columnHeights(room, wishes) : std::vector<int>(windows.size());
  // What stands above the pointer grows once that has left, or the next click would miss.
  const InputRouter& router = InputRouter::the();
  if (containsPoint(router.pointer()) && !router.heldWidget())
    for (std::size_t i = 0; i < windows.size(); ++i) {
      const Rect now = windows[i]->rect();
      // Holds back growth, not shrinking: a window of 100 above the pointer that is due 160 stays
      // at 100 for now, and isWaiting_ brings the rest later.
      if (!windows[i]->isShown() || now.bottom() > router.pointer().y || heights[i] <= now.height) continue;
      heights[i] = now.height;
      isWaiting_ = true;
    }
  // A handler may take a window away meanwhile.
  for (std::size_t i = 0; i < windows.size(); ++i)
    if (windows[i]->column() == this && windows[i]->isWanted()) windows[i]->takeRoom(heights[i]);
  for (const Ref<MiniWindow>& window : windows)
    if (window->column() == this && window->isShown())
      places_.push_back({Weak<MiniWindow>(window.get()), rectWithin(*this, *window).y});
}

// With areLowered, windows count at their lowest height, which tells what would be free if they
// all gave way. The result is negative when even that is too much.
int MiniWindowContainer::freeHeight(bool areLowered) const {
  int free = height() - padding().top - padding().bottom;
  for (const Ref<Widget>& child : children()) {
    const auto* window = areLowered ? dynamic_cast<const MiniWindow*>(child.get()) : nullptr;
    if (child->isShown()) free -= window ? window->lowestHeight() : child->height();
  }
  return free;
}

// Gives the height for the whole window, or -1 if it does not fit. With a frame of 30, a minimum
// of 100 and a maximum of 200, free room of 300 gives 230, 180 gives 180, and 120 gives -1, being
// less than 130.
int MiniWindowContainer::heightFor(const Widget& window, int minimumContentHeight, int maximumContentHeight) const {
  if (isOverflowing_) return 0;  // it grows with its windows, so that one more always fits
  const auto* mini = dynamic_cast<const MiniWindow*>(&window);
  const int frame = mini ? mini->frameHeight() : 0, free = freeHeight();
  if (maximumContentHeight > 0 && free >= maximumContentHeight + frame) return maximumContentHeight + frame;
  return free >= minimumContentHeight + frame ? free : -1;
}

bool MiniWindowContainer::onDrop(Widget& dropped, Point) {
  auto* window = dynamic_cast<MiniWindow*>(&dropped);
  // The drop ends here; the window goes back by itself.
  if ((window && window->movesOnlyToMain()) != isMain_) return true;
  if (window && !window->standsInColumns()) return true;
  if (!window) return false;
  if (window->parent() != this) {
    std::size_t position = children().size();
    // The gap shown during the drag decides the place: before the window beside it, or one further
    // if the gap is below. Without a gap in this column the window goes to the end.
    if (const MiniWindow* beside = window->gap_.beside.get(); beside && beside->parent() == this)
      position = childPosition(beside) + window->gap_.isBelow;
    insertChild(position, window);
  }
  return true;
}

void MiniWindowContainer::saveChildren() {
  // Counts saved windows alone, from 1, so the numbers have no holes where other children stand.
  int index = 0;
  for (const Ref<Widget>& child : std::vector(children()))
    if (auto* window = dynamic_cast<MiniWindow*>(child.get()); window && window->isSaved())
      window->saveIndex(id(), ++index);
}

// Trades two places instead of shifting the rest: moving C to 1 in A, B, C gives C, B, A. An index
// past the end moves the window to the end.
void MiniWindowContainer::swapInsert(Widget& window, int index) {
  if (window.parent() != this || index < 1) return;
  std::vector<Widget*> all;
  for (const Ref<Widget>& child : children()) all.push_back(child.get());
  if (static_cast<std::size_t>(index) > all.size()) return moveChild(&window, all.size() - 1);
  std::swap(all[childPosition(&window)], all[static_cast<std::size_t>(index) - 1]);
  reorderChildren(all);
}

void MiniWindowContainer::insertAtSavedPlace(MiniWindow& window, int index) {
  // Noted even if the window already stands here, so that a later order() can use it.
  window.index_ = std::max(index, 1);
  if (window.parent() == this) return;
  // The column may still have fewer children than the index needs: index 3 with one child inserts
  // at position 1, and order() puts it right as others arrive.
  insertChild(std::min(static_cast<std::size_t>(window.index_) - 1, children().size()), &window);
  order();
}

void MiniWindowContainer::orderSoon() {
  // Replaces the event still pending, so a run of calls ends in one ordering and one fit.
  if (ordering_) ordering_->cancel();
  ordering_ = addEvent(this, [this] {
    order();
    fitAll();
  });
}

/// Windows are restored in any order, and two may have the same saved index. Those with a saved index are sorted among
/// the slots that they occupy; the others stay where they are.
void MiniWindowContainer::order() {
  auto indexOf = [](const Widget* child) {
    const auto* window = dynamic_cast<const MiniWindow*>(child);
    return window ? window->index_ : 0;
  };
  std::vector<Widget*> all, sorted;
  for (const Ref<Widget>& child : children()) {
    all.push_back(child.get());
    if (indexOf(child.get())) sorted.push_back(child.get());
  }
  // Stable, so windows with the same index keep their present order.
  std::ranges::stable_sort(sorted, {}, indexOf);
  auto next = sorted.begin();
  // A with index 3, X without one and B with index 1 become B, X, A. As many slots are refilled as
  // were collected, so next does not run past the end.
  for (Widget*& child : all)
    if (indexOf(child)) child = *next++;
  reorderChildren(all);
}

}  // namespace qn
