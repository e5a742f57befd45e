#pragma once

#include <map>
#include <memory>

#include "engine/base/clock.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "modules/game_interface/clicks.h"
#include "modules/game_interface/container_requests.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/thing_menu.h"
#include "modules/modulelib/controller.h"

namespace qn {

class ItemView;

namespace game_interface {
class Aiming;
class LogoutPrompts;
class SideColumns;
class ThingDrag;

/// From the top.
inline constexpr const char* kBarsAboveChat[] = {"gameBottomStatsBarPanel", "gameBottomActionPanel",
                                                 "gameBottomCooldownPanel"};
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

  /// From the next game on, only game masters see more of the map than the server keeps up to date.
  void limitZoom() { isZoomLimited_ = true; }

  /// Looks, uses, attacks, walks or opens the menu, as the player's controls have it. False when it means nothing.
  bool processMouseAction(const ThingClick& click);
  /// The phone's panel of them adds itself here.
  Registry<TapShortcuts> tapShortcuts;
  /// A phone's "joystick" and "shortcuts" in the lower corners: columns and chat keep clear of them.
  Registry<Weak<Widget>> phoneControls;
  /// Each of the things may be none.
  void createThingMenu(Point position, Thing* look, Thing* use, Creature* creature);
  /// For those who supply entries or hook in their own.
  ThingMenu& thingMenu() { return thingMenu_; }

  /// The next click on a tile, an item or a creature uses the item with it.
  void startUseWith(Item& item);
  /// The next click on a creature offers it the item.
  void startTradeWith(Item& item);
  /// With what the player aims, or none.
  Item* aimedItem() const;
  bool isAiming() const { return aimedItem() != nullptr; }
  void endAiming();

  /// One, all, or as many as the player chooses in a window, by the keys that he holds.
  void moveStackableItem(Item& item, const Position& to);
  /// Into the supply stash; of a stack as many as the player chooses.
  void stashItem(Item& item);

  // Every ItemView is dragged from, dropped on and clicked by itself: its owner only gives it its slotPosition.

  /// What is being dragged out of this widget, or none.
  static Thing* draggedThing(const Widget& source);
  /// As if the drag had ended on this slot, wherever the pointer is: for a drop on a window's empty room.
  bool dropOn(ItemView& slot, Widget& dragged);
  /// The player has clicked on a view that is selectable and editable.
  Signal<"onItemEdit", ItemView&> itemEditAsked;
  game_interface::ThingDrag& thingDrag() const { return *thingDrag_; }

  /// The player wants the map free of texts: for the modules that show them.
  Signal<"onTextsCleared"> textsCleared;

  /// The chat, if there is one, is shown and takes what is typed.
  bool isChatVisible() const;

  /// While any reason is held, windows in the columns may keep the keyboard focus, as for typing in a search field. The
  /// chat does not take it back either.
  void holdFocus(const std::string& reason);
  void releaseFocus(const std::string& reason);
  bool isFocusHeld() const { return !focusReasons_.empty(); }
  /// The player has clicked on the map, a column or the chat: whoever holds the focus must release it.
  Signal<"onFocusRefused"> focusRefused;

  /// Leaves the game, or the program when there is none.
  void logOut(bool asking = true);
  /// Ends the program, whatever becomes of the character.
  void forceExit();

  /// Call when the player walks by hand or acts on a thing: the bot then leaves the walking to him for a moment.
  void noteHand() { lastManualWalk = handAt = clockMillis(); }
  /// The time of the last noteHand(). A script's walk() sets the first one, too.
  std::int64_t lastManualWalk = 0, handAt = 0;

  game_interface::ContainerRequests containerRequests;

 protected:
  void onInit() override;
  void onTerminate() override;

 private:
  void show();
  void hide();
  void bindKeys();
  void shapeMap();
  void resetZoom();
  bool isZoomLimited() const;
  void applyZoomLimit();
  void layMapFull();
  void layMapBetweenColumns();
  /// In the full view the chat stays at the window's lower edge, and as wide as it can be until the player makes it
  /// narrower.
  void moveChatWithWindow(const Rect& now, const Rect& before);
  void clearPhoneControls();

  // See mouse_actions.cpp.
  static Class withMouseActions(Class described);
  void setUpMouseActions();
  void endMouseActions();
  void openCountWindow(std::string_view style, const Item& item, std::function<void(int)> chosen);

  // The line between map and chat, which the player drags.
  void placeSplitter();
  int bottomHeight() const;
  void setBottomHeight(int height);

  void keepPanelOrder();
  void restorePanelOrder();

  std::unique_ptr<game_interface::SideColumns> columns_;
  std::unique_ptr<game_interface::Aiming> aiming_;
  std::unique_ptr<game_interface::ThingDrag> thingDrag_;
  ThingMenu thingMenu_;
  Weak<WindowWidget> countWindow_;
  bool isZoomLimited_ = false;
  std::unique_ptr<game_interface::LogoutPrompts> logoutPrompts_;
  ViewMode viewMode_ = ViewMode::Framed;
  std::vector<Weak<Widget>> mainWindows_;  // those that the full view has moved into the right column
  std::vector<std::string> focusReasons_;
  std::int64_t stoppedAt_ = 0;
  int wantedBottomHeight_ = 150, placedBottomHeight_ = 150;
  /// As the player left the chat that floats, the screen then, and where it stands since that has changed.
  struct {
    Rect left, screen, moved;
    int widest = 0;
  } chat_;
  Ref<Slot> closing_;
};

}  // namespace qn
