#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/websocket/teardown.hpp>
#include <exception>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/system/host_connection.h"
#include "engine/system/web_address.h"

// Only the files of Web read this header: Beast takes seconds to compile.

// A false alarm of the compiler where it inlines how Asio frees a coroutine.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

namespace qn {

namespace asio = boost::asio;
namespace beast = boost::beast;

/// The idle time after which a connection counts as dead.
constexpr auto kWebSilence = std::chrono::seconds(60);

/// Ends an operation; the text is for its caller.
class WebFailure : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// What a failure is called, in the log and in scripts, and its number (see NetworkError); 0 for what the server itself
/// reports.
std::pair<std::string, int> webFaultOf(std::exception_ptr failure);

/// Yields to the event loop once this turn has taken long enough: a fast server must not hold up a frame.
asio::awaitable<void> yieldToLoop();

/// A connection to a web server, secured when its address asks for it. Beast reads and writes on it as on any stream.
class WebConnection {
 public:
  using executor_type = beast::tcp_stream::executor_type;
  using next_layer_type = beast::tcp_stream;

  explicit WebConnection(const executor_type& executor) : socket_(executor) {}

  /// Looks the name up, connects, and checks that the server is who its address says.
  asio::awaitable<void> open(const WebAddress& address, HostClock::time_point deadline);

  executor_type get_executor() { return socket_.get_executor(); }
  next_layer_type& next_layer() { return socket_; }
  const next_layer_type& next_layer() const { return socket_; }

  template <class Buffers, class Token>
  auto async_read_some(const Buffers& buffers, Token&& token) {
    return secure_ ? secure_->async_read_some(buffers, std::forward<Token>(token))
                   : socket_.async_read_some(buffers, std::forward<Token>(token));
  }
  template <class Buffers, class Token>
  auto async_write_some(const Buffers& buffers, Token&& token) {
    return secure_ ? secure_->async_write_some(buffers, std::forward<Token>(token))
                   : socket_.async_write_some(buffers, std::forward<Token>(token));
  }

  /// Beast's hook for closing a WebSocket's connection. All data have been exchanged by then.
  template <class Handler>
  friend void async_teardown(beast::role_type role, WebConnection& connection, Handler&& handler) {
    async_teardown(role, connection.socket_, std::forward<Handler>(handler));
  }

 private:
  beast::tcp_stream socket_;
  std::optional<asio::ssl::stream<beast::tcp_stream&>> secure_;
};

}  // namespace qn
