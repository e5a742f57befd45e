/*
 * Builds the widget of one bar with all its slot buttons and shows the run of them that fits into
 * the strip. first_ tells where that run begins: scroll() moves it, and updateVisibleWidgets()
 * fits it to the room there is, shows or hides each button and sets the arrows. A change of the
 * strip's geometry leads there as well.
 */
#include "modules/game_actionbar/action_bar.h"

#include "engine/toolkit/layout_loader.h"

namespace qn::game_actionbar {
namespace {

// A step of kSlots goes past either end from wherever the bar stands; scroll() clamps it to the
// first or last slot.
constexpr struct {
  const char* id;
  int step;
} kArrows[] = {{"prev", -1}, {"first", -kSlots}, {"next", 1}, {"last", kSlots}};

}  // namespace

ActionBar::ActionBar(int number, Widget& panel, const std::shared_ptr<const Readiness>& readiness)
    : isVertical_(sideOf(number) != Side::Bottom),
      widget_(loadLayout(
          isVertical_ ? "/modules/game_actionbar/qnui/sideactionbar" : "/modules/game_actionbar/qnui/actionbar",
          &panel)),
      strip_(&widget_->find("tabBar")) {
  widget_->setId("actionbar." + std::to_string(number));
  widget_->setField("n", number);
  widget_->setField("isVertical", isVertical_);
  // The index within the side: with three bars to a side, bar 5 comes at 1.
  panel.moveChild(widget_.get(), (number - 1) % kBarsOfSide);
  for (int slot = 1; slot <= kSlots; ++slot) {
    const Ref<SlotButton> button = slots_.emplace_back(make<SlotButton>());
    button->hide();
    button->setId(SlotId{number, slot}.text());
    button->standFor({{number, slot}}, readiness);
    strip_->addChild(button);
  }
  for (const auto& arrow : kArrows)
    connect(widget_.get(), widget_->find(arrow.id).clicked, [this, id = arrow.id] { scroll(id); });
  connect(widget_.get(), strip_->geometryChanged, [this] { updateVisibleWidgets(); });
}

void ActionBar::place(std::optional<int> position) {
  widget_->setVisible(position.has_value());
  widget_->setOn(position.has_value());
  if (position) widget_->setMargin(isVertical_ ? &Borders::left : &Borders::top, *position * kPitch);
}

void ActionBar::updateVisibleWidgets() {
  if (widget_->isDestroyed()) return;
  // A strip of 400 pixels has room for 400 / 36 = 11 slots; one narrower than a slot still shows
  // one. A hidden bar counts 0, which puts last before first_ and so hides every button.
  const int count =
      widget_->isShown() ? std::clamp((isVertical_ ? strip_->height() : strip_->width()) / kPitch, 1, kSlots) : 0;
  // Keeps the run full at the end: with 11 in sight, a first_ of 50 becomes 40. While the bar is
  // hidden, first_ stays as it is.
  if (count > 0) first_ = std::clamp(first_, 1, kSlots - count + 1);
  const int last = first_ + count - 1;
  for (int number = 1; number <= kSlots; ++number) slots_[number - 1]->setVisible(number >= first_ && number <= last);
  if (count == 0) return;
  widget_->setField("firstVisibleIndex", first_);
  widget_->setField("lastVisibleIndex", last);
  for (const auto& [id, step] : kArrows)
    if (Widget* arrow = widget_->descendantById(id)) arrow->setOn(step < 0 ? first_ > 1 : last < kSlots);
}

void ActionBar::scroll(std::string_view direction) {
  for (const auto& [id, step] : kArrows)
    if (direction == id) first_ = std::clamp(first_ + step, 1, kSlots);
  updateVisibleWidgets();
}

}  // namespace qn::game_actionbar
