#pragma once

#include <deque>

#include "engine/view/line_graph.h"

namespace qn::game_analyser {

/// The points of a graph, which go on while its window is closed or not yet built.
class Curve {
 public:
  explicit Curve(std::size_t capacity) : capacity_(capacity) {}

  void add(double value, std::int64_t time);
  void clear();
  void setCapacity(std::size_t points);

  /// Gives the graph what it has not had yet, and writes on the axis how far back it reaches.
  void show(LineGraph& graph, Widget& axis);

 private:
  struct Sample {
    double value;
    std::int64_t time;  // of the millisecond clock
  };
  std::deque<Sample> points_;
  std::size_t capacity_, unshown_ = 0;
  Weak<LineGraph> shownIn_;
};

}  // namespace qn::game_analyser
