#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace qn::corelib {

/// A key and a value.
using StringPair = std::array<std::string, 2>;

// The text form of the bot's ".cfg" files: "key:value" lines, and for a value of several lines
//
//     key:[[
//     first line
//     second line
//     ]]
//
// What this form cannot hold (a key with a colon, a value with "]]" in it) stands in a line of its own kind,
// ":\key:value" with escapes. So every list comes back as it was.

std::string encodeStringPairs(const std::vector<StringPair>& pairs);
/// Takes any text and skips what does not fit the form.
std::vector<StringPair> decodeStringPairs(std::string_view text);

}  // namespace qn::corelib
