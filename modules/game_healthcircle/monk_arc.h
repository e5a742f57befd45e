#pragma once

#include "modules/game_healthcircle/arc.h"

namespace qn::game_healthcircle {

/// What a monk has in the place of the health arc: his health, a light for each point of harmony, and one while he is
/// serene.
class MonkArc {
 public:
  explicit MonkArc(Widget& frame);

  void setVisible(bool on) { health_.setVisible(on); }
  void setOpacity(double opacity) { health_.frame().change(&ComputedStyle::opacity, std::clamp(opacity, 0.0, 1.0)); }
  void showHealth(int percent);
  void showHarmony(double harmony);
  void showSerenity(bool isSerene);

 private:
  Arc health_;
  std::vector<Ref<Widget>> slots_;
};

}  // namespace qn::game_healthcircle
