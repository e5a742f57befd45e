#pragma once

// How one enters the practice world. The client knows the same from data/distribution.qnml.

namespace qn::practice {

inline constexpr const char* kAccount = "practice";
inline constexpr const char* kPassword = "practice";
/// The same account in versions that know accounts by number.
inline constexpr const char* kAccountNumber = "1";

inline constexpr const char* kHost = "127.0.0.1";
inline constexpr int kPort = 7171;

/// The public half of the world's key (server_key.h), for RsaKey::ofPublic.
inline constexpr const char* kKeyModulus =
    "137043329626580524111942899472267210102331912570565031639413286164587522517665546081988437782392193006536509"
    "355691469751720946430795179953026643715640062265968820045262735332897686208200657151977393724228676633818304"
    "683498299889907163966875098648713884500889717192035751613581189812946306052870831013322940511";

}  // namespace qn::practice
