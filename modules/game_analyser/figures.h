#pragma once

#include <cstdint>
#include <string>

#include "engine/base/clock.h"
#include "engine/base/value.h"
#include "engine/protocol/numbers.h"

// How the analysers reckon and write their figures.

namespace qn::game_analyser {

/// "9,999,999", then "10,000K", and from a hundred million on "100KK".
std::string formatLargeNumber(std::int64_t value);
/// By the whole seconds that have passed; 0 within the first.
std::int64_t perHour(std::int64_t amount, std::int64_t elapsedMs);
/// "45.3%"
std::string shareText(std::int64_t part, std::int64_t total);
/// "02:45h" from one second to another; a start of 0 is no session.
std::string sessionLength(std::int64_t start, std::int64_t end = unixTime());
/// "2024-05-01, 14:03:09"
std::string momentText(std::int64_t seconds);
/// "Session data: From ... to ...", and the length in a second line.
std::string sessionHeading(std::int64_t start, std::int64_t end = unixTime());
/// "2h 30min", "55 minutes"; "-" for who gains nothing.
std::string timeToLevel(std::int64_t missing, std::int64_t hourly);
/// "1d 01h 01min", "45s", "No Cooldown"
std::string countdownText(std::int64_t seconds);

inline constexpr int kGaugeMiddle = 71;
/// Pixels from the gauge's left: the middle at the target, the right end from twice the target on.
int arrowOffset(std::int64_t rate, double target);

/// A number, or a text that reads as one; 0 for all else, and for what is not finite.
double numberOrZero(const Value& value);
/// With thousands separators.
std::string targetText(double target);

std::string getCombatName(CombatElement element);
std::string combatIcon(CombatElement element);

// Items

std::string itemName(std::uint16_t itemId);
/// What it fetches on average in the market.
std::int64_t meanPrice(std::uint16_t itemId);
/// Of one piece: a coin's worth, else the cyclopedia's value, and without a cyclopedia what traders pay.
std::int64_t lootPrice(std::uint16_t itemId);
/// Of one piece: what traders ask, unless none sells it or the player values it as the market does.
std::int64_t supplyPrice(std::uint16_t itemId);

}  // namespace qn::game_analyser
