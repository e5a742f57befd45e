#pragma once

#include <optional>
#include <string>

#include "engine/protocol/encryption.h"

namespace qn {

/// Chooses for whom the next logins are encrypted, by the host that the player logs in to, and which system the client
/// says it runs on. Whoever has set a key of his own keeps both. The session's client version comes before.
void chooseServerKey(const std::string& host);

/// Sets a key of one's own: the modulus and the exponent as decimal digits. False, and nothing changed, for what is no
/// key.
bool setServerKey(const std::string& modulus, const std::string& exponent = "65537");
/// The present one; none when the distribution names none.
const std::optional<RsaKey>& serverKey();

/// The moduli that the distribution names, or empty texts.
std::string officialServersKey();
std::string openServersKey();

/// Whether the present server belongs to the maker of the game.
bool isOfficialServer();

}  // namespace qn
