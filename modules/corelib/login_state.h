#pragma once

#include <cstdint>
#include <string>

#include "engine/base/class.h"

namespace qn {

/// The state of the login, kept for as long as the program runs: it outlives a reload of the modules. Scripts know it
/// as G, where they keep further fields of their own; an empty text or a number 0 reads as nil.
class LoginState : public Object {
  OBJECT(LoginState)
 public:
  std::string host;
  int port = 0;
  std::string account;
  std::int64_t requestId = 0;
  Value characters, characterAccount;  // of the last login
  int motdNumber = 0;
  std::string motdMessage;
  bool stayLogged = false;
  int clientVersion = 0;
  std::string currentRsa;
  bool isChoosing = false;  // the list of characters was open when the modules were unloaded

  // Never described, so no script can read them.
  std::string password;
  std::string authenticatorToken;
  std::string sessionKey;
};

LoginState& loginState();

}  // namespace qn
