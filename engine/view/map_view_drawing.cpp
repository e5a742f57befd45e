// How the map view makes its picture, and when it does not have to.

#include <cmath>
#include <ranges>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shaders.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/floating_place.h"
#include "engine/view/creature_marks.h"
#include "engine/view/free_place.h"
#include "engine/view/map_options.h"
#include "engine/view/map_view.h"
#include "engine/view/outlined_text.h"
#include "engine/view/phases.h"
#include "engine/view/square_marks.h"
#include "engine/view/visible_floors.h"

namespace qn {
namespace {

constexpr double kSeenThrough = 0.35;  // opacity of floors that may not hide the character
constexpr int kMostGrain = 4;
constexpr Color kOwnLight{150, 138, 116};
constexpr int kFarFromEdge = 120;      // units: no name is longer
constexpr double kInsideAt = 1 / 3.0;  // with so much of a creature in the picture, all of its name is
constexpr int kBetweenSteps = 500;     // ms; then he has stopped
constexpr int kNearSpeaker = 120;      // units: new speech goes that far before it moves older speech
constexpr int kDarkEdge = 6;           // squares, from the first that may be unknown during a step to full darkness
constexpr double kDuskEdge = 1.5;      // squares of them in which most of the light goes
constexpr double kDusk = 0.8;          // by so much

/// What windows at both its ends leave of a part of the map.
Rect roomBetween(const std::vector<Rect>& covers, const Rect& map) {
  int left = map.x, right = map.right();
  for (const Rect& cover : covers) {
    if (!cover.intersects(map) || cover.width > map.width / 2) continue;
    if (cover.x <= map.x) left = std::max(left, cover.right());
    if (cover.right() >= map.right()) right = std::min(right, cover.x);
  }
  return {left, map.y, right - left, map.height};
}

}  // namespace

void MapView::draw() {
  Window& window = Window::the();
  listen();
  const std::int64_t now = clockMillis();
  const int edition = FigureCache::ofMap().refresh();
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
  for (std::size_t i = 0; i < shown.size(); ++i) {
    shown[i].u = edge + (i == 1 || i == 2 ? width : 0);
    shown[i].v = edge + (i == 2 || i == 3 ? height : 0);
  }
  shown.insert(shown.end(), overlay_.begin(), overlay_.end());
  window.draw(shown);
  wakeAt(Shaders::the().isMoving(shader_) ? std::min(staleAt_, now + Shaders::kPeriod) : staleAt_);
}

void MapView::compose() {
  const std::int64_t now = clockMillis();
  isStale_ = false;
  staleAt_ = now + CurrentPhase::kForever;
  aim_ = aim();
  if (aim_.area.isEmpty()) return;
  const double side = aim_.unitsPerPixel() * Window::the().scale();  // screen pixels a pixel
  grain_ = smoothing_ == MapSmoothing::Crisp ? std::clamp(static_cast<int>(std::ceil(side - 0.05)), 1, kMostGrain) : 1;
  pixelScale_ = side < 0.9 ? side : grain_;

  const int solid = highestFloor(aim_.square);
  chooseFloors(solid, now);
  MapCamera painted = aim_.camera;
  const double edge = pictureEdge() / kSpriteSize;
  painted.left -= edge, painted.top -= edge;
  painted.width += 2 * edge, painted.height += 2 * edge;
  const Rect known = knownSquares();
  const Rect drawn{known.x - kDarkEdge, known.y - kDarkEdge, known.width + 2 * kDarkEdge, known.height + 2 * kDarkEdge};
  painter_.setLimit(isDimensionLimited_ ? visibleSquares(aim_) : known.isEmpty() ? known : drawn);
  painter_.setKnown(known);
  painter_.begin(painted, solid, grain_);
  quads_.clear();
  for (Floor& floor : floors_) {
    painter_.paintFloor(quads_, floor.z, floor.shade);
    floor.end = quads_.size();
  }
  painter_.end();
  staleAt_ = std::min(staleAt_, now + painter_.left());

  lightQuads_.clear();
  const Color ambient = ambientLight(aim_.camera.z, world().dayMinutes(), leastLight_);
  // Eyes get used to the dark: around the character a little is always to be seen.
  if (const auto middle = static_cast<float>(kSpriteSize); aim_.camera.z > kGroundFloor)
    painter_.addLight({static_cast<float>(painted.width / 2) * middle, static_cast<float>(painted.height / 2) * middle,
                       5 * middle, kOwnLight});
  if (areLightsDrawn_ && ambient != Color())
    light_.build(
        lightQuads_,
        {static_cast<int>(painted.width * kSpriteSize) + 1, static_cast<int>(painted.height * kSpriteSize) + 1},
        painted.pictureX(0, aim_.camera.z), painted.pictureY(0, aim_.camera.z), ambient, painter_.lights());
  composeOverlay(now);
}

void MapView::chooseFloors(int solid, std::int64_t now) {
  floors_.clear();
  const int from = aim_.square.z;
  const bool areSeenThrough = floorMode_ == FloorMode::Transparent && !onlyFloor_ && from <= kGroundFloor;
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
    if (opacity != wanted) staleAt_ = now, areFloorsFading_ = true;
    if (opacity <= 0) continue;
    Color shade;
    if (z > from) {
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
    renderer.setMultiplying(true);
    renderer.draw(lightQuads_, FigureCache::ofMap().atlas(), static_cast<float>(pixelScale_));
    renderer.setMultiplying(false);
  }
  renderer.setTarget(nullptr, window);
}

void MapView::drawFloors(Renderer& renderer) {
  const auto scale = static_cast<float>(pixelScale_);
  Atlas& atlas = FigureCache::ofMap().atlas();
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
    renderer.draw(whole, Atlas::shared(), 1);
  }
}

// Over it

void MapView::composeOverlay(std::int64_t now) {
  overlay_.clear();
  Painter painter(overlay_);
  painter.setClip(aim_.area);
  const double side = aim_.unitsPerPixel(), edge = pictureEdge(), grid = Window::the().scale();
  const auto unit = [&](double start, double pixels) {
    return std::round((start + (pixels - edge) * side) * grid) / grid;
  };

  if (const Rect known = knownSquares(), area = aim_.area; !known.isEmpty()) {
    painter.quads(darkSides(area, known.width - 1));
    // The same above and below: an area that lies on its side.
    Quads above = darkSides({area.y, area.x, area.height, area.width}, known.height - 1);
    for (Vertex& corner : above) std::swap(corner.x, corner.y);
    painter.quads(above);
  }
  if (mouse_ && (crosshair_ || highlights_))
    if (const Tile* tile = tileAt(*mouse_))
      if (const auto square = tileRect(tile->position())) {
        if (highlights_) painter.outline(*square, {1, 1, 1, 1}, {255, 255, 255, 150});
        if (crosshair_) painter.image(*crosshair_, *square);
      }

  std::vector<Rect> covers;
  addCovers(Cover::Solid, covers);
  const Rect room = roomOfPlates(covers), middle = roomBetween(covers, room);
  const Rect far{middle.x + kFarFromEdge, middle.y + kFarFromEdge, middle.width - 2 * kFarFromEdge,
                 middle.height - 2 * kFarFromEdge};
  const auto wayOf = [&](const SeenCreature& seen, const Rect& plate) {
    const Rect row = roomBetween(covers, {room.x, plate.y, room.width, plate.height});
    return wayInside(seen, plate, {row.x, room.y, row.width, room.height});
  };
  CreatureWidgets informations;
  std::unordered_map<std::uint32_t, CreaturePlate> plates;
  names_.clear();
  monsterNames_.clear();
  targetName_.reset();
  for (const SeenCreature& seen : painter_.creatures()) {
    const Creature& creature = *seen.creature;
    if (creature.drawnPosition().z != aim_.camera.z || creature.isDead()) continue;
    const double x = unit(aim_.area.x, seen.x + kSpriteSize / 2.0), y = unit(aim_.area.y, seen.y + seen.top) - 2;
    Point at{static_cast<int>(std::lround(x)), static_cast<int>(std::lround(y))};
    if (const CreatureMarks* marks = CreatureMarks::find(creature);
        marks && marks->information && !marks->information->isDestroyed()) {
      // With a margin it stands that far from the lower edge of the square, in the map's pixels.
      const int margin = marks->information->margin().top;
      const int top = margin == 0 ? at.y : static_cast<int>(unit(aim_.area.y, seen.y + kSpriteSize + margin));
      informations.emplace_back(marks->information, Point{at.x, top});
      continue;
    }
    CreaturePlate& plate = plates[creature.creatureId()];
    if (auto known = plates_.find(creature.creatureId()); known != plates_.end()) plate = std::move(known->second);
    const Quads& quads = plate.quads(creature, parts_, now);
    staleAt_ = std::min(staleAt_, now + plate.left(now));
    const bool isFar = far.contains(at);
    Point bars = at;
    if (!isFar) {
      const Point way = wayOf(seen, plate.texts().bounds.moved(at)),
                  barsWay = wayOf(seen, plate.bars().bounds.moved(at));
      const int down = std::max(way.y, barsWay.y);
      bars = at + Point{barsWay.x, down};
      at = at + Point{way.x, down};
    }
    if (&creature != followed_.get() && !creature.isWalking()) {
      const Size size = plate.size();
      const Rect name{at.x - size.width / 2, at.y - size.height, size.width, size.height};
      if (&creature == session().attackedCreature())
        targetName_ = name;
      else
        (creature.isMonster() ? monsterNames_ : names_).push_back(name);
    }
    if (isFar) {
      addQuads(overlay_, quads, static_cast<float>(x), static_cast<float>(y), {});
    } else {
      painter.quads(std::span(quads).first(plate.bars().end), bars);
      painter.quads(std::span(quads).subspan(plate.bars().end), at);
    }
  }
  plates_.swap(plates);
  if (informations != informations_) placeInformations(std::move(informations));
  texts_.clear();
  if (areTextsDrawn_) composeTexts(now);
}

Quads MapView::darkSides(const Rect& area, double known) const {
  Quads dark;
  Painter painter(dark);
  const double square = kSpriteSize * aim_.unitsPerPixel();
  const int width = static_cast<int>((area.width - (known - 2) * square) / 2);
  if (width <= square) return dark;
  const int end = area.x + width, soft = std::min(width, static_cast<int>(kDarkEdge * square)),
            dusk = std::min(width, static_cast<int>(kDuskEdge * square));
  const Color black{0, 0, 0}, dim = black.withAlpha(kDusk), clear = black.withAlpha(0);
  painter.fill({area.x, area.y, width - soft, area.height}, black);
  painter.fade({end - soft, area.y, soft - dusk, area.height}, black, dim);
  painter.fade({end - dusk, area.y, dusk, area.height}, dim, clear);
  for (Vertex corner : Quads(dark)) {
    corner.x = static_cast<float>(area.x + area.right()) - corner.x;
    dark.push_back(corner);
  }
  return dark;
}

Rect MapView::roomOfPlates(std::vector<Rect> covers) const {
  std::ranges::sort(covers, {}, &Rect::y);
  Rect room = aim_.area;
  for (const Rect& cover : covers)
    if (cover.y <= room.y && cover.width > room.width / 2 && cover.bottom() < room.center().y)
      room = room.intersection({room.x, cover.bottom(), room.width, room.height});
  return room;
}

Point MapView::wayInside(const SeenCreature& seen, const Rect& plate, const Rect& room) const {
  const double side = kSpriteSize * aim_.unitsPerPixel(), edge = pictureEdge();
  const Point way = movedInto(room, plate).position() - plate.position();
  const auto part = [&](int way, double square, int from, int to) {
    const double inside = std::min(square + side - from, to - square) / side;
    return static_cast<int>(std::lround(way * std::clamp(inside / kInsideAt, 0.0, 1.0)));
  };
  return {part(way.x, aim_.area.x + (seen.x - edge) * aim_.unitsPerPixel(), room.x, room.right()),
          part(way.y, aim_.area.y + (seen.y - edge) * aim_.unitsPerPixel(), room.y, room.bottom())};
}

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
      text += (text.empty() ? "" : "\n") + std::to_string(left / 1000) + "." + std::to_string(left / 100 % 10);
      staleAt_ = std::min(staleAt_, now + left % 100 + 1);
    }
    if (text.empty()) continue;
    TextLayout written(text, Font::named("bold"));
    written.alignLines(0.5);
    const Size size = written.size();
    outlinedText(painter, written, {square->center().x - size.width / 2, square->center().y - size.height / 2}, {});
  }
  composeSpeech();
  for (const MapEffects::RisingText& text : passing.risingTexts()) {
    const auto square = over(text.at);
    if (!square) continue;
    const double share = static_cast<double>(now - text.start) / static_cast<double>(text.end - text.start);
    const double opacity = painter.opacity();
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

namespace {
int speechMargin(double scale) { return static_cast<int>(4 * scale); }
Size speechSize(const TextLayout& text, double scale) {
  const int margin = speechMargin(scale);
  return {static_cast<int>(text.size().width * scale) + 2 * margin,
          static_cast<int>(text.size().height * scale) + margin};
}
/// A place is known by the middle of its lower edge.
Rect placeAt(Point foot, Size size) { return {foot.x - size.width / 2, foot.y - size.height, size.width, size.height}; }
/// Over the speaker's name.
Rect placeOver(const Rect& speaker, Size size, double scale) {
  const int name = static_cast<int>(26 * MapOptions::the().creatureScale);
  return placeAt({speaker.center().x, speaker.y - name + speechMargin(scale)}, size);
}

struct WrittenSpeech {
  TextLayout text;
  double scale;
  Rect place;
};

/// What the map has left for speech.
struct SpeechRoom {
  const MapView& view;
  const std::vector<Rect>& monsterNames;
  Rect map;
  std::vector<Rect> taken;
  int lineWidth = 0;
  Size tooLarge{map.width + 1, map.height + 1};

  /// As much of what somebody has said as there is room for, in letters of this size or smaller. Older texts make room
  /// where nothing else is near.
  std::optional<WrittenSpeech> find(const MapEffects::Speech& speech, const Rect& speaker,
                                    const std::vector<Rect>& older, double scale) {
    std::vector<Rect> others = taken;
    others.push_back(speaker);
    std::vector<Rect> all = others;
    all.insert(all.end(), older.begin(), older.end());
    const auto placeFor = [&](Size size, const std::vector<Rect>& clearOf, int farthest) {
      Rect wanted = placeOver(speaker, size, scale);  // and not beyond the picture's edge
      wanted.x = std::max(std::min(wanted.x, map.right() - size.width), map.x);
      wanted.y = std::max(wanted.y, map.y + speechMargin(scale));
      return view.freePlace(wanted, clearOf, farthest, monsterNames);
    };
    const int anywhere = map.width + map.height;
    for (std::size_t line = 0; line < speech.lines.size(); ++line) {
      // Without room for all that he has said, the oldest lines give way.
      const TextLayout text = line > 0 ? speech.textFrom(line) : speech.text;
      const Size size = speechSize(text, scale);
      if (size.width >= tooLarge.width && size.height >= tooLarge.height) continue;
      auto place = placeFor(size, all, static_cast<int>(kNearSpeaker * scale));
      if (!place) place = placeFor(size, others, anywhere);
      if (place) return WrittenSpeech{text, scale, *place};
      tooLarge = size;
    }
    // A long line that is too large for the map is written smaller.
    while (scale > 1) {
      scale = std::max(scale - 0.25, 1.0);
      const TextLayout text = speech.textFrom(speech.lines.size() - 1, static_cast<int>(lineWidth / scale));
      if (const auto place = placeFor(speechSize(text, scale), others, anywhere))
        return WrittenSpeech{text, scale, *place};
    }
    return {};
  }
};
}  // namespace

void MapView::composeSpeech() {
  Painter painter(texts_);
  painter.setClip(rect());
  const double scale = MapOptions::the().speechScale;
  SpeechRoom room{*this, monsterNames_, aim_.area, messages_};
  addCovers(Cover::Solid, room.taken);
  room.lineWidth = roomBetween(room.taken, room.map).width - 2 * speechMargin(scale);
  MapEffects::the().setSpeechRoom(static_cast<int>(room.lineWidth / scale));

  // Whoever reads a text finds it where it was, as long as nothing else needs the place.
  struct Heard {
    const MapEffects::Speech& speech;
    Rect speaker;
    std::optional<Rect> place;
  };
  std::vector<Heard> heard;
  const auto before = std::exchange(speechPlaces_, {});
  for (const MapEffects::Speech& speech : std::views::reverse(MapEffects::the().speeches())) {
    const auto square = speech.at.z == aim_.camera.z ? tileRect(speech.at) : std::nullopt;
    if (!square) continue;
    Heard& added = heard.emplace_back(speech, *square);
    if (const auto known = before.find(speech.newest); known != before.end()) {
      added.place = movedInto(rect(), placeAt(square->position() + known->second, speechSize(speech.text, scale)));
      speechPlaces_.insert(*known);
    }
  }

  // Words that he walks under stay, and make room for him where he stops.
  const std::int64_t now = clockMillis();
  if (followed_ && followed_->isWalking()) standsFrom_ = now + kBetweenSteps;
  if (now < standsFrom_)
    staleAt_ = std::min(staleAt_, standsFrom_);
  else if (followed_)
    room.taken.push_back(characterRect());
  for (std::size_t i = 0; i < heard.size(); ++i) {
    const auto& [speech, speaker, place] = heard[i];
    std::optional<WrittenSpeech> written;
    if (place && std::ranges::none_of(room.taken, [&](const Rect& other) { return other.intersects(*place); })) {
      written = {speech.text, scale, *place};
    } else {
      speechPlaces_.erase(speech.newest);
      std::vector<Rect> older;
      for (const Heard& other : std::span(heard).subspan(i + 1))
        if (other.place) older.push_back(*other.place);
      written = room.find(speech, speaker, older, scale);
      if (!written) continue;
      // One that has lost lines or is smaller, or had no room over the speaker at the picture's edge, goes on looking
      // for a better one.
      const Rect& found = written->place;
      const bool isAtEdge = placeOver(speaker, found.size(), written->scale).y < room.map.y;
      if (written->text.text() == speech.text.text() && written->scale == scale && !isAtEdge)
        speechPlaces_[speech.newest] = Point{found.x + found.width / 2, found.bottom()} - speaker.position();
    }
    room.taken.push_back(written->place);
    const int left = written->place.x + speechMargin(written->scale), top = written->place.y;
    const std::size_t first = texts_.size();
    const Size size = written->text.size();
    painter.fill({left - 4, top - 2, size.width + 8, size.height + 4}, {0, 0, 0, 60});  // over other names
    outlinedText(painter, written->text, {left, top}, speech.color);
    enlarge(std::span(texts_).subspan(first), {left, top}, written->scale);
  }
}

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
