#pragma once

#include <optional>
#include <string_view>

#include "engine/base/log.h"

// What the status service and the account service have in common.

namespace qn::client_entergame {

/// From the first "{" to the last "}", since web servers put notices around their answers. None without both.
inline std::optional<std::string_view> objectTextIn(std::string_view reply) {
  const std::size_t first = reply.find('{'), last = reply.rfind('}');
  if (first == reply.npos || last == reply.npos || last < first) return std::nullopt;
  return reply.substr(first, last - first + 1);
}

inline void warnOfReply(std::string_view request, std::string_view text) {
  warning("[Webscraping - {}] {}", request, text);
}

}  // namespace qn::client_entergame
