#pragma once

#include "modules/game_wheel/state.h"

// Wheels for tests and benchmarks.

namespace qn::game_wheel {

/// A knight's, in a protection zone, with 4,000 points.
inline event::DestinyWheel wheelWith(const std::vector<int>& fullSlices, std::uint32_t playerId = 0) {
  event::DestinyWheel wheel{.playerId = playerId, .changeState = 1, .vocationId = 1, .points = 4000};
  for (int id : fullSlices) wheel.pointInvested[id - 1] = static_cast<std::uint8_t>(slice(id).maxPoints());
  return wheel;
}

inline std::vector<int> slicesOf(const std::vector<int>& domains) {
  std::vector<int> ids;
  for (int domain : domains) ids.insert(ids.end(), domainOrder(domain).begin(), domainOrder(domain).end());
  return ids;
}

/// Of the quality that so many mods make.
inline Gem gemWith(int id, int domain, std::vector<std::int16_t> mods) {
  const auto quality = static_cast<std::uint8_t>(mods.size() - 1);
  mods.resize(kQualities, -1);
  return {id, quality, static_cast<std::uint8_t>(domain), 0, mods[0], mods[1], mods[2]};
}

}  // namespace qn::game_wheel
