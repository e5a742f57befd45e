#pragma once

#include <string>

#include "modules/client_topmenu/bar_button.h"
#include "modules/client_topmenu/measures.h"
#include "modules/modulelib/controller.h"

namespace qn {

class GameInterface;

/// The bar at the top of the window: buttons of other modules, ping and frames a second, and what the status service
/// knows. It shows on the login screen; in the game only above a map that fills the window, or when the player asks.
class TopMenu : public Controller {
  OBJECT(TopMenu)
 public:
  /// The ids of the panels that hold buttons.
  static constexpr const char *kLeft = "leftButtonsPanel", *kRight = "rightButtonsPanel",
                              *kRegular = "topLeftButtonsPanel", *kToggles = "topLeftTogglesPanel";

  // A button goes with its owner, who also lights it: button.setOn(true). One of the same id in the same panel stays
  // where it is and takes on the new owner, description, icon and action. During a game the bar is mostly hidden: the
  // button of a game's window belongs into the Toolbar.

  Widget& addToggleButton(Object* owner, const BarButton& button, std::string_view panel = kToggles);
  /// Shows its description as text.
  Widget& addButton(Object* owner, const BarButton& button, std::string_view panel = kRegular);
  Widget* getButton(std::string_view id) const { return ui().descendantById(id); }
  void removeButton(std::string_view id);
  /// Where the toolbar's buttons stand during the full view.
  Widget& gameButtonsPanel() const { return ui().find(kToggles); }

  void show();
  void hide();
  void toggle();
  /// Across the whole window above the game, or centred on the login screen.
  void extendedView(bool on);

  // From the status service. What it says nothing about is not shown.

  void setPlayersOnline(const std::string& count);
  void setDiscordStreams(const std::string& count);
  void setYoutubeStreams(const std::string& count);
  void setYoutubeViewers(const std::string& count);
  /// A click on the icon opens the address.
  void setLinkDiscord(const std::string& address);
  void setLinkYoutube(const std::string& address);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  Widget& addTo(std::string_view panel, const char* style, Object* owner, const BarButton& button);
  void addExitButton();
  void addAccountButton();
  void addZoomButtons();
  void setCount(std::string_view label, std::string_view box, const std::string& text);
  void setLink(std::string_view icon, std::string_view box, const std::string& address);
  void showBoxes();
  /// The game begins below the bar, or at the window's top.
  void placeGame(bool below);
  /// In a small window, or a large interface, its ends would be out of reach. The buttons then take several rows.
  void fitIntoScreen();

  /// Once for each game screen.
  void joinScreen(GameInterface& screen);

  void setPingVisible(bool on);
  void setFpsVisible(bool on);
  void showPing();
  void updatePing(int ms);
  void measureFrames();  // every second
  void restartMeasuring();

  bool isExtended_ = false;
  client_topmenu::FrameRates frameRates_;
  std::int64_t missedBefore_ = 0;
  Ref<Event> restart_;
  Weak<Widget> overlay_;  // it lives on the game screen, and ends with it
};

}  // namespace qn
