#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_healthcircle {

/// A frame with a picture "filled" and, mostly, a picture "empty", which share its length. An upright one fills from
/// below, a lying one from the left.
class Arc {
 public:
  explicit Arc(Widget& frame);

  Widget& frame() const { return *frame_; }
  Widget& filled() const { return *filled_; }
  Widget* empty() const { return empty_.get(); }
  int broad() const { return std::max(size_.width, size_.height); }
  int thin() const { return std::min(size_.width, size_.height); }

  /// Anything beyond 0 to 100 empties or fills it.
  void fill(double percent);
  void setVisible(bool on) { frame_->setVisible(on); }
  void setColor(Color color) { filled_->change(&ComputedStyle::imageColor, color); }

 private:
  Ref<Widget> frame_, filled_, empty_;
  Size size_;
};

}  // namespace qn::game_healthcircle
