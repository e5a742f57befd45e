#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qn {

/// Percent-encodes whatever a URL cannot contain: addresses hold names from players and servers.
std::string encodedAddress(std::string_view utf8);

/// A text as one value of a query: nothing in it can end the value or begin another.
std::string encodedQueryValue(std::string_view text);

/// Where a request goes: "https://host:port/path?query", taken apart. http, https, ws and wss are understood.
struct WebAddress {
  bool isSecure = false;
  std::string host;  // a name or a number, without brackets
  std::string port;
  std::string target;  // path and query, fit for a request line

  /// None for what is no web address.
  static std::optional<WebAddress> parse(std::string_view text);
  /// Where a redirect of this address leads: a whole address, or a path from here.
  std::optional<WebAddress> redirected(std::string_view location) const;

  /// As the request names it: with its port when that is not the usual one.
  std::string authority() const;
};

/// Whether it is the whole address of a page or a file: "https://...".
bool isWebAddress(std::string_view text);

}  // namespace qn
