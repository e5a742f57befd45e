#pragma once

#include "engine/protocol/connection.h"

namespace qn::practice {

class Player;

/// A client's connection to the world, from its first byte on. All messages of one turn of the loop are sent in one
/// frame.
class Client : public Object {
 public:
  explicit Client(Ref<Connection> connection) : connection_(std::move(connection)), pending_(connection_->dialect()) {}
  ~Client() override { connection_->close(); }

  Connection& connection() { return *connection_; }
  const Dialect& dialect() const { return connection_->dialect(); }

  /// A message that this client's version lacks is left out.
  template <class T>
  void send(const T& message) {
    if (writeMessage(pending_, message)) sendSoon();
  }
  /// The same by name, for tests.
  bool send(const MessageKind& kind, const Value& fields);
  /// Whole messages that a script has put together.
  void sendBytes(std::string_view bytes);
  /// Sends the current frame; later messages go into a new one.
  void flush();
  /// Everything from now on arrives so much later, in milliseconds; what is still on its way at the end is lost.
  void setDelay(int ms) { delay_ = ms; }
  /// What was sent before still arrives; then the client is told that the line has ended.
  void close();

  bool isMet = false;  // its first message, which sets up the encryption, has arrived
  /// Whom it plays, once it is in the game.
  Weak<Player> player;

 private:
  void sendSoon();

  Ref<Connection> connection_;
  OutputMessage pending_;
  bool isDue_ = false;
  int delay_ = 0;
};

}  // namespace qn::practice
