/*
 * Shows a picture at a variable zoom, using the image size and image offset of the widget's style.
 * Zooming and dragging both first ask imagePosition() which point of the picture shows somewhere,
 * and then let move() compute the offset that brings a point there. move() relies on zoom_, so
 * that has to be set before.
 */
#include "engine/toolkit/library/image_view.h"

#include "engine/graphics/painter.h"

#include <algorithm>
#include <cmath>

namespace qn {

namespace {

int rounded(double number) { return static_cast<int>(std::lround(number)); }

/// Scripts give a point as two numbers, or leave both out.
using Coordinate = std::optional<int>;
// One number alone counts as no point, and the middle of the view is used.
std::optional<Point> pointOf(Coordinate x, Coordinate y) {
  return x && y ? std::optional(Point{*x, *y}) : std::nullopt;
}

}  // namespace

Class& ImageView::type() {
  static Class c =
      Class::of<ImageView>("UIImageView", Widget::type())
          .property("zoom", &ImageView::zoom,
                    [](ImageView& view, double zoom, Coordinate x, Coordinate y) { view.setZoom(zoom, pointOf(x, y)); })
          .property("minZoom", &ImageView::minimumZoom, &ImageView::setMinimumZoom)
          .property("maxZoom", &ImageView::maximumZoom, &ImageView::setMaximumZoom)
          .property("defaultZoom", &ImageView::defaultZoom)
          .operation("setImage", &ImageView::setImage)
          // The scripts' library makes getImagePosition of it, which gives two numbers.
          .operation("getImagePoint",
                     [](ImageView& view, Coordinate x, Coordinate y) { return view.imagePosition(pointOf(x, y)); })
          .operation("zoomIn", [](ImageView& view, Coordinate x, Coordinate y) { view.zoomIn(pointOf(x, y)); })
          .operation("zoomOut", [](ImageView& view, Coordinate x, Coordinate y) { view.zoomOut(pointOf(x, y)); })
          .operation("move",
                     [](ImageView& view, double x, double y, Coordinate toX, Coordinate toY) {
                       view.move({x, y}, pointOf(toX, toY));
                     })
          .operation("center", &ImageView::center);
  return c;
}

ImageView::ImageView() {
  setClipping(true);
  setDraggable(true);
}

void ImageView::setImage(const std::string& path) {
  change(&ComputedStyle::image, path.empty() ? nullptr : Image::load(path));
  // The image has to be set before, since defaultZoom() reads its size.
  setZoom(defaultZoom());
  center();
}

double ImageView::defaultZoom() const {
  const Size image = imageSize();
  if (image.isEmpty()) return 1;
  // The smaller ratio lets both sides fit: a 400 by 400 picture in a view of 200 by 100 gets 0.25.
  return std::min(double(width()) / image.width, double(height()) / image.height);
}

// With offset -50 and zoom 2, the view's x of 150 shows the picture's x of 100.
ImageView::Spot ImageView::imagePosition(std::optional<Point> at) const {
  const Point from = at.value_or(middle()) - looks().imageOffset;
  return {from.x / zoom_, from.y / zoom_};
}

void ImageView::setZoom(double zoom, std::optional<Point> at) {
  // Read before zoom_ changes, as it depends on the old zoom and offset.
  const Spot kept = imagePosition(at);
  const Size image = imageSize();
  // New limits take effect only here, at the next zoom. If they cross, the maximum wins.
  zoom_ = std::min(std::max(zoom, minimumZoom_), maximumZoom_);
  change(&ComputedStyle::imageSize,
         {std::max(rounded(image.width * zoom_), 1), std::max(rounded(image.height * zoom_), 1)});
  move(kept, at);
}

void ImageView::move(Spot spot, std::optional<Point> to) {
  const Size image = imageSize();
  const Point at = to.value_or(middle());
  change(&ComputedStyle::imageOffset, {rounded(at.x - std::clamp(spot.x, 0.0, double(image.width)) * zoom_),
                                       rounded(at.y - std::clamp(spot.y, 0.0, double(image.height)) * zoom_)});
}

void ImageView::center() { move({imageSize().width / 2.0, imageSize().height / 2.0}); }

/// An enlarged picture ends at the view's edges.
void ImageView::paint(Painter& painter) {
  // The old clip is put back afterwards, since the painter goes on to be used by the caller.
  const Rect clip = painter.clip();
  painter.setClip(clip.intersection(rect()));
  Widget::paint(painter);
  painter.setClip(clip);
}

void ImageView::onDragMove(Point, Point moved) {
  // The picture follows the pointer, so the point in the middle goes the other way: 10 pixels to
  // the right at zoom 2 are 5 picture pixels to the left.
  const Spot shown = imagePosition();
  move({shown.x - moved.x / zoom_, shown.y - moved.y / zoom_});
}

bool ImageView::onMouseWheel(Point point, MouseWheel direction) {
  if (direction == MouseWheel::Up) zoomIn(point - position());
  if (direction == MouseWheel::Down) zoomOut(point - position());
  return false;
}

}  // namespace qn
