/*
 * Holds a number between two bounds and shows it as the place of a slider between two buttons.
 * Buttons, wheel, keys, clicks on the track and dragging all end in setValue, which limits the
 * number, moves the slider and sends valueChanged. The geometry is worked out afresh by track()
 * from size, range and step; valueAt turns a place into a value with it, and updateSlider a value
 * into a place, so a change to one needs the matching change in the other. Until onSetup has
 * begun, no slider moves and no change is reported.
 */
#include "engine/toolkit/library/scroll_bar.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/auto_press.h"
#include "engine/toolkit/library/scroll_area.h"

namespace qn {

namespace {

constexpr int kButtonDelayMs = 250;
constexpr int kTypingPauseMs = 1500;  // then he begins another number
constexpr double kShiftAndCtrlStep = 1000;
constexpr int kSmallSlider = 13;
// Lower limits for the slider's length along the bar; a small slider uses the first in both
// directions.
constexpr int kLeastTall = 13, kLeastWide = 41;

}  // namespace

Class& ScrollBar::type() {
  static Class c =
      Class::of<ScrollBar>("UIScrollBar", Widget::type())
          .property("value", &ScrollBar::value, &ScrollBar::setValue)
          .property("minimum", &ScrollBar::minimum, &ScrollBar::setMinimum)
          .property("maximum", &ScrollBar::maximum, &ScrollBar::setMaximum)
          .operation("setRange", &ScrollBar::setRange)
          .property("step", &ScrollBar::step, &ScrollBar::setStep)
          .operation("increment", &ScrollBar::increment)
          .operation("decrement", &ScrollBar::decrement)
          .operation("onIncrement", [](ScrollBar& bar) { bar.pressButton(1); })
          .operation("onDecrement", [](ScrollBar& bar) { bar.pressButton(-1); })
          .operation("onClickSlider", [](ScrollBar& bar) { bar.onClick(InputRouter::the().pointer()); })
          .operation("setSliderClick", &ScrollBar::grab)
          .operation("setSliderPos", &ScrollBar::pushSlider)
          .property(
              "incrementValue", [](ScrollBar& bar) { return bar.buttonStep_.value_or(bar.step_); },
              &write<&ScrollBar::buttonStep_>)
          .operation("setIncrementStep", &write<&ScrollBar::buttonStep_>)
          .property("shiftIncrement", &read<&ScrollBar::shiftStep_>, &write<&ScrollBar::shiftStep_>)
          .property("ctrlIncrement", &read<&ScrollBar::ctrlStep_>, &write<&ScrollBar::ctrlStep_>)
          .property("autoPressDelay", &read<&ScrollBar::buttonPeriodMs_>, &write<&ScrollBar::buttonPeriodMs_>)
          .property(
              "orientation", [](ScrollBar& bar) { return std::string(bar.isVertical_ ? "vertical" : "horizontal"); },
              [](ScrollBar& bar, std::string_view name) {
                // Any name other than "horizontal" makes the bar vertical.
                bar.isVertical_ = name != "horizontal";
                bar.updateSlider();
              })
          .property("pixelsScroll", &read<&ScrollBar::pixelsScroll_>, &write<&ScrollBar::pixelsScroll_>)
          .property("virtualChilds", &read<&ScrollBar::items_>, &write<&ScrollBar::items_>)
          .property("visibleItems", &read<&ScrollBar::visibleItems_>, &write<&ScrollBar::visibleItems_>)
          .property("defaultScroll", &read<&ScrollBar::smallSlider_>, &write<&ScrollBar::smallSlider_>)
          .property("defaultSlider", &read<&ScrollBar::smallSlider_>, &write<&ScrollBar::smallSlider_>)
          .operation("setDefaultScroll",
                     [](ScrollBar& bar) {
                       bar.smallSlider_ = true;
                       bar.updateSlider();
                     })
          .property("showValue", &read<&ScrollBar::showValue_>, &write<&ScrollBar::showValue_>)
          .property(
              "symbol", [](ScrollBar& bar) { return bar.symbol_.empty() ? Value() : Value(bar.symbol_); },
              [](ScrollBar& bar, std::optional<std::string> symbol) {
                bar.setShowValue(bar.showValue_, symbol.value_or(""));
              })
          .operation("setText", &ScrollBar::setText)
          .property("mouseScroll", &read<&ScrollBar::mouseScroll_>, &write<&ScrollBar::mouseScroll_>)
          .property("invertedView", &read<&ScrollBar::invertedView_>, &write<&ScrollBar::invertedView_>)
          .signal(&ScrollBar::valueChanged)
          .signal(&ScrollBar::canChangeValue);
  return c;
}

ScrollBar::ScrollBar() { setFocusable(false); }

ScrollBar* ScrollBar::beside(const Widget& widget, std::string_view id) {
  Widget* found = widget.parent() ? widget.parent()->childById(id) : nullptr;
  // The class is checked before the cast, so an id that belongs to another kind of widget gives
  // null.
  return found && found->classOf().isA(type()) ? static_cast<ScrollBar*>(found) : nullptr;
}

void ScrollBar::onStyleApply(const std::string&, const Record& attributes) {
  // "increment" is an operation too, which a field of that name would hide.
  if (const Value& step = attributes.get("increment"); !step.isNone()) {
    setField("increment", {});
    buttonStep_ = fromValue<double>(step);
  }
}

void ScrollBar::onSetup() {
  // Comes before the host's fields are read, so that a value they push into a new range is
  // reported.
  isReady_ = true;
  // A layout can describe the bar on the widget that hosts it.
  if (const Widget* host = parent()) {
    const auto number = [host](Name name) { return toNumber(host->field(name).asText()); };
    if (const auto minimum = number("minimumScrollValue")) setMinimum(*minimum);
    if (const auto maximum = number("maximumScrollValue")) setMaximum(*maximum);
    if (const auto step = number("scrollSize")) setStep(*step);
    if (host->field("defaultScroll").isTrue()) smallSlider_ = true;
  }

  bindAutoPress(
      find("decrementButton"), [this](int) { pressButton(-1); }, kButtonDelayMs, buttonPeriodMs_);
  bindAutoPress(
      find("incrementButton"), [this](int) { pressButton(1); }, kButtonDelayMs, buttonPeriodMs_);
  if (Widget* slider = childById("sliderButton")) {
    connect(this, slider->mousePressed, [this](Widget& slider, Point point, MouseButton) {
      grab(slider, point);
      return true;
    });
    connect(this, slider->mouseMoved, [this](Widget& slider, Point point, Point) {
      if (!slider.isPressed()) return false;
      // valueAt expects where the slider begins, so the place of the grip inside it is taken off;
      // otherwise the slider would jump under the pointer.
      if (mayChange()) setValue(valueAt(along(point) - grabbedAt_));
      return true;
    });
  }
  updateSlider();
}

// Value and range

void ScrollBar::setValue(double value) {
  // NaN passes through both comparisons and is dropped by the next check, so it never reaches
  // value_.
  value = std::max(std::min(value, maximum_), minimum_);
  if (value == value_ || std::isnan(value)) return;
  const double delta = value - std::exchange(value_, value);
  // Any change of the value ends the number being typed, which is why setTyped stores its number
  // after calling here.
  typed_.reset();
  updateSlider();
  // The difference is the one after limiting: at 95 with a maximum of 100, adding 10 reports 5.
  if (isReady_) valueChanged(*this, this->value(), delta);
}

void ScrollBar::setMinimum(double minimum) {
  if (minimum == minimum_) return;
  minimum_ = minimum;
  // The other bound gives way, so the minimum does not end up above the maximum.
  maximum_ = std::max(maximum_, minimum);
  // Needed besides setValue, which returns early when the value still fits, although its place on
  // the track has changed.
  updateSlider();
  setValue(value_);
}

void ScrollBar::setMaximum(double maximum) {
  if (maximum == maximum_) return;
  maximum_ = maximum;
  minimum_ = std::min(minimum_, maximum);
  updateSlider();
  setValue(value_);
}

void ScrollBar::setRange(double minimum, double maximum) {
  // The maximum is set last and wins if the two are crossed: 10 and 5 give a range from 5 to 5.
  setMinimum(minimum);
  setMaximum(maximum);
}

void ScrollBar::setStep(double step) {
  step_ = step;
  updateSlider();
}

void ScrollBar::setShowValue(bool on, const std::string& symbol) {
  showValue_ = on;
  symbol_ = symbol;
  updateSlider();
}

void ScrollBar::setPixelsScroll(bool on) {
  pixelsScroll_ = on;
  updateSlider();
}

void ScrollBar::setItems(int count, int visible) {
  items_ = count;
  visibleItems_ = visible;
  updateSlider();
}

void ScrollBar::setText(const std::string& text) {
  if (Widget* label = childById("valueLabel")) label->setText(text);
}

// The player

void ScrollBar::increment(std::optional<double> by) {
  // Asks mayChange first, which setValue called directly does not.
  if (mayChange()) setValue(value_ + by.value_or(step_));
}

void ScrollBar::decrement(std::optional<double> by) {
  if (mayChange()) setValue(value_ - by.value_or(step_));
}

void ScrollBar::pressButton(int direction) {
  const bool shift = keyboard().isShiftPressed(), ctrl = keyboard().isCtrlPressed();
  const double step = buttonStep_.value_or(step_);
  // For the decrement button the step is added as a negative number. A modifier's step replaces
  // the bar's own and does not multiply it.
  increment(direction * (shift && ctrl ? kShiftAndCtrlStep : ctrl ? ctrlStep_ : shift ? shiftStep_ : step));
}

bool ScrollBar::onMouseWheel(Point, MouseWheel direction) {
  if (!mouseScroll_ || !isOn() || field("disableScroll").isTrue()) return false;
  if ((!isVertical_ && ScrollArea::scrolls(*this)) || !mayChange()) return false;
  // Turning up raises the value of a horizontal bar and lowers that of a vertical one.
  // invertedView_ reverses the horizontal bar and makes no difference to the vertical one.
  const bool isUp = (direction == MouseWheel::Up) != (isVertical_ || invertedView_);
  if (isUp ? value_ >= maximum_ : value_ <= minimum_) return false;
  setValue(value_ + (isUp ? step_ : -step_));
  return true;
}

/// Consume moves while the track is pressed, or they would drag the window behind it.
bool ScrollBar::onMouseMove(Point, Point) { return isPressed(); }

/// The slider begins where the track was clicked, at a multiple of the step.
bool ScrollBar::onClick(Point point) {
  typed_.reset();
  if (!mayChange()) return false;
  const double value = valueAt(along(point));
  // The bounds compete with the nearest multiple, as they need not be multiples themselves: from 0
  // to 25 in steps of 10, a click at 24 snaps to 20, but 25 is nearer and is taken.
  double nearest = snapped(value);
  for (double bound : {minimum_, maximum_})
    if (std::abs(bound - value) < std::abs(nearest - value)) nearest = bound;
  setValue(nearest);
  return false;
}

bool ScrollBar::onKeyText(const std::string& text) {
  if (text.size() != 1 || text[0] < '0' || text[0] > '9') return false;
  const bool goesOn = typed_ && clockMillis() - typedAt_ < kTypingPauseMs;
  // Typing 4 and then 2 within the pause gives 4 * 10 + 2 = 42; after the pause it gives 2.
  setTyped((goesOn ? *typed_ * 10 : 0) + text[0] - '0');
  return true;
}

bool ScrollBar::onKeyPress(int key, int modifiers, int) {
  const bool isDigit = (key >= Key0 && key <= Key9) || (key >= KeyNumpad0 && key <= KeyNumpad9);
  if (isDigit) return !(modifiers & (CtrlModifier | AltModifier));  // its text follows
  if (key != KeyBackspace) return false;
  // Whole division drops the last digit, so 42 becomes 4. If nothing was typed, it starts from the
  // current value.
  setTyped(typed_.value_or(value()) / 10);
  return true;
}

void ScrollBar::setTyped(std::int64_t number) {
  // Digits beyond the maximum are not remembered: with a maximum of 50, typing 77 keeps 50, and a
  // backspace then leaves 5.
  number = std::min(number, static_cast<std::int64_t>(maximum_));
  typedAt_ = clockMillis();
  if (mayChange()) setValue(static_cast<double>(number));
  // Kept without regard to the minimum, so that a number can pass through smaller ones: with a
  // minimum of 10, typing 1 sets the value to 10, yet a 5 after it makes 15.
  typed_ = number;
}

// The slider

double ScrollBar::snapped(double value) const { return step_ > 0 ? std::floor(value / step_ + 0.5) * step_ : value; }

// Moves the slider by the distance the mouse went, not to where it is. A move counts only if the
// pointer is past the grip in the same direction, so the slider waits while the pointer returns
// from beyond an end. Over a range from 0 to 99 and a way of 50 pixels, 2 pixels add 4, which is
// then snapped to the step.
void ScrollBar::pushSlider(const Widget& slider, Point pointer, Point moved) {
  const int by = along(moved), way = track().way();
  const int pastGrip = along(pointer) - along(slider.position()) + by - grabbedAt_;
  if (way > 0 && (by > 0 ? pastGrip > 0 : by < 0 && pastGrip < 0))
    setValue(snapped(value_ + by * (maximum_ - minimum_ + 1) / way));
}

ScrollBar::Track ScrollBar::track() const {
  const Widget *before = childById("decrementButton"), *after = childById("incrementButton");
  // A script may make a bar so large that its lengths cannot be added up.
  const auto bounded = [this](const Rect& rect) { return std::clamp(lengthOf(rect), 0, 1'000'000); };
  Track track{};
  track.start = before ? bounded(before->marginRect()) : 0;
  track.length = std::max(bounded(rect()) - track.start - (after ? bounded(after->marginRect()) : 0), 0);

  // Counts both bounds, so a range with a single value is 1 and not a zero divisor; the slider
  // then fills the track.
  const double range = maximum_ - minimum_ + 1;
  // By default the slider's share is one step of the range: from 0 to 9 in steps of 1 it is a
  // tenth, which on a track of 200 pixels makes 20 and, rounded to odd, 21.
  double share = std::min(std::max(step_, 1.0), range) / range;
  // A count of items takes precedence: 5 visible of 20 give a quarter. With pixelsScroll_ the
  // track's length stands for the visible page, so 100 pixels and a range from 0 to 299 give 100 /
  // 400, also a quarter.
  if (items_ > 0)
    share = std::min(double(visibleItems_) / items_, 1.0);
  else if (pixelsScroll_)
    share = track.length / (range + track.length);
  if (!(share > 0)) share = 0;  // also for a range without ends
  // An odd length has a middle for the grip.
  const int length = smallSlider_ ? kSmallSlider : static_cast<int>(std::min(share, 1.0) * track.length) / 2 * 2 + 1;
  // A track shorter than the least length is filled by the slider.
  track.slider = std::min(std::max(length, isVertical_ || smallSlider_ ? kLeastTall : kLeastWide), track.length);
  return track;
}

double ScrollBar::valueAt(int sliderStart) const {
  const Track track = this->track();
  // With no way to move, the current value is the answer, and the division below cannot be by
  // zero.
  if (track.way() <= 0) return value_;
  // With a button of 10 pixels and a way of 80, a slider that begins 30 pixels into the bar has a
  // share of 20 / 80, which is 25 in a range from 0 to 100.
  const double share = double(sliderStart - along(position()) - track.start) / track.way();
  return minimum_ + std::clamp(share, 0.0, 1.0) * (maximum_ - minimum_);
}

void ScrollBar::updateSlider() {
  Widget* slider = childById("sliderButton");
  if (!slider || !isReady_) return;
  const Track track = this->track();
  // A range with one value has no share to divide by, so the slider stands at the start.
  const double share = maximum_ > minimum_ ? (value_ - minimum_) / (maximum_ - minimum_) : 0;
  const int start = track.start + static_cast<int>(std::lround(share * track.way()));
  // The layout holds it in the middle.
  const int fromMiddle = start - (lengthOf(rect()) / 2 - track.slider / 2);
  // The margin is the distance from the centred place and may be negative: in a bar of 100, a
  // slider of 20 is centred at 40, so a start at 10 needs -30.
  Borders margin = slider->margin();
  if (isVertical_) {
    margin.top = fromMiddle;
    slider->setHeight(track.slider);
  } else {
    margin.left = fromMiddle;
    slider->setWidth(track.slider);
  }
  slider->setMargin(margin);
  if (showValue_) setText(std::to_string(value()) + symbol_);
  setOn(true);
}

void ScrollBar::onGeometryChange(const Rect& now, const Rect& before) {
  // A mere move needs no work, as the slider's margin is relative to the bar.
  if (now.size() != before.size()) updateSlider();
}

}  // namespace qn
