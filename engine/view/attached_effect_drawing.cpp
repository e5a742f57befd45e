// The quads of the effects that are attached to a thing, a square or another effect.

#include <algorithm>

#include "engine/graphics/shaders.h"
#include "engine/things/thing_types.h"
#include "engine/view/attached_effect.h"
#include "engine/view/missile_look.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

// The owner's own effects are at depth 0, so five levels are drawn. The limit also ends the
// recursion where effects are attached to each other in a ring.
constexpr int kDeepest = 4;  // effects on effects

/// Makes a part of a picture larger, as the whole picture becomes as large as wanted (0: as it is) and more. `from`:
/// where the picture begins.
void stretch(std::span<Vertex> quads, float Vertex::*way, float from, int size, int wanted, double grown) {
  // A width of 32, wanted as 64 and grown by 8, gives 72 / 32 = 2.25. The middle stays in place,
  // so an edge 16 from it ends 36 from it. The size divides, so it must not be 0.
  const auto factor = static_cast<float>(((wanted > 0 ? wanted : size) + grown) / size);
  if (factor == 1) return;
  const float middle = from + static_cast<float>(size) / 2;
  for (Vertex& vertex : quads) vertex.*way = middle + (vertex.*way - middle) * factor;
}

// Goes through the effects in their draw order and calls itself for the parts of each: those under
// it, its own figure, those over it. The result is the shortest time that any of them gave, or
// kForever where nothing changes.
std::int64_t addEffects(Quads& out, FigureCache& figures, const Object& owner, Direction direction, bool isOnTop,
                        bool isOnUi, float x, float y, std::int64_t now, Color tint, int depth) {
  std::int64_t left = CurrentPhase::kForever;
  const Attachments* all = Attachments::find(owner);
  if (!all || depth > kDeepest) return left;
  for (const Ref<AttachedEffect>& effect : all->effects()) {
    const Placement::Place& place = effect->placement.at(direction);
    if (place.isOnTop != isOnTop || (isOnUi && !effect->isDrawnOnUi)) continue;
    const std::int64_t age = now - effect->start();
    // 0 means that the picture changes all the time. An effect skipped above does not count, so
    // one that lies on the other side costs no redraws in this pass.
    if (effect->bounce.isMoving() || effect->pulse.isMoving() || effect->fade.isMoving()) left = 0;
    float atX = x + static_cast<float>(place.x),
          atY = y + static_cast<float>(place.y) - static_cast<float>(effect->bounce.at(age));
    Point way;
    if (const auto& flight = effect->flight) {
      way = {flight->to.x - flight->from.x, flight->to.y - flight->from.y};
      // With a duration of 400, an age of 100 and a way of 64, the effect is 16 from its start. A
      // duration of 0 gives a share of 1 without a division, so it stands at the end.
      const float share = age < effect->duration ? static_cast<float>(age) / static_cast<float>(effect->duration) : 1;
      atX += static_cast<float>(flight->from.x) + static_cast<float>(way.x) * share;
      atY += static_cast<float>(flight->from.y) + static_cast<float>(way.y) * share;
      if (share < 1) left = 0;
    }
    double opacity = effect->opacity;
    if (effect->fade.isMoving()) opacity *= std::clamp(effect->fade.at(age) / 100, 0.0, 1.0);
    const Color shade = tint.withAlpha(std::clamp(opacity, 0.0, 1.0));
    const std::uint8_t shader = Shaders::the().numberOf(effect->shader);
    if (Shaders::the().isMoving(shader)) left = std::min<std::int64_t>(left, Shaders::kPeriod);

    // Parts get the moved place and the faded shade, so they bounce, fly and fade with the effect.
    left = std::min(left, addEffects(out, figures, *effect, direction, false, isOnUi, atX, atY, now, shade, depth + 1));
    // Stays null for an effect with neither picture nor thing, and for a transform, whose look
    // addCreature draws in place of the owner's.
    const Figure* figure = nullptr;
    if (!effect->image().empty()) {
      figure = &figures.ofImage(effect->image());
    } else if (const ThingType* type = ThingTypes::the().thingType(effect->look().id, effect->look().category)) {
      FigureLook look = effect->look();
      const CurrentPhase phase = phaseAt(type->frames(), age, AttachedEffect::kDefaultPhaseMs, effect->speed);
      look.phase = static_cast<std::uint8_t>(phase.phase);
      left = std::min(left, phase.left);
      if (look.category == ThingCategory::Creature) look.x = static_cast<std::uint8_t>(Placement::indexOf(direction));
      if (look.category == ThingCategory::Missile && effect->flight) aim(look, way.x, way.y);
      if (!effect->isTransform) figure = &figures.of(look);
    }
    if (figure && !figure->region.isEmpty()) {
      // Marks where this figure's vertices begin, so that stretching leaves alone those of the
      // parts under it.
      const std::size_t first = out.size();
      addFigure(out, *figure, atX, atY, shade, shader);
      const auto quads = std::span(out).subspan(first);
      const Rect& whole = figure->whole;
      // In pixels, the same for both ways: 8 makes a 32 by 64 picture 40 by 72.
      const double grown = effect->pulse.at(age);
      stretch(quads, &Vertex::x, atX + static_cast<float>(whole.x), whole.width, effect->size.width, grown);
      stretch(quads, &Vertex::y, atY + static_cast<float>(whole.y), whole.height, effect->size.height, grown);
    }
    left = std::min(left, addEffects(out, figures, *effect, direction, true, isOnUi, atX, atY, now, shade, depth + 1));
  }
  return left;
}

}  // namespace

std::int64_t addAttached(Quads& out, FigureCache& figures, const Object& owner, Direction direction, bool isOnTop,
                         bool isOnUi, float x, float y, std::int64_t now, Color tint) {
  return addEffects(out, figures, owner, direction, isOnTop, isOnUi, x, y, now, tint, 0);
}

}  // namespace qn
