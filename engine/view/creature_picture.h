#pragma once

#include "engine/game/creature.h"
#include "engine/view/figure_cache.h"

namespace qn {

/// How a creature stands, on the map or in a widget.
struct CreaturePose {
  Direction direction = Direction::South;
  bool isWalking = false;
  int phase = 0;  // of its steps
  bool isOnUi = false;
  bool isAlone = false;                // without the effects around it
  std::string_view outfitShader = {};  // in place of its own
};

/// Adds a creature with all that it wears, rides and is surrounded by; its square's corner lies at x, y. Gives the
/// milliseconds until it looks different while it stands; 0: at once.
std::int64_t addCreature(Quads& out, FigureCache& figures, const Creature& creature, const CreaturePose& pose, float x,
                         float y, std::int64_t now, Color tint = {});

}  // namespace qn
