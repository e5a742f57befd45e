/*
 * Shows a minimap around a camera, from the explored map, a map of the view's own or satellite
 * sheets. screenX and screenY turn map places into pixels and positionAt turns them back, so
 * painting, clicks and placed children agree as long as all three follow the same rounding.
 * Camera, zoom and size changes put the placed children anew. The store's changed signal asks for
 * a repaint, and painting asks the store for its pictures, which lets it signal again.
 */
#include "engine/view/minimap_view.h"

#include <cmath>

#include "engine/graphics/painter.h"
#include "engine/toolkit/input_router.h"
#include "engine/view/satellite_store.h"
#include "engine/view/visible_floors.h"

namespace qn {
namespace {

// Zoom counts in powers of two, from 32 squares a pixel to 32 pixels a square. The farthest needs
// level 5, the last that the store has.
constexpr int kFarthest = -5, kNearest = 5;
constexpr double kWorld = 65535;
// No sheet may be larger than this, or paintSatellite would pass over it while a part is still in
// view.
constexpr int kLargestSheet = 4096;  // pixels

}  // namespace

Class& MinimapView::type() {
  static Class c =
      Class::of<MinimapView>("UIMinimapView", Widget::type())
          .property("cameraPosition", &MinimapView::cameraPosition, &MinimapView::setCameraPosition)
          .property("zoom", &MinimapView::zoom, &MinimapView::setZoom)
          .operation("zoomIn", &MinimapView::zoomIn)
          .operation("zoomOut", &MinimapView::zoomOut)
          .operation("floorUp", &MinimapView::floorUp)
          .operation("floorDown", &MinimapView::floorDown)
          .property("scale", &MinimapView::scale)
          .operation("isDragging", &MinimapView::isDragging)
          .operation("positionAt", &MinimapView::positionAt)
          .operation("centerChild", &MinimapView::centerChild)
          .property("staticMap", &MinimapView::isStaticMap, &MinimapView::setStaticMap)
          .property("satelliteMode", &MinimapView::isSatelliteMode, &MinimapView::setSatelliteMode)
          .property("lowerFloorsOpacity", &MinimapView::lowerFloorsOpacity, &MinimapView::setLowerFloorsOpacity)
          .signal(&MinimapView::zoomChanged)
          .signal(&MinimapView::cameraPositionChanged);
  return c;
}

MinimapView::MinimapView() : store_(&MinimapStore::explored()) {
  setClipping(true);
  change(&ComputedStyle::background, Color{0, 0, 0});
}

// Coordinates that are not finite become 0 and the others are held within the world. The new state
// is in place before anyone is told, and an equal position tells nobody, so a handler that sets
// the same camera again does not go round in circles.
void MinimapView::setCameraPosition(const MapPoint& wanted) {
  const auto inWorld = [](double way) { return std::isfinite(way) ? std::clamp(way, 0.0, kWorld) : 0; };
  const MapPoint position{inWorld(wanted.x), inWorld(wanted.y), std::clamp(wanted.z, kHighestFloor, kLowestFloor)};
  if (position == camera_) return;
  camera_ = position;
  placeChildren();
  repaint();
  CallStack stack;
  // The view's own handler runs only while the signal has not been replaced; the signal itself
  // goes out either way.
  if (!cameraPositionChanged.isReplaced()) onCameraPositionChange(position);
  cameraPositionChanged(*this, position);
}

void MinimapView::setZoom(int zoom) {
  zoom = std::clamp(zoom, kFarthest, kNearest);
  if (zoom == zoom_) return;
  zoom_ = zoom;
  placeChildren();
  repaint();
  CallStack stack;
  if (!zoomChanged.isReplaced()) onZoomChange(zoom);
  zoomChanged(*this, zoom);
}

double MinimapView::scale() const { return std::ldexp(1.0, zoom_); }

bool MinimapView::isDragging() const { return InputRouter::the().draggedWidget() == this; }

// A camera on a whole square has this square's middle in its own middle. A pixel shows the square in which its centre
// lies.
int MinimapView::screenX(double x) const {
  const Rect rect = this->rect();
  // The first pixel whose centre is not left of the place. With a width of 100, the camera at 500
  // and zoom 1, place 510 comes to 50 + 9.5 * 2 - 0.5 = 68.5, so pixel 69.
  return rect.x + static_cast<int>(std::ceil(rect.width / 2.0 + (x - camera_.x - 0.5) * scale() - 0.5));
}

int MinimapView::screenY(double y) const {
  const Rect rect = this->rect();
  return rect.y + static_cast<int>(std::ceil(rect.height / 2.0 + (y - camera_.y - 0.5) * scale() - 0.5));
}

std::optional<Position> MinimapView::positionAt(Point point) const {
  const Rect rect = this->rect();
  if (!rect.contains(point)) return std::nullopt;
  // Undoes screenX from the pixel's centre: in a view 100 wide at 100, with the camera at 500 and
  // zoom 0, pixel 159 gives 500.5 + 9.5 = 510.
  const double x = camera_.x + 0.5 + (point.x + 0.5 - rect.x - rect.width / 2.0) / scale(),
               y = camera_.y + 0.5 + (point.y + 0.5 - rect.y - rect.height / 2.0) / scale();
  // Tested before the cast, since a value out of range would not fit the 16 bits of a position.
  if (x < 0 || y < 0 || x >= kWorld || y >= kWorld) return std::nullopt;
  return Position{static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), static_cast<std::uint8_t>(camera_.z)};
}

// The child should already be in this view: placeChildren forgets any whose parent is another.
// Centring it again replaces its earlier square.
void MinimapView::centerChild(Widget& child, const Position& position) {
  std::erase_if(placed_, [&](const Placed& placed) { return !placed.child || placed.child.get() == &child; });
  placed_.push_back({&child, position});
  child.removeAnchors();
  child.setPosition(placeOf(child, position));
}

/// Children that are out of view are all parked at one spot, so that camera moves do not affect them.
Point MinimapView::placeOf(const Widget& child, const Position& position) const {
  // A child on another floor goes to the same spot as one too far away.
  constexpr Point kOutOfSight{-30'000, -30'000};
  if (position.z != camera_.z) return kOutOfSight;
  const Size size = child.size();
  const double half = 0.5;
  // The child's middle goes over the square's middle, hence the half. With the view and camera of
  // the example above, a child 10 wide on square 520 has its middle at 170 and its corner at 165.
  const Point corner{screenX(position.x + half) - size.width / 2, screenY(position.y + half) - size.height / 2};
  const Rect view = rect();
  const bool isNear = corner.x + size.width >= view.x && corner.x <= view.x + view.width &&
                      corner.y + size.height >= view.y && corner.y <= view.y + view.height;
  return isNear ? corner : kOutOfSight;
}

/// Measure all before moving any: measuring after each move would lay all of them out again.
void MinimapView::placeChildren() {
  std::erase_if(placed_, [&](const Placed& placed) { return !placed.child || placed.child->parent() != this; });
  // The references keep the children alive until all have been moved. Those already in place, such
  // as the parked ones, are left out.
  std::vector<std::pair<Ref<Widget>, Point>> moves;
  for (const Placed& placed : placed_)
    if (const Point place = placeOf(*placed.child.get(), placed.position); place != placed.child->position())
      moves.emplace_back(placed.child.get(), place);
  for (const auto& [child, place] : moves) child->setPosition(place);
}

void MinimapView::onGeometryChange(const Rect& now, const Rect& before) {
  // Places are reckoned from the view's middle, so a new width or height shifts them all.
  if (now.size() != before.size()) placeChildren();
}

// What it shows

void MinimapView::setStore(Ref<MinimapStore> store) {
  if (!store || store == store_) return;
  // The old store must stop asking for repaints. The new one is connected at the next paint, which
  // needs heard_ to be empty.
  if (heard_) heard_->disconnect();
  heard_ = nullptr;
  store_ = std::move(store);
  repaint();
}

void MinimapView::setStaticMap(bool on) {
  if (isStatic_ == on) return;
  isStatic_ = on;
  // Made at the first switch and then kept, so its squares are still there after switching to the
  // explored map and back.
  if (!own_) own_ = make<MinimapStore>();
  setStore(on ? own_ : Ref<MinimapStore>(&MinimapStore::explored()));
}

void MinimapView::setSatelliteMode(bool on) {
  if (isSatellite_ == on) return;
  isSatellite_ = on;
  repaint();
}

void MinimapView::setLowerFloorsOpacity(double opacity) {
  opacity = std::clamp(opacity, 0.0, 1.0);
  if (opacity == lowerFloors_) return;
  lowerFloors_ = opacity;
  repaint();
}

void MinimapView::paintContent(Painter& painter) {
  // Connected on painting and not before, so a view that is never shown does not listen.
  if (!heard_) heard_ = connect(this, store_->changed, [this] { repaint(); });
  const Rect clip = painter.clip();
  // Pictures at the edge reach beyond the view, so they are cut to it, within whatever clip was
  // set already.
  painter.setClip(clip.intersection(rect()));
  painter.setSmooth(false);
  if (isSatellite_ && SatelliteStore::the().hasView(camera_.z))
    paintSatellite(painter);
  else
    paintExplored(painter, camera_.z);
  painter.setSmooth(true);
  painter.setClip(clip);
}

void MinimapView::paintExplored(Painter& painter, int floor) const {
  // Zoomed out, the level makes one picture pixel fall on one screen pixel: zoom -2 takes level 2,
  // whose pictures are 256 squares wide. Zoomed in, level 0 is enlarged.
  const int level = std::clamp(-zoom_, 0, MinimapStore::kLevels - 1), side = MinimapStore::kBlock << level;
  const Rect rect = this->rect();
  // The camera at 500 in a view 100 wide at zoom 0 sees from 450, so column 7 is the first and, by
  // the sum below, 551 / 64 gives 8 as the last. Near the map's corner this may be negative, for
  // which the store returns an empty region.
  const auto first = [&](double camera, int size) {
    return static_cast<int>(std::floor((camera - size / scale() / 2) / side));
  };
  // The view's middle is half a square beyond the camera's number; the added 1 covers that.
  const auto last = [&](double camera, int size) {
    return static_cast<int>(std::floor((camera + size / scale() / 2 + 1) / side));
  };
  for (int y = first(camera_.y, rect.height); y <= last(camera_.y, rect.height); ++y)
    for (int x = first(camera_.x, rect.width); x <= last(camera_.x, rect.width); ++x) {
      const Region region = store_->picture(level, x, y, floor);
      if (region.isEmpty()) continue;
      const int left = screenX(x * side), top = screenY(y * side);
      // The width runs to the next picture's own left edge, so neighbours meet without a gap or an
      // overlap however the edges are rounded.
      painter.region(region, {left, top, screenX((x + 1) * side) - left, screenY((y + 1) * side) - top});
    }
}

// Goes from the ground floor to the camera's, so the camera's floor is painted last and lies on
// top.
void MinimapView::paintSatellite(Painter& painter) const {
  const double opacity = painter.opacity();
  const Rect rect = this->rect();
  for (int floor = kGroundFloor; floor >= camera_.z; --floor) {
    painter.setOpacity(floor == camera_.z ? opacity : opacity * lowerFloors_);
    // A floor that cannot be seen is skipped before any of its sheets is loaded.
    if (painter.opacity() <= 0) continue;
    for (SatelliteStore::Sheet& sheet : SatelliteStore::the().sheets(floor)) {
      const int left = screenX(sheet.x), top = screenY(sheet.y);
      // The most screen pixels a sheet can cover: with 2 image pixels a square at zoom -1, 4096 *
      // 0.5 / 2 = 1024. It rules out distant sheets before their size is asked for.
      const double reach = kLargestSheet * scale() / sheet.detail;
      if (left >= rect.x + rect.width || top >= rect.y + rect.height) continue;
      if (left + reach < rect.x || top + reach < rect.y) continue;
      const Size size = sheet.size();
      // Detail is image pixels per square, so dividing by it gives the far edge in squares; the
      // division must not drop the fraction.
      const Rect place{left, top, screenX(sheet.x + size.width / double(sheet.detail)) - left,
                       screenY(sheet.y + size.height / double(sheet.detail)) - top};
      if (!place.intersects(rect)) continue;
      // Loaded when first in view and then kept with the sheet. If that fails, nothing is painted
      // for it and the next paint tries again.
      if (!sheet.image) sheet.image = Image::load(sheet.path);
      if (sheet.image) painter.image(*sheet.image, place);
    }
  }
  // The loop leaves behind the opacity of its last floor, so the painter gets back the one it came
  // with.
  painter.setOpacity(opacity);
}

}  // namespace qn
