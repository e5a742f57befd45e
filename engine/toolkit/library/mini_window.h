#pragma once

#include "engine/toolkit/library/window_widget.h"

namespace qn {

class MiniWindowContainer;
class ResizeBorder;
struct ColumnWish;

/// A window of the side columns. The player folds it to its title bar, closes it, locks it, changes its height, and
/// moves it from column to column or leaves it floating over the screen. With `save` in its layout, each character
/// finds it again as it was.
///
/// A module makes it from its layout without a parent, calls setup() once, and setupOnStart() at every start of a game.
///
/// The layout holds "miniwindowTopBar", "contentsPanel", "miniwindowScrollBar", "bottomResizeBorder" with the limits of
/// its height, "closeButton", "minimizeButton", and perhaps a "lockButton" and a "miniborder".
class MiniWindow : public WindowWidget {
  OBJECT(MiniWindow)
 public:
  MiniWindow();

  /// Its buttons and its title bar work from now on.
  void setup();
  /// Gives it the place and the state in which the character left it. One without a place goes to the game's own
  /// column.
  void setupOnStart();

  // What the player does. With dontSave, the character's settings stay as they are.

  /// Where it was, or in a column with room when that is not in sight (see MiniWindowContainer::columnFor). A column
  /// that is too full does not hide what was opened last.
  void open(bool dontSave = false);
  /// For what the bot or a server's message opens: until the player opens it himself, no other window becomes smaller
  /// or hidden for it.
  void openWhenThereIsRoom();
  /// It was opened so.
  bool takesSpareRoom() const { return takesSpareRoom_ && !isEssential_; }
  void close(bool dontSave = false);
  void minimize(bool dontSave = false);
  void maximize(bool dontSave = false);
  bool isMinimized() const { return isMinimized_; }
  /// It cannot be dragged. Whoever wants that kept asks saved("locked") when the game starts.
  void lock(bool dontSave = false);
  void unlock(bool dontSave = false);

  /// Open, though its column may have no room for it now: then it is hidden, and comes back by itself.
  bool isWanted() const { return isShown() || isCrowdedOut_; }
  /// A column that is too full never hides it: it waits for an answer, or belongs to the screen itself.
  bool isEssential() const { return isEssential_; }
  void setEssential(bool on) { isEssential_ = on; }

  void setParent(Widget* parent) override { setParent(parent, false); }
  void setParent(Widget* parent, bool dontSave);
  /// The column that it stands in, or none.
  MiniWindowContainer* column() const;

  // Height. That of the content leaves out the title bar and the frame.

  void setHeight(int height) override;
  /// As the player or its module has set it. A column that is too full makes it lower for as long as it has to.
  int wantedHeight() const;
  /// As low as a column may make it.
  int lowestHeight() const;
  void setContentHeight(int height);
  void setContentMinimumHeight(int height);
  void setContentMaximumHeight(int height);
  int minimumHeight() const;
  int maximumHeight() const;
  /// Raises the largest height, or lowers it; a window that is as high as it may be follows.
  void modifyMaximumHeight(int by);
  bool isResizeable() const;
  void disableResize();
  void enableResize();

  // What the settings keep about it for the present character. Nothing outside a game, or without `save`.

  /// He has never had it.
  bool isNew() const { return saved("parentId").isNone() && saved("closed").isNone(); }
  Value saved(const std::string& key) const;
  void save(const Record& values);
  void eraseSaved(const std::vector<std::string>& keys);
  bool isSaved() const { return isSaved_; }
  void setSaved(bool on) { isSaved_ = on; }

  /// Columns take it in.
  virtual bool standsInColumns() const { return true; }
  /// It may only stand in the main column, where others may not.
  bool movesOnlyToMain() const { return movesOnlyToMain_; }
  void setMovesOnlyToMain(bool on) { movesOnlyToMain_ = on; }
  int minimizedHeight() const { return minimizedHeight_; }
  void setMinimizedHeight(int height) { minimizedHeight_ = height; }

  Signal<"onOpen", MiniWindow&> opened;
  Signal<"onClose", MiniWindow&> closed;
  Signal<"onMinimize", MiniWindow&> minimized;
  Signal<"onMaximize", MiniWindow&> maximized;
  Signal<"onLockChange", MiniWindow&> lockChanged;
  Signal<"onHeightChange", MiniWindow&, int> heightChanged;

 protected:
  void onVisibilityChange(bool visible) override;
  void onLayoutUpdate() override;
  void onFocusChange(bool focused, FocusReason reason) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onDragEnter(Point point) override;
  void onDragMove(Point point, Point moved) override;
  void onDragLeave(Widget* droppedOn, Point point) override;
  void onDestroy() override;

 private:
  friend class MiniWindowContainer;

  /// The gap that opens in a column where the dragged window would go.
  struct Gap {
    Weak<MiniWindow> beside;
    bool isBelow = false;
    int margin = 0;  // what the window beside it had there
  };

  ResizeBorder* border() const;
  int frameHeight() const;
  void showContent(bool on);
  void resize();
  void fitInColumn();
  void findColumn();
  void becomeLatest();
  ColumnWish inColumn() const;
  /// From its column; 0 hides it until there is room again.
  void takeRoom(int height);
  void savePlace();
  void savePosition(const std::string& parentId, Point position);
  void saveIndex(const std::string& column, int index);
  bool restorePlace(const Record& saved);
  void restoreState(const Record& saved);
  void openGap(MiniWindow* beside, Point point);
  void setGapMargin(int margin);
  void closeGap();

  bool isSaved_ = false, isMinimized_ = false, movesOnlyToMain_ = false, isEssential_ = false;
  bool isCrowdedOut_ = false;    // hidden by its column
  bool takesSpareRoom_ = false;  // see openWhenThereIsRoom()
  int openedAs_ = 0;             // the greatest number in a column was opened there last
  int minimizedHeight_ = 22;
  int wantedHeight_ = 0;  // when it is not folded; 0: as its layout has it
  int index_ = 0;         // its saved position in its column, from 1; 0: none
  Weak<MiniWindowContainer> takenFrom_;
  std::size_t takenAt_ = 0;
  Gap gap_;
};

}  // namespace qn
