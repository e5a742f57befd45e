/*
 * Turns the cached squares, creatures, effects and missiles into quads. Each picture starts with
 * begin(), which fixes the camera and the time and collects the creatures; then paintFloor() is
 * called for each floor. Painting also gathers the lights and the creatures that are not covered,
 * so those lists are complete only after the last floor. Whatever will change by itself lowers
 * left_ on the way, which in the end tells how long the picture holds.
 */
#include "engine/view/map_painter.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/clock.h"
#include "engine/graphics/painter.h"
#include "engine/view/attached_effect.h"
#include "engine/view/creature_marks.h"
#include "engine/view/creature_picture.h"
#include "engine/view/map_options.h"
#include "engine/view/missile_look.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

/// So many squares beyond its own can a thing reach up and left: large ones, on top of piles.
constexpr int kReach = 2;
/// From the middle: farther away nothing is known, whatever the zoom.
constexpr int kFarthest = 60;
constexpr int kEffectPhase = 100;  // milliseconds, where the data have none
constexpr int kFloating = 12;      // sprite pixels by which a floating effect rises

/// The order in which a floor is painted.
auto turnOf(int x, int y, int z) { return std::tuple(z, y, x); }

}  // namespace

void MapPainter::begin(const MapCamera& camera, int highestFloor, int grain) {
  camera_ = camera;
  highestFloor_ = highestFloor;
  grain_ = grain;
  now_ = clockMillis();
  // What has ended is dropped before anything is painted. This also sets left_ afresh, so it must
  // come before gather(), which may lower it to 0.
  left_ = MapEffects::the().advance(now_);
  seen_.clear();
  lights_.clear();
  // A view of 15 by 11 squares gives 15 + 2 + 4 = 21, and however far the zoom goes it stops at
  // 124.
  squares_.setRange(std::min(static_cast<int>(std::max(camera.width, camera.height)) + kReach, 2 * kFarthest) + 4);
  gather();
}

void MapPainter::gather() {
  walkers_.clear();
  // A floor away from the camera's is shifted by a square for each floor between; the ten extra
  // squares leave room for that.
  const int width = static_cast<int>(camera_.width / 2) + 10, height = static_cast<int>(camera_.height / 2) + 10;
  // The camera can reach beyond the map's edge, and a negative number must not be cast to an
  // unsigned type, so the centre is clamped first.
  const Position center{static_cast<std::uint16_t>(std::clamp(camera_.left + camera_.width / 2, 0.0, 65534.0)),
                        static_cast<std::uint16_t>(std::clamp(camera_.top + camera_.height / 2, 0.0, 65534.0)),
                        static_cast<std::uint8_t>(camera_.z)};
  for (Creature* creature : world().spectatorsInRange(center, true, width, height)) {
    if (!creature->canBeSeen()) continue;
    const Position square = creature->drawnPosition();
    const Creature::Offset offset = creature->walkOffset();
    const double x = square.x + offset.x, y = square.y + offset.y;
    // Rounding up makes a creature between two squares wait for the later one: at x = 100.4 it
    // belongs to column 101, so square 101 can't be painted over it.
    walkers_.push_back({creature, x, y, static_cast<int>(std::ceil(x)), static_cast<int>(std::ceil(y)), square.z,
                        creature->stackPosition()});
    if (creature->isWalking()) left_ = 0;
  }
  // paintFloor() searches this list and walks it once beside the squares, so it must be sorted in
  // the very order in which they are painted.
  std::ranges::stable_sort(
      walkers_, {}, [](const DeferredCreature& w) { return std::pair(turnOf(w.column, w.row, w.z), w.stackPosition); });
}

// Two passes are made over the squares. The first lays down the standing part of each, so that no
// square's ground covers a creature or thing that reaches over from its neighbour; the second adds
// the rest, square by square, with what moves.
void MapPainter::paintFloor(Quads& out, int z, Color shade) {
  // With the camera on floor 7, floor 5 has shift 2: its square x appears where x - 2 of the
  // camera's floor would be, so the range moves two squares on.
  const int shift = camera_.z - z;
  int x0 = static_cast<int>(std::floor(camera_.left)) + shift, y0 = static_cast<int>(std::floor(camera_.top)) + shift;
  // Large things reach up and left, so squares beyond the right and lower edges can still show in
  // the picture.
  int x1 = static_cast<int>(std::ceil(camera_.left + camera_.width)) + shift + kReach,
      y1 = static_cast<int>(std::ceil(camera_.top + camera_.height)) + shift + kReach;
  if (!limit_.isEmpty()) {
    x0 = std::max(x0, limit_.x + shift), y0 = std::max(y0, limit_.y + shift);
    x1 = std::min(x1, limit_.right() + shift), y1 = std::min(y1, limit_.bottom() + shift);
  }
  const int middleX = static_cast<int>(camera_.left + camera_.width / 2) + shift,
            middleY = static_cast<int>(camera_.top + camera_.height / 2) + shift;
  // The bounds also keep the coordinates within 16 bits, to which squareAt() casts them; beyond
  // that they would wrap round to the other side of the map.
  x0 = std::max({x0, middleX - kFarthest, 0}), y0 = std::max({y0, middleY - kFarthest, 0});
  x1 = std::min({x1, middleX + kFarthest, 0xFFFF}), y1 = std::min({y1, middleY + kFarthest, 0xFFFF});
  if (x0 >= x1 || y0 >= y1) return;

  row_.clear();
  for (int y = y0; y < y1; ++y) {
    const float top = grained(camera_.pictureY(y, z));
    for (int x = x0; x < x1; ++x) {
      const DrawnSquare& square = squareAt(x, y, z);
      // The second pass reads these pointers again, so the cache must not move or drop the squares
      // meanwhile, although painting creatures looks up others.
      row_.push_back(&square);
      left_ = std::min(left_, square.until - now_);
      if (square.standing > 0)
        addQuads(out, std::span(square.quads).first(square.standing), grained(camera_.pictureX(x, z)), top, shade);
    }
  }

  // Creatures that come before the first square of the floor are passed over.
  auto walker = std::ranges::lower_bound(walkers_, turnOf(x0, y0, z), {},
                                         [](const DeferredCreature& w) { return turnOf(w.column, w.row, w.z); });
  const DrawnSquare* const* next = row_.data();
  const bool hasEffects = !MapEffects::the().effects().empty(), areOnTop = MapOptions::the().areEffectsOnTop;
  for (int y = y0; y < y1; ++y) {
    const float top = grained(camera_.pictureY(y, z));
    for (int x = x0; x < x1; ++x) {
      const DrawnSquare& square = **next++;
      const float left = grained(camera_.pictureX(x, z));
      const std::span<const Vertex> quads = square.quads;
      if (square.over > square.standing)
        addQuads(out, quads.subspan(square.standing, square.over - square.standing), left, top, shade);
      shineLamps(square);
      // The walker also moves past creatures beside the painted range, which are not drawn;
      // otherwise it would stick at the first of them.
      for (; walker != walkers_.end() && turnOf(walker->column, walker->row, walker->z) <= turnOf(x, y, z); ++walker)
        if (walker->column == x && walker->row == y) paintWalker(out, *walker, shade);
      if (!square.owners.empty()) paintOwned(out, square, left, top, shade);
      if (hasEffects && !areOnTop) paintEffects(out, Point{x, y}, z, shade);
      // A square's quads fall into three parts. With standing 12, over 20 and 28 vertices in all,
      // 12 go in the first pass, 8 before the creatures and 8 after them. If over is less than
      // standing, the larger one is taken, so that nothing is drawn twice.
      const std::uint32_t over = std::max(square.over, square.standing);
      if (quads.size() > over) addQuads(out, quads.subspan(over), left, top, shade);
    }
  }
  // Painted after all squares of the floor, so nothing but its missiles covers them.
  if (areOnTop) paintEffects(out, std::nullopt, z, shade);
  paintMissiles(out, z, shade);

  // Lamps shine into the picture from all sides.
  for (int y = std::max(y0 - kReach, 0); y < y1; ++y)
    for (int x = std::max(x0 - kReach, 0); x < (y < y0 ? x1 : x0); ++x) shineLamps(squareAt(x, y, z));
}

void MapPainter::shineLamps(const DrawnSquare& square) {
  const Position& at = square.position;
  for (const ThingLight& light : square.lights) shine(light, at.x, at.y, at.z);
}

void MapPainter::paintWalker(Quads& out, const DeferredCreature& walker, Color shade) {
  Creature& creature = *walker.creature;
  const auto liftAt = [&](int x, int y) { return squareAt(x, y, walker.z).lift; };
  // The elevation is interpolated while it walks from one pile to the next.
  const Position to = creature.drawnPosition();
  // How far the creature is from its square, at most 1. A quarter of a square away from lift 0,
  // coming from a pile of lift 8, it is lifted by 0 + (8 - 0) * 0.25 = 2 pixels.
  const double dx = walker.x - to.x, dy = walker.y - to.y, away = std::min(std::max(std::abs(dx), std::abs(dy)), 1.0);
  double lift = liftAt(to.x, to.y);
  if (away > 0) {
    const auto sign = [](double way) { return way > 0 ? 1 : way < 0 ? -1 : 0; };
    lift += (liftAt(to.x + sign(dx), to.y + sign(dy)) - lift) * away;
  }
  // Lift moves things up and left alike, so it is taken from both coordinates.
  const float x = grained(camera_.pictureX(walker.x, walker.z) - lift),
              y = grained(camera_.pictureY(walker.y, walker.z) - lift);

  // The marks are built around the origin and then moved to the creature. They are added before
  // its figure and so lie under it, and they don't take the floor's shade.
  if (const CreatureMarks* marks = CreatureMarks::find(creature)) {
    Quads frames;
    Painter painter(frames);
    if (marks->frame) painter.outline({0, 0, kSpriteSize, kSpriteSize}, {2, 2, 2, 2}, *marks->frame);
    if (marks->mark) painter.outline({2, 2, kSpriteSize - 4, kSpriteSize - 4}, {2, 2, 2, 2}, *marks->mark);
    // The timed square has the same place as the lasting mark and is painted over it until its
    // time is up, when the picture has to change.
    if (marks->timedSquareUntil > now_) {
      painter.outline({2, 2, kSpriteSize - 4, kSpriteSize - 4}, {2, 2, 2, 2}, Color{0, 0, 0});
      left_ = std::min(left_, marks->timedSquareUntil - now_);
    }
    addQuads(out, frames, x, y, {});
  }
  const CreaturePose pose{creature.direction(), creature.isWalking(), creature.walkPhase()};
  left_ = std::min(left_, addCreature(out, figures_, creature, pose, x, y, now_, shade));
  const ThingLight& light = creature.thingType().record().light;
  if (light.intensity > 0) shine(light, walker.x, walker.y, walker.z);
  shineAttached(creature, walker.x, walker.y, walker.z);
  // The same whichever way it looks, so that its name stays where it is.
  const Outfit& outfit = creature.outfit();
  const Figure& figure = figures_.of({.id = outfit.type, .category = ThingCategory::Creature, .x = 2});
  // A creature under a higher floor is still painted, but it is left out of the list.
  if (!isCovered(to.x, to.y, to.z))
    seen_.push_back(
        {&creature, x, y, outfit.type ? std::min<float>(figure.y + marginOf(ThingCategory::Creature), 4) : 0});
}

void MapPainter::paintOwned(Quads& out, const DrawnSquare& square, float x, float y, Color shade) {
  for (const Ref<Object>& owner : square.owners) {
    // The attached effects that lie below come first, then those on top.
    for (bool isOnTop : {false, true})
      left_ = std::min(left_, addAttached(out, figures_, *owner, Direction::South, isOnTop, false, x, y, now_, shade));
    shineAttached(*owner, square.position.x, square.position.y, square.position.z);
  }
}

void MapPainter::paintEffects(Quads& out, std::optional<Point> square, int z, Color shade) {
  const MapOptions& options = MapOptions::the();
  for (const MapEffects::Effect& effect : MapEffects::the().effects()) {
    const int x = effect.at.x, y = effect.at.y;
    // Without a square, all effects of the floor are painted at once.
    if (effect.at.z != z || (square && *square != Point{x, y})) continue;
    const ThingType* type = ThingTypes::the().thingType(effect.id, ThingCategory::Effect);
    if (!type) continue;
    FigureLook look{.id = effect.id, .category = ThingCategory::Effect};
    look.phase = static_cast<std::uint8_t>(phaseAt(type->frames(), now_ - effect.start, kEffectPhase).phase);
    // advance() has dropped every effect that is over, so the share stays below 1. Halfway
    // through, a floating effect has risen by 12 * 0.5 = 6 pixels.
    const double share = static_cast<double>(now_ - effect.start) / static_cast<double>(effect.end - effect.start);
    const double lift = options.areEffectsFloating ? kFloating * share : 0;
    addFigure(out, figures_.of(look), grained(camera_.pictureX(x, z)), grained(camera_.pictureY(y, z) - lift),
              shade.withAlpha(options.effectOpacity * options.opacityOf(effect.source)));
    if (type->record().light.intensity > 0) shine(type->record().light, x, y, z);
  }
}

void MapPainter::paintMissiles(Quads& out, int z, Color shade) {
  const MapOptions& options = MapOptions::the();
  for (const MapEffects::Missile& missile : MapEffects::the().missiles()) {
    if (missile.from.z != z) continue;
    const int dx = missile.to.x - missile.from.x, dy = missile.to.y - missile.from.y;
    FigureLook look{.id = missile.id, .category = ThingCategory::Missile};
    aim(look, dx, dy);
    // The way is covered evenly: 60 of 240 milliseconds on a way from x = 100 to 104 give a share
    // of 0.25 and x = 101. The light goes along with it.
    const double share = static_cast<double>(now_ - missile.start) / static_cast<double>(missile.end - missile.start);
    const double x = missile.from.x + dx * share, y = missile.from.y + dy * share;
    addFigure(out, figures_.of(look), grained(camera_.pictureX(x, z)), grained(camera_.pictureY(y, z)),
              shade.withAlpha(options.missileOpacity * options.opacityOf(missile.source)));
    const ThingType* type = ThingTypes::the().thingType(missile.id, ThingCategory::Missile);
    if (type && type->record().light.intensity > 0) shine(type->record().light, x, y, z);
  }
}

void MapPainter::shineAttached(const Object& owner, double x, double y, int z) {
  if (const Attachments* attached = Attachments::find(owner))
    for (const Ref<AttachedEffect>& effect : attached->effects())
      if (effect->light.intensity > 0) shine(effect->light, x, y, z);
}

void MapPainter::shine(const ThingLight& light, double x, double y, int z) {
  if (isCovered(static_cast<int>(x), static_cast<int>(y), z)) return;
  // The colour number holds three digits to the base 6, red first, each spread over 0 to 255 in
  // steps of 51. 180 is 5, 0, 0 and gives pure red; 215 is 5, 5, 5 and gives white.
  const auto part = [&](int share) { return static_cast<std::uint8_t>(light.color / share % 6 * 51); };
  // Half a square is added because the light comes from the middle of the square, not from its
  // corner.
  lights_.push_back({static_cast<float>(camera_.pictureX(x + 0.5, z)),
                     static_cast<float>(camera_.pictureY(y + 0.5, z)),
                     static_cast<float>(light.intensity * kSpriteSize),
                     {part(36), part(6), part(1)}});
}

/// Whether a floor above hides the square, and with it its lights and names.
bool MapPainter::isCovered(int x, int y, int z) {
  // Each floor up is drawn a square further up and left, so what hides this square lies as many
  // squares down and right: for floor 7 with 5 as the highest, x + 1 on floor 6 and x + 2 on floor
  // 5, and the same for y. On the highest floor nothing is looked up.
  for (int up = 1; z - up >= highestFloor_; ++up)
    if (squareAt(x + up, y + up, z - up).isCovering) return true;
  return false;
}

}  // namespace qn
