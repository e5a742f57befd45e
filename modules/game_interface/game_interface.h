#pragma once

#include <memory>

#include "engine/toolkit/library/mini_window_container.h"
#include "modules/game_interface/game_map.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_interface {
class Aiming;
class Leaving;
class SideColumns;
}  // namespace game_interface

enum class ViewMode {
  Framed,  // the map in its own proportions
  Wide,    // it fills the room between the columns
  Full,    // it fills the window, and everything else lies over it
};

/// The game screen: the map with the columns of windows around it. It shows while a game runs, ahead of every other
/// module's work, and every window of the game lives in it.
///
/// Its panels are there as long as the module. Those without a name here are found by their ids in the layout:
/// `screen->rootPanel().find("gameBottomActionPanel")`.
class GameInterface : public Controller {
  OBJECT(GameInterface)
 public:
  GameInterface();
  ~GameInterface() override;
  void destroy() override;

  Widget& rootPanel() const { return ui(); }
  game_interface::GameMap& mapPanel() const;
  /// The minimap, health, inventory and toolbar stand here, above the right column.
  MiniWindowContainer& mainRightPanel() const;
  /// The chat's.
  Widget& bottomPanel() const;

  /// Where a new window opens; see SideColumns.
  game_interface::SideColumns& columns() const { return *columns_; }

  ViewMode viewMode() const { return viewMode_; }
  void setViewMode(ViewMode mode);
  void nextViewMode();
  /// The map fills the whole window; the top bar stays above it.
  bool isFullView() const { return viewMode_ == ViewMode::Full; }
  /// In the turn after it has changed: panels that others may cover or move tell themselves apart by it.
  Signal<"onFullViewChange", bool> fullViewChanged;

  /// The next click on a tile, an item or a creature uses the item with it.
  void startUseWith(Item& item);
  /// With what the player aims, or none.
  Item* aimedItem() const;

  /// The player wants the map free of texts: for the modules that show them.
  Signal<"onTextsCleared"> textsCleared;

  /// The chat, if there is one, is shown and takes what is typed.
  bool isChatVisible() const;

  /// While somebody has a reason, windows in the columns keep the keys: a search field of theirs is written in. It also
  /// keeps the chat from taking them.
  void holdFocus(const std::string& reason);
  void releaseFocus(const std::string& reason);
  bool isFocusHeld() const { return !focusReasons_.empty(); }
  /// The player has clicked on the map, a column or the chat: whoever holds the focus lets go.
  Signal<"onFocusRefused"> focusRefused;

  /// Leaves the game, or the program when there is none.
  void logOut(bool asking = true);
  /// Ends the program, whatever becomes of the character.
  void forceExit();

  /// When the player last took a step by hand, by the clock: whatever walks by itself waits a moment after it.
  std::int64_t lastManualWalk = 0;

 protected:
  void onInit() override;
  void onTerminate() override;

 private:
  void show();
  void hide();
  void bindKeys();
  void resetZoom();
  void layMapFull();
  void layMapBetweenColumns();
  void clearPhoneControls();

  // The line between map and chat, which the player drags.
  void load();
  void save();
  void placeSplitter();
  int bottomHeight() const;
  void setBottomHeight(int height);

  std::unique_ptr<game_interface::SideColumns> columns_;
  std::unique_ptr<game_interface::Aiming> aiming_;
  std::unique_ptr<game_interface::Leaving> leaving_;
  ViewMode viewMode_ = ViewMode::Framed;
  std::vector<Weak<Widget>> mainWindows_;  // those that the full view has moved into the right column
  std::vector<std::string> focusReasons_;
  std::int64_t stoppedAt_ = 0;
  int wantedBottomHeight_ = 150, placedBottomHeight_ = 150;
  Ref<Slot> closing_;
};

}  // namespace qn
