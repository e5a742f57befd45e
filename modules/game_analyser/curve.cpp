/*
 * Holds a bounded queue of samples and passes on to a graph only those that it lacks; unshown_
 * counts them from the end of the queue, and a change of graph, capacity or content makes show()
 * start over.
 */
#include "modules/game_analyser/curve.h"

#include "engine/base/translate.h"
#include "modules/gamelib/text_colors.h"

namespace qn::game_analyser {

void Curve::add(double value, std::int64_t time) {
  points_.push_back({std::max(value, 0.0), time});
  if (points_.size() > capacity_) points_.pop_front();
  // Capped, as the oldest unshown point may just have been dropped.
  unshown_ = std::min(unshown_ + 1, points_.size());
}

void Curve::clear() {
  points_.clear();
  shownIn_ = nullptr;
}

void Curve::setCapacity(std::size_t points) {
  capacity_ = points;
  while (points_.size() > capacity_) points_.pop_front();
  // Makes show() refill the graph and count unshown_ anew, which may now exceed the points left.
  shownIn_ = nullptr;
}

void Curve::show(LineGraph& graph, Widget& axis) {
  if (shownIn_.get() != &graph) {
    shownIn_ = &graph;
    if (graph.lineCount() == 0) graph.setLineColor(graph.addLine(), text_colors::kRed);
    graph.clear();
    graph.setCapacity(static_cast<int>(capacity_));
    unshown_ = points_.size();
  }
  for (; unshown_ > 0; --unshown_) graph.addValue(1, points_[points_.size() - unshown_].value);

  // Rounded to the nearest second: 119,600 ms become 120 and read "2 min ago".
  const std::int64_t seconds = points_.empty() ? 0 : (points_.back().time - points_.front().time + 500) / 1000;
  axis.setText(seconds < 120 ? tr("%d s ago", seconds) : tr("%d min ago", (seconds + 30) / 60));
}

}  // namespace qn::game_analyser
