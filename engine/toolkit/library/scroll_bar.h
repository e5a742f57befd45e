#pragma once

#include <optional>

#include "engine/toolkit/widget.h"

namespace qn {

/// A number between two others, which the player changes by two buttons, a slider, a click on the track or the wheel:
/// how far a text or a list is scrolled, or a setting. The wheel turned up leads to the top of an upright bar, and to
/// greater numbers in a level one. One that takes the keys also takes the digits that he types.
///
/// The layout supplies "decrementButton" and "incrementButton" at the ends, between them "sliderButton" in the middle,
/// and perhaps a "valueLabel".
class ScrollBar : public Widget {
  OBJECT(ScrollBar)
 public:
  ScrollBar();
  /// The scroll bar of this id beside a widget, or none.
  static ScrollBar* beside(const Widget& widget, std::string_view id);

  /// The nearest whole number: while the player drags, the bar also stands between two.
  std::int64_t value() const { return roundToWhole(value_); }
  void setValue(double value);
  double minimum() const { return minimum_; }
  double maximum() const { return maximum_; }
  // A bound that is set beyond the other one takes it along.
  void setMinimum(double minimum);
  void setMaximum(double maximum);
  void setRange(double minimum, double maximum);

  /// One notch of the wheel, and one press of a button; a click on the track goes to a multiple of it.
  double step() const { return step_; }
  void setStep(double step);
  // As the player would: by a step when nothing is given, and only as far as the owner allows.
  void increment(std::optional<double> by = {});
  void decrement(std::optional<double> by = {});

  bool isVertical() const { return isVertical_; }
  /// Whether the wheel over the bar moves it.
  void setMouseScroll(bool on) { mouseScroll_ = on; }
  /// Writes the value into its label, followed by a symbol such as "%".
  void setShowValue(bool on, const std::string& symbol = {});
  /// Goes into its label: the bar has no text of its own.
  void setText(const std::string& text);

  // What the slider's length tells: how much of the content is to be seen.

  /// The range is the content's overflow, in pixels.
  void setPixelsScroll(bool on);
  /// So many items, of which so many are seen at once; 0: the length follows the range again.
  void setItems(int count, int visible);

  Signal<"onValueChange", ScrollBar&, std::int64_t, double> valueChanged;  // the new value, and by how much it changed
  /// If this has handlers, the player's changes only apply when one returns true.
  Signal<"canChangeValue", ScrollBar&> canChangeValue;

 protected:
  void onSetup() override;
  void onStyleApply(const std::string& styleName, const Record& attributes) override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  bool onMouseMove(Point point, Point moved) override;
  bool onClick(Point point) override;
  bool onKeyPress(int key, int modifiers, int ticks) override;
  bool onKeyText(const std::string& text) override;

 private:
  /// Along the bar, in pixels from its start.
  struct Track {
    int start, length, slider;
    int way() const { return length - slider; }
  };
  Track track() const;
  int along(Point point) const { return isVertical_ ? point.y : point.x; }
  int lengthOf(const Rect& rect) const { return isVertical_ ? rect.height : rect.width; }
  /// The value for which the slider would begin here.
  double valueAt(int sliderStart) const;
  /// The nearest multiple of the step.
  double snapped(double value) const;
  void grab(const Widget& slider, Point pointer) { grabbedAt_ = along(pointer) - along(slider.position()); }
  /// By a movement of the pointer that leads away from where the slider was grabbed, in whole steps.
  void pushSlider(const Widget& slider, Point pointer, Point moved);
  void updateSlider();
  void setTyped(std::int64_t number);
  bool mayChange() { return canChangeValue.isEmpty() || canChangeValue(*this); }
  void pressButton(int direction);

  template <auto Field>
  static auto read(ScrollBar& bar) {
    return bar.*Field;
  }
  template <auto Field>
  static void write(ScrollBar& bar, std::remove_cvref_t<decltype(std::declval<ScrollBar>().*Field)> value) {
    bar.*Field = std::move(value);
    bar.updateSlider();
  }

  double value_ = 0, minimum_ = -999'999, maximum_ = 999'999, step_ = 1;
  std::optional<double> buttonStep_;  // none: the step
  double shiftStep_ = 10, ctrlStep_ = 100;
  int buttonPeriodMs_ = 30;
  int items_ = 0, visibleItems_ = 0;
  std::string symbol_;
  bool isVertical_ = true, pixelsScroll_ = false, smallSlider_ = false, showValue_ = false;
  bool mouseScroll_ = true;
  bool invertedView_ = false;          // the wheel turned up makes also a level bar's value smaller
  bool isReady_ = false;               // until then nobody hears of changes
  int grabbedAt_ = 0;                  // from the slider's start
  std::optional<std::int64_t> typed_;  // the number that the player is writing
  std::int64_t typedAt_ = 0;
};

}  // namespace qn
