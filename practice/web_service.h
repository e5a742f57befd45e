#pragma once

#include <deque>

#include "practice/accounts.h"
#include "practice/web_server.h"

namespace qn::practice {

class Routes;
class Server;

/// The faults that tests give the web service. Each text is a part of the paths that it applies to: "/" means all, ""
/// none.
///
///     drive.world():setConditions({web = {missing = ".lzma", slow = "/status"}})
struct WebConditions {
  std::string slow;     // answered only after the delay
  std::string down;     // the line ends without an answer
  std::string missing;  // 404
  std::string damaged;  // one byte of the answer is wrong
  std::string noisy;    // text stands around the answer
  int delay = 5000;     // ms
};
DESCRIBE(WebConditions, slow, down, missing, damaged, noisy, delay)

/// What newer clients ask over HTTP, behind a second port: the login of an account, which gives a session key for the
/// game world, and what practice/routes/ serves. Tests see the paths asked for in `drive.world():webRequests()`.
class WebService {
 public:
  WebService(Server& server, int port);
  ~WebService();

  int port() const { return web_.port(); }
  /// The account that was given this key, or none.
  const Account* accountOf(std::string_view sessionKey) const;

 private:
  friend class Routes;
  WebServer::Reply answer(const WebServer::Request& request);
  WebServer::Reply route(const WebServer::Request& request);
  Record logIn(const Record& request);

  struct Session {
    std::string keyHash, account;
  };

  Server& server_;
  std::deque<Session> sessions_;  // the oldest first
  std::deque<std::string> asked_;
  std::vector<Ref<Routes>> matters_;
  std::vector<std::pair<std::string, WebServer::Handler>> routes_;
  WebServer web_;
};

}  // namespace qn::practice
