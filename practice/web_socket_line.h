#pragma once

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <functional>
#include <memory>

namespace qn::practice {

/// The server's end of a WebSocket. It lives as long as its connection.
class WebSocketLine : public std::enable_shared_from_this<WebSocketLine> {
 public:
  explicit WebSocketLine(boost::beast::tcp_stream stream) : socket_(std::move(stream)) {}

  /// Answers the request that has asked for it, and begins to read.
  void accept(const boost::beast::http::request<boost::beast::http::string_body>& request);
  void send(std::string text);
  /// Drops the connection without a close frame, as when a server fails.
  void cut();

  /// What it throws ends the line.
  std::function<void(const std::string&)> received;

 private:
  void read();
  void write();

  boost::beast::websocket::stream<boost::beast::tcp_stream> socket_;
  boost::beast::flat_buffer buffer_;
  std::deque<std::string> unsent_;  // the first is on its way
};

}  // namespace qn::practice
