#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_analyser {

struct TargetQuestion {
  std::string title, caption;  // translated
  const char* picture;         // among the labels
  const char* fieldId;
  double value;
  /// What is typed passes checkNumber.
  bool isFiltered = false;
};

/// Asks for a number, in the place of an earlier question: "500,000" is one, and what does not read as one is 0. The
/// dialog ends with the game and with its owner.
void askForTarget(Object& owner, const TargetQuestion& question, std::function<void(double)> answered);

/// More than one character that is no number from 0 up becomes "0". Separators may stand anywhere, as while one types.
void checkNumber(Widget& edit, const std::string& text);

}  // namespace qn::game_analyser
