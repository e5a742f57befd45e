#pragma once

#include <boost/system/error_code.hpp>
#include <string>

namespace qn {

/// What a connection reports when it fails: the same numbers on every system, others as the system gives them.
enum NetworkError { kAddressUnknown = 1, kConnectionLost = 104, kTimedOut = 110, kConnectionRefused = 111 };

int networkErrorCode(const boost::system::error_code& error);

/// For the player, in his language. Connecting: the connection was not made yet.
std::string networkErrorText(int code, bool connecting);

}  // namespace qn
