/*
 * Writes numbers, gold amounts and shortened texts for windows and scripts, and reads typed
 * amounts back. Numbers pass through writeNumber, which groups the first run of digits and leaves
 * the words around it alone; groupThousands gives it the separators of the current locale,
 * withCommas the English ones. goldText divides by a unit before it groups, so its result depends
 * on the locale too.
 */
#include "modules/gamelib/amounts.h"

#include <cmath>
#include <regex>

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/script/script_host.h"
#include "modules/gamelib/durations.h"

namespace qn {

namespace {

std::string writeNumber(std::string_view text, std::string_view thousands, std::string_view decimal) {
  constexpr std::string_view kDigits = "0123456789";
  // Without a digit both are the text's size, so the whole text is copied as the part ahead of the
  // number.
  const std::size_t first = std::min(text.find_first_of(kDigits), text.size()),
                    end = std::min(text.find_first_not_of(kDigits, first), text.size());
  std::string_view rest = text.substr(end);
  std::string written(text.substr(0, first));
  written += withThousands(text.substr(first, end - first), thousands);
  // A dot is a decimal point only if a digit follows at once: "1234.5 oz" gets the locale's sign,
  // "1234. Next" keeps its dot.
  if (rest.starts_with('.') && rest.find_first_of(kDigits) == 1) {
    written += decimal;
    rest.remove_prefix(1);
  }
  return written.append(rest);
}

}  // namespace

std::string withCommas(std::string_view text) { return writeNumber(text, ",", "."); }

std::string groupThousands(std::string_view text) {
  const Locale* locale = currentLocale().get();
  if (!locale || !locale->formatNumbers) return withCommas(text);
  constexpr std::string_view kNoBreakSpace = "\xA0";  // no line ends within a number
  const bool isBlank = locale->thousandsSeperator == " ";
  return writeNumber(text, isBlank ? kNoBreakSpace : locale->thousandsSeperator, locale->decimalSeperator);
}

std::string groupThousands(double amount) { return groupThousands(numberText(amount)); }

std::string withoutThousands(std::string_view text) {
  // \1 asks for the same separator throughout: "1.234.567" matches and loses its dots, while
  // "1,234.567" and "12,34" stay as they are.
  static const std::regex kGrouped(R"(\s*[+-]?\d{1,3}([., ])\d{3}(\1\d{3})*\s*)");
  std::string plain(text);
  if (std::regex_match(plain, kGrouped)) std::erase_if(plain, [](char c) { return c == '.' || c == ',' || c == ' '; });
  return plain;
}

std::string digitsOf(std::string text) {
  std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
  return text;
}

std::string goldText(std::int64_t amount, GoldForm form) {
  struct Step {
    std::int64_t least, unit;
    const char* suffix;
  };
  // One row for each GoldForm, in the enum's order, and the larger step first because the first
  // that fits is taken. The division drops the remainder: 1,999,999 gives "1 kk" when normalized
  // and "1,999 k" when short.
  constexpr Step kSteps[][2] = {{{1'000'000'000, 1'000'000, " kk"}, {100'000'000, 1'000, " k"}},
                                {{10'000'001, 1'000'000, " kk"}, {1'000'001, 1'000, " k"}},
                                {{1'000'000, 1'000'000, " kk"}, {10'000, 1'000, " k"}}};
  for (const Step& step : kSteps[static_cast<int>(form)])
    if (amount >= step.least) return groupThousands(amount / step.unit) + step.suffix;
  return groupThousands(amount);
}

std::string shortText(std::string_view text, std::size_t limit) {
  if (text.size() <= limit) return std::string(text);
  // With a limit of 20, a text of 25 bytes keeps its first 17. The inner min keeps the unsigned
  // subtraction from wrapping for limits under 3.
  return std::string(text.substr(0, limit - std::min<std::size_t>(limit, 3))) + "...";
}

void publishAmounts(ScriptHost& host) {
  const auto textOf = [](const Value& value) {
    return value.isNone() || value == Value(false) ? ""
           : value.isNumber()                      ? numberText(value.number())
                                                   : value.asText();
  };
  host.publish("comma_value", [textOf](Value value) { return withCommas(textOf(value)); });
  host.publish("formatMoney",
               [textOf](Value amount, std::string separator) { return writeNumber(textOf(amount), separator, "."); });
  host.publish("convertLongGold", [](double amount, bool isShort, bool isNormalized) {
    // goldText groups by the current locale, so this must live until the text is written.
    const InEnglish forScripts;
    return goldText(roundToWhole(std::trunc(amount)), isNormalized ? GoldForm::Normalized
                                                      : isShort    ? GoldForm::Short
                                                                   : GoldForm::Whole);
  });
  host.publish("short_text", [](std::optional<std::string> text, std::optional<int> limit) {
    // A negative limit becomes 0 before the cast, which would otherwise make it huge.
    return shortText(text.value_or(""), static_cast<std::size_t>(std::max(limit.value_or(20), 0)));
  });
  host.publish("formatTimeBySeconds", [](double seconds) { return durationText(roundToWhole(std::floor(seconds))); });
  // Multiplied before it is rounded down, so 1.5 minutes count as 90 seconds.
  host.publish("formatTimeByMinutes",
               [](double minutes) { return durationText(roundToWhole(std::floor(minutes * 60))); });
}

}  // namespace qn
