#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

// Amounts and names as windows write them. For times, see durations.h.

namespace qn {

class ScriptHost;

/// Writes the first number in a text as the player's language does: "-1234.5 oz" becomes "-1,234.5 oz" in English, and
/// "-1 234,5 oz" in German.
std::string groupThousands(std::string_view text);
/// 1234567 gives "1,234,567".
std::string groupThousands(std::integral auto amount) { return groupThousands(std::to_string(amount)); }
std::string groupThousands(double amount);

/// The same in English, for scripts: they read "1,234.5" in every language.
std::string withCommas(std::string_view text);
std::string withCommas(std::integral auto amount) { return withCommas(std::to_string(amount)); }

/// The other way round, for amounts that players type: "20,000", "20.000" and "20 000" give "20000". A text without
/// groups of three digits stays as it is.
std::string withoutThousands(std::string_view text);

/// For fields in which a whole amount is typed, however it is grouped: "2.000.000" gives "2000000".
std::string digitsOf(std::string text);

enum class GoldForm {
  Whole,       // shortened only where nobody reads it any more: "1,500 kk"
  Short,       // from a million on
  Normalized,  // always as short as can be: "25 k"
};
std::string goldText(std::int64_t amount, GoldForm form = GoldForm::Whole);

/// No more than so many bytes; what is longer ends in three dots.
std::string shortText(std::string_view text, std::size_t limit = 20);

/// Gives scripts the same, and two ways to write a duration.
void publishAmounts(ScriptHost& host);

}  // namespace qn
