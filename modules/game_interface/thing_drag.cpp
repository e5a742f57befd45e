/*
 * Handles a thing dragged between widgets: marks where it comes from and the slot below the
 * pointer, tests whether a drop reaches its receiver, and asks for the move. ThingDrag::begin and
 * end enclose one drag, and sourceEnding_ tells whether one is under way. The thing itself is kept
 * in a field of the source widget, where draggedThing finds it without needing the ThingDrag.
 */
#include "modules/game_interface/thing_drag.h"

#include "engine/base/log.h"
#include "engine/toolkit/input_router.h"
#include "engine/view/drag_icon.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {

namespace {
const Name kDraggedThing("currentDragThing"), kHighlighted("hoveredWho");
}

void ThingDrag::begin(Widget& source, Thing& thing) {
  // A drag still under way is ended first, so its source loses the field and the border.
  end();
  source_ = &source;
  source.setField(kDraggedThing, Value(&thing));
  sourceEnding_ = connect(nullptr, source.destroyed, [this] { end(); });
  if (dynamic_cast<ItemView*>(&source)) setBordered(source, true);
  if (auto* item = dynamic_cast<Item*>(&thing)) DragIcon::display(*item);
  cursor_.show("cross", "target");
}

void ThingDrag::end() {
  if (!sourceEnding_) return;
  // Cleared before the rest, so that a nested call of end returns at once.
  std::exchange(sourceEnding_, nullptr)->disconnect();
  highlight(nullptr);
  if (Widget* source = std::exchange(source_, {}).get()) {
    source->setField(kDraggedThing, {});
    if (dynamic_cast<ItemView*>(source)) setBordered(*source, false);
  }
  DragIcon::hide();
  cursor_.restore();
}

void ThingDrag::highlight(Widget* slot) {
  // Unmarking comes before marking, so the same slot given twice stays bordered.
  if (Widget* before = std::exchange(highlighted_, slot).get()) setBordered(*before, false);
  if (slot) setBordered(*slot, true);
  if (source_) source_->setField(kHighlighted, slot ? Value(slot) : Value());
}

Thing* draggedThing(const Widget& source) { return dynamic_cast<Thing*>(source.field(kDraggedThing).object()); }

bool isDropOn(const Widget& receiver, const Widget& dragged, Point point) {
  if (!draggedThing(dragged)) return false;
  const std::vector<Widget*> below = InputRouter::widgetsAt(root(), point);
  const auto found = std::ranges::find(below, &receiver);
  if (found == below.end()) {
    error("Widget {} not in drop list.", receiver.id());
    return false;
  }
  // A phantom listed before the receiver lets the drop through; an ordinary widget there stops it.
  return std::all_of(below.begin(), found, [](const Widget* over) { return over->isPhantom(); });
}

bool moveDropped(Thing& thing, const Position& to) {
  const Position& from = thing.position();
  if (!from.isValid() || from == to || !session().isInPlace(thing)) return false;
  auto* item = dynamic_cast<Item*>(&thing);
  if (auto* screen = loaded<GameInterface>(); screen && item && item->count() > 1)
    screen->moveStackableItem(*item, to);
  else
    session().send(request::Move{thing.reference(), to, 1});
  return true;
}

void setBordered(Widget& slot, bool on) {
  const int width = on ? 1 : 0;
  slot.change(&ComputedStyle::borderWidth, Borders{width, width, width, width});
}

}  // namespace qn::game_interface
