#pragma once

#include <optional>

#include "engine/toolkit/widget.h"

namespace qn {

/// A picture that the player zooms with the wheel and moves by dragging. Points are relative to the view's corner;
/// points of the picture are in its own pixels.
class ImageView : public Widget {
  OBJECT(ImageView)
 public:
  struct Spot {
    double x = 0, y = 0;
  };

  ImageView();

  /// Shows all of it.
  void setImage(const std::string& path);
  /// The point of the picture that shows there; without a point, in the middle of the view.
  Spot imagePosition(std::optional<Point> at = {}) const;
  /// Pixels on the screen for each of the picture's. What shows at the point stays there.
  void setZoom(double zoom, std::optional<Point> at = {});
  double zoom() const { return zoom_; }
  double defaultZoom() const;
  void zoomIn(std::optional<Point> at = {}) { setZoom(zoom_ * 1.1, at); }
  void zoomOut(std::optional<Point> at = {}) { setZoom(zoom_ / 1.1, at); }
  /// Brings a point of the picture to a point of the view. What lies outside the picture stays away from it.
  void move(Spot spot, std::optional<Point> to = {});
  void center();

  double minimumZoom() const { return minimumZoom_; }
  void setMinimumZoom(double zoom) { minimumZoom_ = zoom; }
  double maximumZoom() const { return maximumZoom_; }
  void setMaximumZoom(double zoom) { maximumZoom_ = zoom; }

 protected:
  bool onDragEnter(Point) override { return true; }
  void onDragMove(Point point, Point moved) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  void paint(Painter& painter) override;

 private:
  Size imageSize() const { return looks().image ? looks().image->size() : Size(); }
  Point middle() const { return {width() / 2, height() / 2}; }

  double zoom_ = 1, minimumZoom_ = 0.01, maximumZoom_ = 100;
};
DESCRIBE(ImageView::Spot, x, y)

}  // namespace qn
