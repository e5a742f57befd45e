#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/toolkit/widget.h"

namespace qn {

/// Runs the action in the turn after an open window has closed, be it hidden or destroyed. For what comes by itself and
/// must not cover a window in which the player answers or writes.
inline void onceClosed(Object* owner, Widget& window, std::function<void()> action) {
  const auto waiting = std::make_shared<std::function<void()>>(std::move(action));
  const auto run = [owner, waiting] {
    if (auto now = std::exchange(*waiting, {})) addEvent(owner, std::move(now));
  };
  connect(owner, window.visibilityChanged, run);
  connect(owner, window.destroyed, run);
}

}  // namespace qn
