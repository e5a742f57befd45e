#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// Fills up clockwise over the icon that it lies on, in its background colour: a cooldown, a spell that is cast.
class ProgressOverlay : public Widget {
  OBJECT(ProgressOverlay)
 public:
  ProgressOverlay();
  /// 0 to 100; fractions count.
  double percent() const { return percent_; }
  virtual void setPercent(double percent);

 protected:
  void paint(Painter& painter) override;
  /// From this share of the way around to that one, both 0 to 1.
  void paintShare(Painter& painter, double from, double to, Color color) const;

 private:
  double percent_ = 0;
};

/// The same as a ring around an icon.
class ProgressRing : public ProgressOverlay {
  OBJECT(ProgressRing)
 public:
  int thickness() const { return thickness_; }
  void setThickness(int pixels);

 protected:
  void paint(Painter& painter) override;

 private:
  int thickness_ = 3;
};

}  // namespace qn
