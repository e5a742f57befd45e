#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// What code has changed about a widget's looks, over those of its style.
struct Widget::StyleOverrides {
  ComputedStyle looks;
  std::vector<StyleField> parts;
};

/// A widget's text as it is laid out, and what that depends on.
struct Widget::TextState {
  std::vector<TextLayout::Run> runs;
  std::vector<std::pair<std::size_t, std::size_t>> events;
  TextLayout layout;
  const Font* font = nullptr;
  int wrapWidth = 0, overflowLimit = 0, align = 0, lineHeight = 0;
  bool isStale = true;
};

/// The looks of a widget without any style.
const std::shared_ptr<const ComputedStyle>& defaultStyle();

}  // namespace qn
