#pragma once

#include <string_view>

#include "engine/base/log.h"

// What the status service and the account service have in common.

namespace qn::client_entergame {

inline void warnOfReply(std::string_view request, std::string_view text) {
  warning("[Webscraping - {}] {}", request, text);
}

}  // namespace qn::client_entergame
