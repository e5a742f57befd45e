#pragma once

#include "engine/game/combat.h"
#include "engine/game/heard.h"
#include "engine/game/local_player.h"
#include "engine/game/message_cache.h"
#include "engine/game/open_containers.h"
#include "engine/game/pings.h"
#include "engine/game/slot_requests.h"
#include "engine/protocol/channel.h"
#include "engine/protocol/messages/vips.h"

namespace qn {

class Connection;
class RsaKey;

namespace request {
struct OpenPrivateChannel;
}
namespace event {
struct ImbuementItem;
}

/// Logging in to a game world, and all messages exchanged with it. Scripts know it as g_session.
///
/// A request is a message. What the server says first changes the world, then whoever wants hears the message itself:
///
///     session().send(request::JoinChannel{9});
///     connect(this, Session::heard<event::Talk>(), [this](const event::Talk& talk) { show(talk.text); });
class Session : public Object {
  OBJECT(Session)
 public:
  static Session& the();
  Session();
  ~Session() override;

  // Versions, before a login. A change begins with the features that the version has; data follow at once.

  int clientVersion() const { return dialect_.version; }
  void setClientVersion(int version);
  int protocolVersion() const { return protocolVersion_; }
  void setProtocolVersion(int version) { protocolVersion_ = version; }
  const Dialect& dialect() const { return dialect_; }
  bool hasFeature(Feature feature) const { return dialect_.has(feature); }
  /// One that is set during a game lasts until its end.
  void setFeature(Feature feature, bool on);

  // Login and logout

  struct Login {
    std::string account, password, worldName, worldHost;
    int worldPort = 0;
    std::string characterName, authenticatorToken, sessionKey;
  };
  /// The public key of the servers that are asked next.
  void setServerKey(const RsaKey& key);
  /// Which system the client says it runs on; -1 for the true one.
  void setCustomSystemId(int id) { customSystemId_ = id; }
  std::uint16_t systemId() const;
  /// Answered by gameStarted, connectionFailed, or one of the messages GameLoginError, LoginWait and GameUpdateNeeded.
  void loginWorld(const Login& login);
  void cancelLogin();
  /// Asks the server, which may refuse.
  void safeLogout();
  /// Leaves at once; the character stays in the world.
  void forceLogout();
  /// Asks, unless nobody would answer.
  void logout() { isConnectionSound() ? safeLogout() : forceLogout(); }
  /// The player has asked, and may hear at any moment that he is out.
  bool isLoggingOut() const;
  /// None outside a game.
  Connection* connection() const;
  /// What modules and a server's scripts say to each other beside the game.
  Channel& channel() { return channel_; }
  bool isOnline() const { return state_ == State::Online; }
  bool isConnecting() const { return state_ == State::Connecting; }
  bool isDead() const { return player_ && player_->isDead(); }
  /// False while the server does not answer.
  bool isConnectionSound() const;
  const std::string& characterName() const { return characterName_; }
  const std::string& worldName() const { return worldName_; }
  LocalPlayer* localPlayer() const { return player_.get(); }
  /// What has come since the login: messages, and their bytes.
  std::uint64_t receivedPackets() const;
  std::uint64_t receivedBytes() const;

  // Pings

  std::optional<int> ping() const { return pings_.last(); }  // milliseconds
  /// Between two measurements; 0 for as many as make sense.
  void setPingInterval(int ms) { pings_.setInterval(ms); }
  /// Sends a ping, and tells when: milliseconds of the clock.
  std::int64_t measurePing() { return pings_.send(); }
  /// Whether the server has answered the pings until then. It answers in order, so it has also handled what was sent
  /// before them.
  bool hasAnswered(std::int64_t pinged) const { return pings_.hasAnswered(pinged); }
  /// The same, but true where the server answers no pings: nobody is to wait for it.
  bool hasRead(std::int64_t pinged) const { return pings_.hasRead(pinged); }

  // Messages

  /// True when sent; nothing happens while offline, in a version that lacks the message, or too early for a next step.
  template <class Request>
  bool send(const Request& request) {
    if constexpr (requires { mayAsk(request); })
      if (!mayAsk(request)) return false;
    if constexpr (requires { slots_.mayAsk(request); })
      if (!slots_.mayAsk(request)) return false;
    if (!transmit(kindOf<Request>(), &request)) return false;
    if constexpr (boost::mp11::mp_contains<SlotRequests::Changes, Request>::value) slots_.noteChange();
    if constexpr (requires { combat_.asked(request); }) combat_.asked(request);
    if constexpr (requires { player_->asked(request); })
      if (player_) player_->asked(request);
    if constexpr (requires { asked(request); }) asked(request);
    return true;
  }

  /// The signal of one kind of server message, the same for every session.
  template <class Event>
  static Heard<Event>& heard() {
    static auto* signal = new Heard<Event>;
    return *signal;
  }
  /// The last message of this kind in this session; none when none has come.
  template <class Event>
  const Event* latest() const {
    return static_cast<const Event*>(memory_.latest(kindOf<Event>()));
  }
  /// Runs the function, then replays the login's messages, in their order, to the handlers that it has connected. The
  /// login's messages are kept until the turn after the game's start.
  void catchUp(const std::function<void()>& connecting) { memory_.catchUp(connecting); }
  /// Whether a handler that is connected now will get the login's messages.
  bool isCatchingUp() const { return memory_.isCatchingUp(); }

  // Combat

  Creature* attackedCreature() const { return combat_.attacked(); }
  Creature* followedCreature() const { return combat_.followed(); }
  void attack(Creature* creature) { combat_.attack(creature); }  // none ends it
  void follow(Creature* creature) { combat_.follow(creature); }
  /// Also the way on which the server leads him.
  void cancelAttackAndFollow();
  FightMode fightMode() const { return combat_.fightMode; }
  ChaseMode chaseMode() const { return combat_.chaseMode; }
  bool isSafeFight() const { return combat_.isSafe; }
  PvpMode pvpMode() const { return combat_.pvpMode; }

  // Containers

  Container* container(int number) const { return containers_.find(number); }
  std::vector<Container*> containers() const { return containers_.all(); }  // by their numbers
  Item* findInContainers(std::uint16_t itemId, int subType = -1, int tier = 0) const {
    return containers_.findItem(itemId, subType, tier);
  }
  /// Worn first, then in open containers; the tier counts only there.
  Item* findPlayerItem(std::uint16_t itemId, int subType = -1, int tier = 0) const;
  /// What a request names, or none.
  Thing* find(const ThingRef& reference) const;
  /// Whether a request that names this thing still means it. Of one that has gone, another may have the place.
  bool isInPlace(const Thing& thing) const { return !thing.position().isValid() || find(thing.reference()) == &thing; }
  /// Whether places in containers may still change by what the server has not read.
  bool isMovingThings() const { return slots_.isChanging(); }

  bool isStashAvailable() const { return player_ && player_->values().stashAvailable; }
  /// Whether the player can say who may see where he is.
  bool offersLocateOptions() const { return clientVersion() > 1100; }

  /// The friends list, by the players' numbers.
  const std::map<std::uint32_t, event::AddVip>& vips() const { return vips_; }

  Signal<"onClientVersionChange", int> clientVersionChanged;
  Signal<"onGameStart"> gameStarted;  // once a session: player, features and connection are there
  Signal<"onGameEnd"> gameEnded;      // once a session, however it ended; the player still answers
  Signal<"onLogout"> loggedOut;       // the player's own logout, before the end
  Signal<"onGameConnectionError", const std::string&, int> connectionFailed;  // description, code
  Signal<"onPing", int> pinged;
  Signal<"onAttackingCreatureChange", Creature*, Creature*> attackChanged;  // new, old
  Signal<"onFollowingCreatureChange", Creature*, Creature*> followChanged;
  Signal<"onFightModeChange"> fightModeChanged;
  Signal<"onChaseModeChange"> chaseModeChanged;
  Signal<"onSafeFightChange"> safeFightChanged;
  Signal<"onPVPModeChange"> pvpModeChanged;
  Signal<"onAskPrivateChat", const std::string&> privateChatAsked;  // with whom
  Signal<"onWalk"> walkAsked;
  Signal<"onAutoWalk"> autoWalkAsked;
  Signal<"onUse", const Position&, int, int, int> used;             // item id, stack position, sub-type
  Signal<"onUseWith", const Position&, int, Thing*, int> usedWith;  // item id, target, sub-type
  /// Whoever has asked to open it: the player, the bot, another script.
  Signal<"onContainerAsk", const ThingRef&> containerAsked;
  Signal<"onResourcesBalanceChange", std::uint64_t, std::uint64_t, ResourceType> balanceChanged;  // new, old

  /// An item at the shrine under the name by which script sets know it: item id, slots, active ones, what can be put
  /// in, what it needs.
  Signal<"onImbuementWindow", int, int, const Value&, const Value&, const Value&> imbuementsShown;

  // The transport is exchangeable, so that a game can also be played without a network.

  /// Begins a session whose messages leave through `send`.
  void open(std::function<void(OutputMessage)> send);
  /// Reads every part of a message that came.
  void receive(InputMessage& message);
  /// Reports that the connection was lost.
  void fail(const std::string& description, int code);
  /// Sees each opcode before the session does; true when it has read the body.
  Signal<"onOpcode", int, InputMessage&> opcodeArrived;

 private:
  enum class State { Offline, Connecting, LoggingIn, Online };
  friend class ServerReader;

  void begin(State state);
  void enterWorld(const Login& login);
  void end();
  void forget();
  bool transmit(const MessageKind& kind, const void* request);

  // The local effects of this client's own requests, and checks that drop needless ones.
  bool mayAsk(const request::Walk& walk) const;
  bool mayAsk(const request::Turn& turn) const;
  void asked(const request::Walk&) { walkAsked(); }
  void asked(const request::AutoWalk&) { autoWalkAsked(); }
  void asked(const request::OpenContainer& open) { containerAsked(open.item); }
  void asked(const request::Move& move);
  void asked(const request::MoveToParentContainer& move);
  void noteMove(const ThingRef& moved);
  void asked(const request::Use& use);
  void asked(const request::UseInventoryItem& use);
  void asked(const request::UseWith& use);
  void asked(const request::UseInventoryItemWith& use);
  void asked(const request::OpenPrivateChannel& open);
  void asked(const request::RemoveVip& vip);
  void asked(const request::EditVip& edit);
  void asked(const request::SafeLogout&) { logoutAsked_ = measurePing(); }

  // What the server's messages change here. World, LocalPlayer, Combat and the containers take their own.
  void on(const event::LoginSuccess& login);
  void on(const event::GameStart&);
  void on(const event::GameSessionEnd&);
  void on(const event::GameLoginError&);
  void on(const event::GameUpdateNeeded&);
  void on(const event::LoginWait&);
  void on(const event::ExtendedOpcode& message);
  void on(const event::Ping&);
  void on(const event::PingBack&);
  void on(const event::ImbuementItem& item);
  void on(const event::AddVip& vip);
  void on(const event::VipStateChange& change);

  Channel channel_;
  Dialect dialect_;
  Dialect dialectBefore_;  // without what was switched during the game
  int protocolVersion_ = 0;

  State state_ = State::Offline;
  int number_ = 0;         // of the session
  bool isEnding_ = false;  // the session ends once the current message is handled
  std::function<void(OutputMessage)> send_;
  Ref<Connection> connection_;
  std::unique_ptr<RsaKey> serverKey_;
  int customSystemId_ = -1;
  std::int64_t logoutAsked_ = 0;  // the ping after it; 0: not

  std::string characterName_, worldName_;
  Ref<LocalPlayer> player_;
  Pings pings_;
  Combat combat_;
  OpenContainers containers_;
  SlotRequests slots_;
  std::map<std::uint32_t, event::AddVip> vips_;
  MessageCache memory_;
};

inline Session& session() { return Session::the(); }

}  // namespace qn
