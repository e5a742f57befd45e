#include "engine/system/host_connection.h"

#include <boost/asio/experimental/awaitable_operators.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/event_loop.h"
#include "engine/base/text.h"

// A false alarm of the compiler where it inlines how Asio frees a coroutine.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

namespace qn {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using boost::system::system_error;

namespace {

constexpr auto kPatience = std::chrono::seconds(4);  // with one of several addresses

asio::thread_pool& threads() {
  static auto* threads = new asio::thread_pool(4);
  return *threads;
}

}  // namespace

asio::awaitable<void> runAside(std::function<void()> work, HostClock::time_point deadline) {
  struct Wait {
    asio::steady_timer end;  // comes early when the work is done
    bool isDone = false;
  };
  const auto wait = std::make_shared<Wait>(Wait{asio::steady_timer(co_await asio::this_coro::executor, deadline)});
  asio::post(threads(), [wait, work = std::move(work)]() mutable {
    work();
    asio::post(EventLoop::the().sockets(), [wait = std::move(wait)] {
      wait->isDone = true;
      wait->end.cancel();
    });
  });
  error_code ended;
  co_await wait->end.async_wait(asio::redirect_error(asio::use_awaitable, ended));
  if (!wait->isDone) throw system_error(asio::error::timed_out);
}

asio::awaitable<std::vector<tcp::endpoint>> addressesOf(std::string host, std::string port,
                                                        HostClock::time_point deadline) {
  error_code isName;
  const auto address = asio::ip::make_address(host, isName);
  if (const auto number = toNumber(port); !isName && number && *number > 0 && *number <= 0xFFFF)
    co_return std::vector{tcp::endpoint(address, static_cast<std::uint16_t>(*number))};

  struct Answer {
    error_code error;
    std::vector<tcp::endpoint> addresses;
  };
  const auto answer = std::make_shared<Answer>();
  const auto ask = [answer, host, port] {
    const auto found = tcp::resolver(threads()).resolve(host, port, answer->error);
    answer->addresses.assign(found.begin(), found.end());
  };
  co_await runAside(ask, deadline);
  if (answer->error) throw system_error(answer->error);
  co_return std::move(answer->addresses);
}

asio::awaitable<void> connectToFirst(tcp::socket& socket, std::vector<tcp::endpoint> addresses,
                                     HostClock::time_point deadline) {
  using namespace asio::experimental::awaitable_operators;
  error_code error = asio::error::host_not_found;
  asio::steady_timer end(co_await asio::this_coro::executor);
  for (auto left = static_cast<int>(addresses.size()); const tcp::endpoint& address : addresses) {
    const auto now = HostClock::now();
    end.expires_at(left == 1 ? deadline : now + std::min<HostClock::duration>(kPatience, (deadline - now) / left));
    --left;
    error_code ignored;
    const auto first = co_await (socket.async_connect(address, asio::redirect_error(asio::use_awaitable, error)) ||
                                 end.async_wait(asio::redirect_error(asio::use_awaitable, ignored)));
    if (first.index() == 1) error = asio::error::timed_out;
    if (!error) co_return;
    if (error == asio::error::operation_aborted) break;  // its owner has closed it
    socket.close(ignored);
  }
  throw system_error(error);
}

}  // namespace qn
