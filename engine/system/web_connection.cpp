#include "engine/system/web_connection.h"

#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"
#include "engine/base/text.h"
#include "engine/system/web_outage.h"

namespace qn {

using asio::ip::tcp;

namespace {

/// A DNS look-up cannot be interrupted and may take half a minute, so it runs in a thread pool, where a dead name does
/// not hold up the others.
asio::thread_pool& lookUpThreads() {
  static auto* threads = new asio::thread_pool(4);
  return *threads;
}

asio::ssl::context& trustedServers() {
  static auto* context = [] {
    auto* made = new asio::ssl::context(asio::ssl::context::tls_client);
    boost::system::error_code ignored;  // without certificates no server is trusted
    made->set_default_verify_paths(ignored);
    made->set_verify_mode(asio::ssl::verify_peer);
    SSL_CTX_set_min_proto_version(made->native_handle(), TLS1_2_VERSION);
    return made;
  }();
  return *context;
}

struct LookUp {
  asio::steady_timer done;  // ends early when the answer comes
  bool isAnswered = false;
  boost::system::error_code error;
  tcp::resolver::results_type found;
};

asio::awaitable<tcp::resolver::results_type> lookUp(const WebAddress& address, WebClock::time_point deadline) {
  auto executor = co_await asio::this_coro::executor;
  boost::system::error_code isName;
  const auto number = asio::ip::make_address(address.host, isName);
  if (const auto port = toNumber(address.port); !isName && !address.isSecure && port && *port > 0 && *port <= 0xFFFF)
    co_return tcp::resolver::results_type::create(tcp::endpoint(number, static_cast<std::uint16_t>(*port)),
                                                  address.host, address.port);
  auto answer = std::make_shared<LookUp>(LookUp{asio::steady_timer(executor, deadline)});
  asio::post(lookUpThreads(), [answer, address]() mutable {
    if (address.isSecure) trustedServers();  // reading the system's certificates takes a while, too
    boost::system::error_code error;
    auto found = tcp::resolver(lookUpThreads()).resolve(address.host, address.port, error);
    asio::post(EventLoop::the().sockets(), [answer = std::move(answer), error, found = std::move(found)] {
      answer->isAnswered = true;
      answer->error = error;
      answer->found = found;
      answer->done.cancel();
    });
  });
  boost::system::error_code ended;
  co_await answer->done.async_wait(asio::redirect_error(asio::use_awaitable, ended));
  if (!answer->isAnswered) throw WebFailure("resolve error: no answer for " + address.host);
  if (answer->error) throw WebFailure("resolve error: " + answer->error.message());
  co_return answer->found;
}

}  // namespace

std::string webFailureText(std::exception_ptr failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const boost::system::system_error& error) {
    return error.code().message();
  } catch (const std::exception& error) {
    return error.what();
  }
}

asio::awaitable<void> yieldToLoop() {
  constexpr int kMillisPerTurn = 4;
  if (freshMillis() - clockMillis() < kMillisPerTurn) co_return;
  asio::steady_timer pause(co_await asio::this_coro::executor, std::chrono::milliseconds(1));
  co_await pause.async_wait(asio::use_awaitable);
}

asio::awaitable<void> WebConnection::open(const WebAddress& address, WebClock::time_point deadline) {
  if (WebOutage::isOn) throw WebFailure("the web is out of reach");
  const OutsideWork opening;
  const auto places = co_await lookUp(address, deadline);
  socket_.expires_at(deadline);
  co_await socket_.async_connect(places, asio::use_awaitable);
  if (!address.isSecure) co_return;

  co_await yieldToLoop();
  secure_.emplace(socket_, trustedServers());
  boost::system::error_code isName;
  asio::ip::make_address(address.host, isName);
  if (isName) SSL_set_tlsext_host_name(secure_->native_handle(), address.host.c_str());
  secure_->set_verify_callback(asio::ssl::host_name_verification(address.host));
  co_await secure_->async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
}

}  // namespace qn
