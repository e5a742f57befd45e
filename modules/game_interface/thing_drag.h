#pragma once

#include "engine/game/thing.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn::game_interface {

/// The thing that the player drags out of the map or a slot, with what shows it: the icon, the cursor, and the border
/// of the slot below. Scripts find it on the widget where the drag began, as `currentDragThing`, and that slot as
/// `hoveredWho`.
class ThingDrag {
 public:
  ~ThingDrag() { end(); }

  void begin(Widget& source, Thing& thing);
  /// Also when the source is destroyed.
  void end();
  Widget* source() const { return source_.get(); }
  /// This slot would take the drop; none when the pointer has left it.
  void highlight(Widget* slot);

 private:
  Weak<Widget> source_, highlighted_;
  Ref<Slot> sourceEnding_;
  PointerCursor cursor_;
};

/// What is being dragged out of this widget, or none.
Thing* draggedThing(const Widget& source);
/// A thing is dragged, and nothing but phantoms lies over the receiver at this point.
bool isDropOn(const Widget& receiver, const Widget& dragged, Point point);
/// Asks for the move, or first for the amount. False for a thing that has left its square, or is there already.
bool moveDropped(Thing& thing, const Position& to);

void setBordered(Widget& slot, bool on);

}  // namespace qn::game_interface
