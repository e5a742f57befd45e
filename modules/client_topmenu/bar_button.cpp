/*
 * Turns the loose arguments of a script call into the description of a button, and puts such a
 * description on a widget. Arguments left out at the end become empty values.
 */
#include "modules/client_topmenu/bar_button.h"

#include <cmath>

#include "engine/base/ownership.h"

namespace qn {

BarButton BarButton::fromScript(Arguments arguments) {
  const auto at = [&](std::size_t place) { return place < arguments.size() ? arguments[place] : Value(); };
  const auto text = [&](std::size_t place) { return at(place).isTrue() ? fromValue<std::string>(at(place)) : ""; };
  // NaN counts as no index, since it cannot be sorted.
  const bool hasIndex = at(5).isNumber() && !std::isnan(at(5).number());
  return {.id = text(0),
          .description = text(1),
          .icon = text(2),
          .action = fromValue<std::function<void()>>(at(3)),
          .index = hasIndex ? std::optional(at(5).number()) : std::nullopt,
          .front = at(4).isTrue()};
}

void BarButton::applyTo(Widget& button, Object* owner) const {
  button.setId(id);
  button.setTooltip(description);
  // Clears the earlier handler first; otherwise a button that is set up twice would run both
  // actions.
  button.mouseReleased.replace();
  connect(owner, button.mouseReleased, [action = action](Widget& button, Point point, MouseButton with) {
    // Releasing outside the button does not run the action, so a press can be called off by moving
    // away.
    if (with == MouseButton::Middle || !button.containsPoint(point)) return false;
    if (action) action();
    return true;
  });
  endWith(owner, button);
}

}  // namespace qn
