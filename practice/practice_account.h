#pragma once

// How one enters the practice world. The client knows the same from data/distribution.qnml and newest.qnml.

namespace qn::practice {

inline constexpr const char* kAccount = "practice";
inline constexpr const char* kPassword = "practice";
/// The same account in versions that know accounts by number.
inline constexpr const char* kAccountNumber = "1";
/// With the same password and a second factor, whose token the web service shows at "/authenticator".
inline constexpr const char* kGuardedAccount = "guarded";
inline constexpr const char* kGuardedCharacter = "Keyholder";
/// With the same password, without premium time and without coins.
inline constexpr const char* kFreeAccount = "free";
inline constexpr const char* kFreeCharacter = "Pip";

inline constexpr const char* kWrongPassword = "The account name or the password is wrong.";
inline constexpr const char* kOnlyWithToken = "This account has a second factor. Log in through the web service.";

inline constexpr const char* kWorldName = "Practice";
inline constexpr const char* kHost = "127.0.0.1";
inline constexpr int kPort = 7171, kWebPort = 7172;

}  // namespace qn::practice
