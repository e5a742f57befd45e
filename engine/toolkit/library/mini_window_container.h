#pragma once

#include <functional>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn {

class MiniWindow;

/// Stands in a column, unseen, where one of its windows belongs that another column has taken in.
class WindowPlace : public Widget {
 public:
  Weak<MiniWindow> window;
};

/// A column of the game screen in which mini windows stand below each other. It takes the windows that are dropped on
/// it, makes them fit (see column_room.h), and keeps their order for the next game.
class MiniWindowContainer : public Widget {
  OBJECT(MiniWindowContainer)
 public:
  MiniWindowContainer();

  /// Where a window opens that is not on the screen: the game screen sets this. For one that nobody has asked for, the
  /// screen stays as it is.
  static inline std::function<MiniWindowContainer*(const MiniWindow& window, bool isAsked)> columnFor;

  /// Those for which there is no room are hidden until there is, those that have been made lower grow again. One can be
  /// named that counts as opened just now. Runs by itself after every change of the column.
  void fitAll(Widget* latest = nullptr);
  /// The height that is free as its windows stand, or with all of them as low as they may be made.
  int freeHeight(bool othersLowered = false) const;
  /// The height that a window could get here, or -1. The content's largest height may be 0: any.
  int fits(const Widget& window, int minimumContentHeight, int maximumContentHeight) const;
  // Positions count from 1, as the settings keep them.

  /// A window of this column changes places with the one at the position.
  void swapInsert(Widget& window, int index);
  /// Adds a window. While those above it are missing, it is placed as near to its saved position as possible.
  void scheduleInsert(MiniWindow& window, int index);
  /// Every window keeps its present place.
  void saveChildren();
  /// Once all windows of a starting game are there: they stand as they were saved, and fit. Those of a hidden column
  /// are moved out.
  void orderSoon();
  /// Other columns take them in until this one is shown again.
  void moveWindowsOut();

  /// It alone takes the windows that belong to the main column, and no others.
  bool isMain() const { return isMain_; }
  void setMain(bool on) { isMain_ = on; }
  /// It leaves its windows as they are.
  bool isOverflowing() const { return isOverflowing_; }
  void setOverflowing(bool on) { isOverflowing_ = on; }

 protected:
  bool onDrop(Widget& dropped, Point point) override;

 private:
  friend class MiniWindow;
  void order();
  void fitSoon();

  bool isMain_ = false, isOverflowing_ = false, isFitting_ = false;
  Ref<Event> ordering_, fitting_;
  std::int64_t fittedAt_ = 0;
};

}  // namespace qn
