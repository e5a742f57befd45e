#pragma once

#include <vector>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Something that a template shows and that must be polled, since it raises no change events.
class Watched : public RefCounted {
 public:
  explicit Watched(Widget& widget, bool evenHidden = false) : widget_(&widget), evenHidden_(evenHidden) {}
  Widget* widget() const { return widget_.get(); }
  bool isDue() const { return evenHidden_ || widget_->isVisible(); }
  /// Whether polling it could change what is on the screen.
  bool mayShow() const {
    const Widget* decides = widget_ && evenHidden_ ? widget_->parent() : widget_.get();
    return decides && decides->isVisible();
  }
  virtual void look() = 0;
  /// The player has given the widget this value; the next look finds out whether the controller took it.
  virtual void onInput(Name /*property*/, const Value& /*value*/) {}

 private:
  Weak<Widget> widget_;
  bool evenHidden_;
};

/// Polls all bindings of templates every 50 milliseconds, as long as any is on the screen. Those of hidden widgets are
/// skipped, and those of destroyed widgets removed.
class BindingWatch {
 public:
  static BindingWatch& the();

  void add(Ref<Watched> watched);
  /// One pass, at once. What is added meanwhile takes part.
  void update();
  /// Updates the rows inside a widget at once, after they were given other items. Changes in their fields meanwhile do
  /// not count as the player's input.
  void refill(const Widget& rows);
  bool isRefilling() const { return isRefilling_; }
  void onInput(const Widget& widget, Name property, const Value& value);
  std::size_t size() const { return watched_.size(); }

 private:
  void wake();
  /// Stops polling until a widget is shown.
  void sleep();

  std::vector<Ref<Watched>> watched_;
  Ref<Event> cycle_;
  Ref<Slot> waking_;
  bool isUpdating_ = false, isRefilling_ = false;
};

}  // namespace qn
