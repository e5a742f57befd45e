#include "engine/view/creature_picture.h"

#include "engine/graphics/shaders.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

constexpr int kIdlePhase = 500;  // milliseconds, where the data have none

/// Pictures look north, east, south and west; who walks aslant shows a side.
std::uint8_t patternOf(Direction direction) {
  switch (direction) {
    case Direction::North:
      return 0;
    case Direction::South:
      return 2;
    case Direction::West:
    case Direction::NorthWest:
    case Direction::SouthWest:
      return 3;
    default:
      return 1;
  }
}

std::uint8_t shaderOf(const std::string& name) { return name.empty() ? 0 : Shaders::the().numberOf(name); }

}  // namespace

std::int64_t addCreature(Quads& out, Figures& figures, const CreaturePose& pose, const CreatureMarks* marks, float x,
                         float y, std::int64_t now, Color tint) {
  const Outfit& outfit = pose.outfit;
  const ThingTypes& types = ThingTypes::the();
  std::int64_t left = PhaseNow::kForever;
  const auto add = [&](FigureLook look, const std::string& shader) {
    const ThingType* type = types.thingType(look.id, look.category);
    if (!type) return;
    const ThingFrames& frames = type->frames(pose.isWalking);
    look.isWalking = pose.isWalking;
    if (look.category == ThingCategory::Creature && frames.patternsX >= 4) look.x = patternOf(pose.direction);
    if (pose.isWalking) {
      look.phase = static_cast<std::uint8_t>(std::clamp(pose.phase, 0, std::max(frames.phases - 1, 0)));
    } else if (type->record().walking.value || look.category == ThingCategory::Item) {
      const PhaseNow idle = phaseAt(frames, now, kIdlePhase);
      look.phase = static_cast<std::uint8_t>(idle.phase);
      left = std::min(left, idle.left);
    }
    if (look.z >= frames.patternsZ) look.z = 0;
    addFigure(out, figures.of(look), x, y, tint, shaderOf(shader));
  };

  static const std::string plain;
  const bool isRiding = *outfit.mount != 0;
  if (isRiding) add({.id = *outfit.mount, .category = ThingCategory::Creature}, marks ? marks->mountShader : plain);
  FigureLook look{.id = outfit.type, .category = ThingCategory::Creature};
  look.z = isRiding;
  look.addons = outfit.addons;
  look.head = outfit.head, look.body = outfit.body, look.legs = outfit.legs, look.feet = outfit.feet;
  look.isPlain = marks && !marks->areOutfitColorsDrawn;
  if (outfit.type == 0) look = {.id = outfit.auxType};
  const bool hasOwnShader = marks && !marks->outfitShader.empty();
  add(look, hasOwnShader ? marks->outfitShader : *outfit.shader);
  return left;
}

}  // namespace qn
