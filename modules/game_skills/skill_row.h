#pragma once

#include "engine/protocol/numbers.h"
#include "engine/toolkit/library/progress_bar.h"

namespace qn::game_skills {

/// A line of the skills window: a name, a "value", and perhaps a bar "percent" with an "icon".
class SkillRow : public Widget {
  OBJECT(SkillRow)
 public:
  void setCaption(const std::string& text) { children().front()->setText(text); }
  void setValue(std::string text, Color color);
  void setValue(std::string text) { find("value").setText(std::move(text)); }
  void setValueColor(Color color) { find("value").change(&ComputedStyle::color, color); }
  /// An empty one takes it away.
  void explain(const std::string& tooltip) { setTooltip(tooltip.empty() ? Value() : Value(tooltip)); }
  /// Colours the value by what gear and spells make of its base.
  void compare(int value, int base);

  /// None in a row without one.
  ProgressBar* bar() const { return dynamic_cast<ProgressBar*>(childById("percent")); }
  /// Nothing happens without a bar, here and below.
  void setPercent(double percent, const std::optional<std::string>& tooltip, std::optional<Color> color = {});
  bool isBarShown() const { return bar() && bar()->isShown(); }
  void showBar(bool on);

 protected:
  void onSetup() override;
};

std::string rowIdOf(Skill skill);

}  // namespace qn::game_skills
