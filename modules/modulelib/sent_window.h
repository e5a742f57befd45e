#pragma once

#include <utility>

#include "engine/toolkit/widget.h"

namespace qn {

/// A window whose request awaits the server's answer, out of sight. What the player has entered is lost only when the
/// server has accepted it:
///
///     sent_.awaitAnswer(dialog);
///     void onAccepted() { sent_.accepted(); }
///     void onRefused(const std::string& why) {
///       tell(title, why, [refused = std::exchange(sent_, {})] { refused.bringBack(); });
class SentWindow {
 public:
  void awaitAnswer(Widget& window) {
    window.hide();
    window_ = &window;
  }
  explicit operator bool() const { return window_.get() != nullptr; }
  Widget* get() const { return window_.get(); }

  void accepted() {
    if (const Weak<Widget> window = std::exchange(window_, {})) window->destroy();
  }
  void bringBack() const {
    if (!window_) return;
    window_->show();
    window_->raise();
    window_->focus();
  }

 private:
  Weak<Widget> window_;
};

}  // namespace qn
