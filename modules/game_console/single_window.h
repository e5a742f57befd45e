#pragma once

#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn::game_console {

/// A dialog of the chat that is open at most once. Escape and its "buttonCancel" close it.
class SingleWindow {
 public:
  explicit SingleWindow(Object* module) : module_(module) {}

  WindowWidget* get() const { return window_.get(); }
  /// From a layout, in the place of the one that is open. Enter and the button of this id confirm it.
  WindowWidget& open(std::string_view layout, std::string_view confirmingButton, std::function<void()> confirm) {
    close();
    const CodeOwnerScope own(module_);
    const Ref<WindowWidget> window = loadLayout<WindowWidget>(layout);
    window_ = window;
    connect(module_, window->escapePressed, [this] { close(); });
    if (Widget* cancel = window->descendantById("buttonCancel")) connect(module_, cancel->clicked, [this] { close(); });
    connect(module_, window->enterPressed, confirm);
    if (!confirmingButton.empty()) connect(module_, window->find(confirmingButton).clicked, confirm);
    window->focus();
    return *window;
  }
  void close() {
    if (const Ref<Widget> window = window_.get()) window->destroy();
  }

 private:
  Object* module_;
  Weak<WindowWidget> window_;
};

}  // namespace qn::game_console
