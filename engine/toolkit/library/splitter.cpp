/*
 * Turns a drag of the handle into a new margin. Each mouse move works out the wanted margin,
 * passes it through the rule in allowedMargin and queues one event, which applies the latest wish.
 * A script's rule is wrapped into that same function, so dragging and the hover check both ask it.
 */
#include "engine/toolkit/library/splitter.h"

namespace qn {

Class& Splitter::type() {
  static Class c = Class::of<Splitter>("UISplitter", Widget::type())
                       .property("canUpdateMargin", &Splitter::ruleForScript, &Splitter::setRuleOfScript);
  return c;
}

Value Splitter::ruleForScript() const {
  return toCallable([rule = allowedMargin](const Value&, int wanted) { return rule ? rule(wanted) : wanted; });
}

void Splitter::setRuleOfScript(const Ref<Callable>& rule) {
  allowedMargin = {};
  if (!rule) return;
  allowedMargin = [this, rule](int wanted) {
    // A rule that throws is reported and answers with the present margin, so the handle stays
    // where it is.
    try {
      return fromValue<int>(rule->call(List{Value(this), wanted}));
    } catch (const std::exception& failure) {
      reportFailure("canUpdateMargin", failure);
      return currentMargin();
    }
  };
}

Splitter::Splitter() {
  setFocusable(false);
  setField("relativeMargin", "bottom");  // for its owner to read
}

void Splitter::onHoverChange(bool hovered) {
  const int margin = currentMargin();
  // Tries one pixel each way: if the rule refuses both, the handle cannot move and gets no drag
  // cursor.
  if (!hovered || (allowed(margin + 1) == margin && allowed(margin - 1) == margin)) {
    if (!isPressed()) cursor_.restore();
    return;
  }
  cursor_.showForHandle(isLevel());
}

bool Splitter::onMouseMove(Point point, Point) {
  if (!isPressed()) return false;
  const Rect now = rect();
  const int way = isLevel() ? point.y - now.y - now.height / 2 : point.x - now.x - now.width / 2;
  // The margin grows against the pointer's way: 50 up from the middle is -50, so 100 becomes 150.
  wantedMargin_ = allowed(currentMargin() - way);
  if (wantedMargin_ != currentMargin() && (!update_ || update_->isExecuted()))
    update_ = addEvent(this, [this] { applyMargin(); });
  return true;
}

void Splitter::applyMargin() { setMargin(isLevel() ? &Borders::bottom : &Borders::right, wantedMargin_); }

bool Splitter::onMouseRelease(Point, MouseButton) {
  // While pressed, leaving the handle keeps the drag cursor, so a release outside has to restore
  // it.
  if (!isHovered()) cursor_.restore();
  return false;
}

}  // namespace qn
