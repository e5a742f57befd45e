/*
 * Builds and keeps the quads and lights of the map's squares, creatures left out. `at()` hands out
 * a cached square and calls `draw()` when the slot holds another position or its time has run out.
 * `draw()` goes through the tile's things, asks `lookOf()` for the phase and pattern of each item
 * and raises what lies on a pile. The shortest time left among the animations decides when the
 * square is drawn anew.
 */
#include "engine/view/map_squares.h"

#include <bit>

#include "engine/game/world.h"
#include "engine/view/attached_effect.h"
#include "engine/view/phases.h"
#include "engine/view/square_marks.h"

namespace qn {
namespace {

using enum ThingAttribute;

constexpr int kItemPhase = 400;  // milliseconds, where the data have none
constexpr int kMostLift = 24;    // the highest elevation, so that a creature on a pile stays on its square

// With no pattern or a single one the answer is 0, which also keeps the modulo from dividing by
// zero.
std::uint8_t pattern(int number, int patterns) {
  return static_cast<std::uint8_t>(patterns > 1 ? number % patterns : 0);
}

/// The pattern of a hanging item follows the direction of its wall.
int hookOf(const Position& at) {
  if (const Tile* tile = world().tile(at))
    for (const Ref<Thing>& thing : tile->things()) {
      if (thing->has(HookSouth)) return 1;
      if (thing->has(HookEast)) return 2;
    }
  return 0;
}

}  // namespace

// `left` can only shrink here, so one variable passed through all items of a square ends as the
// soonest change among them.
FigureLook lookOf(const Item& item, const Position& at, std::int64_t now, std::int64_t& left) {
  const ThingType& type = item.thingType();
  const ThingFrames& frames = type.frames();
  FigureLook look{.id = item.id()};
  if (frames.phases > 1) {
    const CurrentPhase phase = phaseAt(frames, now, kItemPhase);
    look.phase = static_cast<std::uint8_t>(phase.phase);
    left = std::min(left, phase.left);
  }
  if (frames.patternsX * frames.patternsY * frames.patternsZ == 1) return look;
  const bool holdsLiquid = type.has(FluidContainer) || type.has(Splash);
  if (type.has(Stackable) || holdsLiquid) {
    // The number runs along x first, then y: with 4 patterns across and 2 down, number 6 gives x =
    // 2 and y = 1.
    const int number = holdsLiquid ? item.subType() : stackPattern(item.count());
    look.x = pattern(number, frames.patternsX);
    look.y = pattern(number / std::max<int>(frames.patternsX, 1), frames.patternsY);
  } else if (type.has(Hangable)) {
    look.x = pattern(hookOf(at), frames.patternsX);
  } else {
    look.x = pattern(at.x, frames.patternsX);
    look.y = pattern(at.y, frames.patternsY);
    look.z = pattern(at.z, frames.patternsZ);
  }
  return look;
}

void MapSquares::setRange(int squares) {
  // `slotOf()` masks coordinates with `side_ - 1`, which needs a power of two: 100 becomes 128. A
  // new size empties the floors, and with them the squares handed out before.
  const int side = static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::clamp(squares, 32, 256))));
  if (side == side_) return;
  side_ = side;
  for (auto& floor : floors_) floor.clear();
}

void MapSquares::forget(const Position& position) {
  // Leaves an unused floor alone, since `slotOf()` would allocate it.
  if (position.z >= floors_.size() || floors_[position.z].empty()) return;
  DrawnSquare& square = slotOf(position);
  // The slot may hold a distant square by now, which stays.
  if (square.position == position) square.position = Position::invalid();
}

void MapSquares::forgetAll() {
  for (auto& floor : floors_)
    for (DrawnSquare& square : floor) square.position = Position::invalid();
}

void MapSquares::draw(DrawnSquare& square, const Position& position, std::int64_t now) {
  const Tile* tile = world().tile(position);
  // The look seen last is kept, and the far deadline stops `at()` from coming back here every
  // frame. After `forget()` the positions differ, and the square is drawn empty.
  if (!tile && square.position == position) {
    square.until = now + CurrentPhase::kForever;
    return;
  }
  square.position = position;
  square.quads.clear();
  square.lights.clear();
  square.owners.clear();
  square.standing = square.over = 0;
  square.lift = 0;
  square.isCovering = false;
  std::int64_t left = CurrentPhase::kForever;
  if (tile) {
    square.isCovering = tile->isFullGround();
    if (Attachments::find(*tile)) square.owners.emplace_back(const_cast<Tile*>(tile));
    for (const Ref<Thing>& thing : tile->things()) {
      if (thing->isCreature()) continue;
      const ThingType& type = thing->thingType();
      const Figure& figure = figures_.of(lookOf(static_cast<const Item&>(*thing), position, now, left));
      const auto lift = static_cast<float>(square.lift);
      // Moved by the lift of what lies below; its own elevation counts from the next thing on.
      // After elevations 8 and 20 the lift is 24, not 28.
      addFigure(square.quads, figure, -lift, -lift,
                SquareMarks::markOf(static_cast<const Item&>(*thing)).value_or(Color()));
      if (Attachments::find(*thing)) square.owners.emplace_back(thing);
      // Both marks are vertex indices into `quads`, not counts of figures.
      const auto end = static_cast<std::uint32_t>(square.quads.size());
      if (type.has(Ground) || type.has(GroundBorder)) square.standing = end;
      if (!type.has(OnTop)) square.over = end;
      if (type.record().light.intensity > 0) square.lights.push_back(type.record().light);
      square.lift = std::min(square.lift + type.record().elevation, kMostLift);
    }
  }
  square.until = now + left;
}

void addQuads(Quads& out, std::span<const Vertex> quads, float x, float y, Color shade) {
  // An index rather than an iterator, because the insertion may move the storage. For the same
  // reason `quads` must not point into `out`.
  const std::size_t first = out.size();
  out.insert(out.end(), quads.begin(), quads.end());
  for (Vertex& vertex : std::span(out).subspan(first)) {
    vertex.x += x;
    vertex.y += y;
  }
  if (shade == Color()) return;
  // 255 leaves a part as it is; 200 shaded by 128 gives 100.
  const auto shaded = [](std::uint8_t& part, std::uint8_t by) { part = static_cast<std::uint8_t>(part * by / 255); };
  for (Vertex& vertex : std::span(out).subspan(first)) {
    shaded(vertex.color.r, shade.r);
    shaded(vertex.color.g, shade.g);
    shaded(vertex.color.b, shade.b);
    shaded(vertex.color.a, shade.a);
  }
}

}  // namespace qn
