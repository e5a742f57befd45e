#pragma once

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
  /// For scripts that place a window themselves: the selected column, else another one with so much room, else the
  /// selected one all the same.
  MiniWindowContainer& placeFor(const Widget& window, int minimumContentHeight) const;
  /// Where a window opens that is not in sight: in the selected column, else in the first with room for all of it, or
  /// at least for as much as it needs; where none has any, the next column opens. When that cannot be, the one where
  /// most room is left when all windows are as low as they may be.
  MiniWindowContainer& columnFor(const MiniWindow& window, bool mayOpenNext = true);
  /// A column that is closed hands its windows to the others for good. What finds no room waits until a column has
  /// some.
  void setVisible(MiniWindowContainer& column, bool on);
  /// Opens those that the character had open.
  void restore();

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
  bool openNext();
  /// Moves each window that is open, but hidden for want of room, to the first column that has some. When one has just
  /// opened or closed, the windows there are lowered for it. Other widgets leave a closed column, too.
  void placeHidden(bool hasOpened = false);
  void show(MiniWindowContainer& column, bool on);
  void placeBars();

  Widget* screen_;
  std::vector<MiniWindowContainer*> columns_;  // in the order in which windows are placed
  Ref<RadioGroup> selectors_;
  Weak<MiniWindowContainer> selected_;
  bool isRestoring_ = false;
  bool isOverMap_ = false;
};

}  // namespace qn::game_interface
