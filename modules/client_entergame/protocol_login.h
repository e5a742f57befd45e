#pragma once

#include "engine/protocol/connection.h"
#include "engine/protocol/login.h"

namespace qn::client_entergame {

/// One login at a login server: connects, sends the credentials, reads the answer and disconnects. The session's
/// version, the game's data and the server's key must be set before.
class ProtocolLogin : public Object {
 public:
  struct Account {
    std::string name, password, authenticatorToken;
    bool stayLogged = false;
  };

  /// What the server says. That no answer came, or none that can be read, is a login error too.
  LoginAnswers answers;

  void login(const std::string& host, int port, const Account& account);
  /// Nobody hears of it any more.
  void destroy() override;

 private:
  void introduce(const Account& account);
  void fail(const std::string& text);

  Ref<Connection> connection_;
};

}  // namespace qn::client_entergame
