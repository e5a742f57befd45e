/*
 * Aims the camera of the map widget, translates between points of the window and squares of the
 * map, and notes when the picture is out of date. `aim()` works out the view afresh from zoom,
 * room and followed creature, and most questions about places rest on it. `creatureAt()` also uses
 * `aim_`, the view of the picture composed last, because the painter's creatures were placed for
 * that one. Changes, whether from setters or from the signals that `listen()` connects, end in
 * `redraw()`, which marks the picture stale and asks for a frame.
 */
#include "engine/view/map_view.h"

#include <cmath>
#include <ranges>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/graphics/framebuffer.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/view/map_options.h"
#include "engine/view/visible_floors.h"

namespace qn {
// Built once, at the first call. A missing crosshair path is turned into an empty one, which takes
// the picture away. The two text operations ignore the view they are called on: they act on the
// one `MapEffects` that the views share.
Class& MapView::type() {
  static Class c =
      Class::of<MapView>("UIMapView", Widget::type())
          .operation("follow", &MapView::follow)
          .operation("getFollowedCreature", &MapView::followed)
          .operation("setCenter", &MapView::setCenter)
          .operation("setVisibleTiles", &MapView::setVisibleTiles)
          .property("keepAspectRatio", &MapView::isKeepAspectRatio, &MapView::setKeepAspectRatio)
          .property("visibleDimensionLimited", &MapView::isVisibleDimensionLimited,
                    &MapView::setVisibleDimensionLimited)
          .property("visibleRangeLimited", &MapView::isVisibleRangeLimited, &MapView::setVisibleRangeLimited)
          .property("zoom", &MapView::zoom, &MapView::setZoom)
          .operation("zoomIn", &MapView::zoomIn)
          .operation("zoomOut", &MapView::zoomOut)
          .property("maxZoomOut", &MapView::maxZoomOut, &MapView::setMaxZoomOut)
          .operation("positionAt", &MapView::positionAt)
          .operation("tileAt", &MapView::tileAt)
          .operation("tileRect", &MapView::tileRect)
          .operation("isInRange", &MapView::isInRange)
          .property("spectators", &MapView::spectators)
          .property("namesDrawn", &MapView::areNamesDrawn, &MapView::setNamesDrawn)
          .property("healthBarsDrawn", &MapView::areHealthBarsDrawn, &MapView::setHealthBarsDrawn)
          .property("manaBarDrawn", &MapView::isManaBarDrawn, &MapView::setManaBarDrawn)
          .property("harmonyDrawn", &MapView::isHarmonyDrawn, &MapView::setHarmonyDrawn)
          .property("textsDrawn", &MapView::areTextsDrawn, &MapView::setTextsDrawn)
          .property("lightsDrawn", &MapView::areLightsDrawn, &MapView::setLightsDrawn)
          .property("minimumAmbientLight", &MapView::minimumAmbientLight, &MapView::setMinimumAmbientLight)
          .property("antialiasing", &MapView::antialiasing, &MapView::setAntialiasing)
          .property("floorViewMode", &MapView::floorViewMode, &MapView::setFloorViewMode)
          .property("floorFading", &MapView::floorFading, &MapView::setFloorFading)
          .property("shadowFloorIntensity", &MapView::shadowFloorIntensity, &MapView::setShadowFloorIntensity)
          .operation("showOnlyFloor", &MapView::showOnlyFloor)
          .operation("setCrosshair",
                     [](MapView& view, std::optional<std::string> path) { view.setCrosshair(path.value_or("")); })
          .property("cursorAnimations", &MapView::hasCursorAnimations, &MapView::setCursorAnimations)
          .property("highlightUnderMouse", &MapView::isHighlightingUnderMouse, &MapView::setHighlightUnderMouse)
          .property("shader", &MapView::shader, &MapView::setShader)
          .operation("setViewportEdgeDrawn", &MapView::setViewportEdgeDrawn)
          .operation("clearMapTexts", [](MapView&) { MapEffects::the().clearTexts(); })
          .operation(
              "showStaticText",
              [](MapView&, const std::string& speaker, MessageMode mode, const std::string& text, const Position& at,
                 std::optional<Color> color) { MapEffects::the().showSpeech(speaker, mode, text, at, color); })
          .signal(&MapView::zoomChanged);
  return c;
}

namespace {

/// Draws what is written over the map.
class MapTexts : public Widget {
  OBJECT(MapTexts)
 public:
  explicit MapTexts(const Quads& quads) : quads_(quads) {
    setPhantom(true);
    setFocusable(false);
  }

 protected:
  bool drawsItself() const override { return true; }
  // Composes nothing: it sends what the parent last put into `texts_`.
  void draw() override { Window::the().draw(quads_); }

 private:
  const Quads& quads_;  // of its parent, with which it ends
};

Class& MapTexts::type() {
  static Class c = Class::of<MapTexts>("MapTexts", Widget::type());
  return c;
}

}  // namespace

MapView::MapView() : painter_(FigureCache::ofMap()) {}
MapView::~MapView() = default;

// The camera

void MapView::follow(Creature* creature) {
  if (followed_.get() == creature) return;
  // The view stays where the creature was drawn last, instead of jumping back to an older centre.
  if (!creature && followed_) center_ = followed_->drawnPosition();
  followed_ = creature;
  // Squares that the world no longer has would otherwise keep the look they had around the former
  // creature.
  painter_.squares().forgetAll();
  redraw();
}

void MapView::setCenter(const Position& position) { assign(center_, position); }

void MapView::setVisibleTiles(int columns, int rows) {
  // At least 1, because `columnsPerRow()` divides by the rows.
  assign(columns_, std::max(columns, 1));
  assign(rows_, std::max(rows, 1));
}

void MapView::setZoom(int rows) {
  const int before = zoom();
  // The inner maximum keeps the upper bound from falling below the lower one, which `std::clamp`
  // does not allow.
  assign(zoom_, std::clamp(rows, 3, std::max(maxZoomOut_, 3)));
  // Compares the rows really seen, not `zoom_`: under a limited range `zoom_` may grow while the
  // picture stays, and then no signal is sent.
  if (zoom() != before) zoomChanged(*this, zoom());
}

void MapView::setMaxZoomOut(int rows) {
  maxZoomOut_ = rows;
  // Clamps the present zoom to the new limit.
  setZoom(zoom_);
}

double MapView::columnsPerRow() const {
  const Rect room = paddingRect();
  // An empty room has no proportion of its own, and its height of 0 must not become a divisor.
  return keepsRatio_ || room.isEmpty() ? static_cast<double>(columns_) / rows_
                                       : static_cast<double>(room.width) / room.height;
}

double MapView::rowsSeen() const {
  // The most that fits into the known squares in both directions. At 15 to 11 this is min(13, 17 /
  // 1.364) = 12.47 rows. A zoom of 12 lies above 11.97, so it shows 12.47 rows and with them the
  // full 17 columns; `zoom()` still says 12.
  const double most = std::min<double>(kKnownRows, kKnownColumns / columnsPerRow());
  return isRangeLimited_ && zoom_ > most - 0.5 ? most : zoom_;
}

MapView::CameraView MapView::aim() const {
  const Rect room = paddingRect();
  CameraView aim{.area = room};
  // The camera stays unset here. Callers must look at the area before they divide by its size or
  // the camera's.
  if (room.isEmpty()) return aim;
  const double rows = rowsSeen(), columns = rows * columnsPerRow();
  if (keepsRatio_) {
    // The largest square side that fits both ways. For 15 by 11 in a room of 1000 by 1000 it is
    // 66.67, so the picture is 1000 by 733 and begins 133 below the top.
    const double side = std::min(room.width / columns, room.height / rows);
    const int width = static_cast<int>(std::lround(columns * side)),
              height = static_cast<int>(std::lround(rows * side));
    aim.area = {room.x + (room.width - width) / 2, room.y + (room.height - height) / 2, width, height};
  }
  const Creature* creature = followed_.get();
  const Position square = creature ? creature->drawnPosition() : center_;
  const Creature::Offset offset = creature ? creature->walkOffset() : Creature::Offset();
  // The half leads to the middle of the square: at x = 100 with 15 columns the left edge is 100.5
  // - 7.5 = 93. The walk offset, in squares, lets the camera glide along with the step.
  aim.camera = {square.x + offset.x + 0.5 - columns / 2, square.y + offset.y + 0.5 - rows / 2, columns, rows, square.z};
  aim.square = square;
  return aim;
}

int MapView::highestFloor(const Position& from) const {
  // A single chosen floor outranks the mode. Smaller numbers are higher floors.
  if (onlyFloor_) return *onlyFloor_;
  switch (floorMode_) {
    case FloorMode::Locked:
      return from.z;
    case FloorMode::Always:
      // Below the ground even this mode shows nothing above the character's floor.
      return from.z <= kGroundFloor ? kHighestFloor : from.z;
    default:
      return highestVisibleFloor(world(), from);
  }
}

Tile* MapView::tileAt(Point point) const {
  const CameraView aim = this->aim();
  if (!aim.area.contains(point)) return nullptr;
  // Rounded down, not cast: near the map's edge the value may be negative, and a cast would turn
  // -0.5 into square 0.
  const int x = static_cast<int>(std::floor(aim.columnAt(point.x))),
            y = static_cast<int>(std::floor(aim.rowAt(point.y)));
  const int lowest = onlyFloor_.value_or(lowestVisibleFloor(aim.camera.z));
  // From the highest floor down, so the first tile with anything on it is the one that covers the
  // others.
  for (int z = highestFloor(aim.square); z <= lowest; ++z) {
    // Each floor up is drawn one square further up and left. With the camera on floor 7, a point
    // over (100, 100) meets (102, 102) on floor 5 and (99, 99) on floor 8.
    const int shift = aim.camera.z - z;
    // Beyond the 16 bits of a position the casts below would wrap round to the other side of the
    // map; a lower floor may still match.
    if (x + shift < 0 || y + shift < 0 || x + shift >= 0xFFFF || y + shift >= 0xFFFF) continue;
    Tile* tile = world().tile(
        {static_cast<std::uint16_t>(x + shift), static_cast<std::uint16_t>(y + shift), static_cast<std::uint8_t>(z)});
    if (tile && !tile->things().empty()) return tile;
  }
  return nullptr;
}

Creature* MapView::creatureAt(Point point) const {
  const Tile* tile = tileAt(point);
  if (!tile) return nullptr;
  // Into sprite pixels of the composed picture, where the creatures' places are given. That
  // picture begins earlier by the edge when one is drawn.
  const double x = (point.x - aim_.area.x) / aim_.unitsPerPixel() + pictureEdge(),
               y = (point.y - aim_.area.y) / aim_.unitsPerPixel() + pictureEdge();
  // Where two overlap on their ways, the nearer one is meant.
  Creature* nearest = tile->topCreature();
  // The creature standing on the tile is the answer until a figure is hit.
  double shortest = std::numeric_limits<double>::max();
  // Goes from the last to the first. Since only a shorter distance replaces the hit, the later one
  // in the list wins a tie.
  for (const SeenCreature& seen : std::views::reverse(painter_.creatures())) {
    const double across = std::abs(x - seen.x - kSpriteSize / 2.0), down = std::abs(y - seen.y - kSpriteSize / 2.0);
    // The point must lie within the sprite's square around the figure, and creatures on floors
    // below the tile found are left out.
    const bool isHit = std::max(across, down) <= kSpriteSize / 2.0 && seen.creature->canBeSeen() &&
                       seen.creature->position().z <= tile->position().z;
    if (isHit && across + down < shortest) {
      shortest = across + down;
      nearest = seen.creature.get();
    }
  }
  return nearest;
}

std::optional<Position> MapView::positionAt(Point point) const {
  // A tile may be on another floor than the camera's. Without one, the bare place on the camera's
  // floor is given, even if the world knows no tile there.
  if (const Tile* tile = tileAt(point)) return tile->position();
  const CameraView aim = this->aim();
  if (!aim.area.contains(point)) return std::nullopt;
  const double x = aim.columnAt(point.x), y = aim.rowAt(point.y);
  if (x < 0 || y < 0 || x >= 0xFFFF || y >= 0xFFFF) return std::nullopt;
  return Position{static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y),
                  static_cast<std::uint8_t>(aim.camera.z)};
}

std::optional<Rect> MapView::tileRect(const Position& position) const {
  const CameraView aim = this->aim();
  const int lowest = onlyFloor_.value_or(lowestVisibleFloor(aim.camera.z));
  // Larger numbers are lower floors, so this leaves out what is below the lowest shown or above
  // the highest.
  if (aim.area.isEmpty() || position.z > lowest || position.z < highestFloor(aim.square)) return std::nullopt;
  const double side = aim.unitsPerPixel();
  const auto at = [&](double pixels) { return static_cast<int>(std::lround(pixels * side)); };
  const double x = aim.camera.pictureX(position.x, position.z), y = aim.camera.pictureY(position.y, position.z);
  // Width and height are differences of rounded edges, so neighbours meet without gap or overlap:
  // sides of 66.7 give edges 0, 67, 133, 200 and widths 67, 66, 67.
  const Rect rect{aim.area.x + at(x), aim.area.y + at(y), at(x + kSpriteSize) - at(x), at(y + kSpriteSize) - at(y)};
  return rect.intersects(aim.area) ? std::optional(rect) : std::nullopt;
}

bool MapView::isUpToDate(const Position& at) const {
  if (!followed_) return true;
  const Position here = followed_->position();
  // Moves the known area along with the floor, as in the picture. For a character at x = 100 on
  // floor 7 it reaches from 93 to 109 on floor 6.
  const int shift = here.z - at.z;
  return std::abs(at.x - here.x - shift) <= kKnownColumns / 2 && std::abs(at.y - here.y - shift) <= kKnownRows / 2;
}

Rect MapView::visibleSquares(const CameraView& aim) const {
  // On the way from square to square, one more is seen in part at each end.
  constexpr double kLessThanAPixel = 0.01;
  // The tolerance absorbs rounding errors: a left edge of 92.9999 still counts as 93. In the
  // middle of a step, 93.5 with 15 columns covers 93 to 109, which is 16 squares.
  const auto from = [](double edge) { return static_cast<int>(std::floor(edge + kLessThanAPixel)); };
  const auto to = [](double edge) { return static_cast<int>(std::ceil(edge - kLessThanAPixel)); };
  // The meant squares lie in the middle of the camera's view, which may be wider or narrower.
  const double left = aim.camera.left + (aim.camera.width - columns_) / 2,
               top = aim.camera.top + (aim.camera.height - rows_) / 2;
  return {from(left), from(top), to(left + columns_) - from(left), to(top + rows_) - from(top)};
}

Size MapView::reach() const {
  constexpr double kLessThanAPixel = 0.01;
  // Without the middle square, half of the rest lies on each side: 15 columns give 7, and 16 give
  // 7.5, so 8 with the one seen in part.
  const auto beside = [](double squares) { return static_cast<int>(std::ceil((squares - 1) / 2 - kLessThanAPixel)); };
  const CameraView aim = this->aim();
  return {beside(aim.camera.width), beside(aim.camera.height)};
}

std::vector<Creature*> MapView::spectators() const {
  const CameraView aim = this->aim();
  // Asks for one square more than half the view; the test by `tileRect()` then drops those outside
  // the picture.
  std::vector<Creature*> seen = world().spectatorsInRange(aim.square, false, static_cast<int>(aim.camera.width / 2) + 1,
                                                          static_cast<int>(aim.camera.height / 2) + 1);
  const int highest = highestFloor(aim.square);
  std::erase_if(seen, [&](const Creature* creature) {
    const Position at = creature->drawnPosition();
    return !creature->canBeSeen() || !tileRect(at) || isUnderRoof(world(), at, highest);
  });
  return seen;
}

// What is drawn

void MapView::showOnlyFloor(std::optional<int> z) {
  if (z) z = std::clamp(*z, kHighestFloor, kLowestFloor);
  assign(onlyFloor_, z);
}

void MapView::setCrosshair(const std::string& imagePath) {
  assign(crosshair_, imagePath.empty() ? nullptr : Image::load(imagePath));
}

bool MapView::onMouseMove(Point point, Point) {
  if (mouse_ != point) {
    mouse_ = point;
    // The picture depends on the mouse only through these two; the cursor is chosen anew either
    // way.
    if (crosshair_ || highlights_) redraw();
    chooseCursor();
  }
  return false;
}

void MapView::onSetup() {
  const Ref<Widget> texts = make<MapTexts>(texts_);
  // Inserted as the first child, so that the texts come before the other children in order.
  insertChild(0, texts);
  texts->fill();
}

void MapView::keepTextsIn(Widget& room) {
  textRoom_ = Weak<Widget>(&room);
  connect(this, room.geometryChanged, [this] { redraw(); });
}

// Falls back to the whole picture when no room was set or its widget is gone.
Rect MapView::textRoom() const { return textRoom_ ? textRoom_->rect().intersection(aim_.area) : aim_.area; }

void MapView::keepTextsOff(Widget& widget) {
  // Entries of destroyed widgets are dropped here, at the next addition; until then `covers()`
  // passes over them.
  std::erase_if(covers_, [](const Weak<Widget>& known) { return !known; });
  covers_.emplace_back(&widget);
  const auto changed = [this] { coversChanged(*this); };
  connect(this, widget.geometryChanged, changed);
  connect(this, widget.visibilityChanged, changed);
  connect(this, widget.destroyed, changed);
  // The new widget may cover part of the map already, before any of its signals comes.
  changed();
}

std::vector<Rect> MapView::covers() const {
  std::vector<Rect> covers;
  for (const Weak<Widget>& widget : covers_)
    if (widget && widget->isVisible())
      if (const Rect covered = widget->rect().intersection(rect()); !covered.isEmpty()) covers.push_back(covered);
  return covers;
}

int MapView::plateHeight() { return static_cast<int>(20 * MapOptions::the().creatureScale); }

Rect MapView::characterRect() const {
  const CameraView aim = this->aim();
  if (aim.area.isEmpty()) return {};
  const Point middle = aim.area.center();
  const int side = static_cast<int>(std::lround(kSpriteSize * aim.unitsPerPixel())), plate = plateHeight();
  // The figure stays centred in the area; the plate is added on top, to the height as well as to
  // the upper edge.
  return {middle.x - side / 2, middle.y - side / 2 - plate, side, side + plate};
}

void MapView::onHoverChange(bool hovered) {
  if (hovered) return;
  // Without a point, the crosshair and the highlight have no square left.
  mouse_.reset();
  cursor_.restore();
  if (crosshair_ || highlights_) redraw();
}

void MapView::setCursorAnimations(bool on) {
  hasCursorAnimations_ = on;
  // Takes effect at once, without waiting for the mouse to move.
  chooseCursor();
}

void MapView::chooseCursor() {
  using enum ThingAttribute;
  // Dragging and aiming have their own cursors.
  if (InputRouter::the().draggedWidget() || InputRouter::the().mouseGrabber()) return;
  const Thing* thing = hasCursorAnimations_ && mouse_ ? creatureAt(*mouse_) : nullptr;
  // The tile's thing counts only where no creature is under the mouse. The followed creature
  // itself offers nothing, so over it the cursor is restored.
  if (const Tile* tile = hasCursorAnimations_ && mouse_ && !thing ? tileAt(*mouse_) : nullptr)
    thing = tile->topUseThing();
  const bool isOffering = thing && thing != followed_.get() &&
                          (thing->isCreature() || thing->has(Usable) || thing->has(ForceUse) || thing->has(MultiUse) ||
                           thing->has(Container));
  if (!isOffering)
    cursor_.restore();
  else if (!cursor_.isShown())
    cursor_.show("hand", "pointerbutton");
}

void MapView::onGeometryChange(const Rect&, const Rect&) { redraw(); }

void MapView::redraw() {
  isStale_ = true;
  // A hidden map just remembers that it is stale and asks for no frame.
  if (isVisible()) Window::the().wantFrame();
}

void MapView::listen() {
  // A second round of connections would run every handler twice.
  if (isListening_) return;
  isListening_ = true;
  const auto changed = [this] { redraw(); };
  connect(this, world().tileChanged, [this](Tile& tile) {
    // Must be forgotten, or the cache would show the old quads until an animation on that square
    // advances.
    painter_.squares().forget(tile.position());
    redraw();
  });
  connect(this, world().tileForgotten, [this](const Position& at) {
    // Near the character a lost tile really is gone and its look goes too. Further off the square
    // keeps its last look, which `MapSquares::draw()` preserves for positions the world no longer
    // has.
    if (isUpToDate(at)) painter_.squares().forget(at);
    redraw();
  });
  connect(this, Window::the().repaintNeeded, [this] {
    // The creatures' plates are discarded as well, so they are made anew along with the picture.
    plates_.clear();
    redraw();
  });
  connect(this, MapEffects::the().shown, changed);
  connect(this, MapEffects::the().dressed, changed);
  connect(this, Session::heard<event::ChangeWorldTime>(), changed);
  // Needs no `redraw()` of its own: `setShader()` asks for one when the name differs.
  connect(this, Session::heard<event::MapShader>(), [this](const event::MapShader& told) { setShader(told.name); });
  connectEvery(this, &Creature::positionChanged, changed);
  connectEvery(this, &Creature::turned, changed);
  connectEvery(this, &Creature::nameChanged, changed);
  connectEvery(this, &Creature::healthPercentChanged, changed);
  connectEvery(this, &Creature::outfitChanged, changed);
  connectEvery(this, &Creature::skullChanged, changed);
  connectEvery(this, &Creature::shieldChanged, changed);
  connectEvery(this, &Creature::emblemChanged, changed);
  connectEvery(this, &Creature::typeChanged, changed);
  connectEvery(this, &Creature::npcIconChanged, changed);
  connectEvery(this, &Creature::iconsChanged, changed);
  // His own steps are drawn before the server answers.
  connect(this, session().walkAsked, changed);
  connect(this, session().autoWalkAsked, changed);
  connectEvery(this, &LocalPlayer::walkCancelled, changed);
  connect(this, Session::heard<event::WalkCancel>(), changed);  // also when a script has taken the player's signal
  connectEvery(this, &LocalPlayer::manaChanged, changed);
  connectEvery(this, &LocalPlayer::harmonyChanged, changed);
}

}  // namespace qn
