#pragma once

#include "engine/toolkit/widget.h"
#include "engine/view/minimap_store.h"

namespace qn {

/// Where a minimap looks: fractions of squares count, so that it can be dragged smoothly.
struct MapPoint {
  double x = 0, y = 0;
  int z = 7;
  friend bool operator==(const MapPoint&, const MapPoint&) = default;
};
DESCRIBE(MapPoint, x, y, z)

/// A map from above, one floor of it. It shows what the character has explored, or a map of its own. Several may exist,
/// each with its own camera.
class MinimapView : public Widget {
  OBJECT(MinimapView)
 public:
  MinimapView();

  const MapPoint& cameraPosition() const { return camera_; }
  void setCameraPosition(const MapPoint& position);
  /// Each step shows things twice as large; at 0 a square is a pixel.
  int zoom() const { return zoom_; }
  void setZoom(int zoom);
  void zoomIn() { setZoom(zoom_ + 1); }
  void zoomOut() { setZoom(zoom_ - 1); }
  void floorUp() { setCameraPosition({camera_.x, camera_.y, camera_.z - 1}); }
  void floorDown() { setCameraPosition({camera_.x, camera_.y, camera_.z + 1}); }
  /// Window units for each square; below 1 far out.
  double scale() const;
  bool isDragging() const;

  /// The square under a point; none beside the widget or the world.
  std::optional<Position> positionAt(Point point) const;
  /// Keeps a child on a square, whatever the camera does; out of sight while another floor is shown.
  void centerChild(Widget& child, const Position& position);

  /// The map that it shows.
  MinimapStore& store() const { return *store_; }
  void setStore(Ref<MinimapStore> store);
  /// With a map of its own, which is empty at first and which no player explores.
  bool isStaticMap() const { return isStatic_; }
  void setStaticMap(bool on);
  /// Shows pictures of the land where there are some (see satellite_store.h).
  bool isSatelliteMode() const { return isSatellite_; }
  void setSatelliteMode(bool on);
  /// How much of the floors below the viewed one shows there, from 0 to 1.
  double lowerFloorsOpacity() const { return lowerFloors_; }
  void setLowerFloorsOpacity(double opacity);

  Signal<"onZoomChange", MinimapView&, int> zoomChanged;
  Signal<"onCameraPositionChange", MinimapView&, const MapPoint&> cameraPositionChanged;

 protected:
  virtual void onZoomChange(int) {}
  virtual void onCameraPositionChange(const MapPoint&) {}
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void paintContent(Painter& painter) override;

 private:
  Point placeOf(const Widget& child, const Position& position) const;
  void placeChildren();
  void paintExplored(Painter& painter, int floor) const;
  void paintSatellite(Painter& painter) const;
  /// Where a square's corner lies, in window units.
  int screenX(double x) const;
  int screenY(double y) const;

  struct Placed {
    Weak<Widget> child;
    Position position;
  };
  MapPoint camera_;
  int zoom_ = 0;
  Ref<MinimapStore> store_, own_;
  Ref<Slot> heard_;
  bool isStatic_ = false, isSatellite_ = false;
  double lowerFloors_ = 0;
  std::vector<Placed> placed_;
};

}  // namespace qn
