#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_cooldown {

/// An overlay in the widget's colour, which clears clockwise as the percent rises.
class ProgressRect : public Widget {
  OBJECT(ProgressRect)
 public:
  double percent() const { return percent_; }
  void setPercent(double percent);

 protected:
  void paintContent(Painter& painter) override;

 private:
  double percent_ = 100;
};

}  // namespace qn::game_cooldown
