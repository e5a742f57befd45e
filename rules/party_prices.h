#pragma once

#include <cstdint>

namespace qn {

/// By which prices a party's loot and supplies are counted: the "priceType" of its reports.
enum class PartyPrices : std::uint8_t { Market, Leader };

}  // namespace qn
