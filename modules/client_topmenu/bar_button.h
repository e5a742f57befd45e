#pragma once

#include <functional>
#include <string>

#include "engine/toolkit/widget.h"

namespace qn {

/// A button that a module asks of the top bar or the toolbar.
struct BarButton {
  std::string id;
  std::string description;  // translated
  std::string icon;         // beside the calling module, or from the root
  std::function<void()> action;
  std::optional<double> index;  // the toolbar sorts by it when a game starts; none counts as 1000
  bool front = false;           // a new one stands before the others

  /// From what a script passes: id, description, icon, action, front, index.
  static BarButton fromScript(Arguments arguments);
  /// Gives the widget this id, description and action in place of those that it had. It ends with the owner.
  void applyTo(Widget& button, Object* owner) const;
};

}  // namespace qn
