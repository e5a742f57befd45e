#include "modules/game_tutorial/card_view.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/html/html_page.h"

namespace qn::game_tutorial {
namespace {

constexpr int INFO_HEIGHT = 227;  // so far down the details lie at rest
constexpr int ANIM_DURATION = 600, kSlideStep = 16, kHoverSettling = 30;
constexpr int kConfirmDelay = 500;  // as long as a double click may take
constexpr const char* START_BUTTON_IMAGE = "/game_tutorial/assets/images/button_startplaying_idle";

Widget* partOf(const Weak<Widget>& whole, std::string_view selector) {
  return whole ? findFirst(*whole.get(), selector) : nullptr;
}

void stop(Ref<Event>& timer) {
  if (timer) std::exchange(timer, nullptr)->cancel();
}

}  // namespace

CardView::CardView(Widget& card)
    : card_(&card),
      details_(partOf(card_, ".vocationDetailsContent")),
      belowHead_(partOf(details_, ".belowHead")),
      startArea_(partOf(card_, ".selectionActionButtonContainer")),
      selectButton_(partOf(startArea_, ".actionButton")),
      confirmArea_(partOf(card_, ".confirmationButtonContainer")),
      confirmButton_(partOf(confirmArea_, ".actionButton")),
      highlight_(partOf(card_, ".vocationSelectionHighlight")) {
  // Its spells and its gear are built after it.
  addEvent(this, [this] {
    if (card_) watchHover(*card_.get());
  });
}

Record CardView::widgets() const {
  const auto value = [](const Weak<Widget>& part) { return toValue(part.get()); };
  return {{"card", value(card_)},
          {"details", value(details_)},
          {"startArea", value(startArea_)},
          {"selectButton", value(selectButton_)},
          {"confirmArea", value(confirmArea_)},
          {"confirmButton", value(confirmButton_)},
          {"highlight", value(highlight_)}};
}

void CardView::showAtRest() {
  stop(slide_);
  if (startArea_) startArea_->change(&ComputedStyle::image, Image::load(START_BUTTON_IMAGE));
  if (startArea_) startArea_->show();
  if (selectButton_) selectButton_->setChecked(false);
  if (confirmArea_) confirmArea_->hide();
  if (highlight_) highlight_->hide();
  placeDetails(INFO_HEIGHT);
}

void CardView::showChosen() {
  if (startArea_) startArea_->change(&ComputedStyle::image, Ref<Image>());
  if (selectButton_) selectButton_->setChecked(true);
  if (!confirmArea_ || confirmArea_->isVisible()) return;
  holdBackConfirmation();
  if (confirmArea_) confirmArea_->show();
  if (confirmArea_) confirmArea_->raise();
}

/// The button appears under the mouse, and a vocation is for life: the second half of a double click must not hit it.
void CardView::holdBackConfirmation() {
  const auto enable = [this](bool isEnabled) {
    if (confirmButton_) confirmButton_->setEnabled(isEnabled);
  };
  stop(arming_);
  arming_ = scheduleEvent(
      this, [enable] { enable(true); }, kConfirmDelay);
  enable(false);
}

/// Only the innermost widget tells that the mouse comes or goes, also between two parts: where it then rests counts.
void CardView::watchHover(Widget& part) {
  connect(this, part.hoverChanged, [this] {
    stop(settling_);
    settling_ = scheduleEvent(
        this, [this] { followHover(); }, kHoverSettling);
  });
  for (const auto& child : part.children()) watchHover(*child);
}

void CardView::followHover() {
  if (!card_) return;
  const bool isHovered = card_->isHovered();
  slideTo(isHovered ? 0 : INFO_HEIGHT);
  if (highlight_) highlight_->setVisible(isHovered);
}

/// Fast at first, slow at the end.
void CardView::slideTo(int target) {
  stop(slide_);
  if (!details_ || details_->margin().top == target) return;
  const auto step = [this, target, from = details_->margin().top, began = clockMillis()] {
    const double time = std::min(static_cast<double>(clockMillis() - began) / ANIM_DURATION, 1.0);
    const int top = static_cast<int>(std::floor(from + (target - from) * (1 - std::pow(1 - time, 3))));
    if (time == 1) stop(slide_);
    placeDetails(top);
  };
  slide_ = cycleEvent(this, step, kSlideStep);
}

void CardView::placeDetails(int top) {
  if (details_) details_->setMargin(&Borders::top, top);
  if (belowHead_) belowHead_->change(&ComputedStyle::opacity, top < INFO_HEIGHT ? 1.0 : 0.0);
}

}  // namespace qn::game_tutorial
