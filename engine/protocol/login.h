#pragma once

#include <functional>

#include "engine/protocol/encryption.h"
#include "engine/protocol/wire.h"

// What a client and a login server say to each other, without any window: the login window and the practice world both
// use it.

namespace qn {

/// Number of the protocol that a client version speaks: nearly always the same.
int protocolVersionOf(int clientVersion);

/// The first message to a login server. What a version does not send stays as it is.
struct AccountLogin {
  std::uint16_t systemId = 0;
  std::uint16_t protocolVersion = 0;
  std::uint32_t clientVersion = 0;
  std::uint16_t contentRevision = 0;
  std::uint32_t definitionsSignature = 0, spritesSignature = 0;
  XteaKey xteaKey{};
  std::string account;  // a number in versions without account names
  std::string password;
  std::string authenticatorToken;
  bool stayLogged = false;
  std::string rendererVendor, renderer, rendererVersion;
};

/// None when account and password are too long for the server's key, or the account is no number where it must be.
std::optional<OutputMessage> writeAccountLogin(const AccountLogin& login, const Dialect& dialect, const RsaKey& key);
/// The server's side; the dialect follows from the versions within. Throws BrokenMessage.
AccountLogin readAccountLogin(std::string_view message, const RsaKey& key);

/// The first message to a game server, before "loginWorld": everything after it is encrypted with the key in it.
struct WorldLogin {
  std::uint16_t systemId = 0;
  std::uint16_t protocolVersion = 0;
  XteaKey xteaKey{};
};
std::optional<OutputMessage> writeWorldLogin(const WorldLogin& login, const RsaKey& key);
WorldLogin readWorldLogin(std::string_view message, const RsaKey& key);

/// The opcode that tells both apart.
constexpr std::uint8_t kAccountLoginOpcode = 1, kWorldLoginOpcode = 200;

struct CharacterEntry {
  std::string name, worldName, worldIp;
  std::uint16_t worldPort = 0;
  std::optional<std::uint8_t> previewState;
  friend bool operator==(const CharacterEntry&, const CharacterEntry&) = default;
};
DESCRIBE(CharacterEntry, name, worldName, worldIp, worldPort, previewState)

struct AccountRecord {
  std::uint8_t status = 0;     // AccountStatus
  std::uint8_t subStatus = 0;  // SubscriptionStatus
  std::int64_t premDays = 0;   // 0 and 65535 of newer versions: premium without a count
  friend bool operator==(const AccountRecord&, const AccountRecord&) = default;
};
DESCRIBE(AccountRecord, status, subStatus, premDays)

/// Hears what a login server answers, in its order.
struct LoginAnswers {
  std::function<void(const std::string& text)> onLoginError;  // ready to be shown
  std::function<void(const std::string&text)> onMotd, onSessionKey;
  std::function<void(const std::string& signature)> onUpdateNeeded;
  /// Characters as a list of records like CharacterEntry, the account as one like AccountRecord; a server may add
  /// further keys, and name the layout of the window that shows them.
  std::function<void(const Value& characters, const Value& account, const std::string& layout)> onCharacterList;
  /// Any other opcode; the handler may read what belongs to it.
  std::function<void(std::uint8_t opcode, InputMessage& message)> onOpcode;
};

/// Reads a whole reply. Throws BrokenMessage for a cut one; what came before was heard.
void readLoginAnswers(InputMessage& in, int protocolVersion, const LoginAnswers& answers);

// The same from the server's side: each appends one answer.

void writeLoginError(OutputMessage& out, std::string_view text);
void writeMotd(OutputMessage& out, std::string_view text);
void writeSessionKey(OutputMessage& out, std::string_view key);
void writeCharacterList(OutputMessage& out, int protocolVersion, const std::vector<CharacterEntry>& characters,
                        const AccountRecord& account);
void writeExtendedCharacterList(OutputMessage& out, const Value& characters, const Value& account,
                                std::string_view layout);

}  // namespace qn
