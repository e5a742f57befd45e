#pragma once

#include "engine/things/definitions.h"
#include "engine/things/thing_types.h"

namespace qn::game_market {

inline constexpr std::uint16_t kFirstWare = 1000;

/// For tests and benchmarks: grass, and so many stackable items of the market. Classifications 0 to 4 take turns, and
/// the names are in no order.
inline void defineWares(int count) {
  using enum ThingAttribute;
  Definitions definitions;
  definitions.things[0].push_back({.id = 100, .name = "grass", .attributes = {Ground}});
  for (int each = 0; each < count; ++each) {
    const std::string name = "ware number " + std::to_string(each * 7919 % count);
    definitions.things[0].push_back({.id = static_cast<std::uint16_t>(kFirstWare + each),
                                     .name = name,
                                     .attributes = {Pickupable, Stackable, Market},
                                     .equipment = Equipment{.classification = static_cast<std::uint8_t>(each % 5)},
                                     .market = MarketData{static_cast<std::uint16_t>(each % 27 + 1), name}});
  }
  ThingTypes::the().setDefinitions(std::move(definitions));
}

}  // namespace qn::game_market
