#pragma once

#include <functional>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn {

class MiniWindow;

/// A column of the game screen in which mini windows stand below each other. It takes the windows that are dropped on
/// it, keeps them within its height by shrinking or closing some, and keeps their order for the next game.
class MiniWindowContainer : public Widget {
  OBJECT(MiniWindowContainer)
 public:
  MiniWindowContainer();

  /// Where windows go that have no place yet: the game screen sets this.
  static inline std::function<MiniWindowContainer*()> defaultColumn;

  /// Makes the shown windows fit. One is kept open and only shrunk, the last one when none is given; of the others,
  /// those close first that keep no settings, from the bottom up.
  void fitAll(Widget* kept = nullptr);
  /// The height that a window could get here, or -1. The content's largest height may be 0: any.
  int fits(const Widget& window, int minimumContentHeight, int maximumContentHeight) const;
  // Positions count from 1, as the settings keep them.

  /// A window of this column changes places with the one at the position.
  void swapInsert(Widget& window, int index);
  /// Adds a window. While those above it are missing, it is placed as near to its saved position as possible.
  void scheduleInsert(MiniWindow& window, int index);
  /// Every window keeps its present place.
  void saveChildren();
  /// Once all windows of a starting game are there: they stand as they were saved, and fit.
  void orderSoon();

  /// It alone takes the windows that belong to the main column, and no others.
  bool isMain() const { return isMain_; }
  void setMain(bool on) { isMain_ = on; }
  /// It never shrinks or closes windows.
  bool isOverflowing() const { return isOverflowing_; }
  void setOverflowing(bool on) { isOverflowing_ = on; }

 protected:
  bool onDrop(Widget& dropped, Point point) override;

 private:
  friend class MiniWindow;
  void order();
  /// The bot's window is wider than others.
  void widenFor(const MiniWindow& window);
  int space() const { return height() - padding().top - padding().bottom; }
  int usedHeight() const;

  bool isMain_ = false, isOverflowing_ = false;
  Ref<Event> ordering_;
};

}  // namespace qn
