#pragma once

#include <boost/asio/any_io_executor.hpp>
#include <boost/asio/awaitable.hpp>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/system/web_transfer.h"

namespace qn {

/// A WebSocket from connecting to its end. Held by a shared pointer: its last bytes may outlast it.
class WebSocket : public std::enable_shared_from_this<WebSocket> {
 public:
  explicit WebSocket(const boost::asio::any_io_executor& executor);
  ~WebSocket();

  /// Runs until the connection has ended; the answer is the server's reason for closing. Throws when it fails.
  boost::asio::awaitable<std::string> run(WebRequest request, std::function<void()> opened,
                                          std::function<void(const std::string&)> receive);
  /// Texts sent before the connection is open go out first once it is.
  void send(std::string_view text);
  /// After what was sent before. No message is handed over any more.
  void close();
  bool isOpen() const { return isOpen_; }
  bool isClosing() const { return isClosing_; }

 private:
  void write();
  boost::asio::awaitable<void> writeAll();

  struct Stream;
  std::unique_ptr<Stream> stream_;
  bool isOpen_ = false, isWriting_ = false, isClosing_ = false;
};

}  // namespace qn
