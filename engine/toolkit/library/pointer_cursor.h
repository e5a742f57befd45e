#pragma once

#include <string>

namespace qn {

/// Which cursors the player has chosen. The options module keeps it up to date; without it buttons leave the cursor
/// alone, and handles show the client's own.
struct CursorChoice {
  bool native = false;    // the operating system's
  bool animated = false;  // the client's own, also over buttons
};
CursorChoice& cursorChoice();

/// The cursor that a widget shows while the pointer is on it. It restores exactly what it showed, even if the player's
/// cursor options have changed meanwhile.
class PointerCursor {
 public:
  PointerCursor() = default;
  ~PointerCursor() { restore(); }
  PointerCursor(const PointerCursor&) = delete;
  PointerCursor& operator=(const PointerCursor&) = delete;

  /// The system's cursor or the client's own of these names, as the player has chosen.
  void show(const std::string& systemName, const std::string& ownName);
  /// For a handle that is moved up and down, or left and right. The client's own cursor does not show while another
  /// widget has changed it, or while a mouse button is held.
  void showForHandle(bool isLevel);
  void restore();
  bool isShown() const { return kind_ != Kind::None; }

 private:
  enum class Kind { None, System, Own };
  Kind kind_ = Kind::None;
  std::string name_;
};

}  // namespace qn
