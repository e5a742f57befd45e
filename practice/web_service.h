#pragma once

#include <deque>

#include "practice/accounts.h"
#include "practice/web_server.h"

namespace qn::practice {

class Server;

/// What newer clients ask over HTTP, behind a second port: the login of an account, which gives a session key for the
/// game world, and the world's status.
class WebService {
 public:
  WebService(Server& server, int port);

  int port() const { return web_.port(); }
  /// The account that was given this key, or none.
  const Account* accountOf(std::string_view sessionKey) const;

 private:
  WebServer::Reply answer(const WebServer::Request& request);
  Record logIn(const Record& request);
  Record status(const Record& request) const;

  struct Session {
    std::string keyHash, account;
  };

  Server& server_;
  std::deque<Session> sessions_;  // the oldest first
  WebServer web_;
};

}  // namespace qn::practice
