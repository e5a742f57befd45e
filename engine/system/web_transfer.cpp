/*
 * Carries out a web request as a coroutine, from connecting through its redirects to the last byte
 * of the body. For each address transfer makes a new Exchange and calls send, which writes the
 * request and reads the header; after that status and location can be asked, and receive hands on
 * the body. The buffer belongs to the Exchange because a read for the header may already bring in
 * bytes of the body. Every failure leaves as an exception.
 */
#include "engine/system/web_transfer.h"

#include <boost/asio/redirect_error.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include "engine/base/held_clock.h"
#include "engine/system/web_connection.h"

namespace qn {

namespace http = beast::http;

namespace {

constexpr int kMostRedirects = 10;
constexpr int kMostInterimAnswers = 100;
constexpr std::uint32_t kLongestHeader = 256 * 1024;  // all fields together
constexpr std::size_t kPiece = 64 * 1024;

/// One request with one answer on one connection.
class Exchange {
 public:
  // The request and the address are kept by reference, so both must outlive the exchange.
  Exchange(const WebRequest& request, const WebAddress& address, HostClock::time_point end,
           const asio::any_io_executor& executor)
      : request_(request), address_(address), end_(end), connection_(executor) {
    buffer_.reserve(kPiece);  // a read takes only what there is room for: 512 bytes otherwise
  }

  asio::awaitable<void> send() {
    co_await connection_.open(address_, std::min(end_, HostClock::now() + request_.timeout));
    http::request<http::string_body> message(request_.isPost ? http::verb::post : http::verb::get, address_.target, 11);
    message.set(http::field::host, address_.authority());
    message.set(http::field::accept, "*/*");
    message.set(http::field::connection, "close");
    if (request_.isPost) message.set(http::field::content_type, request_.bodyType);
    // A field set here replaces one of the same name from above. The payload is prepared last,
    // since the length field follows from the finished body.
    for (const auto& [name, value] : request_.headers) message.set(name, value);
    message.body() = request_.body;
    message.prepare_payload();

    http::request_serializer<http::string_body> serializer(message);
    while (!serializer.is_done()) {
      keepAlive();
      co_await http::async_write_some(connection_, serializer, asio::use_awaitable);
    }
    do {  // interim answers, such as "100 Continue", come before the real one
      parser_.emplace();
      parser_->header_limit(kLongestHeader);
      parser_->body_limit(boost::none);  // receive counts for itself
      // Each answer renews the time limit, so without this count a server could send interim ones
      // for ever.
      if (++answers_ > kMostInterimAnswers) throw WebFailure("the answer does not come");
      keepAlive();
      co_await http::async_read_header(connection_, buffer_, *parser_, asio::use_awaitable);
    } while (status() / 100 == 1 && status() != 101);
  }

  unsigned status() const { return parser_->get().result_int(); }
  std::string location() const { return std::string(parser_->get()[http::field::location]); }

  asio::awaitable<void> receive(const WebReceiver& receiver) {
    std::optional<std::uint64_t> length;
    if (auto given = parser_->content_length()) length = *given;
    std::uint64_t received = 0;
    std::vector<char> piece(kPiece);
    while (!parser_->is_done()) {
      // The parser writes into the piece and lowers size to the room that is left: 64536 left of
      // 65536 means that 1000 bytes came.
      parser_->get().body() = {piece.data(), piece.size(), true};
      keepAlive();
      boost::system::error_code error;
      co_await http::async_read_some(connection_, buffer_, *parser_, asio::redirect_error(asio::use_awaitable, error));
      const std::size_t count = piece.size() - parser_->get().body().size;
      received += count;
      // Checked before the piece is handed over, so the receiver never gets more than mostBytes in
      // all.
      if (received > request_.mostBytes) throw WebFailure("the answer is too long");
      if (count > 0) {
        receiver.take({piece.data(), count});
        if (receiver.progress) receiver.progress(received, length);
      }
      // The server closed before the promised length. The bytes that came are already with the
      // receiver, so without checkLength this is an ordinary end.
      if (error == http::error::partial_message && !request_.checkLength) break;
      // need_buffer just says that the piece is full; the next turn offers it empty again.
      if (error && error != http::error::need_buffer) throw boost::system::system_error(error);
      co_await yieldToLoop();
    }
  }

 private:
  // Called before each read or write, so the limit is on silence and not on the whole transfer,
  // unless end comes sooner.
  void keepAlive() { connection_.next_layer().expires_at(std::min(end_, HostClock::now() + kWebSilence)); }

  const WebRequest& request_;
  const WebAddress& address_;
  HostClock::time_point end_;
  OutsideWork awaited_;
  WebConnection connection_;
  beast::flat_buffer buffer_;
  std::optional<http::response_parser<http::buffer_body>> parser_;  // one for each answer
  int answers_ = 0;
};

bool isRedirect(unsigned status) {
  // Others of the 3xx group, such as 304, are received like a final answer and then fail for not
  // being 2xx.
  return status == 301 || status == 302 || status == 303 || status == 307 || status == 308;
}

}  // namespace

// The request is a copy because redirects change it; the receiver is a reference and must live
// until the coroutine has ended.
asio::awaitable<void> transfer(WebRequest request, const WebReceiver& receiver) {
  const auto executor = co_await asio::this_coro::executor;
  const auto end = request.timeoutCoversAll ? HostClock::now() + request.timeout : HostClock::time_point::max();
  auto address = WebAddress::parse(request.url);
  if (!address) throw WebFailure("not a web address");

  // Counts from 0 to 10 inclusive: the first request and ten redirects, so eleven exchanges at
  // most.
  for (int redirects = 0; redirects <= kMostRedirects; ++redirects) {
    Exchange exchange(request, *address, end, executor);
    co_await exchange.send();
    const unsigned status = exchange.status();
    if (!isRedirect(status) || exchange.location().empty()) {
      co_await exchange.receive(receiver);
      if (status / 100 != 2)
        throw WebFailure(std::to_string(status) + " " +
                         std::string(http::obsolete_reason(http::int_to_status(status))));
      co_return;
    }
    auto next = address->redirected(exchange.location());
    if (!next) throw WebFailure("redirected to what is no web address");
    if (address->isSecure && !next->isSecure) throw WebFailure("redirected from a secure address to an open one");
    // After a 303 a POST goes on as a GET without body or content type; after a 308 it is sent
    // again as it was.
    if (status < 307) {  // redirects other than 307 and 308 become a GET
      request.isPost = false;
      request.body.clear();
    }
    address = next;
  }
  throw WebFailure("redirected too often");
}

}  // namespace qn
