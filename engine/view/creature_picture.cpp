/*
 * Builds the quads of one creature from back to front: effects under it, mount, dolls under the
 * outfit, the outfit, dolls over it, effects over it. Attached effects are read first, because
 * they may hide the creature, change its look or stop its walk. Each part tells how long it stays
 * the same, and the shortest time goes back to the caller, who must draw again by then.
 */
#include "engine/view/creature_picture.h"

#include "engine/graphics/painter.h"
#include "engine/graphics/shaders.h"
#include "engine/view/attached_effect.h"
#include "engine/view/creature_marks.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

constexpr int kIdlePhase = 500;  // milliseconds, where the data have none

std::uint8_t shaderOf(std::string_view name) { return Shaders::the().numberOf(name); }

// Holds what the parts of one creature share: place, pose, time and tint. The pose is kept by
// reference and has to outlive the painter.
class CreaturePainter {
 public:
  CreaturePainter(Quads& out, FigureCache& figures, const CreaturePose& pose, float x, float y, std::int64_t now,
                  Color tint)
      : out_(out), figures_(figures), pose_(pose), x_(x), y_(y), now_(now), tint_(tint) {}

  // Adds one part, or nothing where the data have no such thing. The direction and phase are
  // filled in here, so callers leave them unset.
  void add(FigureLook look, std::uint8_t shader, const Placement::Place& place = {}, double opacity = 1,
           double factor = 1, double speed = 1) {
    const ThingType* type = ThingTypes::the().thingType(look.id, look.category);
    if (!type) return;
    const ThingFrames& frames = type->frames(pose_.isWalking);
    look.isWalking = pose_.isWalking;
    if (look.category == ThingCategory::Creature)
      look.x = static_cast<std::uint8_t>(Placement::indexOf(pose_.direction));
    if (pose_.isWalking) {
      // The caller chooses the step of a walk. It is held within this part's own phases, as mount,
      // outfit and dolls may differ: step 5 of a part with 3 phases becomes 2.
      look.phase = static_cast<std::uint8_t>(std::clamp(pose_.phase, 0, std::max(frames.phases - 1, 0)));
    } else if (type->record().walking.value || look.category == ThingCategory::Item) {
      // Only items and creatures whose data carry the walking value move while they stand; others
      // keep phase 0 and ask for no redraw.
      const CurrentPhase idle = phaseAt(frames, now_, kIdlePhase, speed);
      look.phase = static_cast<std::uint8_t>(idle.phase);
      left = std::min(left, idle.left);
    }
    // A figure without a pattern for riding is drawn as if on foot.
    if (look.z >= frames.patternsZ) look.z = 0;
    if (Shaders::the().isMoving(shader)) left = std::min<std::int64_t>(left, Shaders::kPeriod);
    // Resizing below must touch this part alone, so its first vertex is remembered.
    const std::size_t first = out_.size();
    addFigure(out_, figures_.of(look), x_ + static_cast<float>(place.x), y_ + static_cast<float>(place.y),
              opacity < 1 ? tint_.withAlpha(std::max(opacity, 0.0)) : tint_, shader);
    // Larger and smaller ones keep their feet on the ground.
    if (factor != 1)
      for (Vertex& vertex : std::span(out_).subspan(first)) {
        // Measured from the creature's square and not from the part's offset, so the offset is
        // scaled too: at a factor of 1.5 a shift of 4 becomes 6, and a vertex 10 above the ground
        // ends 15 above it.
        const float middle = x_ + kSpriteSize / 2.f, ground = y_ + kSpriteSize;
        vertex.x = middle + (vertex.x - middle) * static_cast<float>(factor);
        vertex.y = ground + (vertex.y - ground) * static_cast<float>(factor);
      }
  }

  // Called once before the outfit and once after it; a doll's placement for the direction decides
  // in which call it is added.
  void addDolls(const std::vector<Ref<Paperdoll>>& dolls, bool isRiding, bool isOnTop) {
    for (const Ref<Paperdoll>& doll : dolls) {
      const Paperdoll::Settings& s = doll->settings;
      const Placement::Place& place = (isRiding ? s.onMount : s.onFoot).at(pose_.direction);
      if (place.isOnTop != isOnTop || (pose_.isOnUi && !s.isDrawnOnUi) || (isRiding && !s.showsOnMount)) continue;
      FigureLook look{.id = static_cast<std::uint16_t>(doll->lookType()), .category = ThingCategory::Creature};
      look.z = isRiding && s.usesMountPattern;
      // A doll that is only an addon takes that addon's row of the pattern; otherwise the addon is
      // a bit over the base figure. Addon 2 gives row 2 and no bits in the first case, row 0 and
      // bits 1 << 1 = 2 in the second.
      look.y = static_cast<std::uint8_t>(s.isOnlyAddon ? s.addon : 0);
      look.addons = static_cast<std::uint8_t>(!s.isOnlyAddon && s.addon > 0 ? 1 << (s.addon - 1) : 0);
      look.head = static_cast<std::uint8_t>(s.head), look.body = static_cast<std::uint8_t>(s.body);
      look.legs = static_cast<std::uint8_t>(s.legs), look.feet = static_cast<std::uint8_t>(s.feet);
      add(look, shaderOf(s.shader), place, s.opacity, s.sizeFactor, doll->speed);
    }
  }

  std::int64_t left = CurrentPhase::kForever;

 private:
  Quads& out_;
  FigureCache& figures_;
  const CreaturePose& pose_;
  float x_, y_;
  std::int64_t now_;
  Color tint_;
};

}  // namespace

std::int64_t addCreature(Quads& out, FigureCache& figures, const Creature& creature, const CreaturePose& given, float x,
                         float y, std::int64_t now, Color tint) {
  const Outfit& outfit = creature.outfit();
  const CreatureMarks* marks = CreatureMarks::find(creature);
  // A copy, since an attached effect may stop the walk.
  CreaturePose pose = given;
  bool isHidden = false;
  std::optional<FigureLook> transformed;
  if (const Attachments* attached = Attachments::find(creature))
    for (const Ref<AttachedEffect>& effect : attached->effects()) {
      if (pose.isOnUi && !effect->isDrawnOnUi) continue;
      isHidden |= effect->hidesOwner;
      // The effects come by their draw order, so the last transform wins.
      if (effect->isTransform) transformed = effect->look();
      if (effect->disablesWalkAnimation) pose.isWalking = false;
    }
  // Changed before anything is placed, so that the attached effects bounce with the figure.
  if (marks && marks->bounce.isMoving()) y -= static_cast<float>(marks->bounce.at(now));

  CreaturePainter painter(out, figures, pose, x, y, now, tint);
  if (marks && marks->bounce.isMoving()) painter.left = 0;
  const auto addAround = [&](bool isOnTop) {
    if (pose.isAlone) return;
    painter.left = std::min(painter.left,
                            addAttached(out, figures, creature, pose.direction, isOnTop, pose.isOnUi, x, y, now, tint));
  };
  addAround(false);
  // Hiding takes away mount, outfit and dolls together, but not the attached effects.
  if (!isHidden) {
    // A transformed creature has no mount, and its dolls are placed as on foot.
    const bool isRiding = *outfit.mount != 0 && !transformed;
    if (isRiding)
      painter.add({.id = *outfit.mount, .category = ThingCategory::Creature}, marks ? shaderOf(marks->mountShader) : 0);
    FigureLook look{.id = outfit.type, .category = ThingCategory::Creature};
    look.z = isRiding;
    look.addons = outfit.addons;
    look.head = outfit.head, look.body = outfit.body, look.legs = outfit.legs, look.feet = outfit.feet;
    // The pose's shader comes before that of the marks, and the outfit's own is used when both are
    // empty.
    const std::uint8_t shader = shaderOf(!pose.outfitShader.empty()              ? pose.outfitShader
                                         : marks && !marks->outfitShader.empty() ? std::string_view(marks->outfitShader)
                                                                                 : std::string_view(*outfit.shader));
    look.isPlain = (marks && !marks->areOutfitColorsDrawn) || !Shaders::the().get(shader).drawsOutfitColors;
    // These two replace the whole look, colours and addons included, so they have to follow the
    // lines that fill it. A transform also wins over an outfit of type 0.
    if (outfit.type == 0) look = {.id = outfit.auxType};
    if (transformed) look = *transformed;
    const auto& dolls = Paperdolls::of(creature);
    painter.addDolls(dolls, isRiding, false);
    painter.add(look, shader);
    painter.addDolls(dolls, isRiding, true);
  }
  addAround(true);
  return painter.left;
}

}  // namespace qn
