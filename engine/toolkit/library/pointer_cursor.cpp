/*
 * Shows a cursor for one widget and later takes back exactly that one. What was shown is recorded
 * with its name, and restoring goes by this record, not by the options of the moment. Showing
 * again before that changes nothing.
 */
#include "engine/toolkit/library/pointer_cursor.h"

#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"

namespace qn {

CursorChoice& cursorChoice() {
  static CursorChoice choice;
  return choice;
}

void PointerCursor::show(const std::string& systemName, const std::string& ownName) {
  if (isShown()) return;
  kind_ = cursorChoice().native ? Kind::System : Kind::Own;
  if (kind_ == Kind::System) {
    Window::the().setSystemCursor(systemName);
  } else {
    name_ = ownName;
    Window::the().pushCursor(name_);
  }
}

void PointerCursor::showForHandle(bool isLevel) {
  if (!cursorChoice().native && (Window::the().isCursorChanged() || InputRouter::the().heldWidget())) return;
  const std::string name = isLevel ? "vertical" : "horizontal";
  show(name, name);
}

void PointerCursor::restore() {
  if (kind_ == Kind::System) Window::the().restoreSystemCursor();
  if (kind_ == Kind::Own) Window::the().popCursor(name_);
  // A second restore then does nothing, such as the destructor's after an explicit one.
  kind_ = Kind::None;
}

}  // namespace qn
