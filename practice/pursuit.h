#pragma once

#include "practice/game.h"

namespace qn::practice {

/// Whether nothing stands between them, and they are no more squares apart than these.
bool isInReach(const Game& game, const Position& from, const Position& to, int reach);

/// The first step of a short way that brings a creature so close to another. It never leads over stairs, and leads
/// no monster into a protected place. None when it is there already, or finds no way.
std::optional<Direction> stepTowards(const Game& game, const Creature& pursuer, const Position& goal, int reach = 1);

}  // namespace qn::practice
