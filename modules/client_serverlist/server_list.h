#pragma once

#include <set>

#include "modules/client_serverlist/add_server.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The servers that the distribution names, that the player has logged in to, or that he has added. Choosing one fills
/// the login window. Scripts know it as ServerList.
class ServerList : public Controller {
  OBJECT(ServerList)
 public:
  /// Nothing during a game.
  void show();
  void hide();

  /// By host: port, protocol, httpLogin, autologin, and account and password encrypted. Any of them may be missing.
  Record getServers() const;
  /// Gives the reason when it refuses. Port and protocol are kept as they are given. One that is saved already only
  /// gets its row in the window.
  std::optional<std::string> add(const Value& host, const Value& port, const Value& protocol, bool httpLogin,
                                 bool isSaved = false);
  /// Gives the server of the chosen row to the login window.
  void select();
  /// Asks first. A built-in server is back at the next start.
  void remove(Widget& row);

 protected:
  void onInit() override;
  void onGameStart() override { hide(); }
  void onTerminate() override;

 private:
  Widget& list();
  void load();
  void addRow(const std::string& host, const Record& server);

  Ref<client_serverlist::AddServer> dialog_;
  Weak<MessageBox> question_;
  std::set<std::string> removed_;
};

}  // namespace qn
