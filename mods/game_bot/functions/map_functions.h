#pragma once

#include "engine/game/approach.h"
#include "engine/game/creature.h"

namespace qn::game_bot {

// Among the creatures that are seen from the character's place, or none.

Creature* creatureInSight(std::uint32_t id, bool allFloors = false);
Creature* creatureNamed(std::string_view name, bool allFloors = false, bool playersOnly = false);

/// The square by which the character has just left this one for another floor or a distant place: the stairs, the hole
/// or the teleport beside it.
Position passageBeside(const Position& square);

/// Asks the server to walk there, without predicting a step. False when there is no path.
bool autoWalk(const Position& to, int maxSteps, const Approach& approach);
/// The same by the first approach that finds a way.
bool autoWalkAnyhow(const Position& to, int maxSteps, std::initializer_list<Approach> approaches);

}  // namespace qn::game_bot
