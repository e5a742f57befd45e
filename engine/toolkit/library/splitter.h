#pragma once

#include <functional>

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// A thin handle between two widgets that are anchored to it. Dragging it changes its own margin: the bottom one when
/// it is wider than high, else the right one.
class Splitter : public Widget {
  OBJECT(Splitter)
 public:
  Splitter();
  /// The margin that it may take when the player wants this one; none: any.
  std::function<int(int)> allowedMargin;

 protected:
  void onHoverChange(bool hovered) override;
  bool onMouseMove(Point point, Point moved) override;
  bool onMouseRelease(Point point, MouseButton button) override;

 private:
  bool isLevel() const { return width() > height(); }
  int currentMargin() const { return isLevel() ? margin().bottom : margin().right; }
  int allowed(int wanted) const { return allowedMargin ? allowedMargin(wanted) : wanted; }
  void applyMargin();
  // A script's rule takes the splitter first: `splitter:canUpdateMargin(wanted)`.
  Value ruleForScript() const;
  void setRuleOfScript(const Ref<Callable>& rule);

  PointerCursor cursor_;
  int wantedMargin_ = 0;
  Ref<Event> update_;  // coalesces the mouse moves of one turn
};

}  // namespace qn
