#pragma once

#include "engine/game/container.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/radio_group.h"

namespace qn::game_interface {

/// The columns of mini windows at both sides of the map: which are shown, and which one a new window goes to.
///
/// The player chooses both. The right column is always there; the other three follow their options.
class SideColumns {
 public:
  /// The columns are found by their ids in the game screen, which the owner keeps.
  SideColumns(Object* owner, Widget& screen);

  /// The right one while the chosen one is not shown.
  MiniWindowContainer& selected() const;
  /// The selected column, else another one with so much room, else the selected one all the same.
  MiniWindowContainer& placeFor(const Widget& window, int minimumContentHeight) const;
  /// Where a window opens: in its own column if there is room, though others become lower; else in another one as they
  /// stand, else in the left column, which is opened for it once, and only then where others make room.
  MiniWindowContainer& columnFor(const MiniWindow& window, bool isAsked);
  /// Of a container that the player has asked for, and that has opened a moment ago.
  bool isAwaited(const MiniWindow& window) const;
  /// A column that is hidden hands its windows to others.
  void setVisible(MiniWindowContainer& column, bool on);

  // What the arrows beside the map do.

  static void addLeft();
  static void removeLeft();
  static void addRight();
  static void removeRight();
  /// The arrows and selectors that make sense now.
  void updateControls();

  /// Only the outer columns show, see-through: the map lies below them.
  void layOverMap();
  /// As the options have them.
  void standBesideMap();

  /// They take the focus while a window in them is written in.
  void setFocusable(bool on);

 private:
  std::vector<MiniWindowContainer*> shownColumns() const;
  MiniWindowContainer* columnWithRoom(int height) const;
  bool offerLeftColumn();
  void moveWindowsOut(MiniWindowContainer& column);
  void settleSoon();
  void settle();
  void show(MiniWindowContainer& column, bool on);
  void placeBars();

  Object* owner_;
  Widget* screen_;
  std::vector<MiniWindowContainer*> columns_;  // in the order in which windows are placed
  Ref<RadioGroup> selectors_;
  Weak<MiniWindowContainer> selected_;
  Ref<Event> settling_;
  bool isContainerAsked_ = false;
  std::int64_t awaitedUntil_ = 0;
  Weak<Container> openedContainer_;  // the latest
  bool isOverMap_ = false;
};

}  // namespace qn::game_interface
