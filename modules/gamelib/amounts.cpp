#include "modules/gamelib/amounts.h"

#include <fmt/format.h>

#include "engine/base/text.h"
#include "engine/script/script_host.h"

namespace qn {

std::string groupThousands(std::string_view text, std::string_view separator) {
  constexpr std::string_view kDigits = "0123456789";
  const std::size_t first = std::min(text.find_first_of(kDigits), text.size()),
                    end = std::min(text.find_first_not_of(kDigits, first), text.size());
  return std::string(text.substr(0, first)) + withThousands(text.substr(first, end - first), separator) +
         std::string(text.substr(end));
}

std::string goldText(std::int64_t amount, GoldForm form) {
  struct Step {
    std::int64_t least, unit;
    const char* suffix;
  };
  constexpr Step kSteps[][2] = {{{1'000'000'000, 1'000'000, " kk"}, {100'000'000, 1'000, " k"}},
                                {{10'000'001, 1'000'000, " kk"}, {1'000'001, 1'000, " k"}},
                                {{1'000'000, 1'000'000, " kk"}, {10'000, 1'000, " k"}}};
  for (const Step& step : kSteps[static_cast<int>(form)])
    if (amount >= step.least) return groupThousands(std::to_string(amount / step.unit)) + step.suffix;
  return groupThousands(std::to_string(amount));
}

std::string shortText(std::string_view text, std::size_t limit) {
  if (text.size() <= limit) return std::string(text);
  return std::string(text.substr(0, limit - std::min<std::size_t>(limit, 3))) + "...";
}

std::string hoursAndMinutes(std::int64_t seconds) {
  constexpr std::int64_t kHour = 3600;
  const std::int64_t rest = (seconds % kHour + kHour) % kHour;
  return fmt::format("{:02}:{:02}", (seconds - rest) / kHour, rest / 60);
}

void publishAmounts(ScriptHost& host) {
  const auto textOf = [](const Value& value) {
    return value.isNone() || value == Value(false) ? ""
           : value.isNumber()                      ? numberText(value.number())
                                                   : value.asText();
  };
  host.publish("comma_value", [textOf](Value value) { return groupThousands(textOf(value)); });
  host.publish("formatMoney",
               [textOf](Value amount, std::string separator) { return groupThousands(textOf(amount), separator); });
  host.publish("convertLongGold", [](double amount, bool isShort, bool isNormalized) {
    return goldText(static_cast<std::int64_t>(amount), isNormalized ? GoldForm::Normalized
                                                       : isShort    ? GoldForm::Short
                                                                    : GoldForm::Whole);
  });
  host.publish("short_text", [](std::optional<std::string> text, std::optional<int> limit) {
    return shortText(text.value_or(""), static_cast<std::size_t>(std::max(limit.value_or(20), 0)));
  });
  host.publish("formatTimeBySeconds",
               [](double seconds) { return hoursAndMinutes(static_cast<std::int64_t>(seconds)); });
  host.publish("formatTimeByMinutes",
               [](double minutes) { return hoursAndMinutes(static_cast<std::int64_t>(minutes * 60)); });
}

}  // namespace qn
