#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <chrono>
#include <functional>
#include <string>
#include <vector>

namespace qn {

// How the web and the game's own protocol find a host. All throw boost::system::system_error, and end at the deadline.

using HostClock = std::chrono::steady_clock;

/// Runs what cannot be interrupted and may take long on a thread of its own, where it holds up neither the loop nor the
/// next one. After the deadline it goes on unheard, so it keeps what it uses alive.
boost::asio::awaitable<void> runAside(std::function<void()> work, HostClock::time_point deadline);

/// Every address of a host, which is given by its name or by a number.
boost::asio::awaitable<std::vector<boost::asio::ip::tcp::endpoint>> addressesOf(std::string host, std::string port,
                                                                                HostClock::time_point deadline);

/// Connects to the first address that answers. Each but the last is given a few seconds at most: many hosts name one
/// that the player's network cannot reach.
boost::asio::awaitable<void> connectToFirst(boost::asio::ip::tcp::socket& socket,
                                            std::vector<boost::asio::ip::tcp::endpoint> addresses,
                                            HostClock::time_point deadline);

}  // namespace qn
