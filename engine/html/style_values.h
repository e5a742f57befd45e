#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/html/box_rules.h"

namespace qn {

// Parsers of CSS values. All of them throw for invalid input.

[[noreturn]] void refuse(std::string_view value);
/// What lies between separators that stand outside of brackets and quotes.
std::vector<std::string_view> pieces(std::string_view text, std::string_view separators);
/// The same between blanks, without empty ones.
std::vector<std::string_view> valuesOf(std::string_view text);
/// "12px", "12".
int pixelsOf(std::string_view text);
/// Also "50%" and "calc(50% - 12px)"; none for "auto" and its kin.
std::optional<Length> lengthOf(std::string_view text);
/// "#fff", "rgb(10, 20, 30)" and the toolkit's own, as the toolkit writes them.
std::string colorOf(std::string_view text);
/// What is meant by "url(...)".
std::string addressOf(std::string_view url);

}  // namespace qn
