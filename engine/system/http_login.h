#pragma once

#include <functional>
#include <string>

#include "engine/base/value.h"

namespace qn {

struct HttpLoginRequest {
  std::string host, path = "/";
  int port = 443;
  std::string account, password;
  std::string token;     // of the two-factor check, empty without one
  bool isSecure = true;  // plain http is for servers that offer nothing else
};

/// Either an error or what the service says of the account. The records are as it sent them.
struct HttpLoginAnswer {
  static constexpr int kTokenWanted = 6, kUnreadable = -1;
  /// More worlds or characters no account has; what comes behind them is left out.
  static constexpr std::size_t kMostEntries = 255;

  std::string error;     // ready to be shown; empty when the login went well
  int networkError = 0;  // why there is no answer at all, for networkErrorText
  int code = 0;          // of the failure: kTokenWanted when the token is missing or wrong, kUnreadable when the
                         // service has said nothing of the login

  Record session;   // premiumuntil (seconds since 1970), sessionkey
  List worlds;      // id, name, externaladdressprotected, externalportprotected, previewstate, pvptype
  List characters;  // worldid, name, level, ismaincharacter, dailyrewardstate, ishidden, vocation, outfitid, colours
};

/// Logs in at a web service, which takes and gives JSON:
///
///     {"type": "login", "account": ..., "password": ..., "token": ...}
///     {"session": {...}, "worlds": [...], "characters": [...]}, or {"errorCode": 6, "errorMessage": "..."}
///
/// The answer comes once, later, unless the module that asked has ended. Gives the id for Http::cancel.
int loginByHttp(const HttpLoginRequest& request, std::function<void(const HttpLoginAnswer&)> answer);

}  // namespace qn
