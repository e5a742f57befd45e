#pragma once

#include "engine/game/heard.h"
#include "engine/game/local_player.h"
#include "engine/game/message_cache.h"
#include "engine/game/open_containers.h"
#include "engine/protocol/channel.h"
#include "engine/protocol/messages/vips.h"

namespace qn {

class Connection;
class RsaKey;
class SlotRequests;

// Declared only, so that a changed message rebuilds those who use it and not all who know the session.
namespace request {
struct Attack;
struct CancelAttack;
struct Follow;
struct CancelFollow;
struct CancelAttackAndFollow;
struct SetFightMode;
struct SetChaseMode;
struct SetSafeFight;
struct SetPVPMode;
struct OpenPrivateChannel;
struct QuickLoot;
}  // namespace request
namespace event {
struct AttackingCreatureChange;
struct FollowingCreatureChange;
struct ImbuementItem;
}  // namespace event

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
  std::optional<int> ping() const { return ping_; }  // milliseconds
  /// Between two measurements; 0 for as many as make sense.
  void setPingInterval(int ms);
  /// Sends a ping, and tells when: milliseconds of the clock.
  std::int64_t measurePing();
  /// Whether the server has answered the pings until then. It answers in order, so it has also handled what was sent
  /// before them.
  bool hasAnswered(std::int64_t pinged) const { return pings_.empty() || pings_.front() > pinged; }
  /// Whether places in containers may still change by a move that the server has not answered.
  bool isMovingThings() const;

  // Messages

  /// True when sent; nothing happens while offline, in a version that lacks the message, or too early for a next step.
  template <class Request>
  bool send(const Request& request) {
    if constexpr (requires { mayAsk(request); })
      if (!mayAsk(request)) return false;
    if (!transmit(kindOf<Request>(), &request)) return false;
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

  Creature* attackedCreature() const { return attacked_.get(); }
  Creature* followedCreature() const { return followed_.get(); }
  void attack(Creature* creature);  // none ends it
  void follow(Creature* creature);
  void cancelAttackAndFollow();
  FightMode fightMode() const { return fightMode_; }
  ChaseMode chaseMode() const { return chaseMode_; }
  bool isSafeFight() const { return safeFight_; }
  PvpMode pvpMode() const { return pvpMode_; }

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
  bool mayAsk(const request::Move& move);
  bool mayAsk(const request::MoveToParentContainer& move);
  bool mayAsk(const request::OpenContainer& open);
  bool mayAsk(const request::OpenParentContainer& open);
  bool mayAsk(const request::SeekInContainer& seek);
  bool mayAsk(const request::CloseContainer& close);
  bool mayAsk(const request::Use& use);
  bool mayAsk(const request::UseWith& use);
  bool mayAsk(const request::UseInventoryItemWith& use);
  void asked(const request::Walk& walk);
  void asked(const request::AutoWalk& walk);
  void asked(const request::StopWalk&);
  void asked(const request::Attack& attack);
  void asked(const request::Follow& follow);
  void asked(const request::CancelAttack&);
  void asked(const request::CancelFollow&);
  void asked(const request::CancelAttackAndFollow&);
  void asked(const request::SetFightMode& mode);
  void asked(const request::SetChaseMode& mode);
  void asked(const request::SetSafeFight& mode);
  void asked(const request::SetPVPMode& mode);
  void chase();
  void reachFor(const ThingRef& thing);
  void reachForTarget(const ThingRef& target);
  void asked(const request::OpenContainer& open);
  void asked(const request::OpenParentContainer& open);
  void asked(const request::SeekInContainer& seek);
  void asked(const request::Move& move);
  void asked(const request::MoveToParentContainer& move);
  void expectUse(const Thing* item);
  void asked(const request::EquipItem& equip);
  void asked(const request::QuickLoot&);
  void asked(const request::Use& use);
  void asked(const request::UseInventoryItem& use);
  void asked(const request::UseWith& use);
  void asked(const request::UseInventoryItemWith& use);
  void asked(const request::OpenPrivateChannel& open);
  void asked(const request::RemoveVip& vip);
  void asked(const request::EditVip& edit);
  void asked(const request::SafeLogout&);

  // What the server's messages change here. World, LocalPlayer and the containers take their own.
  void on(const event::LoginSuccess& login);
  void on(const event::GameStart&);
  void on(const event::GameSessionEnd&);
  void on(const event::GameLoginError&);
  void on(const event::GameUpdateNeeded&);
  void on(const event::LoginWait&);
  void on(const event::ExtendedOpcode& message);
  void on(const event::Ping&);
  void on(const event::PingBack&);
  void on(const event::AttackingCreatureChange& change);
  void on(const event::FollowingCreatureChange& change);
  void on(const event::ImbuementItem& item);
  void on(const event::AddVip& vip);
  void on(const event::VipStateChange& change);

  // The server does not say whose death or refusal it tells. Until it has answered the ping that was sent before the
  // latest choice, it means an earlier target.
  bool isAboutEarlierTarget(std::int64_t pinged) const { return !hasAnswered(pinged) && isConnectionSound(); }

  void setAttacked(Creature* creature);
  void setFollowed(Creature* creature);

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
  std::int64_t logoutAsked_ = 0;  // milliseconds of the clock; 0: not
  std::optional<int> ping_;
  int pingInterval_ = 1000;
  Ref<qn::Event> nextPing_;

  std::string characterName_, worldName_;
  Ref<LocalPlayer> player_;
  Ref<Creature> attacked_, followed_;
  FightMode fightMode_ = FightMode::Balanced;
  ChaseMode chaseMode_ = ChaseMode::DontChase;
  bool safeFight_ = true;
  PvpMode pvpMode_ = PvpMode::WhiteDove;
  OpenContainers containers_;
  std::map<std::uint32_t, event::AddVip> vips_;
  MessageCache memory_;
  std::deque<std::int64_t> pings_;  // when those were sent that are not answered yet
  std::int64_t pingedBeforeAttack_ = 0, pingedBeforeFollow_ = 0;
  std::unique_ptr<SlotRequests> slotRequests_;
};

inline Session& session() { return Session::the(); }

}  // namespace qn
