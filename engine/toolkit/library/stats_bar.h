#pragma once

#include <functional>
#include <optional>

#include "engine/toolkit/widget.h"

namespace qn {

/// Health, mana, mana shield, experience or the progress of a skill, as a picture that grows with the value.
///
/// The layout supplies "bar", the picture, and "text"; perhaps also "horizontalGrade" and "verticalGrade", a frame with
/// marks at fixed parts of the bar: "grade_border_..." around it, and "grade_left_1", "grade_left_2", "grade_right_1".
class StatsBar : public Widget {
  OBJECT(StatsBar)
 public:
  /// Nothing changes for a total of 0.
  void setValue(double value, double total);

  // "health", "mana", "manashield", "experience" or "skill"; the size as the pictures are named.

  void setKind(std::string kind) { replace(kind_, std::move(kind)); }
  void setBarSize(std::string name) { replace(size_, std::move(name)); }
  void setTextShown(bool on);
  /// Shown instead of the numbers; empty: the numbers.
  void setOwnText(std::string text) { replace(ownText_, std::move(text)); }
  /// Marks at thirds (3) or quarters (4) and a frame in this colour; without a colour, neither.
  void setGrade(int parts, std::optional<Color> color);

  /// The end of the name of the picture that shows so much health.
  static const char* healthLevel(double percent);

  Signal<"onStatsTextUpdate", StatsBar&> textUpdated;

 protected:
  void onSetup() override { update(); }
  void onGeometryChange(const Rect& now, const Rect& before) override;

 private:
  void replace(std::string& what, std::string with);
  void update();
  void updateGrade();
  bool isVertical() const { return orientation_ == "vertical"; }
  int length() const { return (isVertical() ? height() : width()) - 2; }  // within the border

  std::string kind_, size_, orientation_, ownText_;
  std::string picture_;  // the path of the one that is shown
  bool isTextShown_ = false;
  int gradeParts_ = 0;
  std::optional<Color> gradeColor_;
  double value_ = 0, total_ = 0;
};

}  // namespace qn
