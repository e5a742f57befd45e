/*
 * Takes web addresses apart and puts them together again. Text is percent-encoded before it is
 * parsed, so the parser meets only printable ASCII. A redirect is worked out as text: the location
 * is completed to a whole address, which then passes through the same parser and the same checks.
 * What fails a check comes back as an empty optional.
 */
#include "engine/system/web_address.h"

#include <fmt/format.h>

#include "engine/base/ascii.h"
#include "engine/base/text.h"

namespace qn {

namespace {

struct Scheme {
  std::string_view prefix;
  bool isSecure;
};
constexpr Scheme kSchemes[] = {{"http://", false}, {"https://", true}, {"ws://", false}, {"wss://", true}};

const char* usualPort(bool isSecure) { return isSecure ? "443" : "80"; }

bool isHostName(std::string_view host) {
  constexpr std::string_view allowed = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-._";
  return !host.empty() && host.find_first_not_of(allowed) == host.npos;
}

// Digits are checked before toNumber sees the text, so a sign or a space is refused whatever
// toNumber accepts. 0 and 65536 are out of range.
bool isPort(std::string_view port) {
  const auto number = port.find_first_not_of("0123456789") == port.npos ? toNumber(port) : std::nullopt;
  return number && *number >= 1 && *number <= 65535;
}

std::optional<WebAddress> parseEncoded(std::string_view text) {
  for (const Scheme& scheme : kSchemes) {
    if (!equalsIgnoringCase(text.substr(0, scheme.prefix.size()), scheme.prefix)) continue;
    text.remove_prefix(scheme.prefix.size());
    text = text.substr(0, text.find('#'));

    const std::size_t end = std::min(text.find_first_of("/?"), text.size());
    std::string_view place = text.substr(0, end);
    // The usual port stands until a colon after the host replaces it. A target without a path
    // gains its slash below: "?x" becomes "/?x".
    WebAddress address{scheme.isSecure, "", usualPort(scheme.isSecure), std::string(text.substr(end))};
    if (!address.target.starts_with('/')) address.target.insert(0, "/");

    const bool isBracketed = place.starts_with('[');  // [::1]:8080
    const std::size_t hostEnd = isBracketed ? place.find(']') : place.find(':');
    // isBracketed counts as 0 or 1 here. For "[::1]:8080" hostEnd is 4, the host is the 3
    // characters from 1, and 5 are removed, which leaves ":8080".
    address.host = place.substr(isBracketed, hostEnd - isBracketed);
    place.remove_prefix(hostEnd == place.npos ? place.size() : hostEnd + isBracketed);
    if (place.starts_with(':')) address.port = place.substr(1);

    const bool isHost =
        isBracketed
            ? hostEnd != text.npos && address.host.find_first_not_of("0123456789abcdefABCDEF:.") == std::string::npos
            : isHostName(address.host);
    if (!isHost || !isPort(address.port) || (!place.empty() && place[0] != ':')) return std::nullopt;
    return address;
  }
  return std::nullopt;
}

}  // namespace

std::string encodedAddress(std::string_view utf8) {
  std::string out;
  for (char c : utf8) {
    const auto byte = static_cast<unsigned char>(c);
    // '%' is not in the list, so escapes already present stay as they are: "%20" does not become
    // "%2520".
    if (byte > 0x20 && byte < 0x7F && std::string_view("\"<>\\^`{|}").find(c) == std::string_view::npos)
      out += c;
    else
      out += fmt::format("%{:02X}", byte);
  }
  return out;
}

std::string encodedQueryValue(std::string_view text) {
  std::string out;
  for (char c : toUtf8(text)) {
    const bool isLetter = isAsciiLetter(c);
    if (isLetter || std::string_view("0123456789-_.~").find(c) != std::string_view::npos)
      out += c;
    else
      out += fmt::format("%{:02X}", static_cast<unsigned char>(c));
  }
  return out;
}

std::optional<WebAddress> WebAddress::parse(std::string_view text) {
  return parseEncoded(encodedAddress(toUtf8(trim(text))));
}

std::optional<WebAddress> WebAddress::redirected(std::string_view location) const {
  const std::string to = encodedAddress(trim(location));  // the server's own bytes
  const std::string scheme = isSecure ? "https:" : "http:";
  const std::string here = scheme + "//" + authority();
  if (to.find("://") < to.find_first_of("/?#")) return parseEncoded(to);
  if (to.starts_with("//")) return parseEncoded(scheme + to);
  if (to.starts_with('/')) return parseEncoded(here + to);
  // The query goes first, or a slash in it would count as part of the path. "/news/today?x=/y"
  // with "c" gives "/news/c".
  const std::string path = target.substr(0, target.find('?'));
  if (to.starts_with('?')) return parseEncoded(here + path + to);
  return parseEncoded(here + path.substr(0, path.rfind('/') + 1) + to);
}

std::string WebAddress::authority() const {
  const std::string name = host.find(':') == host.npos ? host : "[" + host + "]";
  return port == usualPort(isSecure) ? name : name + ":" + port;
}

bool isWebAddress(std::string_view text) {
  return equalsIgnoringCase(text.substr(0, 4), "http") && WebAddress::parse(text);
}

}  // namespace qn
