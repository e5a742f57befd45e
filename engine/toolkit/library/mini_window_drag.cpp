/*
 * Moves a mini window between the columns and the screen around them while the player drags it.
 * The start lifts it out of its column and notes where it stood in takenFrom_ and takenAt_. Each
 * move widens a margin of the window under the pointer, with gap_ holding what was changed. The
 * end closes that gap, and a window that may not stay where it was dropped goes back.
 */
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/mini_window_container.h"

// How a mini window is taken out of a column and put into one.

namespace qn {

bool MiniWindow::onDragEnter(Point point) {
  if (!parent()) return false;
  MiniWindowContainer* column = this->column();
  takenFrom_ = Weak<MiniWindowContainer>(column);
  if (column) {
    if (!column->parent()) return false;
    takenAt_ = column->childPosition(this);
    column->parent()->addChild(this);  // above all columns
    column->saveChildren();
    WindowWidget::setHeight(wantedHeight());
  }
  return WindowWidget::onDragEnter(point);
}

void MiniWindow::onDragMove(Point point, Point moved) {
  MiniWindow* below = nullptr;
  for (Widget* widget : standsInColumns() ? InputRouter::widgetsAt(root(), point, true) : std::vector<Widget*>()) {
    auto* window = dynamic_cast<MiniWindow*>(widget);
    if (!window || window == this || !window->column()) continue;
    below = window;
    break;
  }
  openGap(below, point);
  WindowWidget::onDragMove(point, moved);
}

void MiniWindow::openGap(MiniWindow* beside, Point point) {
  const bool isBelow = beside && point.y >= beside->rect().center().y;
  if (gap_.beside.get() == beside && gap_.isBelow == isBelow) return;
  closeGap();
  if (!beside) return;
  // The old margin is kept in gap_ before setGapMargin() widens it, since closeGap() has nothing
  // else to restore it from.
  gap_ = {Weak<MiniWindow>(beside), isBelow, isBelow ? beside->margin().bottom : beside->margin().top};
  setGapMargin(height());
}

void MiniWindow::setGapMargin(int margin) {
  MiniWindow* beside = gap_.beside.get();
  if (!beside) return;
  Borders margins = beside->margin();
  (gap_.isBelow ? margins.bottom : margins.top) = margin;
  beside->setMargin(margins);
}

void MiniWindow::closeGap() {
  setGapMargin(gap_.margin);
  gap_ = {};
}

void MiniWindow::onDragLeave(Widget* droppedOn, Point point) {
  closeGap();
  auto* column = dynamic_cast<MiniWindowContainer*>(droppedOn);
  const bool isOnMain = column && column->isMain(), isGivenUp = point == Point{-1, -1};
  // A window bound to the main column goes back from everywhere else, and any other goes back from
  // the main column; the point -1, -1 means that the drag was given up.
  if ((isOnMain != movesOnlyToMain_ || isGivenUp) && takenFrom_) takenFrom_->insertChild(takenAt_, this);
  savePlace();
  if (MiniWindowContainer* now = this->column())
    now->fitAll(this);
  else
    raise();
}

/// The game may end it while it is dragged.
void MiniWindow::onDestroy() {
  closeGap();
  WindowWidget::onDestroy();
}

}  // namespace qn
