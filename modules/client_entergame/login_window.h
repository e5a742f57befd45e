#pragma once

#include <string>

#include "engine/toolkit/library/window_widget.h"
#include "modules/client_entergame/saved_servers.h"

namespace qn::client_entergame {

/// What the login window says when the player logs in.
struct LoginForm {
  std::string host;
  ServerEntry server;
  std::string account, password;
  bool isRemembered = false;
  bool isAutomatic = false;  // logs in as soon as the client starts
  bool stayLogged = false;
};

/// The window in which players say who they are, and, where the distribution names more than one server, where they
/// want to play.
class LoginWindow : public Object {
 public:
  /// Hidden, and filled with what was said last.
  LoginWindow();
  void destroy() override;

  void show();
  void hide() { window_->hide(); }
  bool isVisible() const { return window_->isVisible(); }

  LoginForm form() const;
  /// Chooses a server, and the account that is remembered for it.
  void setServer(const std::string& host, const ServerEntry& server);
  /// Empties the account's fields.
  void clearAccount();
  void setAccountName(const std::string& name);
  void setPassword(const std::string& password);
  /// Whether it is remembered stays the player's choice.
  void fillIn(const RememberedAccount& account);
  void setHttpLogin(bool on) { part("httpLoginBox").setChecked(on); }
  /// Whether host, port and version can be chosen. Without them, nobody stays logged in either.
  void offerServers(bool on);
  /// In the words of this version of the game.
  void showVersion(int version);
  /// Older servers know nothing of staying logged in.
  void offerStayingLogged(int version);
  void enableAccountCreation(bool on) { part("btnCreateNewAccount").setEnabled(on); }
  /// Keeps the account that is written in the window, or forgets it.
  void remember(bool on);
  /// A line of news below the fields; empty for none.
  void setServerInfo(const std::string& text);

  Signal<"onLogin"> loginAsked;        // by Enter or the button
  Signal<"onRegister"> registerAsked;  // by somebody who has no account yet
  Signal<"onServerList"> serverListAsked;

 private:
  template <class T = Widget>
  T& part(const char* id) const {
    return window_->find<T>(id);
  }
  void listVersions();
  /// As no choice of the player's.
  void check(const char* box, bool on);

  Ref<WindowWidget> window_;
  bool offersServers_ = true;
  bool isFilling_ = false;  // its own changes do not count as the player's input
};

}  // namespace qn::client_entergame
