#pragma once

#include "engine/protocol/encryption.h"
#include "engine/protocol/login.h"
#include "engine/protocol/messages/session.h"
#include "practice/accounts.h"
#include "practice/practice_account.h"
#include "practice/topic.h"
#include "practice/web_service.h"

namespace qn::practice {

/// The settings by which tests simulate errors and delays.
struct Conditions {
  std::string loginError;          // every account login ends with this text
  std::string motd;                // the message of the day, its number on the first line; empty: none
  std::string worldError;          // every character's login ends with this one
  std::uint32_t places = 500;      // who comes when all are taken must wait
  std::uint16_t waitSeconds = 10;  // before he may try again
  int delay = 0;                   // milliseconds by which clients that come now hear everything later
  WebConditions web;
};
DESCRIBE(Conditions, loginError, motd, worldError, places, waitSeconds, delay, web)

/// The practice world: a login server and a game world behind one port, for clients on this machine. Those of all
/// versions meet in one town; each hears of it in its own dialect.
///
/// It lives in the event loop of its process, from its creation to destroy(). No client is trusted: a malformed message
/// closes that client's connection, and nothing else.
class Server : public Object {
 public:
  struct Options {
    std::string folder;        // where accounts and characters are kept
    std::string made;          // the folder that make-practice has filled
    int port = kPort;          // 0 takes any free one, and so does the web service then
    std::string sources = {};  // the project's folder, with the scripts that run in the world; empty: none do
  };
  /// Throws when the port is taken or the world was not made.
  explicit Server(const Options& options);
  /// Saves all characters and disconnects their clients.
  void destroy() override;

  int port() const { return listener_->port(); }
  int webPort() const { return web_->port(); }
  const DiskFolder& folder() const { return folder_; }
  const DiskFolder& made() const { return made_; }
  const DiskFolder& sources() const { return sources_; }
  const RsaKey& key() const { return key_; }
  Accounts& accounts() { return accounts_; }
  /// As they are called now.
  std::vector<const Character*> charactersOf(const Account& account);
  /// In seconds since 1970.
  std::int64_t premiumUntil(const Account& account);
  Game& game() { return *game_; }
  Topics& topics() { return topics_; }

  Conditions conditions;
  /// As if the connection had been lost: the character stays in the game for a while.
  void drop(Player& player);
  /// Takes a player out of the game and tells his client.
  void kick(Player& player);

 private:
  std::unique_ptr<Listener> openListener(int port);
  std::unique_ptr<WebService> openWebService(bool mayMove);

  void accept(const Ref<Connection>& connection);
  void receive(Client& client, InputMessage& message);
  void lose(Client& client);
  void dismiss(Client& client);

  void logInAccount(Client& client, std::string_view message);
  void meet(Client& client, std::string_view message);
  void enterWorld(Client& client, InputMessage& message);
  void refuse(Client& client, const std::string& reason);
  /// The character as it stands in the world; it enters when it is not there.
  Ref<Player> playerOf(const Character& kept);
  /// Tells his client, when he has one, that the game is over for it, and why if he did not ask for that.
  void endSession(Player& player, const std::string& reason = {});
  void leave(Player& player);
  void tick();

  DiskFolder folder_, made_, sources_;
  RsaKey key_;
  Accounts accounts_;
  Ref<Game> game_;
  Topics topics_;

  std::vector<Ref<Client>> clients_;
  std::unique_ptr<Listener> listener_;
  std::unique_ptr<WebService> web_;
  Ref<Event> heartbeat_;  // only while somebody plays
  std::int64_t nextSaving_ = 0;
};

}  // namespace qn::practice
