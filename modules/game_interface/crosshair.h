#pragma once

#include <functional>

#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn::game_interface {

/// The mouse while the player chooses a target: it shows a crosshair and is grabbed by an invisible widget, which gets
/// the click. Escape gives up; all other keys do what they always do.
class Crosshair {
 public:
  ~Crosshair() { hide(); }

  /// False while anybody, such as a menu, has the mouse. `givenUp` hides it.
  bool show(Widget& grabber, std::function<void()> givenUp);
  void hide();
  bool isShown() const { return bool(grabber_); }

 private:
  Ref<Widget> grabber_;
  Ref<Slot> escape_;
  PointerCursor cursor_;
};

}  // namespace qn::game_interface
