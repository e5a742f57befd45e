#pragma once

#include "engine/toolkit/library/scroll_bar.h"

namespace qn {

/// Shows a part of its children, which may need more room than it has. Scroll bars beside it move them: a layout names
/// them by id as "vertical-scrollbar" and "horizontal-scrollbar", which is in force from the next turn on.
class ScrollArea : public Widget {
  OBJECT(ScrollArea)
 public:
  ScrollArea();
  /// Whether a widget lies on a page that the player can scroll. The wheel over a number or a choice is then the
  /// page's: he would change what happens to come under the pointer.
  static bool scrolls(const Widget& inside);

  ScrollBar* verticalScrollBar() const { return vertical_.bar.get(); }
  ScrollBar* horizontalScrollBar() const { return horizontal_.bar.get(); }
  void setVerticalScrollBar(ScrollBar* bar) { follow(vertical_, bar); }
  void setHorizontalScrollBar(ScrollBar* bar) { follow(horizontal_, bar); }

  /// For what grows upwards, such as a chat: the bars end at 0, where the last child is seen.
  void setInverted(bool on);
  /// Whenever there is more or less to see, it shows the end.
  void setAlwaysScrollMaximum(bool on) { alwaysMaximum_ = on; }
  /// For a text that replaces another.
  void scrollToTop();
  /// Scrolls just far enough to show all of a child.
  void ensureChildVisible(Widget* child);
  /// Gives the bars their ranges. It happens by itself whenever the children are placed anew.
  void updateScrollBars();

  Signal<"onScrollChange", ScrollArea&, Point> scrolled;  // the new offset of what is seen

 protected:
  /// Encloses all that can be scrolled to.
  virtual Rect contentRect() const { return childrenRect(); }
  /// There is more or less to scroll than before, in pixels.
  virtual void onOverflowChange(ScrollBar& bar, int overflow) { (void)bar, (void)overflow; }
  void onLayoutUpdate() override { updateScrollBars(); }
  bool onMouseWheel(Point point, MouseWheel direction) override;
  void onChildFocusChange(Widget* now, Widget* before, FocusReason reason) override;

 private:
  struct Side {
    bool isVertical;
    Weak<ScrollBar> bar = {};
    Ref<Slot> following = {};
    int overflow = -1;  // what the bar last heard
  };
  void follow(Side& side, ScrollBar* bar);
  void followSoon(Side& side, const std::string& id);
  void update(Side& side, int overflow);
  void keepAtEnd(const Side& side);

  Side vertical_{true}, horizontal_{false};
  Weak<Widget> sought_;  // is to be shown once there is a bar
  bool isInverted_ = false, alwaysMaximum_ = false;
};

}  // namespace qn
