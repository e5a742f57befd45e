#pragma once

#include <cstdint>

namespace qn {

/// What a server of one version speaks and another does not. The first fifteen numbers are shared with scripts of old.
enum class Feature : std::uint8_t {
  None = 0,
  GameProtocolChecksum = 1,
  GameAccountNames = 2,
  GameChallengeOnLogin = 3,
  GamePenalityOnDeath = 4,
  GameNameOnNpcTrade = 5,
  GameDoubleFreeCapacity = 6,
  GameDoubleExperience = 7,
  GameTotalCapacity = 8,
  GameSkillsBase = 9,
  GamePlayerRegenerationTime = 10,
  GameChannelPlayerList = 11,
  GamePlayerMounts = 12,
  GameEnvironmentEffect = 13,
  GameCreatureEmblems = 14,
  GameItemAnimationPhase = 15,
};

}  // namespace qn
