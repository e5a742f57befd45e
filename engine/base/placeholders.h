#pragma once

#include <string>
#include <string_view>

#include "engine/base/value.h"

namespace qn {

/// Fills printf-style placeholders: "%s", "%d", "%.2f", "%5d", and "%%" for a percent sign. Each takes the next value,
/// whatever its kind; one that has no value, or no meaning, stays as it is written.
std::string fillPlaceholders(std::string_view text, Arguments values);

/// The kinds of a text's placeholders in their order: "sd" for "%s has %d points". Two texts that agree in it can take
/// the same values.
std::string placeholdersOf(std::string_view text);

}  // namespace qn
