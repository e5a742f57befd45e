#pragma once

#include <boost/asio/awaitable.hpp>
#include <chrono>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace qn {

/// What a request says, and how long it may take.
struct WebRequest {
  std::string url;
  bool isPost = false;
  std::string body, bodyType;
  std::map<std::string, std::string> headers;
  std::chrono::seconds timeout{};
  bool timeoutCoversAll = false;  // else connecting only
  bool checkLength = true;        // whether an answer shorter than it claims has failed
  std::uint64_t mostBytes = std::numeric_limits<std::uint64_t>::max();  // a longer answer fails
};

/// Takes an answer as it comes in; what it throws ends the transfer.
struct WebReceiver {
  std::function<void(std::string_view bytes)> take;
  /// The length is none when the server does not tell it.
  std::function<void(std::uint64_t received, std::optional<std::uint64_t> length)> progress = {};
};

/// Sends the request, follows its redirects and hands over the body in pieces. Throws for every failure, also for an
/// answer that reports one: its body has been handed over then.
boost::asio::awaitable<void> transfer(WebRequest request, const WebReceiver& receiver);

}  // namespace qn
