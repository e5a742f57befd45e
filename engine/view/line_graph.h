#pragma once

#include <deque>

#include "engine/toolkit/widget.h"

namespace qn {

/// Curves of values as they come in, such as damage each second; it finds its scale by itself. Lines count from 1.
///
/// Only the latest values are kept, also in a window that stays open for hours.
class LineGraph : public Widget {
  OBJECT(LineGraph)
 public:
  /// The new line's number.
  int addLine();
  int lineCount() const { return static_cast<int>(lines_.size()); }
  void setLineWidth(int line, double pixels);
  void setLineColor(int line, Color color);
  /// Nothing happens for a line that does not exist, or a value that is no number.
  void addValue(int line, double value);
  /// Of each line, whatever it holds already.
  void setCapacity(int points);
  int capacity() const { return static_cast<int>(capacity_); }
  /// Removes the values; the lines stay.
  void clear();
  const std::string& title() const { return title_; }
  void setTitle(std::string title);

  /// The least and the greatest value that are shown.
  struct Range {
    double low = 0, high = 0;
  };
  Range range() const;

 protected:
  void paintContent(Painter& painter) override;

 private:
  struct Line {
    std::deque<double> values;
    Color color;
    double width = 1;
  };
  Line* find(int line) {
    return line >= 1 && line <= lineCount() ? &lines_[static_cast<std::size_t>(line - 1)] : nullptr;
  }
  void paintLine(Painter& painter, const Line& line, const Rect& room, const Range& range) const;

  std::vector<Line> lines_;
  std::size_t capacity_ = 1000;
  std::string title_;
};

}  // namespace qn
