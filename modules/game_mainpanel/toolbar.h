#pragma once

#include "modules/client_topmenu/bar_button.h"
#include "modules/game_mainpanel/button_config.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The panel of small buttons in the main right column. While the map fills the window they stand in the top bar.
///
///     if (auto* toolbar = loaded<Toolbar>())
///       button_ = &toolbar->addToggleButton(this, {"questButton", tr("Quests"), "/images/options/button_questlog",
///                                                  [this] { toggle(); }, 12});
///
/// A button goes with its owner, who also lights it: button.setOn(true). Adding an id again gives the same button with
/// the new owner, description, picture and action; it keeps its place and its first index. For a window of the side
/// columns, SideWindow does all of this.
class Toolbar : public Controller {
  OBJECT(Toolbar)
 public:
  /// One that opens a window; players hide and reorder these. Its picture is 20 by 40: off above, on below.
  Widget& addToggleButton(Object* owner, const BarButton& button);
  /// One of the few at the right, beside the exit.
  Widget& addSpecialToggleButton(Object* owner, const BarButton& button);
  /// A wide one above the others.
  Widget& addStoreButton(Object* owner, const BarButton& button);
  /// The window button of this id, or none.
  Widget* getButton(std::string_view id) const;

  /// Raises one of the two signals: the first where the game has a store of its own.
  void toggleStore();
  Signal<"onToggleStore"> storeToggled;
  Signal<"onToggleShop"> shopToggled;

  /// Shrinks it to a strip, or back.
  void changeOptionsSize();
  /// For a panel of the main right column that has changed its height: the windows below make room.
  void reloadMainPanelSizes();
  void toggleExtendedViewButtons(bool extended);

  // For the page on which the player arranges the window buttons. It calls initControlButtons() when it opens, and
  // shows the two lists anew at every configurationChanged. Each move is stored at once.

  Signal<"onConfigure"> configurationRequested;  // the player asks for that page
  Signal<"onConfigurationChange"> configurationChanged;
  void initControlButtons();
  std::vector<game_mainpanel::ButtonEntry> displayedButtons() const { return config_.displayed(); }
  std::vector<game_mainpanel::ButtonEntry> availableButtons() const { return config_.available(); }
  void moveToAvailable(const std::string& id);
  void moveToDisplayed(const std::string& id);
  void moveButtonUp(const std::string& id) { moveButton(id, -1); }
  void moveButtonDown(const std::string& id) { moveButton(id, 1); }
  /// Shows all of them, and forgets what was stored.
  void reset();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onTerminate() override;

 private:
  enum class Area { Options, Store, Specials };

  Widget& add(Area area, Object* owner, const BarButton& button);
  Widget& panel(Area area) const;
  /// Where the area's buttons stand now: its panel or the top bar's.
  Widget& holder(Area area) const;
  std::vector<Widget*> buttons(Area area) const;
  Widget* find(Area area, std::string_view id) const;
  void putInOrder(Area area, const std::vector<Widget*>& order);
  void sortByIndex();
  void takePlaceInColumn();
  void showSize();

  void loadButtonConfig();
  /// Reads it and learns the present buttons: other clients of the player change it too.
  void followButtonConfig();
  void beginChange();
  void saveButtonConfig();
  void showAll();
  void reorderButtons();
  /// Hides, shows and orders the buttons as the player has chosen.
  void applyConfig();
  void setDisplayed(const std::string& id, bool on);
  void moveButton(const std::string& id, int step);
  std::vector<game_mainpanel::ButtonEntry> presentButtons() const;

  game_mainpanel::ButtonConfig config_;
  bool isArranged_ = false;  // config_ is stored: the player has changed it, and not reset it since
  Weak<Widget> topBar_;      // the panel that holds the buttons during the full view
  bool isStarting_ = false;  // the modules are still adding their buttons for this game
};

}  // namespace qn
