#pragma once

#include <limits>
#include <optional>

#include "engine/toolkit/text_edit.h"

namespace qn {

/// A whole number that the player writes, or changes by two buttons and the wheel. It never leaves its range: a text
/// that is empty, or has too few digits yet, stands for the least number that is allowed until the box loses the focus.
///
/// The layout may supply the buttons "up" and "down".
class SpinBox : public TextEdit {
  OBJECT(SpinBox)
 public:
  using Number = std::int64_t;
  static constexpr Number kLeast = std::numeric_limits<Number>::min(), kMost = std::numeric_limits<Number>::max();

  SpinBox();

  Number value() const { return value_; }
  void setValue(Number value, bool silent = false);
  /// None while no number is written.
  std::optional<Number> writtenValue() const;
  Number minimum() const { return minimum_; }
  /// Raises the maximum if that is smaller.
  void setMinimum(Number minimum);
  Number maximum() const { return maximum_; }
  /// Does not change the minimum, which wins in a conflict.
  void setMaximum(Number maximum);
  void setStep(Number step) { step_ = step; }
  void upSpin();
  void downSpin();

  void setButtonsShown(bool on);
  bool getMouseScroll() const { return mouseScroll_; }
  void setMouseScroll(bool on) { mouseScroll_ = on; }
  /// Writes 1234567 as "1,234,567", also while the player types.
  void setFormattedMode(bool on);

  Signal<"onValueChange", SpinBox&, Number> valueChanged;

 protected:
  Value part(Name name) const override;
  void onSetup() override;
  void onTextChange(const std::string& now, const std::string& before) override;
  void onFocusChange(bool focused, FocusReason reason) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;

 private:
  std::string textOf(Number value) const;
  std::optional<Number> numberIn(const std::string& text) const;
  void acceptCharacters();
  void write(const std::string& text);
  void updateButtons();

  Number value_ = 1, minimum_ = 0, maximum_ = 1, step_ = 1;
  bool areButtonsShown_ = true, mouseScroll_ = true, isFormatted_ = false;
  bool keepsText_ = false;  // while the value changes
};

}  // namespace qn
