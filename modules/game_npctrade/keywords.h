#pragma once

#include "engine/base/value.h"

namespace qn::game_npctrade {

/// For Widget::setColoredText. What stands in braces is a word to click on, up to its first comma; nothing else in the
/// text is markup.
List getHighlightedText(std::string_view text, const std::string& color = "white",
                        const std::string& highlightColor = "#1f9ffe");

/// Where a keyword button's icon lies in the strip: "224 0 32 32".
std::string getIconClip(int id);

}  // namespace qn::game_npctrade
