/*
 * Turns a value within a range into a rectangle in pixels and puts it into the bar's style. Each
 * change of value, limits, border or size ends in updateFilling, which asks the virtual
 * showFilling to paint, so the picture bars differ only in which rectangle they set and from which
 * side. While the bar is off, values are still taken but not painted.
 */
#include "engine/toolkit/library/progress_bar.h"

#include <algorithm>
#include <cmath>
#include "engine/toolkit/in_reach.h"

namespace qn {

namespace {

template <int Borders::*Side>
void setBorder(ProgressBar& bar, int width) {
  // The other three sides are kept, and going through the bar's setter repaints the filling.
  Borders border = bar.backgroundBorder();
  border.*Side = width;
  bar.setBackgroundBorder(border);
}

}  // namespace

Class& ProgressBar::type() {
  static Class c =
      Class::of<ProgressBar>("UIProgressBar", Widget::type())
          .property("value", &ProgressBar::value,
                    [](ProgressBar& bar, double value, std::optional<double> minimum, std::optional<double> maximum) {
                      // A limit that the script leaves out stays as it was.
                      bar.setValue(value, minimum.value_or(bar.minimum()), maximum.value_or(bar.maximum()));
                    })
          .property("percent", &ProgressBar::value, &ProgressBar::setPercent)
          .property("minimum", &ProgressBar::minimum, &ProgressBar::setMinimum)
          .property("maximum", &ProgressBar::maximum, &ProgressBar::setMaximum)
          .property("progress", &ProgressBar::progress)
          .operation("updateBackground", &ProgressBar::updateFilling)
          .operation("getPercentPixels", &ProgressBar::valueOfPixel)
          .property("backgroundBorder", &ProgressBar::backgroundBorder,
                    [](ProgressBar& bar, int width) {
                      bar.setBackgroundBorder({width, width, width, width});
                    })
          .property(
              "backgroundBorderTop", [](ProgressBar& bar) { return bar.border_.top; }, &setBorder<&Borders::top>)
          .property(
              "backgroundBorderRight", [](ProgressBar& bar) { return bar.border_.right; }, &setBorder<&Borders::right>)
          .property(
              "backgroundBorderBottom", [](ProgressBar& bar) { return bar.border_.bottom; },
              &setBorder<&Borders::bottom>)
          .property(
              "backgroundBorderLeft", [](ProgressBar& bar) { return bar.border_.left; }, &setBorder<&Borders::left>);
  return c;
}

Class& ImageProgressBar::type() {
  static Class c = Class::of<ImageProgressBar>("UIProgressBarSD", ProgressBar::type());
  return c;
}

Class& InvertedImageProgressBar::type() {
  static Class c = Class::of<InvertedImageProgressBar>("UIProgressBarSDInverted", ProgressBar::type());
  return c;
}

ProgressBar::ProgressBar() {
  setFocusable(false);
  setOn(true);
}

void ProgressBar::setValue(double value) {
  // The minimum is applied last and wins if the limits are crossed: 5 between 10 and 0 gives 10.
  // std::clamp would be undefined there.
  value_ = std::max(std::min(value, maximum_), minimum_);
  updateFilling();
}

void ProgressBar::setValue(double value, double minimum, double maximum) {
  // Both limits are set before the value, or it would be cut to the old range.
  minimum_ = minimum;
  maximum_ = maximum;
  setValue(value);
}

void ProgressBar::setMinimum(double minimum) {
  minimum_ = minimum;
  setValue(value_);
}

void ProgressBar::setMaximum(double maximum) {
  maximum_ = maximum;
  // Fits the value to the new limit: 50 becomes 30 under a maximum of 30, and raising the maximum
  // again does not bring 50 back.
  setValue(value_);
}

double ProgressBar::progress() const {
  // Equal limits would divide by zero, so they count as full.
  return minimum_ == maximum_ ? 1 : std::clamp((value_ - minimum_) / (maximum_ - minimum_), 0.0, 1.0);
}

// A range of 100 on 200 pixels gives 0.5. A bar without width counts as one pixel wide, which
// avoids dividing by zero.
double ProgressBar::valueOfPixel() const { return (maximum_ - minimum_) / std::max(width(), 1); }

void ProgressBar::setBackgroundBorder(const Borders& border) {
  border_ = inReach(border);
  updateFilling();
}

Rect ProgressBar::filling() const {
  // A bar 104 wide with borders of 2 and 2 has 100 pixels to fill, so a share of 0.25 gives 25. A
  // share of 0.001 rounds to 0 and is raised to 1.
  const double share = progress(), exact = share * (size_.width - border_.left - border_.right);
  const int width = share > 0 ? std::max(static_cast<int>(std::lround(exact)), 1) : 0;  // the least is seen, too
  return {border_.left, border_.top, width, size_.height - border_.top - border_.bottom};
}

void InvertedImageProgressBar::showFilling() {
  Rect rect = filling();
  // In a bar 104 wide with a right border of 2, a filling of 25 starts at 77 and ends at the
  // border.
  rect.x = width() - backgroundBorder().right - rect.width;
  change(&ComputedStyle::imageRect, rect);
}

void ProgressBar::updateFilling() {
  if (isOn()) showFilling();
}

void ProgressBar::onGeometryChange(const Rect& now, const Rect&) {
  // This must come before the filling is updated, which measures by the cached size.
  size_ = now.size();
  if (!isOn()) setHeight(0);
  updateFilling();
}

}  // namespace qn
