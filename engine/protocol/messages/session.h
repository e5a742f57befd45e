#pragma once

#include "engine/protocol/records.h"

// The way into a game and out of it, and what keeps the connection alive.

namespace qn::request {

/// The first encrypted message of a game connection: who plays.
struct LoginWorld {
  std::string account;
  Secret password;
  std::string characterName;
  std::optional<Secret> authenticatorToken, sessionKey;
};
DESCRIBE(LoginWorld, account, password, characterName, authenticatorToken, sessionKey)

struct SafeLogout {};
DESCRIBE(SafeLogout)

struct Ping {};
DESCRIBE(Ping)

struct PingBack {};
DESCRIBE(PingBack)

struct SendExtendedOpcode {
  std::uint8_t extendedOpcode = 0;
  std::string text;
};
DESCRIBE(SendExtendedOpcode, extendedOpcode, text)

}  // namespace qn::request

namespace qn::event {

/// Makes the local player; what fills its slots and values may follow before the game starts. The features are those
/// that only the server switches, by their numbers.
struct LoginSuccess {
  std::uint32_t playerId = 0;
  std::map<std::uint8_t, bool> features;
};
DESCRIBE(LoginSuccess, playerId, features)

struct PlayerInfo {
  bool premium = false, gameMaster = false;
  std::uint32_t storeExpBoostTime = 0;  // seconds
  bool stashAvailable = false;
};
DESCRIBE(PlayerInfo, premium, gameMaster, storeExpBoostTime, stashAvailable)

struct InitGame {};
DESCRIBE(InitGame)

struct GameStart {};
DESCRIBE(GameStart)

struct GameUpdateNeeded {
  std::string signature;
};
DESCRIBE(GameUpdateNeeded, signature)

struct GameLoginError {
  std::string message;
};
DESCRIBE(GameLoginError, message)

struct LoginAdvice {
  std::string message;
};
DESCRIBE(LoginAdvice, message)

struct LoginWait {
  std::string message;
  std::uint16_t seconds = 0;
};
DESCRIBE(LoginWait, message, seconds)

struct GameSessionEnd {
  std::uint8_t reason = 0;
};
DESCRIBE(GameSessionEnd, reason)

struct Challenge {};
DESCRIBE(Challenge)

struct PingBack {};
DESCRIBE(PingBack)

struct Ping {};
DESCRIBE(Ping)

struct ExtendedOpcode {
  std::uint8_t extendedOpcode = 0;
  std::string text;
};
DESCRIBE(ExtendedOpcode, extendedOpcode, text)

}  // namespace qn::event
