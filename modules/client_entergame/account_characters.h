#pragma once

#include <string>

#include "engine/base/convert.h"
#include "engine/modules/application.h"
#include "engine/system/http_login.h"

namespace qn::client_entergame {

/// What a login to an account gives, whichever way it went.
struct AccountCharacters {
  List characters;     // records like CharacterEntry, perhaps with more fields
  Record account;      // one like AccountRecord
  std::string layout;  // of the window that shows them, when the server names one
};
DESCRIBE(AccountCharacters, characters, account, layout)

/// The same from the answer of a login service. A character whose world is not in the answer has none.
AccountCharacters charactersFrom(const HttpLoginAnswer& answer);

/// Whether players log in to it through a login service, as in newer versions, and not by the game's own protocol.
bool hasLoginService(const ServerEntry& server);
/// Where a login service is, from what players write as its host: "login.example.org", or a whole address such as
/// "https://example.org:8080/login.php". Without a port (0), that of the web. It is asked without encryption only where
/// the address says so or the player allows it.
HttpLoginRequest loginServiceAt(const std::string& host, int port, bool mayBePlain);

/// Worlds that are still being tried out say so in their names.
void markPreviews(List& characters);

/// The message of the day begins with its number on a line of its own.
struct DailyMessage {
  int number = 0;  // 0: none was given, and the message is not shown
  std::string text;
  static DailyMessage parse(const std::string& sent);
};

}  // namespace qn::client_entergame
