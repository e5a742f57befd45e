/*
 * Runs the practice world for its clients: it opens the ports, checks logins, brings characters
 * into the game and takes them out again. A connection becomes a Client, whose first message is
 * either an account login, answered with the characters and closed, or the start of a world login.
 * The next message names the character, and all later ones go to the topics. Player and Client
 * point to each other while a line lasts; a lost line leaves the player in the world for a while.
 * A heartbeat runs from the first login until the last player has left.
 */
#include "practice/server.h"

#include <boost/system/system_error.hpp>

#include "engine/base/clock.h"
#include "engine/base/foreign_time.h"
#include "engine/base/log.h"
#include "engine/things/definitions.h"
#include "practice/home_world.h"
#include "practice/made_files.h"
#include "practice/scripting/server_scripts.h"
#include "practice/server_key.h"
#include "practice/switched_features.h"

namespace qn::practice {
namespace {

// Milliseconds.
constexpr int kHeartbeat = 100;
constexpr int kReconnectGraceMs = 60'000;  // for a client that was lost
constexpr int kBetweenSavings = 60'000;

constexpr std::int64_t kDay = 86'400;  // seconds

// Throws instead of giving an empty text, so a world that was not made stops the start with the
// path that is lacking.
std::string readMade(const std::string& path) {
  auto content = readWhole(path);
  if (!content) throw std::runtime_error("the practice world was not made: there is no " + path);
  return *std::move(content);
}

/// The data of all versions hold the same things; the oldest has them in one file.
Ref<ThingTypes> readTypes(const std::string& made) {
  const Ref<ThingTypes> types = make<ThingTypes>();
  types->setDefinitions(readDefinitions(readMade(made + "/data/things/860/Quend.dat"), Dialect::of(860)));
  return types;
}

RsaKey readKey(const DiskFolder& folder) {
  // Without the file the built-in key serves. A file that is there but holds no key throws, so the
  // server does not start with another key than the one its owner put there.
  const auto own = RsaKey::ofPrivate(folder.read("key.pem").value_or(kServerKey));
  if (!own) throw std::runtime_error("the file key.pem holds no private key in PEM form");
  return *own;
}

constexpr int kOldestVersion = 740, kNewestVersion = 1525;
constexpr const char* kWrongVersion = "This world is for clients of the versions 7.40 to 15.25.";

bool isServed(int version) { return version >= kOldestVersion && version <= kNewestVersion; }

/// A world's login names only the protocol: of two clients that speak it, the newer one is meant.
int clientVersionOf(int protocolVersion) {
  // Searches downwards, so the first hit is the newest version with this protocol. A number that
  // fits none comes back as it is, and `isServed` judges it later.
  for (int version = kNewestVersion; version >= kOldestVersion; --version)
    if (protocolVersionOf(version) == protocolVersion) return version;
  return protocolVersion;
}

}  // namespace

// The order of construction matters: the key and the accounts are read from the folder, the topics
// need the game, and the web service derives its port from that of the listener.
Server::Server(const Options& options)
    : folder_(options.folder),
      made_(options.made),
      sources_(options.sources.empty() ? DiskFolder() : DiskFolder(options.sources)),
      key_(readKey(folder_)),
      accounts_(folder_),
      game_(make<Game>(readTown(readMade(options.made + "/practice/town.map")), readTypes(options.made), folder_)),
      topics_(*game_, {make<ServerScripts>(ServerScripts::Options{sources_, DiskFolder(options.made + "/practice"),
                                                                  [this](Player& player) { kick(player); }})}),
      listener_(openListener(options.port)),
      web_(openWebService(options.port == 0)) {
  game_->state<MadeFiles>().folder = DiskFolder(options.made + "/practice");
  // The kept characters are read before the roster enrolls them account by account.
  game_->characters().read(accounts_.characters());
  for (const Account& account : accounts_.all()) game_->roster().enroll(account.name, account.characters);
  topics_.hear<request::Ping>([](Player& player, const auto&) { player.send(event::PingBack()); });
  // A player who asks to log out leaves at once, without the time of grace that a lost line gets.
  topics_.hear<request::SafeLogout>([this](Player& player, const auto&) { kick(player); });
}

// The `try` spans the whole function, so that a failure to open the port becomes a sentence its
// user can act on.
std::unique_ptr<Listener> Server::openListener(int port) try {
  return std::make_unique<Listener>(port, [this](const Ref<Connection>& made) { accept(made); });
} catch (const boost::system::system_error&) {
  throw std::runtime_error(fmt::format("The port {} is taken: perhaps a practice world is open already.", port));
}

/// Beside the game's port, so that a restarted world has both again.
std::unique_ptr<WebService> Server::openWebService(bool mayMove) {
  // Keeps the distance between the two usual ports: a game port 5 above kPort gives a web port 5
  // above kWebPort.
  const int beside = port() + kWebPort - kPort;
  try {
    return std::make_unique<WebService>(*this, beside);
  } catch (const boost::system::system_error&) {
    // Moving is allowed only when the game's port was left to the system. With a chosen port,
    // clients would look for the service beside it, so the start fails instead.
    if (!mayMove)
      throw std::runtime_error(fmt::format("The port {} is taken by another program, and the world needs it.", beside));
    return std::make_unique<WebService>(*this, 0);
  }
}

void Server::destroy() {
  // Both entrances close first, so nobody can come in while the players are sent out.
  listener_ = nullptr;
  web_ = nullptr;
  while (!game_->players().empty()) kick(*game_->players().back());
  // After the loop each player has been saved on leaving; this saves the rest while the game and
  // its topics still exist.
  game_->save();
  clients_.clear();
  topics_.end();
  game_->destroy();
  Object::destroy();
}

std::vector<const Character*> Server::charactersOf(const Account& account) {
  return game_->roster().charactersOf(account.name, account.characters);
}

std::int64_t Server::premiumUntil(const Account& account) {
  return game_->roster().premiumUntil(game_->roster().accountNamed(account.name));
}

// Lines

void Server::accept(const Ref<Connection>& connection) {
  const Ref<Client> client = make<Client>(connection);
  clients_.push_back(client);
  // The callbacks hold a bare pointer. A counted one would let the client and its connection keep
  // each other alive, as `clients_` is meant to be the owner.
  connection->onReceive = [this, client = client.get()](InputMessage& message) { receive(*client, message); };
  connection->onError = [this, client = client.get()](const std::string&, int) { lose(*client); };
  // Last, so that no message can arrive before there is someone to receive it.
  connection->startReceiving();
}

void Server::receive(Client& client, InputMessage& message) {
  ForeignTime measured;
  // Answering can dismiss this client and take it out of `clients_`. The reference keeps it alive
  // until the function ends.
  const Ref<Client> alive = &client;
  try {
    // Three stages: with a player the message is a request, after the first greeting it is the
    // login to the world, and before that it is the greeting itself. An exception at any stage
    // costs the client its line.
    if (const Ref<Player> player = client.player.get())
      topics_.answer(*player, message);
    else if (client.isMet)
      enterWorld(client, message);
    else
      meet(client, message.getBytes(message.unread()));
  } catch (const std::exception& failure) {
    warning("A client is sent away: {}", failure.what());
    lose(client);
  }
}

void Server::lose(Client& client) {
  if (const Ref<Player> player = client.player.get()) {
    player->client = nullptr;
    // The player stays in the world for 60 seconds. If he logs in again within them, `playerOf`
    // cancels this call; otherwise it takes him out. A client that had no player is merely
    // dismissed.
    player->leaving = scheduleEvent(
        player.get(), [this, player = player.get()] { leave(*player); }, kReconnectGraceMs);
  }
  dismiss(client);
}

void Server::dismiss(Client& client) {
  client.close();
  // This may drop the last reference to the client, so callers that go on using it need one of
  // their own.
  std::erase_if(clients_, [&](const Ref<Client>& each) { return each.get() == &client; });
}

// Logins

void Server::meet(Client& client, std::string_view message) {
  // The first byte tells the two logins apart.
  if (message.starts_with(static_cast<char>(kAccountLoginOpcode))) return logInAccount(client, message);
  const WorldLogin login = readWorldLogin(message, key_);
  const Dialect dialect = Dialect::of(clientVersionOf(login.protocolVersion));
  // Dialect, encryption and checksum are set even for a version that is not served, since the
  // refusal below has to reach the client in a form it can read.
  client.connection().setDialect(dialect);
  client.connection().enableXtea(login.xteaKey);
  if (dialect.has(Feature::GameProtocolChecksum)) client.connection().enableChecksum();
  client.isMet = true;
  if (!isServed(dialect.version)) refuse(client, kWrongVersion);
}

void Server::logInAccount(Client& client, std::string_view message) {
  const AccountLogin login = readAccountLogin(message, key_);
  // An account login states the client's version itself, so there is no search by protocol as in
  // `meet`.
  const Dialect dialect = Dialect::of(static_cast<int>(login.clientVersion));
  if (dialect.has(Feature::GameLoginPacketEncryption)) client.connection().enableXtea(login.xteaKey);
  if (dialect.has(Feature::GameProtocolChecksum)) client.connection().enableChecksum();

  OutputMessage answer(dialect);
  const Account* account = nullptr;
  // The first reason that applies is the answer. A set error comes before the rest, and the
  // password is looked at only for a version that is served.
  if (!conditions.loginError.empty()) {
    writeLoginError(answer, conditions.loginError);
  } else if (!isServed(dialect.version)) {
    writeLoginError(answer, kWrongVersion);
  } else if (account = accounts_.find(login.account, login.password); !account) {
    writeLoginError(answer, kWrongPassword);
  } else if (!account->tokenSecret.empty()) {
    // The password was right, but an account with a token secret needs more than that, and this
    // kind of login is turned away.
    writeLoginError(answer, kOnlyWithToken);
  } else {
    if (!conditions.motd.empty()) writeMotd(answer, conditions.motd);
    std::vector<CharacterEntry> characters;
    for (const Character* character : charactersOf(*account))
      characters.push_back({character->name, homeWorldOf(*character), kHost, static_cast<std::uint16_t>(port()), {}});
    // A day that has begun counts whole: 1 second left gives (1 + 86399) / 86400 = 1, and 90000
    // seconds give 2. Time that has run out is clamped to 0, and the upper bound fits the 16 bits
    // of the field.
    const std::int64_t days =
        std::clamp<std::int64_t>((premiumUntil(*account) - unixTime() + kDay - 1) / kDay, 0, 0xFFFE);
    const auto status = days > 0 ? SubscriptionStatus::Premium : SubscriptionStatus::Free;
    writeCharacterList(answer, login.protocolVersion, characters,
                       {.subStatus = static_cast<std::uint8_t>(status), .premDays = static_cast<std::uint16_t>(days)});
  }
  client.connection().send(answer);
  // An account login is one question and one answer; for the world the client connects anew.
  dismiss(client);
}

void Server::refuse(Client& client, const std::string& reason) {
  client.send(event::GameLoginError{reason});
  dismiss(client);
}

void Server::enterWorld(Client& client, InputMessage& message) {
  // Nothing but the login is accepted here. The exception ends in `receive`, which sends the
  // client away.
  if (message.get<std::uint8_t>() != kindOf<request::LoginWorld>().opcode)
    throw BrokenMessage("a request before a login");
  request::LoginWorld login;
  readBody(kindOf<request::LoginWorld>(), message, &login);
  if (!conditions.worldError.empty()) return refuse(client, conditions.worldError);
  // A key that is there but empty counts as none, and name and password are checked instead.
  const bool hasKey = login.sessionKey && !login.sessionKey->value.empty();
  const Account* account =
      hasKey ? web_->accountOf(login.sessionKey->value) : accounts_.find(login.account, login.password.value);
  if (!account)
    return refuse(client, hasKey ? "Your session has ended. Log in to your account again." : kWrongPassword);
  // Whoever comes with a session key has shown the token already or needs none, so only the
  // password way is closed to accounts with a secret.
  if (!hasKey && !account->tokenSecret.empty()) return refuse(client, kOnlyWithToken);
  const std::vector<const Character*> characters = charactersOf(*account);
  // Searched among the account's own characters, so a name from another account is refused like
  // one that does not exist.
  const auto character = std::ranges::find(characters, login.characterName, &Character::name);
  if (character == characters.end()) return refuse(client, "This character does not belong to your account.");
  // Someone whose character is still in the world takes up no new place, and gets back in even
  // when it is full.
  if (!game_->creature((*character)->id) && game_->players().size() >= conditions.places) {
    client.send(event::LoginWait{"The world is full. You are on the waiting list.", conditions.waitSeconds});
    return dismiss(client);
  }

  const Ref<Player> player = playerOf(Character(**character));
  // Player and client are linked both ways before anything is sent, since `send` goes through the
  // player's client.
  player->client = &client;
  client.player = player;
  client.setDelay(conditions.delay);
  const event::LoginSuccess success{player->id(), switchedFeatures(client.dialect().version)};
  player->send(success);
  if (!success.features.empty()) client.flush();  // a client reads all parts of one frame in the same dialect
  // Comes after the success message, which announces the features and still has to be written in
  // the dialect from before them.
  switchFeatures(client.connection(), success);
  game_->sendMap(*player);
  game_->sendInfo(*player);
  game_->sendValues(*player);
  topics_.login(*player);
  player->send(event::GameStart());
  // The heartbeat may already run for other players; a second one would let the world live twice
  // as fast.
  if (heartbeat_) return;
  heartbeat_ = cycleEvent(
      this, [this] { tick(); }, kHeartbeat);
  nextSaving_ = clockMillis() + kBetweenSavings;
}

Ref<Player> Server::playerOf(const Character& kept) {
  if (Creature* creature = game_->creature(kept.id)) {
    const Ref<Player> present = creature->player();
    if (present->name() != kept.name) {  // he enters anew under his new name
      // His present state is saved by the kick, so the character is read again by its id, as
      // `kept` is older than that. The second pass finds nobody under the id and makes a new
      // player.
      kick(*present);
      return playerOf(Character(*game_->characters().withId(kept.id)));
    }
    // Whoever logs in last plays it.
    endSession(*present, "This character has logged in elsewhere.");
    // Without this, the departure planned when his line was lost would still take him out after
    // his return.
    if (present->leaving) present->leaving->cancel();
    return present;
  }
  const Ref<Player> player = make<Player>(kept, game_->land().types());
  // The kept position counts only if one can stand there; otherwise, and for a character without
  // one, it is the temple.
  const bool canStand = kept.position && game_->land().isWalkable(*kept.position);
  game_->enter(player, canStand ? *kept.position : game_->land().town().temple);
  return player;
}

void Server::leave(Player& player) {
  // The topics and the game let go of the player below, and he is still needed for saving.
  const Ref<Player> alive = &player;
  // The topics hear of it while he is still in the game. His character is put back among the kept
  // ones before the game is saved, so that the save includes it.
  topics_.logout(player);
  game_->leave(player);
  game_->characters().save(player.character());
  game_->save();
  if (!game_->players().empty() || !heartbeat_) return;
  // The last one out stops the heartbeat, and the next login starts it again. Until then the world
  // stands still.
  heartbeat_->cancel();
  heartbeat_ = nullptr;
}

void Server::endSession(Player& player, const std::string& reason) {
  // Both links are cut before the client is dismissed. An error that its connection reports
  // afterwards finds no player in `lose`, and starts no time of grace.
  const Ref<Client> client = std::exchange(player.client, nullptr);
  if (!client) return;
  // With a reason the client is shown an error; without one it hears just that the session is
  // over.
  reason.empty() ? client->send(event::GameSessionEnd()) : client->send(event::GameLoginError{reason});
  client->player = {};
  dismiss(*client);
}

void Server::kick(Player& player) {
  // The line ends first, so what the topics do at the logout no longer reaches the client.
  endSession(player);
  leave(player);
}

void Server::drop(Player& player) {
  // Acts as if the line had broken: unlike after `kick`, the player stays for the time of grace
  // and can return.
  if (player.client) lose(*player.client);
}

void Server::tick() {
  ForeignTime measured;
  topics_.tick();
  if (clockMillis() < nextSaving_) return;
  // Counted from now and not from the time that was due, so after a long pause there is one
  // saving, not several in a row.
  nextSaving_ = clockMillis() + kBetweenSavings;
  game_->save();
}

}  // namespace qn::practice
