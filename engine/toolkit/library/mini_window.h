#pragma once

#include "engine/toolkit/library/window_widget.h"

namespace qn {

class MiniWindowContainer;
class ResizeBorder;
struct ColumnWindow;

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

  /// In a column it opens where there is room, and others make room for it only when there is none.
  void open(bool dontSave = false);
  /// Opens it for a message that nobody has asked for: it waits until there is room that no other window needs. The
  /// settings keep nothing of it until the player does something to it.
  void openWhenThereIsRoom();
  void close(bool dontSave = false);
  void minimize(bool dontSave = false);
  void maximize(bool dontSave = false);
  bool isMinimized() const { return isOn(); }
  /// It cannot be dragged. Whoever wants that kept asks saved("locked") when the game starts.
  void lock(bool dontSave = false);
  void unlock(bool dontSave = false);

  /// Open, though its column may have no room for it now: then it is hidden, and comes back by itself.
  bool isWanted() const { return isShown() || isWaiting_; }
  /// Nobody is made lower or hidden for it.
  bool isUnasked() const { return isUnasked_; }
  /// A column that is too full never hides it: it waits for an answer, or belongs to the screen itself.
  bool isEssential() const { return isEssential_; }
  void setEssential(bool on) { isEssential_ = on; }

  void setParent(Widget* parent) override { setParent(parent, false); }
  void setParent(Widget* parent, bool dontSave);
  /// The column that it stands in, or none.
  MiniWindowContainer* column() const;
  /// For those that float over the game screen, which sets this: what lies between the columns, and below that.
  static inline Weak<Widget> room, chat;
  /// For one in this parent.
  static Surroundings surroundings(const Widget& parent);
  /// Its own column while another one has taken it in, which has room for it; else none.
  MiniWindowContainer* home() const;
  void moveAsGuest(MiniWindowContainer& host);
  void moveHome();

  // Height. That of the content leaves out the title bar and the frame.

  void setHeight(int height) override;
  /// What it was set to. A column that is too full makes it lower for as long as it has to.
  int wantedHeight() const;
  /// As low as a column may make it.
  int lowestHeight() const;
  /// What it needs in addition, at the least, when the player unfolds it again.
  int foldedHeight() const;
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
  int openHeight() const override { return isMinimized() ? std::max(maximizedHeight_, height()) : height(); }

 private:
  friend class MiniWindowContainer;

  /// The gap that opens in a column where the dragged window would go.
  struct Gap {
    Weak<MiniWindow> beside;
    bool isBelow = false;
    int margin = 0;  // what the window beside it had there
  };

  /// Unlike setHeight(), no wish of the player's for this height.
  void changeHeight(int height);
  ResizeBorder* border() const;
  int frameHeight() const;
  bool hasRoom() const;
  void showContent(bool on);
  void fitInColumn();
  void findColumn(bool isAsked);
  void comeBack();
  void becomeLatest();
  void comeToFront();
  void becomeOwn();
  void restoreOrder(const Record& saved);
  void giveUpHome();
  ColumnWindow inColumn() const;
  /// From its column: 0 hides it until there is room again.
  void takeRoom(int height);
  void savePlace();
  void savePosition(const std::string& parentId, Point position);
  void saveIndex(const std::string& column, int index);
  void goToNewColumn();
  bool restorePlace(const Record& saved);
  void restoreLeftPlace(const Record& saved);
  void restoreState(const Record& saved);
  void openGap(MiniWindow* beside, Point point);
  void setGapMargin(int margin);
  void closeGap();

  bool isSaved_ = false, movesOnlyToMain_ = false, isEssential_ = false, isStarting_ = false;
  bool isWaiting_ = false;  // hidden by its column
  bool isUnasked_ = false;
  int opened_ = 0, resized_ = 0;  // see ColumnWindow
  int closedAt_ = 0;              // the same for when the player has closed it; 0: never
  int minimizedHeight_ = 22, maximizedHeight_ = 0;
  int ownHeight_ = 0, heightInColumn_ = 0;  // while its column makes it lower
  int index_ = 0;                           // its saved position in its column, from 1; 0: none
  Ref<Widget> placeAtHome_;                 // see WindowPlace
  Weak<MiniWindowContainer> takenFrom_;
  std::size_t takenAt_ = 0;
  Gap gap_;
};

}  // namespace qn
