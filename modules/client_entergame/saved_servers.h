#pragma once

#include <optional>
#include <string>

#include "engine/modules/application.h"

// The servers to which the player has logged in, and the accounts that he wants remembered. The settings keep them by
// host under "ServerList", names and passwords encrypted; and the last one also as "account", "password" and
// "autologin".

namespace qn::client_entergame {

struct RememberedAccount {
  std::string name, password;
  bool isAutomatic = false;  // logs in as soon as the client starts
};

/// By host, as they are stored: port and protocol may be missing, or texts that the player has typed.
const Record& savedServers();
/// Such a port or protocol; 0 for what is no number.
int typedNumber(const Value& text);
/// Sets these fields of a host's entry, which need not be there yet.
void changeServer(const std::string& host, const Record& fields);
/// With which the login window begins the next time.
void rememberServer(const std::string& host, const ServerEntry& server);
/// What is remembered for it stays.
void saveServer(const std::string& host, const ServerEntry& server);
/// With the account that is remembered for it.
void removeServer(const std::string& host);

/// None when nothing is remembered, or when it was encrypted on another machine.
std::optional<RememberedAccount> rememberedAccount(const std::string& host);
/// For the server that was remembered last.
void rememberAccount(const std::string& host, const RememberedAccount& account);
void forgetAccount(const std::string& host);
/// Only "account" and "password".
void forgetLastAccount();

// What cannot be decrypted gives the empty text. So does a password that is offered as a name: scripts can move stored
// texts about, and can read the name's field.

std::string encryptedName(const std::string& name);
std::string encryptedPassword(const std::string& password);
std::string decryptedName(const Value& stored);
std::string decryptedPassword(const Value& stored);

}  // namespace qn::client_entergame
