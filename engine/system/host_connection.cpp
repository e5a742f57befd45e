/*
 * Finds the addresses of a host and connects to one of them, as coroutines on the event loop that
 * give up at a deadline. Work that blocks, such as a name lookup, goes to a detached thread, which
 * reports back by posting to the loop; the waiting coroutine races that report against a timer.
 * Callers first ask addressesOf and then hand its list to connectToFirst. Failures, time-outs
 * included, leave as system_error.
 */
#include "engine/system/host_connection.h"

#include <boost/asio/experimental/awaitable_operators.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <map>
#include <thread>

#include "engine/base/event_loop.h"
#include "engine/base/text.h"

// A false alarm of the compiler where it inlines how Asio frees a coroutine.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

namespace qn {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using boost::system::system_error;
using namespace asio::experimental::awaitable_operators;

namespace {

constexpr auto kPatience = std::chrono::seconds(4);  // with one of several addresses

/// What runs on a thread of its own.
struct Errand {
  // It never expires by itself, so a wait on it ends only by being cancelled.
  asio::steady_timer end{EventLoop::the().sockets(), HostClock::time_point::max()};  // cancelled then
  bool isDone = false;
};

// The thread shares the errand, so it can finish after its waiters have given up. The work must
// not let an exception out, since one that leaves a std::thread ends the program.
std::shared_ptr<Errand> begin(std::function<void()> work) {
  auto errand = std::make_shared<Errand>();
  std::thread([errand, work = std::move(work)]() mutable {
    work();
    // The flag and the timer are changed on the loop, not on this thread, because a timer must not
    // be used from two threads at once.
    asio::post(EventLoop::the().sockets(), [errand = std::move(errand)] {
      errand->isDone = true;
      errand->end.cancel();
    });
  }).detach();
  return errand;
}

/// False when it takes longer.
asio::awaitable<bool> isDoneBy(HostClock::time_point deadline, std::shared_ptr<Errand> errand) {
  // The cancelling wakes only waits that have already begun; a later one would sleep until the
  // deadline.
  if (errand->isDone) co_return true;
  asio::steady_timer late(co_await asio::this_coro::executor, deadline);
  error_code ignored;
  // The operator takes the first side that ends without an exception and cancels the other. The
  // errand's timer ends with an error when cancelled, so without redirect_error its end would not
  // count.
  co_await (errand->end.async_wait(asio::redirect_error(asio::use_awaitable, ignored)) ||
            late.async_wait(asio::redirect_error(asio::use_awaitable, ignored)));
  co_return errand->isDone;
}

/// The addresses of a host, for all who ask while they are looked up.
struct LookUp {
  std::shared_ptr<Errand> errand;
  // The worker thread writes this and the addresses; they are read only after isDoneBy has
  // returned true.
  error_code error;
  std::vector<tcp::endpoint> addresses;
};

}  // namespace

asio::awaitable<void> runAside(std::function<void()> work, HostClock::time_point deadline) {
  const auto errand = begin(std::move(work));  // not within the co_await, where GCC 12 breaks such temporaries
  const bool isDone = co_await isDoneBy(deadline, errand);
  if (!isDone) throw system_error(asio::error::timed_out);
}

asio::awaitable<std::vector<tcp::endpoint>> addressesOf(std::string host, std::string port,
                                                        HostClock::time_point deadline) {
  error_code isName;
  const auto address = asio::ip::make_address(host, isName);
  // A numeric host and port need no lookup. A port such as 70000 fails the range check, as the
  // cast to 16 bits would turn it into 4464.
  if (const auto number = toNumber(port); !isName && number && *number > 0 && *number <= 0xFFFF)
    co_return std::vector{tcp::endpoint(address, static_cast<std::uint16_t>(*number))};

  // The map holds weak pointers: the thread and those who wait keep a lookup alive, not its entry.
  static auto* underWay = new std::map<std::pair<std::string, std::string>, std::weak_ptr<LookUp>>;
  const std::pair name(host, port);
  std::shared_ptr<LookUp> lookUp = (*underWay)[name].lock();
  if (!lookUp) {
    lookUp = std::make_shared<LookUp>();
    (*underWay)[name] = lookUp;
    // The thread has its own share of lookUp, so the result has a place to go even after all
    // waiters have timed out. The overload with an error code keeps failures from being thrown on
    // that thread.
    lookUp->errand = begin([lookUp, name] {
      const auto found = tcp::resolver(EventLoop::the().sockets()).resolve(name.first, name.second, lookUp->error);
      lookUp->addresses.assign(found.begin(), found.end());
    });
  }
  const bool isDone = co_await isDoneBy(deadline, lookUp->errand);
  underWay->erase(name);  // the next one asks anew, also while this one is still stuck
  if (!isDone) throw system_error(asio::error::timed_out);
  if (lookUp->error) throw system_error(lookUp->error);
  co_return lookUp->addresses;
}

asio::awaitable<void> connectToFirst(tcp::socket& socket, std::vector<tcp::endpoint> addresses,
                                     HostClock::time_point deadline) {
  // This is what an empty list throws; otherwise the error of the last address tried is thrown.
  error_code error = asio::error::host_not_found;
  asio::steady_timer end(co_await asio::this_coro::executor);
  for (auto left = static_cast<int>(addresses.size()); const tcp::endpoint& address : addresses) {
    const auto now = HostClock::now();
    // The time left is shared among the addresses left. With 30 seconds and three addresses the
    // first share would be 10, cut to 4; with 3 seconds it is 1. The last address gets all that
    // remains.
    end.expires_at(left == 1 ? deadline : now + std::min<HostClock::duration>(kPatience, (deadline - now) / left));
    --left;
    error_code ignored;
    const auto first = co_await (socket.async_connect(address, asio::redirect_error(asio::use_awaitable, error)) ||
                                 end.async_wait(asio::redirect_error(asio::use_awaitable, ignored)));
    // When the timer wins, the connect was cancelled and reports operation_aborted. Replacing that
    // here lets the check below take an abort as the owner's doing.
    if (first.index() == 1) error = asio::error::timed_out;
    if (!error) co_return;
    if (error == asio::error::operation_aborted) break;  // its owner has closed it
    // A closed socket is opened anew by the next async_connect, to suit that address, be it IPv4
    // or IPv6.
    socket.close(ignored);
  }
  throw system_error(error);
}

}  // namespace qn
