#pragma once

#include <string>
#include <vector>

#include "engine/base/value.h"
#include "engine/graphics/text_layout.h"

namespace qn {

/// A text and the colours of its pieces.
struct ColoredText {
  std::string text;
  std::vector<TextLayout::Run> runs;
  std::vector<std::pair<std::size_t, std::size_t>> events;  // words to click on: first byte and length
};

/// From one text in which "{text, colour}" is a coloured piece, or from a list of texts, each followed by its colour
/// and perhaps a font: the safe form for texts from outside. A brace that begins no such piece stays as it is.
///
/// In the first form, "[text-event]word[/text-event]" marks a word to click on, which is underlined unless it begins
/// with the character 1. In the list, such a word stands as {word = "trade"} in the place of a text.
ColoredText coloredText(const Value& value);

/// A text in which "[color=#rrggbb]" and "[/color]" enclose what has a colour of its own, as pieces and their colours:
/// `label.setColoredText(colorMarkup("A [color=#ff9468]dangerous[/color] beast"))`. A tag without an end is plain text.
List colorMarkup(std::string_view text, std::string_view plainColor = "#ffffff");

/// The runs of a text's first characters.
std::vector<TextLayout::Run> cutRuns(const std::vector<TextLayout::Run>& runs, std::size_t length);

}  // namespace qn
