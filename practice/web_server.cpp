/*
 * Accepts connections one after another and gives each its own Visit, which reads one request,
 * asks the handler and sends the reply. All of it runs as callbacks of the event loop. State and
 * Visit live as long as a callback holds them, so they may outlast the WebServer. An empty handler
 * is the sign that it has ended, and callbacks that come late look for it before they go on.
 */
#include "practice/web_server.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http.hpp>

#include "engine/base/event_loop.h"
#include "practice/practice_account.h"
#include "practice/web_socket_line.h"

namespace qn::practice {

namespace http = boost::beast::http;
using boost::asio::ip::tcp;
using boost::system::error_code;

constexpr std::size_t kLargestBody = 1 << 20;
// For reading the request, and once more for sending the reply.
constexpr std::chrono::seconds kLongestVisit{30};
constexpr int kTriesAgainAfter = 1000;  // milliseconds

struct WebServer::State : std::enable_shared_from_this<State> {
  tcp::acceptor acceptor;
  Handler handler;  // none once the server has ended

  State(int port, Handler handler)
      : acceptor(EventLoop::the().sockets(), {boost::asio::ip::make_address(kHost), static_cast<std::uint16_t>(port)}),
        handler(std::move(handler)) {}
  void accept();
};

// Nobody keeps a list of visits: each is held by its pending callback, and the connection closes
// when the last one lets go.
struct WebServer::Visit : std::enable_shared_from_this<Visit> {
  std::shared_ptr<State> server;
  boost::beast::tcp_stream stream;
  boost::beast::flat_buffer buffer;
  http::request_parser<http::string_body> parser;
  http::response<http::string_body> response;

  Visit(std::shared_ptr<State> server, tcp::socket socket) : server(std::move(server)), stream(std::move(socket)) {}

  void read() {
    // The limit has to be set before reading starts. A body above 1 MiB, or one that takes too
    // long, ends as a failure and gets no answer.
    parser.body_limit(kLargestBody);
    stream.expires_after(kLongestVisit);
    http::async_read(stream, buffer, parser, [self = shared_from_this()](error_code failure, std::size_t) {
      if (!failure && self->server->handler) self->answer();
    });
  }

  void answer() {
    const auto& request = parser.get();
    Reply reply;
    try {
      reply = server->handler({request.method() == http::verb::post, std::string(request.target()), request.body()});
    } catch (const std::exception&) {
      reply = {"This request makes no sense.", "text/plain", 400};
    }
    // Nothing holds the visit after this, so the connection closes without a byte sent.
    if (reply.hangsUp) return;
    if (reply.becomesWebSocket) {
      // The stream moves to the line, so this visit must not write any more. The line is handed
      // over before it accepts, so its owner can set it up first.
      const auto line = std::make_shared<WebSocketLine>(std::move(stream));
      reply.becomesWebSocket(line);
      return line->accept(request);
    }
    response.result(static_cast<unsigned>(reply.status));
    response.set(http::field::content_type, reply.type);
    response.keep_alive(false);
    response.body() = std::move(reply.body);
    // Takes the content length from the body, so the body has to be in place.
    response.prepare_payload();
    if (reply.delay == 0) return write();
    scheduleEvent(
        nullptr, [self = shared_from_this()] { self->write(); }, reply.delay);
  }

  void write() {
    stream.expires_after(kLongestVisit);
    // The callback does nothing but keep the visit, and with it the response, until all is sent.
    http::async_write(stream, response, [self = shared_from_this()](error_code, std::size_t) {});
  }
};

void WebServer::State::accept() {
  acceptor.async_accept([self = shared_from_this()](error_code failure, tcp::socket socket) {
    // Closing the acceptor ends the pending accept with a failure. Tested first, this stops the
    // loop instead of scheduling another try.
    if (!self->handler) return;
    if (!failure) {
      std::make_shared<Visit>(self, std::move(socket))->read();
      return self->accept();
    }
    // Without a socket to spare, the next attempt would fail at once.
    scheduleEvent(
        nullptr, [self] { self->accept(); }, kTriesAgainAfter);
  });
}

WebServer::WebServer(int port, Handler handler) : state_(std::make_shared<State>(port, std::move(handler))) {
  // Not possible in the constructor of State: shared_from_this() needs a shared_ptr that already
  // owns it.
  state_->accept();
}

WebServer::~WebServer() {
  // Emptied before the acceptor closes, so that each callback from here on finds the server ended.
  state_->handler = nullptr;
  error_code ignored;
  state_->acceptor.close(ignored);
}

// Asked of the socket, as the port given may have been 0.
int WebServer::port() const { return state_->acceptor.local_endpoint().port(); }

}  // namespace qn::practice
