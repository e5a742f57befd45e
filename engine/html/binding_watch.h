#pragma once

#include <vector>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Something that a template shows, and that has to be looked at from time to time, since nobody tells it of changes.
class Watched : public Counted {
 public:
  explicit Watched(Widget& widget, bool evenHidden = false) : widget_(&widget), evenHidden_(evenHidden) {}
  Widget* widget() const { return widget_.get(); }
  bool isDue() const { return evenHidden_ || widget_->isVisible(); }
  /// Whether a look could change what is on the screen.
  bool mayShow() const {
    const Widget* decides = widget_ && evenHidden_ ? widget_->parent() : widget_.get();
    return decides && decides->isVisible();
  }
  virtual void look() = 0;

 private:
  Weak<Widget> widget_;
  bool evenHidden_;
};

/// Looks at all that templates show, every 50 milliseconds as long as any of it is on the screen. What belongs to
/// hidden widgets waits until they are shown, and what belongs to destroyed ones goes.
class BindingWatch {
 public:
  static BindingWatch& the();

  void add(Ref<Watched> watched);
  /// One pass, at once. What is added meanwhile takes part.
  void update();
  /// The rows inside a widget stand for other items now: they show them at once. Meanwhile, what changes in their
  /// fields is not the player's doing.
  void refill(const Widget& rows);
  bool isRefilling() const { return isRefilling_; }
  std::size_t size() const { return watched_.size(); }

 private:
  void wake();
  /// Until a widget is shown.
  void sleep();

  std::vector<Ref<Watched>> watched_;
  Ref<Event> cycle_;
  Ref<Slot> waking_;
  bool isUpdating_ = false, isRefilling_ = false;
};

}  // namespace qn
