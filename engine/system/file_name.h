#pragma once

#include <string>
#include <string_view>

namespace qn {

/// Any text as the name of one file, with special characters percent-encoded.
std::string fileNameOf(std::string_view text);

}  // namespace qn
