#pragma once

#include <functional>
#include <memory>
#include <string>

namespace qn::practice {

class WebSocketLine;

/// A small HTTP server on the loopback address, in the event loop: one request a connection, bounded in size and time.
class WebServer {
 public:
  struct Request {
    bool isPost = false;
    std::string path, body;
  };
  struct Reply {
    std::string body = {};
    std::string type = "application/json";
    int status = 200;
    int delay = 0;         // ms before it is sent
    bool hangsUp = false;  // in place of sending it
    /// In place of sending it, the connection stays as a WebSocket.
    std::function<void(const std::shared_ptr<WebSocketLine>&)> becomesWebSocket = {};
  };
  static Reply notFound() { return {"There is no such page.", "text/plain", 404}; }
  /// What it throws is answered as a bad request.
  using Handler = std::function<Reply(const Request&)>;

  /// Port 0 takes any free one. Throws when the port is taken.
  WebServer(int port, Handler handler);
  ~WebServer();
  int port() const;

 private:
  struct State;
  struct Visit;
  std::shared_ptr<State> state_;
};

}  // namespace qn::practice
