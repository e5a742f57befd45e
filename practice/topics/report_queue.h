#pragma once

#include "practice/player.h"

namespace qn::practice {

/// In which reports wait for a game master.
constexpr std::uint16_t kReportsChannel = 3;

/// Throws a Refusal for all others.
inline void requireGameMaster(const Player& player) {
  if (!player.isGameMaster()) throw Refusal("Only a gamemaster may do that.");
}

}  // namespace qn::practice
