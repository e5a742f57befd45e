/*
 * Gives connection failures numbers that are the same on every system, and turns a number into a
 * sentence for the player.
 */
#include "engine/system/network_error.h"

#include <boost/asio/error.hpp>

#include "engine/base/translate.h"

namespace qn {

int networkErrorCode(const boost::system::error_code& error) {
  namespace asio = boost::asio::error;
  // These compare by meaning and come before the system's own value is returned: where a refusal
  // is numbered 61, the result is still 111.
  if (error == asio::connection_refused) return kConnectionRefused;
  if (error == asio::timed_out) return kTimedOut;
  if (error.category() == asio::get_netdb_category() || error.category() == asio::get_addrinfo_category())
    return kAddressUnknown;
  // The numbers of other categories, and 1 in the systems' own lists, mean something else.
  if (error == asio::connection_reset || error == asio::connection_aborted || error == asio::broken_pipe ||
      error.category() != asio::get_system_category() || error.value() == kAddressUnknown)
    return kConnectionLost;
  // Only system errors get this far, and never with the value 1, which would read as an unknown
  // address.
  return error.value();
}

std::string networkErrorText(int code, bool connecting) {
  const auto text = [&] {
    switch (code) {
      case 61:  // refused, as other systems number it
      case kConnectionRefused:
        return tr("Connection refused, the server might be offline or restarting.\nPlease try again later.");
      case kTimedOut:
        return tr("Connection timed out. Either your network is failing or the server is offline.");
      case kAddressUnknown:
        return tr("Connection failed, the server address does not exist.");
    }
    // All other numbers, 104 among them, are told apart only by whether the connection had been
    // made.
    return connecting ? tr("Connection failed.")
                      : tr("Your connection has been lost.\nEither your network or the server went down.");
  };
  return text() + " " + tr("(ERROR %d)", code);
}

}  // namespace qn
