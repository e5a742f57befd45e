#pragma once

#include <string>
#include <vector>

#include "engine/graphics/font.h"
#include "engine/graphics/painter.h"

namespace qn {

/// A text and the colours of its pieces.
struct ColoredText {
  std::string text;
  std::vector<TextLayout::Run> runs;
};

/// From one text in which "{text, colour}" is a coloured piece, or from a list of texts, each followed by its colour
/// and perhaps a font: the safe form for texts from outside. A brace that begins no such piece stays as it is.
ColoredText coloredText(const Value& value);

/// The runs of a text's first characters.
std::vector<TextLayout::Run> cutRuns(const std::vector<TextLayout::Run>& runs, std::size_t length);

}  // namespace qn
