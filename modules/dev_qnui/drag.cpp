#include "modules/dev_qnui/drag.h"

namespace qn::dev_qnui {

namespace {

struct Edge {
  std::string_view name;
  int Borders::*margin;
  int Point::*axis;
  int sign;
};
constexpr Edge kEdges[] = {{"left", &Borders::left, &Point::x, 1},
                           {"right", &Borders::right, &Point::x, -1},
                           {"top", &Borders::top, &Point::y, 1},
                           {"bottom", &Borders::bottom, &Point::y, -1}};

bool isAnchored(const Edge& edge, const std::vector<std::string>& anchors) {
  return std::ranges::any_of(anchors, [&](const std::string& anchor) {
    return anchor == edge.name || anchor == "fill" || (anchor == "centerIn" && edge.sign > 0);
  });
}

}  // namespace

std::optional<Drag> Drag::begin(Widget* widget, const MarkupNode* node, Point start, bool isResize) {
  constexpr std::string_view kAnchors = "anchors.";
  if (!widget) return std::nullopt;
  Drag drag;
  drag.widget_ = widget;
  drag.start_ = start;
  drag.margin_ = widget->margin();
  drag.size_ = widget->size();
  drag.isResize_ = isResize;
  drag.hasSizeLine_ = node && node->property("size");
  for (const MarkupNode* property : node ? properties(*node) : Nodes())
    if (property->tag.starts_with(kAnchors)) drag.anchors_.push_back(property->tag.substr(kAnchors.size()));
  return drag;
}

void Drag::update(Point position) {
  const Point way = position - start_;
  hasMoved_ |= way != Point();
  if (!hasMoved()) return;
  if (isResize_) return widget_->setSize({std::max(size_.width + way.x, 1), std::max(size_.height + way.y, 1)});
  for (const Edge& edge : kEdges)
    if (isAnchored(edge, anchors_)) widget_->setMargin(edge.margin, margin_.*edge.margin + edge.sign * way.*edge.axis);
}

Properties Drag::result() const {
  const Size size = widget_->size();
  if (isResize_ && hasSizeLine_) return {{"size", fmt::format("{} {}", size.width, size.height)}};
  if (isResize_) return {{"width", std::to_string(size.width)}, {"height", std::to_string(size.height)}};
  Properties margins;
  for (const Edge& edge : kEdges)
    if (isAnchored(edge, anchors_))
      margins.emplace_back(fmt::format("margin-{}", edge.name), std::to_string(widget_->margin().*edge.margin));
  return margins;
}

}  // namespace qn::dev_qnui
