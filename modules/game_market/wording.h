#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "engine/base/translation_marker.h"

// How the market writes amounts, times and names. Some of these have namesakes of another meaning in gamelib.

namespace qn::game_market {

/// "5,000"; with the sign "+5,000".
std::string convertGold(std::int64_t amount, bool showSign = false);
/// With one decimal: "1.5K", "123.5M", "1.2B".
std::string convertLongGold(double amount);
/// In local time.
std::string offerTime(std::uint32_t timestamp);
/// "5x sword"; "70,000x+ arrow" for more than a slot can count.
std::string countedName(std::int64_t count, std::string_view name);
/// What has become of an offer, translated; empty for an unknown state.
std::string stateText(std::uint8_t state);

// These are English: show them through tr.

/// By the number of an offer's state.
inline constexpr const char* kOfferStates[] = {N_("Active"), N_("Cancelled"), N_("Expired"), N_("Accepted")};
/// By the number of a detail less one.
std::span<const char* const> detailNames();
std::string translateWheelVocation(std::optional<int> vocationId);

/// Marks the first occurrence of a text as "{colour,text}".
std::string withColoredPart(const std::string& whole, const std::string& text, const std::string& color);

}  // namespace qn::game_market
