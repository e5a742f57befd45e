#include "engine/toolkit/library/pointer_cursor.h"

#include "engine/graphics/window.h"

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

void PointerCursor::restore() {
  if (kind_ == Kind::System) Window::the().restoreSystemCursor();
  if (kind_ == Kind::Own) Window::the().popCursor(name_);
  kind_ = Kind::None;
}

}  // namespace qn
