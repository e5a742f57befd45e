#pragma once

#include "engine/base/geometry.h"

namespace qn {

class Widget;

/// Places the children of a widget: stacked, side by side, or in a grid of equal cells. Hidden children take no room.
///
/// A stacked child without a width of its own gets that of the widget; one beside others, its height.
struct BoxLayout {
  enum class Kind { Vertical, Horizontal, Grid };

  Kind kind = Kind::Vertical;
  int spacing = 0;
  bool fitChildren = false;  // the widget grows and shrinks with them
  bool alignEnd = false;     // from the bottom or the right
  Size cellSize{16, 16};     // of a grid
  int columns = 0;           // of a grid; 0: as many as fit
  /// Another way to place the children, in the place of all these; gives how high they are together.
  int (*place)(Widget& widget) = nullptr;
  /// How wide the widget is when nothing else says it.
  int (*width)(Widget& widget) = nullptr;
  /// Whether a child counts as the first, the last or every second one; none: all that are shown do.
  bool (*counts)(const Widget& child) = nullptr;

  /// Whether children stay where they are when later ones change.
  bool keepsEarlier() const { return !place && kind != Kind::Grid && !alignEnd; }
  /// How many columns of a grid fit into a width.
  int columnsIn(int width) const;
  /// Places the children from this one on, the others being in place. Gives how long they are together: the width of a
  /// row, else the height.
  int apply(Widget& widget, std::size_t first = 0) const;
};

}  // namespace qn
