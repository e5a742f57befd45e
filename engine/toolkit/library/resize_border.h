#pragma once

#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// A thin handle by which the player changes the size of its parent: the height when it is wider than high, else the
/// width. It appears while the pointer is on it, and not at all while there is nothing to change.
class ResizeBorder : public Widget {
  OBJECT(ResizeBorder)
 public:
  ResizeBorder();

  // What the player can reach; code may set any size.
  int minimum() const { return minimum_; }
  void setMinimum(int size);
  int maximum() const { return maximum_; }
  void setMaximum(int size);

  int parentSize() const;
  void setParentSize(int size);

 protected:
  void onVisibilityChange(bool visible) override;
  void onHoverChange(bool hovered) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseMove(Point point, Point moved) override;
  bool onMouseRelease(Point point, MouseButton button) override;

 private:
  bool isLevel() const { return width() > height(); }
  void checkBounds(std::optional<int> size = {});
  void leave();

  int minimum_ = 0, maximum_ = 1000;
  bool isFixed_ = false;  // hidden, since the parent has the only size it may have
  Point way_;             // of the mouse since it was pressed
  int sizeWhenPressed_ = 0;
  PointerCursor cursor_;
};

}  // namespace qn
