/*
 * Moves an action from one slot to another by dragging. The slots' drag signals lead through
 * begin(), follow() and drop(); the latter two do nothing without dragItem_, so a drag that was
 * refused or cut short has no effect. A change of set, the end of the dragged slot or of this
 * object also ends the drag.
 */
#include "modules/game_actionbar/slot_drag.h"

#include "modules/game_actionbar/slot_moves.h"

namespace qn::game_actionbar {

SlotDrag::SlotDrag(Widget& screen, Bars& bars, Store& store, MultiPanel& panel)
    : screen_(&screen), bars_(&bars), store_(&store), panel_(&panel) {
  hearSlots(this, &Widget::dragEntered, [this](SlotButton& slot, Point) { return begin(slot); });
  hearSlots(this, &Widget::dragMoved, [this](SlotButton&, Point pointer, Point) { follow(pointer); });
  hearSlots(this, &Widget::dragLeft, [this](SlotButton& slot, Widget*, Point pointer) { drop(slot.place(), pointer); });
  connect(this, store.setChanged, [this] { end(); });
}

void SlotDrag::destroy() {
  end();
  Object::destroy();
}

bool SlotDrag::begin(SlotButton& slot) {
  if (slot.action().isEmpty() || isBarLocked(slot.place().slot.bar)) return false;
  end();
  dragItem_ = Widget::create<SlotButton>("DraggedActionButton", screen_.get());
  // The copy needs its place and Readiness before its content, or it would not find the sub-action
  // to show.
  dragItem_->standFor(slot.place(), bars_->readiness());
  dragItem_->setContent(slot.content());
  connect(dragItem_.get(), slot.destroyed, [this] { end(); });
  return true;
}

void SlotDrag::follow(Point pointer) {
  if (!dragItem_) return;
  dragItem_->setPosition(pointer - Point{dragItem_->width() / 2, dragItem_->height() / 2});
  highlight(slotAt(pointer));
}

void SlotDrag::drop(Place from, Point pointer) {
  if (!dragItem_) return;
  end();
  const SlotButton* target = slotAt(pointer);
  if (!target || !target->place().slot.exists()) return;
  const Place to = target->place();
  if (!moveAction(*store_, from, to)) return;
  // An open panel shows the sub-actions of its slot, so it closes when the slot itself was moved
  // or replaced. Moves between sub-slots leave it open.
  for (const Place& changed : {from, to})
    if (changed.sub == 0 && panel_->isOpenFor(changed.slot)) panel_->close();
}

void SlotDrag::end() {
  // Works without a drag too, so begin() can call it to clear away an earlier one.
  highlight(nullptr);
  if (dragItem_) dragItem_->destroy();
}

void SlotDrag::highlight(SlotButton* slot) {
  if (highlighted_) highlighted_->setOn(false);
  highlighted_ = slot;
  if (slot) slot->setOn(true);
}

}  // namespace qn::game_actionbar
