#pragma once

#include <string>

#include "engine/modules/application.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace client_entergame {
class CharacterList;
}

/// The whole login sequence: the login window, the list of characters, and entering a world.
class EnterGame : public Controller {
  OBJECT(EnterGame)
 public:
  /// Shows the login window for the first time after the start, and logs in where the player wants that done at once.
  virtual void firstShow() = 0;
  /// Does nothing while a later step of the login is on the screen.
  virtual void show() = 0;
  virtual void hide() = 0;
  /// The login window, or in a game the list of characters.
  virtual void openWindow() = 0;
  /// Chooses a server, with the account that is remembered for it.
  virtual void setServer(const std::string& host, const ServerEntry& server) = 0;
  /// Loads the list of servers where it is not there, and asks for it.
  virtual void showServerList() = 0;
  /// A line of news in the login window.
  virtual void setServerInfo(const std::string& text) = 0;
  /// characterList().doLogin() enters the game with the chosen character, and leaves the one that runs.
  virtual client_entergame::CharacterList& characterList() = 0;
  /// Enters again after this time with whoever played, if the player wants that done by itself.
  virtual void reconnectSoon(int ms) = 0;
  /// For when the player does something else meanwhile.
  virtual void cancelReconnection() = 0;

  Signal<"onServerListAsked"> serverListAsked;
};

}  // namespace qn
