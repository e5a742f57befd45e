#pragma once

#include "engine/toolkit/library/scroll_area.h"

namespace qn {

/// A part of a page that can be scrolled. It measures what is really to be seen: elements inside may be hidden, or cut
/// what is inside them.
class ScrollContainer : public ScrollArea {
  OBJECT(ScrollContainer)
 public:
  ScrollContainer();

  /// Without this, the bar keeps the range that its owner gives it: for lists that only hold the rows in sight.
  void setMeasured(bool on) { isMeasured_ = on; }
  /// The bar is only there while there is something to scroll.
  void setBarHidden(bool on) { hidesBar_ = on; }

 protected:
  Rect contentRect() const override;
  void onLayoutUpdate() override;
  void onOverflowChange(ScrollBar& bar, int overflow) override;
  void onVisibilityChange(bool visible) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;

 private:
  bool isMeasured_ = true, hidesBar_ = false;
};

}  // namespace qn
