#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The second factor of an account: six digits that change every half minute (RFC 6238).

namespace qn::practice {

/// The time is in seconds since 1970.
std::string tokenAt(std::string_view secret, std::int64_t time);
/// The one before and the one after count too, since typing takes time and clocks differ.
bool isValidToken(std::string_view token, std::string_view secret, std::int64_t time);

}  // namespace qn::practice
