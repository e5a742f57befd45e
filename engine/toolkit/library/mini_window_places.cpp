#include "engine/toolkit/interface.h"
#include "engine/toolkit/library/floating_place.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/saved_windows.h"

// How a mini window keeps its place, and finds it again when the character comes back.

namespace qn {

void MiniWindow::setParent(Widget* parent, bool dontSave) {
  WindowWidget::setParent(parent);
  if (!dontSave) savePlace();
  fitInColumn();
}

void MiniWindow::savePlace() {
  if (MiniWindowContainer* column = this->column()) return column->saveChildren();
  position();  // this lays out, and a handler may take the window away
  if (parent()) savePosition(parent()->id(), rectWithin(*parent(), *this).position());
}

void MiniWindow::savePosition(const std::string& parentId, Point position) {
  save({{"parentId", parentId}, {"position", position.text()}});
}

void MiniWindow::saveIndex(const std::string& column, int index) {
  index_ = index;
  save({{"parentId", column}, {"index", index}});
}

void MiniWindow::setupOnStart() {
  if (!SavedWindows::the().isInGame()) return;
  const Record saved = SavedWindows::the().entry(id());
  index_ = 0;
  if (!parent()) Interface::refreshTexts(*this);  // the scale may have changed since it stood somewhere
  // A saved place that is not in sight is kept for the next time.
  if (!restorePlace(saved) && !parent() && MiniWindowContainer::columnFor)
    setParent(MiniWindowContainer::columnFor(*this), saved.has("parentId"));
  if (!saved.isEmpty()) restoreState(saved);
  if (MiniWindowContainer* column = this->column()) return column->orderSoon();
  if (!parent() || !saved.has("position")) return;
  setPosition(parent()->position() + Point::parse(saved.get("position").text()));
  stayInside();
}

bool MiniWindow::restorePlace(const Record& saved) {
  const std::string& parentId = saved.get("parentId").text();
  Widget* place = parentId.empty() ? nullptr : root().descendantById(parentId);
  auto* column = dynamic_cast<MiniWindowContainer*>(place);
  if (column && saved.has("index")) {
    index_ = std::max(SavedWindows::number(saved.get("index")), 1);
    WindowWidget::setParent(column);
    return true;
  }
  if (!place || column || !place->isVisible() || !saved.has("position")) return false;
  WindowWidget::setParent(place);
  return true;
}

void MiniWindow::restoreState(const Record& saved) {
  if (isMinimized()) maximize(true);  // as another character left it
  const int height = isResizeable() ? SavedWindows::number(saved.get("height")) : 0;
  height > 0 ? setHeight(height) : eraseSaved({"height"});
  if (saved.get("minimized").isTrue()) minimize(true);
  if (saved.get("closed").isTrue()) return close(true);
  show();
  openedAs_ = 0;
  if (SavedWindows::the().entry("latest").get("window") == Value(id())) becomeLatest();
  takesSpareRoom_ = saved.get("spareRoom").isTrue();
  opened(*this);
}

}  // namespace qn
