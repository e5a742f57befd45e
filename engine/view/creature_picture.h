#pragma once

#include "engine/game/creature.h"
#include "engine/view/creature_marks.h"
#include "engine/view/figures.h"

namespace qn {

/// A creature as the map and the widgets show it.
struct CreaturePose {
  const Outfit& outfit;
  Direction direction = Direction::South;
  bool isWalking = false;
  int phase = 0;  // of its steps
};

/// Adds a creature with all that it wears and rides; its square's corner lies at x, y. Gives the milliseconds until it
/// looks different while it stands.
std::int64_t addCreature(Quads& out, Figures& figures, const CreaturePose& pose, const CreatureMarks* marks, float x,
                         float y, std::int64_t now, Color tint = {});

}  // namespace qn
