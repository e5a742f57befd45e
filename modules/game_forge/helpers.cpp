/*
 * Gathers the forge's constants and functions into one record for scripts, and turns price lists
 * into maps keyed by tier or by class.
 */
#include "modules/game_forge/helpers.h"

#include "modules/game_forge/advice.h"
#include "modules/game_forge/outcome.h"

namespace qn::game_forge {
namespace {

/// The first of these fields that holds a number.
std::optional<std::int64_t> firstNumber(const Value& entry, std::initializer_list<const char*> fields) {
  // Stays below the largest std::int64_t, about 9.2e18, because casting a double out of range is
  // undefined. NaN fails the comparison as well, and the next field is tried.
  constexpr double kLargest = 1e18;
  for (const char* field : fields)
    if (const auto number = toNumber(entry.record().get(field).asText()); number && std::abs(*number) < kLargest)
      return static_cast<std::int64_t>(*number);
  return std::nullopt;
}

/// By the listed tier plus one.
Value normalizeTierPriceEntries(const Value& entries) {
  std::map<std::int64_t, std::int64_t> prices;
  for (const Value plain = entries.plain(); const Value& entry : plain.list())
    if (const auto tier = firstNumber(entry.plain(), {"tier", "tierId", "id"}))
      prices[*tier + 1] = firstNumber(entry.plain(), {"price", "cost", "value"}).value_or(0);
  return toValue(prices);
}

Value normalizeClassPriceEntries(const Value& entries) {
  std::map<std::int64_t, Value> prices;
  for (const Value plain = entries.plain(); const Value& entry : plain.list())
    if (const auto classification = firstNumber(entry.plain(), {"classId", "id", "classification"}))
      prices[*classification] = normalizeTierPriceEntries(entry.plain().record().get("tiers"));
  return toValue(prices);
}

}  // namespace

Value helpers() {
  return Record{
      {"green", kGreen},
      {"red", kRed},
      {"grey", kGrey},
      {"rightArrow", kRightArrow},
      {"filledRightArrow", kFilledRightArrow},
      {"baseResult", toValue(Outcome())},
      {"formatHistoryDate", toCallable([](const Value& time) { return formatHistoryDate(time); })},
      {"normalizeTierPriceEntries", toCallable([](const Value& list) { return normalizeTierPriceEntries(list); })},
      {"normalizeClassPriceEntries", toCallable([](const Value& list) { return normalizeClassPriceEntries(list); })}};
}

}  // namespace qn::game_forge
