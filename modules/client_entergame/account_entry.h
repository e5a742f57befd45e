#pragma once

#include "engine/base/translate.h"
#include "engine/toolkit/library/message_box.h"
#include "modules/client_entergame/account_characters.h"
#include "modules/client_entergame/login_window.h"
#include "modules/client_entergame/protocol_login.h"
#include "modules/modulelib/boxes.h"

namespace qn::client_entergame {

/// The account login, from the login window to the list of characters: by the game's own protocol, or by a login
/// service for newer versions. Errors are shown in a message box.
class AccountEntry : public Object {
 public:
  explicit AccountEntry(LoginWindow& window);
  void destroy() override;

  /// Makes ready what a login to the window's server needs, so that the first one need not wait for it.
  void prepare();
  /// With what the login window says.
  void login();
  /// In the name of the distribution's account for new players; what the player has written stays.
  void registerAccount();
  /// Asks for a new session of the account that has logged in last. Until there is one, the old one stays.
  void renewSession();
  /// Whether the distribution says that the server of the last login has a two-factor check.
  bool wantsToken() const;
  /// The login goes on with what the player enters.
  void askForToken();
  /// Closes that question, when it is open.
  void dropToken();
  /// Asks the login service at this version, whatever the port.
  void tryHttpLogin(int version, bool mayBePlain);
  /// What the login service says. Only the answer to the request that is awaited counts.
  void takeAnswer(int request, const HttpLoginAnswer& answer);
  /// Whether an answer is awaited.
  bool isRunning() const { return waiting_ || tokenDialog_ || isInstalling_; }

  Signal<"onCharacterList", const AccountCharacters&> arrived;
  Signal<"onRenewal"> renewed;  // as far as that was possible
  Signal<"onReturn"> returned;  // nothing came of it: the login window is wanted again

 private:
  void begin(const LoginForm& form);
  /// Whether the data of the version must be downloaded first.
  bool lacksAssets() const;
  /// False when its server cannot be one, of which the player has been told.
  bool take(const LoginForm& form);
  void ask();
  void askServer();
  void askService();
  /// False when the version's data is missing, of which the player has been told.
  bool prepareVersion();

  void wait(const std::string& title, const std::string& message);
  void endAttempt();
  void fail(const std::string& message, const std::string& title = tr("Login Error"));
  void receive(AccountCharacters characters);

  LoginWindow& window_;
  LoginForm form_;  // of the last attempt; before the first, what the window says
  bool isRegistration_ = false, isTokenTried_ = false, isInstalling_ = false;
  Ref<ProtocolLogin> server_;
  int service_ = 0;  // the request to a login service; 0: none
  bool isRenewal_ = false;
  int refusedRenewals_ = 0;      // since the last login: the password may have changed
  std::int64_t renewsFrom_ = 0;  // by the clock
  Boxes boxes_;
  Ref<MessageBox> waiting_, tokenDialog_;
};

}  // namespace qn::client_entergame
