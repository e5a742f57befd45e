/*
 * Tests connecting and running work aside against real sockets on the loopback address, and the
 * texts for network errors. The coroutines are spawned on the event loop, and turnUntil turns it
 * until their completion handlers have left a result in a local variable. Three kinds of address
 * are used: one that refuses, one that stays silent and one that accepts.
 */
#include "engine/system/host_connection.h"

#include <gtest/gtest.h>

#include <boost/asio/co_spawn.hpp>
#include <future>
#include <list>

#include "engine/system/network_error.h"
#include "engine/system/test_loop.h"

namespace qn {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using Acceptor = tcp::acceptor;

/// Takes no further connection, and refuses none: as an address that the network cannot reach.
struct SilentPlace {
  Acceptor acceptor{EventLoop::the().sockets()};
  // A list does not move its elements as it grows, and keeping the sockets here keeps their
  // connections open.
  std::list<tcp::socket> queue;

  SilentPlace() {
    acceptor.open(tcp::v4());
    // Port 0 lets the system choose a free one, which local_endpoint then tells.
    acceptor.bind({asio::ip::make_address("127.0.0.1"), 0});
    acceptor.listen(0);
    // Nobody accepts, so these connections fill the shortest possible queue. Further attempts then
    // hang instead of being refused.
    for (int i = 0; i < 8; ++i)
      queue.emplace_back(EventLoop::the().sockets())
          .async_connect(acceptor.local_endpoint(), [](const boost::system::error_code&) {});
  }
};

/// No error: the socket is connected.
boost::system::error_code connectWithin(std::chrono::milliseconds patience, tcp::socket& socket,
                                        std::vector<tcp::endpoint> addresses) {
  // Empty while the coroutine runs; an error code without an error means that it has connected.
  std::optional<boost::system::error_code> result;
  // A spawned coroutine hands over its exception, or null on success. Throwing it again is the way
  // to get at its error code.
  const auto ended = [&](std::exception_ptr failure) {
    try {
      if (failure) std::rethrow_exception(failure);
      result.emplace();
    } catch (const boost::system::system_error& error) {
      result = error.code();
    }
  };
  asio::co_spawn(EventLoop::the().sockets(), connectToFirst(socket, std::move(addresses), HostClock::now() + patience),
                 ended);
  EXPECT_TRUE(turnUntil([&] { return result.has_value(); }));
  // would_block stands for a coroutine that never ended; no test expects it, so it cannot pass for
  // a result.
  return result.value_or(asio::error::would_block);
}

TEST(HostConnection, GoesOnToTheNextAddress) {
  SilentPlace silent;
  Acceptor open(EventLoop::the().sockets(), {asio::ip::make_address("127.0.0.1"), 0});
  // Nothing is expected to listen on port 1, so connecting there is refused at once.
  const tcp::endpoint closed(asio::ip::make_address("127.0.0.1"), 1), unheard = silent.acceptor.local_endpoint();
  tcp::socket socket(EventLoop::the().sockets());
  // The refusal costs hardly any time, so the silent address gets about half of the 3 seconds, and
  // the open one still has the other half.
  EXPECT_EQ(connectWithin(std::chrono::seconds(3), socket, {closed, unheard, open.local_endpoint()}),
            boost::system::error_code());
  EXPECT_EQ(socket.remote_endpoint(), open.local_endpoint());

  tcp::socket other(EventLoop::the().sockets());
  // The silent address is the last here, so its time-out is the error reported, not the refusal
  // before it.
  EXPECT_EQ(connectWithin(std::chrono::milliseconds(100), other, {closed, unheard}), asio::error::timed_out);
  // The same socket can be used again, because connectToFirst closes it after a failed attempt.
  EXPECT_EQ(connectWithin(std::chrono::seconds(3), other, {closed}), asio::error::connection_refused);
  EXPECT_EQ(connectWithin(std::chrono::seconds(3), other, {}), asio::error::host_not_found);
}

TEST(HostConnection, WhatIsStuckHoldsUpNobodyElse) {
  std::promise<void> end;
  // Each thread gets a copy of the shared future, so it does not depend on this variable.
  const std::shared_future<void> isOver(end.get_future());
  std::string log;
  const auto run = [&](std::function<void()> work, std::chrono::milliseconds patience, const char* name) {
    asio::co_spawn(EventLoop::the().sockets(), runAside(std::move(work), HostClock::now() + patience),
                   [&log, name](std::exception_ptr failure) { log += failure ? "late " : name; });
  };
  // These eight block until the promise is set. Their name is empty, so one that wrongly ended in
  // time would leave a gap in the log.
  for (int i = 0; i < 8; ++i) run([isOver] { isOver.wait(); }, std::chrono::milliseconds(1), "");
  EXPECT_TRUE(turnUntil([&] { return log == "late late late late late late late late "; }));
  // Eight threads are still stuck here, so this one ends only if it does not have to queue behind
  // them.
  run([] {}, std::chrono::minutes(1), "done");
  EXPECT_TRUE(turnUntil([&] { return log.ends_with("done"); }, 10'000));
  // Releases the stuck threads, whose callers have long been told that they are late.
  end.set_value();
}

TEST(NetworkErrorTest, TextsForThePlayer) {
  EXPECT_EQ(networkErrorText(61, false),
            "Connection refused, the server might be offline or restarting.\nPlease try again later. (ERROR 61)");
  // The same code gives two texts, depending on the flag, and both repeat it in brackets.
  EXPECT_EQ(networkErrorText(104, true), "Connection failed. (ERROR 104)");
  EXPECT_EQ(networkErrorText(104, false),
            "Your connection has been lost.\nEither your network or the server went down. (ERROR 104)");
}

}  // namespace
}  // namespace qn
