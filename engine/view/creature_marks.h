#pragma once

#include "engine/game/creature.h"
#include "engine/toolkit/widget.h"
#include "engine/view/paperdoll.h"

namespace qn {

/// What a creature shows on the map besides itself: a text, frames around its square, the shaders of its parts, gear.
/// Scripts and windows set it.
///
///     CreatureMarks::change(creature).frame = Color{255, 0, 0};
class CreatureMarks : public Object {
 public:
  ~CreatureMarks() override;

  /// Stands over the figure in place of name, bars and marks, wherever the creature goes, and ends with it.
  Ref<Widget> information;

  // These end when it goes out of sight.
  std::string text;            // over its figure; several lines
  std::optional<Color> frame;  // of the battle list
  std::optional<Color> mark;   // of scripts

  std::int64_t timedSquareUntil = 0;  // of the clock: the black frame of one who has struck at the player

  std::string outfitShader, mountShader, nameShader;
  bool areOutfitColorsDrawn = true;
  Oscillation bounce;
  std::vector<Ref<Paperdoll>> paperdolls;  // by their priority

  /// None where nothing was set.
  static const CreatureMarks* find(const Creature& creature);
  /// To set something; the map is drawn anew.
  static CreatureMarks& change(Creature& creature);
  /// Gives every creature the operations by which scripts set its marks, and lets the server choose its shader.
  static void publish();
};

}  // namespace qn
