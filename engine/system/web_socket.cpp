/*
 * Runs a WebSocket as one reading coroutine and at most one writing coroutine. `run` connects,
 * shakes hands and reads until the end, while `send` and `close` only note what is wanted and wake
 * the writer. The three flags tie these together: nothing is written before isOpen_, isWriting_
 * keeps a second writer out, and isClosing_ silences the reader and makes the writer close once
 * its queue is empty.
 */
#include "engine/system/web_socket.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/field.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

#include "engine/base/text.h"
#include "engine/system/web_connection.h"

namespace qn {

namespace websocket = beast::websocket;

namespace {

/// The way back from what `send` does to a text. One that Windows-1252 cannot hold stays in UTF-8, and loses nothing.
std::string receivedText(std::string utf8) {
  // Converts there and back, and keeps the short form only if nothing changed. "caf\xe9" returns
  // as it was sent, while a Cyrillic letter stays in UTF-8.
  std::string text = fromUtf8(utf8);
  return mixedToUtf8(text) == utf8 ? text : utf8;
}

}  // namespace

struct WebSocket::Stream {
  explicit Stream(const asio::any_io_executor& executor) : socket(executor) {}
  WebConnection& connection() { return socket.next_layer(); }

  websocket::stream<WebConnection> socket;
  std::deque<std::string> outgoing;
};

WebSocket::WebSocket(const asio::any_io_executor& executor) : stream_(new Stream(executor)) {}
// Defined here because unique_ptr needs the complete Stream to delete it.
WebSocket::~WebSocket() = default;

asio::awaitable<std::string> WebSocket::run(WebRequest request, std::function<void()> opened,
                                            std::function<void(const std::string&)> receive) {
  const auto keep = shared_from_this();
  const auto address = WebAddress::parse(request.url);
  if (!address) throw WebFailure("not a web address");
  // Scope guard: pending writes end when this does.
  const std::shared_ptr<void> end(nullptr, [this](void*) {
    if (!isClosing_) stream_->connection().next_layer().close();
  });

  const auto deadline = HostClock::now() + request.timeout;
  auto& socket = stream_->socket;
  co_await stream_->connection().open(*address, deadline);
  stream_->connection().next_layer().expires_never();
  // Pings find out that a connection is dead although nobody closed it.
  socket.set_option(websocket::stream_base::timeout{deadline - HostClock::now(), kWebSilence, true});
  socket.set_option(websocket::stream_base::decorator([&request](websocket::request_type& message) {
    for (const auto& [name, value] : request.headers) message.set(name, value);
  }));
  co_await socket.async_handshake(address->authority(), address->target, asio::use_awaitable);
  isOpen_ = true;
  write();
  opened();

  beast::flat_buffer buffer;
  for (;;) {
    boost::system::error_code error;
    co_await socket.async_read(buffer, asio::redirect_error(asio::use_awaitable, error));
    // Once closing has begun, any read error is an ordinary end. Otherwise only the server's close
    // frame is, and the rest is thrown to the caller.
    if (error == websocket::error::closed || (error && isClosing_)) break;
    if (error) throw boost::system::system_error(error);
    const std::string message = beast::buffers_to_string(buffer.data());
    if (!isClosing_) receive(socket.got_text() ? receivedText(message) : message);
    // async_read appends, so the next message would otherwise follow this one.
    buffer.clear();
    co_await yieldToLoop();
  }
  co_return std::string(socket.reason().reason.c_str());
}

void WebSocket::send(std::string_view text) {
  if (isClosing_) return;
  // JSON is UTF-8 already; for any other byte a server would close the connection.
  stream_->outgoing.push_back(mixedToUtf8(text));
  write();
}

void WebSocket::close() {
  isClosing_ = true;
  write();
}

void WebSocket::write() {
  if (!isOpen_ || isWriting_) return;
  isWriting_ = true;
  // `self` keeps the object alive until the writer is done, even if its owner lets go.
  auto start = [self = shared_from_this()] { return self->writeAll(); };
  asio::co_spawn(stream_->socket.get_executor(), std::move(start), asio::detached);
}

asio::awaitable<void> WebSocket::writeAll() {
  auto& [socket, outgoing] = *stream_;
  boost::system::error_code error;
  while (!outgoing.empty() && !error) {
    // The buffer points into the queue. A deque keeps its elements in place on push_back, so
    // `send` may add texts meanwhile, and this loop picks them up.
    co_await socket.async_write(asio::buffer(outgoing.front()), asio::redirect_error(asio::use_awaitable, error));
    outgoing.pop_front();
  }
  if (error) co_return;  // the reader tells of it
  // After an error or a close isWriting_ stays true, so no later call starts another writer or
  // closes twice.
  if (isClosing_)
    co_await socket.async_close(websocket::close_code::normal, asio::redirect_error(asio::use_awaitable, error));
  else
    isWriting_ = false;
}

}  // namespace qn
