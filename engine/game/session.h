#pragma once

#include "engine/game/container.h"
#include "engine/game/local_player.h"
#include "engine/protocol/dialect.h"

namespace qn {

class Connection;

/// The way into a game world and all that is said there. Scripts know it as g_session.
///
/// A request is a message: `session().send(request::JoinChannel{9})`. What the server says first changes the world, then
/// whoever wants hears the message itself: `connect(this, Session::heard<event::Talk>(), [](const event::Talk& talk) ...)`.
class Session : public Object {
  OBJECT(Session)
 public:
  static Session& the();
  Session();
  ~Session() override;

  // Versions, before a login. Data and features follow a change at once.

  int clientVersion() const { return dialect_.version; }
  void setClientVersion(int version);
  int protocolVersion() const { return protocolVersion_; }
  void setProtocolVersion(int version) { protocolVersion_ = version; }
  const Dialect& dialect() const { return dialect_; }
  bool hasFeature(Feature feature) const { return dialect_.has(feature); }
  void setFeature(Feature feature, bool on);

  // Login and logout

  struct Login {
    std::string account, password, worldName, worldHost;
    int worldPort = 0;
    std::string characterName, authenticatorToken, sessionKey;
  };
  void loginWorld(const Login& login);
  void cancelLogin();
  void safeLogout();
  void forceLogout();
  bool isOnline() const { return online_; }
  bool isConnecting() const;
  /// False while the server does not answer.
  bool isConnectionSound() const;
  const std::string& characterName() const { return characterName_; }
  const std::string& worldName() const { return worldName_; }
  LocalPlayer* localPlayer() const { return player_.get(); }
  std::optional<int> ping() const { return ping_; }  // milliseconds

  /// True when sent; nothing happens while offline or in a version that lacks the message.
  template <class Request>
  bool send(const Request& request);

  /// The signal of one kind of server message, the same for every session.
  template <class Event>
  static Signal<"server message", const Event&>& heard() {
    static auto* signal = new Signal<"server message", const Event&>;
    return *signal;
  }

  // Combat and containers

  Creature* attackedCreature() const { return attacked_.get(); }
  Creature* followedCreature() const { return followed_.get(); }
  void attack(Creature* creature);  // none ends it
  void follow(Creature* creature);
  void cancelAttackAndFollow();
  Container* container(int number) const;
  std::vector<Container*> containers() const;
  Item* findInContainers(std::uint16_t itemId, int subType = -1, int tier = 0) const;
  /// Worn first, then in open containers.
  Item* findPlayerItem(std::uint16_t itemId, int subType = -1, int tier = 0) const;

  Signal<"onClientVersionChange", int> clientVersionChanged;
  Signal<"onGameStart"> gameStarted;  // once a session: player, features and connection are there
  Signal<"onGameEnd"> gameEnded;      // once a session, however it ended; the player still answers
  Signal<"onLogout"> loggedOut;       // the player's own logout, before the end
  Signal<"onGameConnectionError", const std::string&, int> connectionFailed;  // description, code
  Signal<"onPing", int> pinged;
  Signal<"onAttackingCreatureChange", Creature*, Creature*> attackChanged;  // new, old
  Signal<"onFollowingCreatureChange", Creature*, Creature*> followChanged;

 private:
  Dialect dialect_;
  int protocolVersion_ = 0;
  bool online_ = false;
  std::string characterName_, worldName_;
  std::optional<int> ping_;
  Ref<LocalPlayer> player_;
  Weak<Creature> attacked_, followed_;
  struct Private;
  std::unique_ptr<Private> p_;
};

inline Session& session() { return Session::the(); }

}  // namespace qn
