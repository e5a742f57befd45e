#pragma once

#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn::game_interface {

/// The mouse while the player chooses a target: it shows a crosshair and is grabbed by an invisible widget, which gets
/// the click.
class Crosshair {
 public:
  ~Crosshair() { hide(); }

  /// False while anybody, such as a menu, has the mouse.
  bool show(Widget& grabber);
  void hide();
  bool isShown() const { return bool(grabber_); }

 private:
  Ref<Widget> grabber_;
  PointerCursor cursor_;
};

}  // namespace qn::game_interface
