#pragma once

#include <functional>
#include <memory>

#include "engine/base/object.h"
#include "engine/protocol/encryption.h"
#include "engine/protocol/message.h"
#include "engine/system/network_error.h"

namespace qn {

/// A connection between client and server, for either side. Everything happens on the event loop; nothing waits. After
/// half a minute without a byte it counts as lost.
///
/// A client calls connect, sends its login, and then startReceiving. What it sends and hears are messages: bytes that
/// arrive together and hold one or more of what the catalog lists.
class Connection : public Object {
  OBJECT(Connection)
 public:
  Connection();
  ~Connection() override;

  void connect(const std::string& host, int port);
  bool isConnecting() const;
  bool isConnected() const;
  /// What was sent before still goes out. No handler is called any more.
  void close();
  void destroy() override;

  /// False when it is closed, or the message too long or empty.
  bool send(const OutputMessage& message);
  /// One message of the catalog. False also when this dialect lacks it.
  template <class T>
  requires isDescribed<T>
  bool send(const T& message) {
    OutputMessage out(dialect_);
    return writeMessage(out, message) && send(out);
  }
  void startReceiving();

  std::function<void()> onConnect;
  std::function<void(InputMessage& message)> onReceive;
  /// Once, then it is closed. The code is one of NetworkError or the system's.
  std::function<void(const std::string& description, int code)> onError;

  /// Which messages and fields exist; changes count from the next message on.
  const Dialect& dialect() const { return dialect_; }
  void setDialect(const Dialect& dialect) { dialect_ = dialect; }

  // What protects the messages that are sent from now on. A message says how it is protected, so the other side needs
  // no such call; but once a key is set, an unencrypted message counts as an error.

  void enableXtea(const XteaKey& key);
  void enableChecksum();
  /// A number in place of the checksum shows that no message was lost, repeated or moved.
  void enableSequencedPackets();

  std::uint64_t receivedMessages() const;
  std::uint64_t receivedBytes() const;

  static constexpr std::size_t kLongestMessage = 1 << 20;

 private:
  friend class Listener;
  struct Link;
  std::shared_ptr<Link> link_;  // what pending socket operations hold on to
  Dialect dialect_;
};

/// Accepts connections, only on the loopback interface unless another address is given.
class Listener {
 public:
  using Accepted = std::function<void(Ref<Connection>)>;
  /// Port 0 takes any free one. Throws when the port is taken.
  Listener(int port, Accepted accepted, const std::string& address = "127.0.0.1");
  ~Listener();
  int port() const;

 private:
  struct Waiting;
  std::shared_ptr<Waiting> waiting_;
};

}  // namespace qn
