// How the map view makes its picture, and when it does not have to.

#include <cmath>
#include <ranges>

#include "engine/base/clock.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shaders.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/floating_place.h"
#include "engine/view/creature_marks.h"
#include "engine/view/map_options.h"
#include "engine/view/map_view.h"
#include "engine/view/outlined_text.h"
#include "engine/view/phases.h"
#include "engine/view/square_marks.h"
#include "engine/view/text_places.h"
#include "engine/view/visible_floors.h"

namespace qn {
namespace {

constexpr double kSeenThrough = 0.35;  // opacity of floors that may not hide the character
constexpr int kMostGrain = 4;
constexpr Color kOwnLight{150, 138, 116};
constexpr int kFarFromEdge = 120;      // units: no name is longer
constexpr double kInsideAt = 1 / 3.0;  // with so much of a creature in the picture, all of its name is
constexpr Color kDusk{0, 0, 0, 210};
constexpr int kSpeechMargin = 4;
constexpr Color kSpeechGround{0, 0, 0, 100};  // over names

}  // namespace

// Works in two stages. Floors and light go into a picture that is kept, and is made anew only when
// something marked it stale, its time ran out or it was lost. After that the picture is copied to
// the window, with the overlay on top at the window's own resolution. With an empty area it
// returns before the copy, since there may be no picture to read.
void MapView::draw() {
  Window& window = Window::the();
  listen();
  const std::int64_t now = clockMillis();
  const int edition = FigureCache::ofMap().refresh();
  // painter_ remembers squares made with the figures of the earlier edition. They must go too, or
  // compose would build the new picture from them again.
  if (edition != edition_) {
    edition_ = edition;
    painter_.squares().forgetAll();
    isStale_ = true;
  }
  if (isStale_ || now >= staleAt_ || !picture_ || picture_->isLost()) {
    compose();
    if (aim_.area.isEmpty()) return;
    drawPicture(window.renderer());
  }

  Quads shown;
  Painter painter(shown);
  painter.setSmooth(smoothing_ != MapSmoothing::None);
  painter.setShader(shader_);
  painter.region(picture_->region(), aim_.area);
  // The picture is a little larger than what is shown of it.
  const auto scale = static_cast<float>(pixelScale_), edge = static_cast<float>(pictureEdge()) * scale;
  const auto width = static_cast<float>(aim_.camera.width * kSpriteSize) * scale,
             height = static_cast<float>(aim_.camera.height * kSpriteSize) * scale;
  // Only the four corners of the picture are in shown so far: 1 and 2 take its right edge, 2 and 3
  // its lower one. The overlay must be appended after this loop, or its texture coordinates would
  // be overwritten.
  for (std::size_t i = 0; i < shown.size(); ++i) {
    shown[i].u = edge + (i == 1 || i == 2 ? width : 0);
    shown[i].v = edge + (i == 2 || i == 3 ? height : 0);
  }
  shown.insert(shown.end(), overlay_.begin(), overlay_.end());
  window.draw(shown);
  // A shader that moves needs new frames although the picture stays the same. Those frames still
  // skip compose until staleAt_ is reached.
  wakeAt(Shaders::the().isMoving(shader_) ? std::min(staleAt_, now + Shaders::kPeriod) : staleAt_);
}

// Builds lists of quads but draws nothing; drawPicture takes them up. staleAt_ begins far off and
// the steps below only bring it nearer, so it ends as the earliest moment at which something looks
// different. Order matters: floors are chosen before they are painted, and only after painting
// does painter_ hold the lights, creatures and remaining time that the later steps read.
void MapView::compose() {
  const std::int64_t now = clockMillis();
  isStale_ = false;
  staleAt_ = now + CurrentPhase::kForever;
  aim_ = aim();
  if (aim_.area.isEmpty()) return;
  const double side = aim_.unitsPerPixel() * Window::the().scale();  // screen pixels a pixel
  // The 0.05 keeps a tiny excess from costing a whole step: a side of 2.03 gives 2, 2.3 gives 3,
  // and 6 is cut to 4. Other modes paint at 1.
  grain_ = smoothing_ == MapSmoothing::Crisp ? std::clamp(static_cast<int>(std::ceil(side - 0.05)), 1, kMostGrain) : 1;
  // Far out the picture itself is made smaller: a side of 0.5 halves its pixels each way.
  pixelScale_ = side < 0.9 ? side : grain_;

  const int solid = highestFloor(aim_.square);
  chooseFloors(solid, now);
  MapCamera painted = aim_.camera;
  const double edge = pictureEdge() / kSpriteSize;
  painted.left -= edge, painted.top -= edge;
  painted.width += 2 * edge, painted.height += 2 * edge;
  painter_.setLimit(isDimensionLimited_ ? visibleSquares(aim_) : Rect());
  painter_.begin(painted, solid, grain_);
  quads_.clear();
  for (Floor& floor : floors_) {
    painter_.paintFloor(quads_, floor.z, floor.shade);
    // Counted from the start of quads_, not of the floor, so that drawFloors can draw several
    // floors in one call.
    floor.end = quads_.size();
  }
  staleAt_ = std::min(staleAt_, now + painter_.left());

  lightQuads_.clear();
  const Color ambient = ambientLight(aim_.camera.z, world().dayMinutes(), leastLight_);
  // Eyes get used to the dark: around the character a little is always to be seen.
  if (const auto middle = static_cast<float>(kSpriteSize); aim_.camera.z > kGroundFloor)
    painter_.addLight({static_cast<float>(painted.width / 2) * middle, static_cast<float>(painted.height / 2) * middle,
                       5 * middle, kOwnLight});
  // If nothing is to be darkened, lightQuads_ stays empty and drawPicture leaves out the
  // multiplying pass. The extra 1 makes up for the fraction that the cast cuts off.
  if (areLightsDrawn_ && ambient != Color())
    light_.build(
        lightQuads_,
        {static_cast<int>(painted.width * kSpriteSize) + 1, static_cast<int>(painted.height * kSpriteSize) + 1},
        painted.pictureX(0, aim_.camera.z), painted.pictureY(0, aim_.camera.z), ambient, painter_.lights());
  composeOverlay(now);
}

// Fills floors_ from the lowest up, the order in which they are painted; a smaller z is higher.
// Each floor's opacity is kept between frames and moves towards 1 or 0 by step. Without fading
// step is 1, so it arrives at once; with a fading of 400 ms, 100 ms since the last frame move it
// by 0.25.
void MapView::chooseFloors(int solid, std::int64_t now) {
  floors_.clear();
  const int from = aim_.square.z;
  const bool areSeenThrough = floorMode_ == FloorMode::Transparent && !onlyFloor_ && from <= kGroundFloor;
  // See-through mode wants every floor up to kHighestFloor and makes those above solid faint
  // further down. Otherwise solid is the last one wanted.
  const int highest = areSeenThrough ? kHighestFloor : solid,
            lowest = std::min<int>(onlyFloor_.value_or(std::max(lowestVisibleFloor(from), highest)), kLowestFloor);
  // On stairs everything changes at once.
  const bool isSameFloor = from == std::exchange(floorsFrom_, from);
  const bool fades = floorMode_ == FloorMode::Fade && floorFading_ > 0 && !onlyFloor_ && isSameFloor;
  // A still map was last drawn long ago, so the fade starts with this frame.
  const double step = !fades ? 1 : areFloorsFading_ ? static_cast<double>(now - floorsAt_) / floorFading_ : 0;
  areFloorsFading_ = false;
  for (int z = lowest; z >= kHighestFloor; --z) {
    const double wanted = z >= highest ? 1 : 0;
    double& opacity = floorOpacity_[z];
    opacity = wanted > opacity ? std::min(opacity + step, wanted) : std::max(opacity - step, wanted);
    // Stale from this very moment, so wakeAt asks for another frame at once, until each opacity
    // has arrived.
    if (opacity != wanted) staleAt_ = now, areFloorsFading_ = true;
    if (opacity <= 0) continue;
    Color shade;
    if (z > from) {
      // Floors below the character grow darker with depth: with a shadow_ of 0.5, two floors down
      // give 255 * 0.25, rounded to 64.
      const auto light = static_cast<std::uint8_t>(std::lround(255 * std::pow(shadow_, z - from)));
      shade = {light, light, light};
    }
    floors_.push_back({z, areSeenThrough && z < solid ? opacity * kSeenThrough : opacity, shade});
  }
  floorsAt_ = now;
}

// Into the picture

void MapView::drawPicture(Renderer& renderer) {
  const Size window = renderer.targetSize();
  const auto pixels = [&](double squares) {
    return std::max(1, static_cast<int>(std::ceil((squares * kSpriteSize + 2 * pictureEdge()) * pixelScale_)));
  };
  const Size size{pixels(aim_.camera.width), pixels(aim_.camera.height)};
  Framebuffer::provide(picture_, size);
  renderer.setTarget(picture_.get());
  renderer.clear({0, 0, 0});
  drawFloors(renderer);
  if (!lightQuads_.empty()) {
    // Light is multiplied onto all floors together, so it comes after them. It must be switched
    // off again, or what is drawn next would be multiplied too.
    renderer.setMultiplying(true);
    renderer.draw(lightQuads_, FigureCache::ofMap().atlas(), static_cast<float>(pixelScale_));
    renderer.setMultiplying(false);
  }
  renderer.setTarget(nullptr, window);
}

// Goes through quads_ once; drawn is the place reached. Opaque floors in a row are held back and
// drawn in one call, at the latest before a translucent floor, so that its layer receives only its
// own quads. The picture is the target again at the end.
void MapView::drawFloors(Renderer& renderer) {
  const auto scale = static_cast<float>(pixelScale_);
  Atlas& atlas = FigureCache::ofMap().atlas();
  // Layers move back into layers_ one by one as they are needed. Those of floors no longer
  // translucent stay behind and are let go at the end.
  auto layersBefore = std::exchange(layers_, {});
  std::size_t drawn = 0;
  const auto drawUpTo = [&](std::size_t end) {
    renderer.draw(std::span(quads_).subspan(drawn, end - drawn), atlas, scale);
    drawn = end;
  };
  for (std::size_t i = 0; i < floors_.size(); ++i) {
    const Floor& floor = floors_[i];
    if (floor.opacity >= 1) {
      if (i + 1 == floors_.size() || floors_[i + 1].opacity < 1) drawUpTo(floor.end);
      continue;
    }
    if (floor.end == drawn) continue;
    // Drawn apart, so that its things do not show through each other.
    auto& layer = layers_[floor.z] = std::move(layersBefore[floor.z]);
    Framebuffer::provide(layer, picture_->size());
    renderer.setTarget(layer.get());
    renderer.clear({0, 0, 0, 0});
    drawUpTo(floor.end);
    renderer.setTarget(picture_.get());
    Quads whole;
    Painter(whole).region(layer->region(), {0, 0, layer->size().width, layer->size().height},
                          Color().withAlpha(floor.opacity));
    // The layer already has the picture's size in pixels, hence a scale of 1.
    renderer.draw(whole, Atlas::shared(), 1);
  }
}

// Over it

void MapView::composeOverlay(std::int64_t now) {
  overlay_.clear();
  Painter painter(overlay_);
  painter.setClip(aim_.area);
  const double side = aim_.unitsPerPixel(), edge = pictureEdge(), grid = Window::the().scale();
  // Turns a pixel of the picture into window units on a whole screen pixel: at a window scale of
  // 1.5, 10.4 becomes 15.6, rounds to 16 and gives 10.67.
  const auto unit = [&](double start, double pixels) {
    return std::round((start + (pixels - edge) * side) * grid) / grid;
  };

  composeDusk(painter);
  if (mouse_ && (crosshair_ || highlights_))
    if (const Tile* tile = tileAt(*mouse_))
      if (const auto square = tileRect(tile->position())) {
        if (highlights_) painter.outline(*square, {1, 1, 1, 1}, {255, 255, 255, 150});
        if (crosshair_) painter.image(*crosshair_, *square);
      }

  const Rect room = textRoom(), far{room.x + kFarFromEdge, room.y + kFarFromEdge, room.width - 2 * kFarFromEdge,
                                    room.height - 2 * kFarFromEdge};
  CreatureWidgets informations;
  std::unordered_map<std::uint32_t, CreaturePlate> plates;
  for (const SeenCreature& seen : painter_.creatures()) {
    const Creature& creature = *seen.creature;
    if (creature.drawnPosition().z != aim_.camera.z || creature.isDead()) continue;
    const double x = unit(aim_.area.x, seen.x + kSpriteSize / 2.0), y = unit(aim_.area.y, seen.y + seen.top) - 2;
    const Point at{static_cast<int>(std::lround(x)), static_cast<int>(std::lround(y))};
    // A widget given to the creature replaces its plate. It is only noted here; placeInformations
    // moves it.
    if (const CreatureMarks* marks = CreatureMarks::find(creature);
        marks && marks->information && !marks->information->isDestroyed()) {
      // With a margin it stands that far from the lower edge of the square, in the map's pixels.
      const int margin = marks->information->margin().top;
      const int top = margin == 0 ? at.y : static_cast<int>(unit(aim_.area.y, seen.y + kSpriteSize + margin));
      informations.emplace_back(marks->information, Point{at.x, top});
      continue;
    }
    CreaturePlate& plate = plates[creature.creatureId()];
    // Plates move over from the last time. Those of creatures not seen now stay in the old map,
    // which ends with this method after the swap.
    if (auto known = plates_.find(creature.creatureId()); known != plates_.end()) plate = std::move(known->second);
    const Quads& quads = plate.quads(creature, parts_, now);
    staleAt_ = std::min(staleAt_, now + plate.left(now));
    if (far.contains(at)) {
      addQuads(overlay_, quads, static_cast<float>(x), static_cast<float>(y), {});
      continue;
    }
    // Bars and texts move sideways each on its own, but share the larger way down, so that they
    // keep their distance from each other.
    const Point barsWay = wayInside(room, seen, plate.bars().bounds.moved(at)),
                textsWay = wayInside(room, seen, plate.texts().bounds.moved(at));
    const int down = std::max(barsWay.y, textsWay.y);
    painter.quads(std::span(quads).first(plate.bars().end), at + Point{barsWay.x, down});
    painter.quads(std::span(quads).subspan(plate.bars().end), at + Point{textsWay.x, down});
  }
  plates_.swap(plates);
  if (informations != informations_) placeInformations(std::move(informations));
  texts_.clear();
  if (areTextsDrawn_) composeTexts(now);
}

// Darkens the rim of a map that shows more than the known columns and rows. With known at 16 and
// squares of 16 units, in an area from 0 to 400, 88 to 312 stays bright, a square on each side
// fades, and the rest is dark.
void MapView::composeDusk(Painter& painter) const {
  const double square = kSpriteSize * aim_.unitsPerPixel();
  const auto darken = [&](const Rect& area, int known) {
    Quads dusk;
    Painter sides(dusk);
    const int soft = static_cast<int>(square), bright = static_cast<int>((known - 2) * square),
              left = area.center().x - bright / 2, right = left + bright;
    // With less than known squares the dark strips would get a negative width. The 0.1 also leaves
    // out strips that would be mere slivers.
    if (area.width < (known + 0.1) * square) return dusk;
    sides.fill({area.x, area.y, left - soft - area.x, area.height}, kDusk);
    sides.fade({left - soft, area.y, soft, area.height}, kDusk, kDusk.withAlpha(0));
    sides.fade({right, area.y, soft, area.height}, kDusk.withAlpha(0), kDusk);
    sides.fill({right + soft, area.y, area.right() - right - soft, area.height}, kDusk);
    return dusk;
  };
  const Rect& area = aim_.area;
  painter.quads(darken(area, kKnownColumns - 2));
  // The same above and below: an area that lies on its side.
  Quads above = darken({area.y, area.x, area.height, area.width}, kKnownRows - 2);
  for (Vertex& corner : above) std::swap(corner.x, corner.y);
  painter.quads(above);
}

// Tells how far a plate must move to be whole inside room, yet lets go of a creature that leaves.
// The way counts in full while a third of the square is inside along that axis, then shrinks to
// nothing: a way of 30 with a sixth inside becomes 15. So the plate slides out with its creature
// and does not stick to the edge.
Point MapView::wayInside(const Rect& room, const SeenCreature& seen, const Rect& plate) const {
  const double unit = aim_.unitsPerPixel(), side = kSpriteSize * unit, edge = pictureEdge();
  const Point way = movedInto(room, plate).position() - plate.position();
  const auto part = [&](int way, double square, int from, int to) {
    const double inside = std::min(square + side - from, to - square) / side;
    return static_cast<int>(std::lround(way * std::clamp(inside / kInsideAt, 0.0, 1.0)));
  };
  return {part(way.x, aim_.area.x + (seen.x - edge) * unit, room.x, room.right()),
          part(way.y, aim_.area.y + (seen.y - edge) * unit, room.y, room.bottom())};
}

// Hides widgets no longer wanted and sets the others with the middle of their lower edge at the
// given point.
void MapView::placeInformations(CreatureWidgets now) {
  // Measure all before moving any: measuring after each move would lay all of them out again.
  std::unordered_map<const Widget*, Size> sizes;
  for (const auto& [widget, feet] : now) sizes.emplace(widget.get(), widget->size());
  for (const auto& [widget, feet] : informations_)
    if (!sizes.contains(widget.get())) widget->hide();
  for (const auto& [widget, feet] : now) {
    if (widget->isDestroyed()) continue;
    if (widget->parent() != this) insertChild(0, widget);  // below all else that lies over the map
    const Size size = sizes[widget.get()];
    widget->setPosition({feet.x - size.width / 2, feet.y - size.height});
    widget->show();
  }
  informations_ = std::move(now);
}

void MapView::composeTexts(std::int64_t now) {
  Painter painter(texts_);
  painter.setClip(aim_.area);
  const MapEffects& passing = MapEffects::the();
  const auto over = [&](const Position& at) { return at.z == aim_.camera.z ? tileRect(at) : std::nullopt; };
  for (const Tile* tile : SquareMarks::marked()) {
    const auto square = over(tile->position());
    if (!square) continue;
    const int left = SquareMarks::countdown(*tile);
    std::string text = SquareMarks::find(*tile)->text;
    if (left > 0) {
      // Tenths are cut, not rounded: 4370 ms is written 4.3. That changes once 4300 is passed, so
      // the next picture is due in 70 + 1 ms.
      text += (text.empty() ? "" : "\n") + std::to_string(left / 1000) + "." + std::to_string(left / 100 % 10);
      staleAt_ = std::min(staleAt_, now + left % 100 + 1);
    }
    if (text.empty()) continue;
    TextLayout written(text, Font::named("bold"));
    written.alignLines(0.5);
    const Size size = written.size();
    outlinedText(painter, written, {square->center().x - size.width / 2, square->center().y - size.height / 2}, {});
  }
  composeSpeech(painter);
  for (const MapEffects::RisingText& text : passing.risingTexts()) {
    const auto square = over(text.at);
    if (!square) continue;
    const double share = static_cast<double>(now - text.start) / static_cast<double>(text.end - text.start);
    const double opacity = painter.opacity();
    // Full for two thirds of its time, then down to nothing: at a share of 0.8 it is 0.6.
    painter.setOpacity(opacity * std::min(1.0, (1 - share) * 3));
    const Size size = text.text.size();
    const Point from{square->center().x, square->y + size.height};
    const int way = static_cast<int>((text.lineAt(now) + 1) * size.height);
    const std::size_t first = texts_.size();
    outlinedText(painter, text.text, {from.x - size.width / 2, from.y - way}, text.color);
    enlarge(std::span(texts_).subspan(first), from, MapOptions::the().risingScale);
    painter.setOpacity(opacity);
  }
}

// Looks for places from the latest speech to the oldest, then paints in the opposite order. Each
// wants to stand centred above its speaker's plate, tries above and then below, and in the end
// overlaps others rather than being left out. The places in messages_ count as taken from the
// start.
void MapView::composeSpeech(Painter& painter) {
  const double scale = MapOptions::the().speechScale;
  const Rect room = textRoom();
  const auto sizeOf = [](const MapEffects::Speech& speech) {
    return Size{speech.text.size().width + 2 * kSpeechMargin, speech.text.size().height + kSpeechMargin};
  };
  // The latest has the first choice, and lies over the others where there is no room for all.
  std::vector<Rect> taken = messages_;
  std::vector<std::pair<const MapEffects::Speech*, Point>> placed;
  for (const MapEffects::Speech& speech : std::views::reverse(MapEffects::the().speeches())) {
    const auto square = speech.at.z == aim_.camera.z ? tileRect(speech.at) : std::nullopt;
    if (!square) continue;
    const Size size = sizeOf(speech);
    const int width = static_cast<int>(size.width * scale), height = static_cast<int>(size.height * scale);
    const Rect overName =
        movedInto(room, {square->center().x - width / 2, square->y - plateHeight() - height, width, height});
    auto free = freePlaceAbove(overName, taken, room);
    if (!free) free = freePlaceBelow(overName, taken, room);
    taken.push_back(free.value_or(overName));
    placed.emplace_back(&speech, taken.back().position());
  }
  for (const auto& [speech, at] : std::views::reverse(placed)) {
    const Size size = sizeOf(*speech);
    const std::size_t first = texts_.size();
    painter.fill({at.x, at.y, size.width, size.height}, kSpeechGround);
    outlinedText(painter, speech->text, at + Point{kSpeechMargin, kSpeechMargin / 2}, speech->color);
    // Painted at normal size and then enlarged from its upper left corner, so that it fills the
    // place reserved with the scaled width and height.
    enlarge(std::span(texts_).subspan(first), at, scale);
  }
}

// Sees to a frame at the given moment with one timer at most. An earlier timer is left alone,
// because the frame it brings calls this again from draw; a later one is cancelled and replaced. A
// moment already reached asks for the frame directly, and one as far off as kForever sets no
// timer.
void MapView::wakeAt(std::int64_t moment) {
  const std::int64_t ms = moment - clockMillis();
  if (ms <= 0) return Window::the().wantFrame();
  if (ms >= CurrentPhase::kForever) return;
  if (wake_ && !wake_->isExecuted() && wakeAt_ <= moment) return;
  if (wake_) wake_->cancel();
  wakeAt_ = moment;
  wake_ = scheduleEvent(
      this,
      [this] {
        if (isVisible()) Window::the().wantFrame();
      },
      static_cast<int>(ms));
}

}  // namespace qn
