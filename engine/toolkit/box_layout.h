#pragma once

#include "engine/base/geometry.h"

namespace qn {

class Widget;

/// Places the children of a widget: stacked, side by side, or in a grid of equal cells. Hidden children take no room.
class BoxLayout {
 public:
  enum class Kind { Vertical, Horizontal, Grid };

  explicit BoxLayout(Kind kind) : kind(kind) {}

  Kind kind;
  int spacing = 0;
  bool fitChildren = false;  // the widget grows and shrinks with them
  bool alignEnd = false;     // from the bottom or the right
  Size cellSize{16, 16};     // of a grid
  int columns = 0;           // of a grid; 0: as many as fit

  void apply(Widget& widget) const;
};

}  // namespace qn
