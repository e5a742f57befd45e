#include "engine/toolkit/library/mini_window_container.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/scoped_flag.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/column_room.h"
#include "engine/toolkit/library/floating_place.h"
#include "engine/toolkit/library/mini_window.h"

namespace qn {

Class& MiniWindowContainer::type() {
  static Class c =
      Class::of<MiniWindowContainer>("UIMiniWindowContainer", Widget::type())
          .property("onlyPhantomDrop", &MiniWindowContainer::isMain, &MiniWindowContainer::setMain)
          .property("ignoreFillAll", &MiniWindowContainer::isOverflowing, &MiniWindowContainer::setOverflowing)
          .operation("fitAll", &MiniWindowContainer::fitAll)
          .operation("fits", &MiniWindowContainer::fits)
          .operation("swapInsert", &MiniWindowContainer::swapInsert)
          .operation("scheduleInsert", &MiniWindowContainer::scheduleInsert)
          .operation("order", &MiniWindowContainer::order)
          .operation("saveChildren", &MiniWindowContainer::saveChildren);
  return c;
}

MiniWindowContainer::MiniWindowContainer() {
  setFocusable(false);
  setPhantom(true);
  connect(this, layoutUpdated, [this] {
    fitSoon();
    // All are as wide as the column, which the bot's window may have widened.
    if (isMain_ || width() <= 0) return;
    for (const Ref<Widget>& child : std::vector(children()))
      if (dynamic_cast<MiniWindow*>(child.get()) && child->isShown() && child->width() != width())
        child->setWidth(width());
  });
}

void MiniWindowContainer::fitSoon() {
  const CodeOwnerScope nobody(nullptr);  // a script whose window has changed the column may end before
  if (fitting_) fitting_->cancel();
  const auto fit = [this] {
    fittedAt_ = clockMillis();
    // One that is dragged out of the column may come back, and finds its room again.
    if (!dynamic_cast<MiniWindow*>(InputRouter::the().draggedWidget())) fitAll();
  };
  // A script that opens again what the column has closed must not hold up the client.
  fitting_ = fittedAt_ == clockMillis() ? scheduleEvent(this, fit, 1) : addEvent(this, fit);
}

void MiniWindowContainer::fitAll(Widget* latest) {
  if (auto* window = dynamic_cast<MiniWindow*>(latest)) window->becomeLatest();
  if (!isVisible() || isOverflowing_ || isFitting_) return;
  const ScopedFlag fitting(isFitting_);
  int room = height() - padding().top - padding().bottom;
  std::vector<Ref<MiniWindow>> windows;
  std::vector<ColumnWindow> wanted;
  for (const Ref<Widget>& child : children()) {
    auto* window = dynamic_cast<MiniWindow*>(child.get());
    if (!window && child->isShown()) room -= child->height();
    if (!window || !window->isWanted()) continue;
    windows.emplace_back(window);
    wanted.push_back(window->inColumn());
  }
  const std::vector<int> heights = heightsInColumn(room, wanted);
  // What a handler changes meanwhile is another change of the column.
  for (std::size_t i = 0; i < windows.size(); ++i)
    if (windows[i]->column() == this && windows[i]->isWanted()) windows[i]->takeRoom(heights[i]);
}

int MiniWindowContainer::freeHeight(bool othersLowered) const {
  int free = height() - padding().top - padding().bottom;
  for (const Ref<Widget>& child : children()) {
    if (!child->isShown()) continue;
    const auto* window = dynamic_cast<const MiniWindow*>(child.get());
    if (window && othersLowered)
      free -= window->isUnasked() ? 0 : window->lowestHeight();
    else
      free -= child->height();
  }
  return free;
}

int MiniWindowContainer::fits(const Widget& window, int minimumContentHeight, int maximumContentHeight) const {
  if (isOverflowing_) return 0;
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
    if (const MiniWindow* beside = window->gap_.beside.get(); beside && beside->parent() == this)
      position = childPosition(beside) + window->gap_.isBelow;
    insertChild(position, window);
  }
  fitAll(window);
  return true;
}

void MiniWindowContainer::saveChildren() {
  int index = 0;
  for (const Ref<Widget>& child : std::vector(children())) {
    const auto* place = dynamic_cast<WindowPlace*>(child.get());
    auto* window = place ? place->window.get() : dynamic_cast<MiniWindow*>(child.get());
    const bool isAtHome = window && (place || !window->home());
    if (isAtHome && window->isSaved() && !window->isUnasked()) window->saveIndex(id(), ++index);
  }
}

void MiniWindowContainer::swapInsert(Widget& window, int index) {
  if (window.parent() != this || index < 1) return;
  std::vector<Widget*> all;
  for (const Ref<Widget>& child : children()) all.push_back(child.get());
  if (static_cast<std::size_t>(index) > all.size()) return moveChild(&window, all.size() - 1);
  std::swap(all[childPosition(&window)], all[static_cast<std::size_t>(index) - 1]);
  reorderChildren(all);
}

void MiniWindowContainer::scheduleInsert(MiniWindow& window, int index) {
  window.index_ = std::max(index, 1);
  if (window.parent() == this) return;
  insertChild(std::min(static_cast<std::size_t>(window.index_) - 1, children().size()), &window);
  order();
}

void MiniWindowContainer::orderSoon() {
  if (ordering_) ordering_->cancel();
  ordering_ = addEvent(this, [this] {
    order();
    if (!isShown()) moveWindowsOut();
    fitAll();
  });
}

void MiniWindowContainer::moveWindowsOut() {
  if (!columnFor) return;
  for (const Ref<Widget>& child : std::vector(children()))
    if (auto* window = dynamic_cast<MiniWindow*>(child.get())) window->moveAsGuest(*columnFor(*window, false));
}

/// Windows are restored in any order, and two may have the same saved index. Those with a saved index are sorted among
/// the slots that they occupy; the others stay where they are, as do those that belong to another column.
void MiniWindowContainer::order() {
  auto indexOf = [](const Widget* child) {
    const auto* window = dynamic_cast<const MiniWindow*>(child);
    return window && !window->home() ? window->index_ : 0;
  };
  std::vector<Widget*> all, sorted;
  for (const Ref<Widget>& child : children()) {
    all.push_back(child.get());
    if (indexOf(child.get())) sorted.push_back(child.get());
  }
  std::ranges::stable_sort(sorted, {}, indexOf);
  auto next = sorted.begin();
  for (Widget*& child : all)
    if (indexOf(child)) child = *next++;
  reorderChildren(all);
}

}  // namespace qn
