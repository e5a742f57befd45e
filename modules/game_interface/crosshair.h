#pragma once

#include <functional>

#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn::game_interface {

/// The mouse while the player chooses a target: it shows a crosshair and is grabbed by an invisible widget, which gets
/// the click. Escape gives up; all other keys do what they always do. What he wants may be further down in a window: he
/// scrolls as ever.
class Crosshair {
 public:
  ~Crosshair() { hide(); }

  /// False while anybody, such as a menu, has the mouse. `givenUp` hides it.
  bool show(Widget& grabber, std::function<void()> givenUp);
  void hide();
  bool isShown() const { return bool(grabber_); }
  /// Such a press belongs to the scroll bar, and not to the grabber.
  static bool isOnScrollBar(Point point);

 private:
  Ref<Widget> grabber_;
  Ref<Object> handlers_;  // the owner of what the grabber hears only while this is shown
  PointerCursor cursor_;
};

}  // namespace qn::game_interface
