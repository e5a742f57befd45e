#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/tab_bar.h"

namespace qn {

/// A tab bar with more tabs than may fit, which can be dragged to other places. It shows a contiguous range of them
/// that includes the selected one; two buttons elsewhere lead to the others.
///
/// A tab's style anchors it at the bar's left edge and names its width for a short text as "tab-width".
class MoveableTabBar : public TabBar {
  OBJECT(MoveableTabBar)
 public:
  using Menu = std::function<void(Widget& tab, Point at, MouseButton button)>;

  /// It stands behind the last tab that is seen. While the row is full it waits there until it is chosen, and then
  /// takes the last place in sight. A right click opens its menu.
  Widget& addTab(const std::string& text, Ref<Widget> panel = nullptr, Menu menu = {});
  void selectTab(Widget* tab) override;
  /// By so many places among the tabs that are seen; gives its new one, or none for a tab that is not seen.
  std::optional<std::size_t> moveTab(Widget* tab, int places);
  /// These come first, in this order; the others keep theirs.
  void arrange(const std::vector<Widget*>& order);
  /// It marks itself until it is chosen.
  void blinkTab(Widget* tab);

  void setTabSpacing(int pixels);
  /// Whether the tabs that are added from now on can be dragged.
  void setMoveable(bool on) { isMoveable_ = on; }
  /// Either may be none. Each is enabled while there is a tab in its direction.
  void setNavigation(Widget* previous, Widget* next);
  /// A widget elsewhere that takes the tabs of this bar. The tab itself goes back to its place.
  void setDropTarget(Widget* widget, std::function<void(Widget& tab)> dropped = {});

  Signal<"onTabDrop", MoveableTabBar&, Widget&> tabDropped;

 protected:
  void onDestroy() override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void tabRemoved(std::size_t from) override;

 private:
  // The tabs from first_ to before end_ are seen.

  bool isSeen(std::size_t at) const { return at >= first_ && at < end_; }
  std::vector<Widget*> tabsBetween(std::size_t from, std::size_t end) const;
  int leftOf(std::size_t at) const;
  int rowWidth() const { return leftOf(end_); }
  // These read the geometry as it stands: asking for it runs handlers, which may add and remove tabs.
  int widthOf(std::size_t at) const;
  /// Without limit until it is laid out.
  int room() const;
  bool isFull(int more) const { return rowWidth() + more > room(); }
  void makeRoom(int more);
  void bringIntoRow(std::size_t at);
  void fillRow();
  void layOut();
  void updateNavigation();
  void moveTo(std::size_t from, std::size_t to);

  void letDrag(Widget& tab);
  void drag(Widget& tab, Point pointer);
  void highlightTarget(bool on);
  void blink(const Ref<Widget>& tab, int flips);

  std::size_t first_ = 0, end_ = 0;
  Weak<Widget> newest_;
  int spacing_ = 0;
  bool isMoveable_ = false;
  Weak<Widget> previous_, next_, target_;
  Ref<Slot> previousClicked_, nextClicked_, targetDropped_;
  int grabbedAt_ = 0;
  bool isHighlighted_ = false;
};

}  // namespace qn
