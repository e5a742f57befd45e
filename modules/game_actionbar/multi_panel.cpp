/*
 * Opens a popup beside a slot and fills it with buttons for the slot's sub-actions. open() closes
 * the previous popup, creates the new one and lists its buttons in Bars::subSlots, through which
 * Bars::forAll updates them along with the normal slots. Store changes refill or close it, and the
 * connections made in open() belong to the popup and end with it.
 */
#include "modules/game_actionbar/multi_panel.h"

#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/keyboard.h"

namespace qn::game_actionbar {

std::string getMultiActionLayout(int bar) { return sideName(sideOf(bar)) + std::string("MultiAction"); }

Point getMultiActionPosition(const SlotButton& slot) {
  // A bottom slot at (300, 500) puts the panel at (271, 384), above it; a left one puts it to the
  // right, a right one to the left.
  constexpr Point kOffsets[] = {{-29, -116}, {34, -29}, {-116, -29}};  // by Side
  return slot.position() + kOffsets[static_cast<int>(sideOf(slot.place().slot.bar))];
}

MultiPanel::MultiPanel(Widget& screen, Bars& bars, Store& store) : screen_(&screen), bars_(&bars), store_(&store) {
  connect(this, store.setChanged, [this] { close(); });
  connect(this, store.slotChanged, [this](SlotId id) {
    if (isOpenFor(id)) fill();
  });
}

void MultiPanel::destroy() {
  close();
  Object::destroy();
}

void MultiPanel::open(SlotId id) {
  SlotButton* slot = bars_->slot(id);
  if (isOpenFor(id) || !slot || !slot->isVisible()) return;
  // Must precede the filling of subSlots, which close() empties.
  close();
  const Ref<Widget> panel = Widget::createNeeded(getMultiActionLayout(id.bar), screen_.get());
  panel_ = panel;
  slot_ = id;
  for (int position = 1; position <= kSubSlots; ++position) {
    auto& sub = panel->find<SlotButton>("actionButton" + std::to_string(position));
    sub.standFor({id, position}, bars_->readiness());
    bars_->subSlots.emplace_back(&sub);
  }

  connect(panel.get(), slot->visibilityChanged, [this] { close(); });
  // A slot's position is relative to its parent, so a move of any ancestor shifts it on the screen
  // without a signal of its own.
  for (Widget* around = slot; around; around = around->parent())
    connect(panel.get(), around->geometryChanged, [this] { place(); });
  // Runs before the clicked widget, which may consume the release. Menus and dialogs lie outside the game screen.
  const auto closeAtClickOutside = [this](Point point, MouseButton button) {
    // The panel stays open on a right click, at the end of a drag, and for points inside it or
    // outside the game screen.
    const Widget* clicked = InputRouter::widgetAt(root(), point);
    if (button != MouseButton::Right && !InputRouter::the().draggedWidget() && clicked &&
        clicked->isInside(screen_.get()) && !panel_->containsPoint(point))
      close();
  };
  connect(panel.get(), Window::the().mouseReleased, closeAtClickOutside, Order::First);
  keyboard().bindEscape(
      panel.get(), [this] { close(); }, *screen_);
  place();
  fill();
}

void MultiPanel::close() {
  // Can be called with no panel open; then it just empties the list. Clearing it first keeps
  // Bars::forAll away from buttons about to be destroyed.
  bars_->subSlots.clear();
  if (panel_) panel_->destroy();
}

void MultiPanel::fill() {
  const SlotContent content = store_->content(slot_);
  // Each button takes the sub-action at its own position; the second part of its content stays
  // empty.
  for (const Weak<SlotButton>& sub : std::vector(bars_->subSlots))
    if (sub) sub->setContent({content.at(sub->place().sub), {}});
}

void MultiPanel::place() {
  // The slot must still exist. The offset may reach past the edge of the screen, so the panel is
  // then pushed back inside.
  panel_->setPosition(getMultiActionPosition(needed(bars_->slot(slot_))));
  panel_->keepInsideParent();
}

}  // namespace qn::game_actionbar
