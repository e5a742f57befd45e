/*
 * Small helpers that turn amounts, times, elements and items into the texts, rates and prices
 * which the analysers show. They keep no state of their own, and most of them answer odd input
 * such as a zero total, a start of zero or an unknown item with a plain default.
 */
#include "modules/game_analyser/figures.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/things/thing_types.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/durations.h"

namespace qn::game_analyser {

// Shortens from eight digits on, and always downwards: 9,999,999 stays whole, 12,345,678 gives
// "12,345K" and 123,456,789 gives "123KK". Dividing and comparing with zero treats negative values
// alike.
std::string formatLargeNumber(std::int64_t value) {
  if (value / 100'000'000 != 0) return groupThousands(value / 1'000'000) + "KK";
  if (value / 10'000'000 != 0) return groupThousands(value / 1000) + "K";
  return groupThousands(value);
}

std::int64_t perHour(std::int64_t amount, std::int64_t elapsedMs) {
  // Whole seconds only, so anything under one second gives zero and not a huge rate. 500 in 90,500
  // ms count as 90 seconds and make 20,000.
  const std::int64_t seconds = elapsedMs / 1000;
  return seconds > 0 ? roundToWhole(std::floor(3600.0 * amount / seconds)) : 0;
}

std::string shareText(std::int64_t part, std::int64_t total) {
  return groupThousands(fmt::format("{:.1f}%", total > 0 ? 100.0 * part / total : 0.0));
}

std::string sessionLength(std::int64_t start, std::int64_t end) {
  // A start of zero means that no session has begun. One that has lasts at least a second, even if
  // the end isn't later than the start.
  return durationText(start > 0 ? std::max<std::int64_t>(end - start, 1) : 0, DurationForm::ClockWithUnit);
}

std::string momentText(std::int64_t seconds) { return formatLocalTime(seconds, "%Y-%m-%d, %H:%M:%S").value_or(""); }

std::string sessionHeading(std::int64_t start, std::int64_t end) {
  const std::string length = "Session: " + sessionLength(start, end);
  if (start == 0) return length;
  return fmt::format("Session data: From {} to {}\n{}", momentText(start), momentText(end), length);
}

std::string timeToLevel(std::int64_t missing, std::int64_t hourly) {
  if (hourly <= 0) return "-";
  // 90 minutes become "1h 30min"; anything below two minutes, even zero, reads "1 minute".
  const std::int64_t minutes = roundToWhole(std::floor(60.0 * missing / hourly));
  if (minutes >= 60) return tr("%dh %dmin", minutes / 60, minutes % 60);
  return minutes >= 2 ? tr("%d minutes", minutes) : tr("1 minute");
}

std::string countdownText(std::int64_t seconds) {
  if (seconds <= 0) return tr("No Cooldown");
  // Exactly 60 is still "60s"; longer times take the form with days.
  return seconds <= 60 ? fmt::format("{}s", seconds) : durationText(seconds, DurationForm::Days);
}

int arrowOffset(std::int64_t rate, double target) {
  // A rate on target puts the arrow at kGaugeMiddle, and twice the target or more at the far end.
  // Targets below 1 count as 1, which avoids dividing by zero.
  const double offset = std::ceil(static_cast<double>(rate) * kGaugeMiddle / std::max(target, 1.0));
  // Clamped before the cast, as a double beyond the range of int can't be converted.
  return static_cast<int>(std::clamp(offset, 0.0, 2.0 * kGaugeMiddle));
}

double numberOrZero(const Value& value) {
  // Accepts a number written as text as well; text that isn't one gives zero.
  const double number = value.isNumber() ? value.number() : toNumber(trim(value.text())).value_or(0);
  return std::isfinite(number) ? number : 0;
}

std::string targetText(double target) { return groupThousands(target); }

std::string getCombatName(CombatElement element) {
  const ElementLook* look = elementLook(element);
  return look ? look->name : "Unknown";
}

std::string combatIcon(CombatElement element) {
  if (const ElementLook* look = elementLook(element)) return look->picture;
  const bool isAgony = static_cast<int>(element) <= 12;  // the two after those that have names
  return isAgony ? "/game_analyser/images/agony" : "/game_analyser/images/unknown";
}

std::string itemName(std::uint16_t itemId) {
  const ThingType* type = ThingTypes::the().thingType(itemId);
  return type && !type->name().empty() ? type->name() : "Unknown Item";
}

std::int64_t meanPrice(std::uint16_t itemId) {
  const ThingType* type = ThingTypes::the().thingType(itemId);
  return type ? type->record().meanPrice : 0;
}

std::int64_t lootPrice(std::uint16_t itemId) {
  constexpr std::pair<std::uint16_t, int> kCoins[] = {{3031, 1}, {3035, 100}, {3043, 10'000}};
  // Coins have fixed values, whatever the Cyclopedia says; for other items its current value comes
  // before the one from getNpcValue().
  for (const auto& [coin, worth] : kCoins)
    if (itemId == coin) return worth;
  if (const auto* cyclopedia = loaded<Cyclopedia>()) return cyclopedia->items().getCurrentItemValue(itemId);
  return ItemValues::getNpcValue(ThingTypes::the().thingType(itemId));
}

std::int64_t supplyPrice(std::uint16_t itemId) {
  const std::int64_t market = meanPrice(itemId),
                     asked = ItemValues::getNpcValue(ThingTypes::the().thingType(itemId), false);
  const auto* cyclopedia = loaded<Cyclopedia>();
  // The market's mean price is taken if there is no other, or if the Cyclopedia values the item at
  // just that price. With 50 asked and a mean of 70, a Cyclopedia value of 70 gives 70 and any
  // other gives 50.
  return asked == 0 || (cyclopedia && cyclopedia->items().getCurrentItemValue(itemId) == market) ? market : asked;
}

}  // namespace qn::game_analyser
