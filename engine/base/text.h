#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qn {

// Texts are bytes of the code page Windows-1252 everywhere inside the program; what comes from or goes to the
// system (keyboard, clipboard, file names, web pages) passes fromUtf8 and toUtf8. Nothing here asks the
// system's locale.

std::string_view trim(std::string_view text);
std::string toLower(std::string_view text);
std::string toUpper(std::string_view text);
bool equalsIgnoringCase(std::string_view a, std::string_view b);
/// Accents do not count either: "Otworz" contains "otwórz".
bool containsIgnoringCase(std::string_view text, std::string_view part);
/// "Jorg" for "Jörg".
std::string withoutAccents(std::string_view text);
/// Every piece between the separators, empty ones too; an empty text gives one empty piece.
std::vector<std::string_view> split(std::string_view text, char separator);
/// The pieces between runs of blanks and tabs.
std::vector<std::string_view> words(std::string_view text);
std::string join(const std::vector<std::string>& pieces, std::string_view separator);
std::string replaceAll(std::string_view text, std::string_view what, std::string_view with);

/// The whole text as a number ("12", "-0.5", "1e3"), or none.
std::optional<double> toNumber(std::string_view text);
/// Up to 14 significant digits, no point or exponent for whole numbers: 25, 0.35.
std::string numberText(double number);
/// The nearest whole number, halves away from zero; what lies outside 64 bits gives the nearest end, no number 0.
std::int64_t roundToWhole(double number);
/// 1234567 gives "1,234,567".
std::string withThousands(std::string_view digits, std::string_view separator = ",");
/// Two lower-case digits for each byte: "00ff".
std::string hexText(std::string_view bytes);

std::string toUtf8(std::string_view text);
/// The same for a text of which some, or all, may be UTF-8 already.
std::string mixedToUtf8(std::string_view text);
/// Latin letters that Windows-1252 lacks become plain ones, and its other gaps "?".
std::string fromUtf8(std::string_view text);
/// Some editors begin every UTF-8 file with a mark.
std::string_view withoutUtf8Mark(std::string_view text);

}  // namespace qn
