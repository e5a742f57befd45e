#include "engine/toolkit/library/mini_window_container.h"

#include <algorithm>

#include "engine/toolkit/library/mini_window.h"

namespace qn {

namespace {
constexpr int kBotWidth = 190;

bool keepsItsRoom(const MiniWindow& window) { return window.field("keepsItsRoom").isTrue(); }

/// The last resort of a full column: windows that must stay open, such as a trade or a bag, fold up to their titles.
void foldUp(MiniWindowContainer& column, const MiniWindow& kept, int excess) {
  const std::vector<Ref<Widget>> children = column.children();
  for (const Ref<Widget>& child : children) {
    auto* window = dynamic_cast<MiniWindow*>(child.get());
    if (excess <= 0 || !window || window == &kept || !window->isShown() || !keepsItsRoom(*window)) continue;
    if (window->isSaved() || window->isMinimized() || window->movesOnlyToMain()) continue;
    if (!window->childById("minimizeButton")) continue;  // the player could not unfold it
    excess -= window->height() - window->minimizedHeight();
    window->minimize();
  }
}
}  // namespace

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
  // All are as wide as the column, which the bot's window may have widened.
  connect(this, layoutUpdated, [this] {
    if (isMain_ || width() <= 0) return;
    for (const Ref<Widget>& child : std::vector(children()))
      if (dynamic_cast<MiniWindow*>(child.get()) && child->isShown() && child->width() != width())
        child->setWidth(width());
  });
}

int MiniWindowContainer::usedHeight() const {
  int used = 0;
  for (const Ref<Widget>& child : children())
    if (child->isShown()) used += child->height();
  return used;
}

void MiniWindowContainer::fitAll(Widget* kept) {
  if (!isVisible() || isOverflowing_ || children().empty()) return;
  for (auto child = children().rbegin(); !kept && child != children().rend(); ++child)
    if ((*child)->isShown()) kept = child->get();
  int used = usedHeight();
  const int space = this->space();
  if (used <= space) return;

  auto* shrinking = dynamic_cast<MiniWindow*>(kept);
  if (shrinking && !(shrinking->isShown() && shrinking->isResizeable())) shrinking = nullptr;
  const auto left = [&] { return space - used + shrinking->height(); };
  // In the next turn, since this may well be part of a change of its height.
  const auto shrinkTo = [shrinking](int height) {
    if (height < shrinking->height()) addEvent(shrinking, [shrinking, height] { shrinking->setHeight(height); });
  };
  if (shrinking && shrinking->minimumHeight() <= left()) return shrinkTo(left());

  std::vector<Ref<MiniWindow>> closing;
  for (bool isSaved : {false, true})
    for (auto child = children().rbegin(); child != children().rend() && used > space; ++child) {
      auto* window = dynamic_cast<MiniWindow*>(child->get());
      if (!window || window == kept || !window->isShown() || window->isSaved() != isSaved) continue;
      if (keepsItsRoom(*window)) continue;
      used -= window->height();
      closing.emplace_back(window);
    }
  // It may be too high even for the emptied column.
  if (shrinking) shrinkTo(std::max(left(), shrinking->minimumHeight()));
  if (auto* window = dynamic_cast<MiniWindow*>(kept); window && window->isShown() && !window->isMinimized())
    addEvent(window, [window] {
      MiniWindowContainer* column = window->column();
      if (column && window->isShown()) foldUp(*column, *window, column->usedHeight() - column->space());
    });
  for (const Ref<MiniWindow>& window : closing) window->close();
}

int MiniWindowContainer::fits(const Widget& window, int minimumContentHeight, int maximumContentHeight) const {
  if (isOverflowing_) return 0;
  const auto* mini = dynamic_cast<const MiniWindow*>(&window);
  const int frame = mini ? mini->frameHeight() : 0, free = space() - usedHeight();
  if (maximumContentHeight > 0 && free >= maximumContentHeight + frame) return maximumContentHeight + frame;
  return free >= minimumContentHeight + frame ? free : -1;
}

bool MiniWindowContainer::onDrop(Widget& dropped, Point) {
  auto* window = dynamic_cast<MiniWindow*>(&dropped);
  // The drop ends here; the window goes back by itself.
  if ((window && window->movesOnlyToMain()) != isMain_) return true;
  if (!window) return false;
  if (window->parent() != this) {
    std::size_t position = children().size();
    if (const MiniWindow* beside = window->gap_.beside.get(); beside && beside->parent() == this)
      position = childPosition(beside) + window->gap_.isBelow;
    insertChild(position, window);
  }
  widenFor(*window);
  fitAll(window);
  return true;
}

void MiniWindowContainer::widenFor(const MiniWindow& window) {
  if (window.id() != "botWindow") return;
  for (const char* column : {"gameLeftPanel", "gameLeftExtraPanel", "gameRightExtraPanel"})
    if (id() == column) setWidth(kBotWidth);
}

void MiniWindowContainer::saveChildren() {
  int index = 0;
  for (const Ref<Widget>& child : std::vector(children()))
    if (auto* window = dynamic_cast<MiniWindow*>(child.get()); window && window->isSaved())
      window->saveIndex(id(), ++index);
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
  std::ranges::stable_sort(sorted, {}, indexOf);
  auto next = sorted.begin();
  for (Widget*& child : all)
    if (indexOf(child)) child = *next++;
  reorderChildren(all);
}

}  // namespace qn
