#pragma once

#include "engine/protocol/records.h"

// The progression wheel and its gems.

namespace qn::request {

struct RequestWheel {
  std::uint32_t creature = 0;
};
DESCRIBE(RequestWheel, creature)

/// Gems by their numbers, -1 for none.
struct ApplyWheel {
  std::array<std::uint8_t, 36> points{};
  std::int32_t greenGemId = -1, redGemId = -1, aquaGemId = -1, purpleGemId = -1;
};
DESCRIBE(ApplyWheel, points, greenGemId, redGemId, aquaGemId, purpleGemId)

/// 0 destroys, 1 reveals, 2 changes the domain, 3 locks or unlocks, 4 enhances a mod.
struct SendGemAction {
  std::uint8_t actionType = 0;
  std::int32_t param = 0;
  std::uint16_t pos = 0;
};
DESCRIBE(SendGemAction, actionType, param, pos)

}  // namespace qn::request

namespace qn::event {

/// Mods by their numbers, -1 for none.
struct Gem {
  std::int32_t gemID = 0;
  std::uint8_t gemType = 0;    // 0 lesser, 1 regular, 2 greater
  std::uint8_t gemDomain = 0;  // 0 green, 1 red, 2 aqua, 3 purple
  std::uint8_t locked = 0;
  std::int16_t lesserBonus = -1, regularBonus = -1, supremeBonus = -1;
};
DESCRIBE(Gem, gemID, gemType, gemDomain, locked, lesserBonus, regularBonus, supremeBonus)

struct DestinyWheel {
  std::uint32_t playerId = 0;
  std::uint8_t canView = 0, changeState = 0, vocationId = 0;
  std::uint16_t points = 0, scrollPoints = 0;
  std::array<std::uint8_t, 36> pointInvested{};
  Ordered<std::uint16_t, std::uint16_t> usedPromotionScrolls;
  std::vector<std::int32_t> equipedGems;
  std::vector<Gem> atelierGems;
  Ordered<std::uint16_t, std::uint8_t> basicUpgraded, supremeUpgraded;
  std::uint16_t earnedFromAchievements = 0;
};
DESCRIBE(DestinyWheel, playerId, canView, changeState, vocationId, points, scrollPoints, pointInvested,
         usedPromotionScrolls, equipedGems, atelierGems, basicUpgraded, supremeUpgraded, earnedFromAchievements)

}  // namespace qn::event
