#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/value.h"

namespace qn {

/// One line, or indented by this many blanks. Throws for what JSON cannot carry.
std::string jsonEncode(const Value& value, int indent = 0);
/// Any value may stand at the top; null reads as Null. Throws with a text that says where it fails.
Value jsonDecode(std::string_view text);
/// A number as files carry it: nothing is lost, and whole numbers have neither point nor exponent. Throws for one that
/// is not finite.
std::string exactText(const Value& number);

std::string base64Encode(std::string_view bytes);
/// None for a text that is not Base64.
std::optional<std::string> base64Decode(std::string_view text);
std::string sha256(std::string_view bytes);

/// Every match from left to right, each the whole match and its groups. Texts and expressions come from strangers:
/// the time is bounded, and a bad expression gives a log line and no match.
std::vector<std::vector<std::string>> regexSearch(std::string_view text, std::string_view expression);

/// A whole number between both ends, which are included.
std::int64_t randomNumber(std::int64_t low, std::int64_t high);
void seedRandom(std::uint64_t seed);
/// Bytes that nobody can guess, for keys.
std::string randomBytes(std::size_t count);

}  // namespace qn
