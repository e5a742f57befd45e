/*
 * Opens connections to web servers and names what went wrong with them. One deadline runs through
 * looking up the host, connecting and the TLS handshake. Failures travel as exceptions until
 * webFaultOf turns them into a text and a number.
 */
#include "engine/system/web_connection.h"

#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/clock.h"
#include "engine/base/held_clock.h"
#include "engine/system/network_error.h"
#include "engine/system/web_outage.h"

namespace qn {

namespace {

asio::ssl::context& trustedServers() {
  // Built once and never deleted, so every secured connection shares it and no destructor runs at
  // exit.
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

}  // namespace

std::pair<std::string, int> webFaultOf(std::exception_ptr failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const boost::system::system_error& error) {
    const int code = error.code() == beast::error::timeout ? kTimedOut : networkErrorCode(error.code());
    return {(code == kAddressUnknown ? "resolve error: " : "") + error.code().message(), code};
  } catch (const std::exception& error) {
    return {error.what(), 0};
  }
}

asio::awaitable<void> yieldToLoop() {
  constexpr int kMillisPerTurn = 4;
  // Measures how far the fresh time has moved past clockMillis. Below 4 ms the caller goes on
  // without a timer.
  if (freshMillis() - clockMillis() < kMillisPerTurn) co_return;
  asio::steady_timer pause(co_await asio::this_coro::executor, std::chrono::milliseconds(1));
  co_await pause.async_wait(asio::use_awaitable);
}

asio::awaitable<void> WebConnection::open(const WebAddress& address, HostClock::time_point deadline) {
  if (WebOutage::isOn) throw WebFailure("the web is out of reach");
  const OutsideWork opening;
  const auto addresses = co_await addressesOf(address.host, address.port, deadline);
  co_await connectToFirst(socket_.socket(), addresses, deadline);
  // Set after connecting, which worked on the plain socket inside and was handed the deadline
  // itself. It still applies when open returns, so a caller that wants to stay longer must lift
  // it.
  socket_.expires_at(deadline);
  if (!address.isSecure) co_return;

  co_await runAside([] { trustedServers(); }, deadline);  // reading the system's certificates takes a while
  secure_.emplace(socket_, trustedServers());
  boost::system::error_code isName;
  asio::ip::make_address(address.host, isName);
  // TLS allows only names in this extension, so a numeric host is left out. The check of the
  // certificate against the host covers both.
  if (isName) SSL_set_tlsext_host_name(secure_->native_handle(), address.host.c_str());
  secure_->set_verify_callback(asio::ssl::host_name_verification(address.host));
  co_await secure_->async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
}

}  // namespace qn
