#pragma once

#include <functional>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn {

class MiniWindow;

/// A column of the game screen in which mini windows stand below each other. It takes the windows that are dropped on
/// it, shares its room among them (see column_heights.h), and keeps their order for the next game.
///
/// While the pointer is over it, only what the player does himself moves the windows there; all else waits until the
/// pointer leaves.
class MiniWindowContainer : public Widget {
  OBJECT(MiniWindowContainer)
 public:
  MiniWindowContainer();

  /// Where a window opens that is not in sight: the game screen sets this.
  static inline std::function<MiniWindowContainer*(const MiniWindow& window)> columnFor;

  /// Shares the room at once, since the player has asked for it. One window can be named that counts as opened just
  /// now. Runs by itself after every change of the column.
  void fitAll(Widget* latest = nullptr);
  /// The height that is free as its windows stand, or with all of them as low as they may be.
  int freeHeight(bool areLowered = false) const;
  /// The height that a window could get here, or -1. The content's largest height may be 0: any.
  int heightFor(const Widget& window, int minimumContentHeight, int maximumContentHeight) const;
  // Positions count from 1, as the settings keep them.

  /// A window of this column changes places with the one at the position.
  void swapInsert(Widget& window, int index);
  /// Adds a window. While those above it are missing, it is placed as near to its saved position as possible.
  void insertAtSavedPlace(MiniWindow& window, int index);
  /// Every window keeps its present place.
  void saveChildren();
  /// Once all windows of a starting game are there: they stand as they were saved.
  void orderSoon();

  /// It alone takes the windows that belong to the main column, and no others.
  bool isMain() const { return isMain_; }
  void setMain(bool on) { isMain_ = on; }
  /// It leaves its windows as they are.
  bool isOverflowing() const { return isOverflowing_; }
  void setOverflowing(bool on) { isOverflowing_ = on; }

 protected:
  void onGeometryChange(const Rect&, const Rect&) override { fit(true); }
  void onVisibilityChange(bool) override { fit(true); }
  void onLayoutUpdate() override;
  bool onDrop(Widget& dropped, Point point) override;

 private:
  friend class MiniWindow;
  /// It gives its windows their heights, and none while it is closed. While only the screen around it is hidden, they
  /// keep theirs.
  bool isShared() const { return !isOverflowing_ && (isVisible() || !isShown()); }
  void fit(bool isOwnDoing);
  void shareRoom();
  void keepPlaces();
  void order();

  bool isMain_ = false, isOverflowing_ = false, isFitting_ = false;
  bool isWaiting_ = false;  // for the pointer to leave
  struct Place {
    Weak<MiniWindow> window;
    int top = 0;  // in the column
    int gap = 0;  // above it, where something has gone while the pointer is here
  };
  std::vector<Place> places_;  // of the windows that are shown
  Ref<Event> ordering_;
};

}  // namespace qn
