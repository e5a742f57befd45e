#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// Shows a value between two others: the bar's background is painted from the left up to it.
///
/// While it is off, it takes no height and its filling stays as it is.
class ProgressBar : public Widget {
  OBJECT(ProgressBar)
 public:
  ProgressBar();

  double value() const { return value_; }
  void setValue(double value);
  void setValue(double value, double minimum, double maximum);
  void setPercent(double percent) { setValue(percent, 0, 100); }
  double minimum() const { return minimum_; }
  void setMinimum(double minimum);
  double maximum() const { return maximum_; }
  void setMaximum(double maximum);
  /// From 0 to 1; a bar without a range is full.
  double progress() const;
  /// The value of one pixel: a countdown need not update the bar more often.
  double valueOfPixel() const;

  /// From its edges to the filling.
  const Borders& backgroundBorder() const { return border_; }
  void setBackgroundBorder(const Borders& border);

 protected:
  void onSetup() override { updateFilling(); }
  void onGeometryChange(const Rect& now, const Rect& before) override;
  /// Relative to the bar.
  Rect filling() const;
  virtual void showFilling() { change(&ComputedStyle::backgroundRect, filling()); }

 private:
  void updateFilling();

  double value_ = 0, minimum_ = 0, maximum_ = 100;
  Borders border_;
  Size size_;  // cached, since asking for it at each new value would force a layout pass
};

/// Filled with its picture instead.
class ImageProgressBar : public ProgressBar {
  OBJECT(ImageProgressBar)
 protected:
  void showFilling() override { change(&ComputedStyle::imageRect, filling()); }
};

/// Filled with its picture from the right.
class InvertedImageProgressBar : public ProgressBar {
  OBJECT(InvertedImageProgressBar)
 protected:
  void showFilling() override;
};

}  // namespace qn
