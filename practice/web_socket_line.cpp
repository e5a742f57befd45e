/*
 * Runs one WebSocket over a TCP stream. After the handshake a single read is pending at a time,
 * and its message goes to `received` before the next read starts. Texts to send wait in a queue
 * and go out one after another. The pending handlers hold a shared pointer to the line and so keep
 * it alive.
 */
#include "practice/web_socket_line.h"

#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/websocket.hpp>

namespace qn::practice {

using boost::system::error_code;

constexpr std::size_t kLargestMessage = 64 * 1024, kMostUnsent = 1000;

void WebSocketLine::accept(const boost::beast::http::request<boost::beast::http::string_body>& request) {
  socket_.next_layer().expires_never();
  socket_.read_message_max(kLargestMessage);
  error_code ignored;
  socket_.next_layer().socket().set_option(boost::asio::ip::tcp::no_delay(true), ignored);
  socket_.async_accept(request, [self = shared_from_this()](error_code failure) {
    if (!failure) self->read();
  });
}

void WebSocketLine::read() {
  socket_.async_read(buffer_, [self = shared_from_this()](error_code failure, std::size_t) {
    if (failure || !self->received) return self->cut();
    const std::string text = boost::beast::buffers_to_string(self->buffer_.data());
    self->buffer_.clear();
    try {
      self->received(text);
    } catch (const std::exception&) {
      return self->cut();
    }
    self->read();
  });
}

void WebSocketLine::send(std::string text) {
  if (unsent_.size() == kMostUnsent) return cut();
  unsent_.push_back(std::move(text));
  // Beast allows one write at a time, so only a text that finds the queue empty starts one. The
  // front stays queued until it is written, because the buffer points into it.
  if (unsent_.size() == 1) write();
}

void WebSocketLine::write() {
  socket_.async_write(boost::asio::buffer(unsent_.front()),
                      [self = shared_from_this()](error_code failure, std::size_t) {
                        if (failure) return self->cut();
                        self->unsent_.pop_front();
                        if (!self->unsent_.empty()) self->write();
                      });
}

void WebSocketLine::cut() { socket_.next_layer().close(); }

}  // namespace qn::practice
