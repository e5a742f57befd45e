// The server's messages: first they change the session, the world and the player, then whoever wants hears them.

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/catalog.h"

namespace qn {

/// Dispatches each message to every object that has an on() for it.
class ServerReader {
 public:
  explicit ServerReader(Session& session) : session_(session) {}

  template <class Event>
  void on(const Event& event) {
    const ProfileScope probe(Work::Message, kindOf<Event>().name);
    session_.memory_.keep(event);
    if constexpr (requires { world().on(event); }) world().on(event);
    if constexpr (requires { session_.player_->on(event); })
      if (const Ref<LocalPlayer> player = session_.player_) player->on(event);
    if constexpr (requires { session_.containers_.on(event); }) session_.containers_.on(event);
    if constexpr (requires { session_.combat_.on(event); }) session_.combat_.on(event);
    if constexpr (requires { session_.on(event); }) session_.on(event);
    Session::heard<Event>()({&kindOf<Event>(), &event});
  }

 private:
  Session& session_;
};

void Session::receive(InputMessage& message) {
  CallStack stack;
  ServerReader reader(*this);
  const int number = number_;
  try {
    // A message may end the session and a handler start a new one, for which the remaining messages are not meant.
    while (message.unread() > 0 && number == number_ && state_ != State::Offline) {
      const auto opcode = message.get<std::uint8_t>();
      if (!opcodeArrived(opcode, message) && !channel_.onOpcode(this, opcode, message))
        readEvent(opcode, message, reader);
      if (isEnding_ && number == number_) end();
    }
  } catch (const BrokenMessage& broken) {
    error("The server's message can not be read: {}", broken.what());
    pings_.giveUp();  // it may have held answers
  }
}

void Session::on(const event::LoginSuccess& login) {
  for (const auto& [feature, on] : login.features) setFeature(static_cast<Feature>(feature), on);
  if (player_) return warning("The server names the character twice.");
  player_ = make<LocalPlayer>(login.playerId);
  player_->setName(characterName_);
  world().begin(player_);
}

void Session::on(const event::GameStart&) {
  if (!player_) return warning("The server starts a game without a character.");
  if (isOnline()) return;
  state_ = State::Online;
  pings_.start();
  gameStarted();
  // Queued behind the events that the handlers have deferred.
  addEvent(this, [this, number = number_] {
    if (number == number_) memory_.endLogin();
  });
}

void Session::on(const event::GameSessionEnd&) { isEnding_ = true; }
void Session::on(const event::GameLoginError&) { isEnding_ = true; }
void Session::on(const event::GameUpdateNeeded&) { isEnding_ = true; }
void Session::on(const event::LoginWait&) { isEnding_ = true; }

void Session::on(const event::ExtendedOpcode& message) {
  try {
    channel_.onExtendedOpcode(this, message.extendedOpcode, message.text);
  } catch (const std::exception& failure) {
    error("{}", failure.what());
  }
}

void Session::on(const event::Ping&) { send(request::PingBack()); }

void Session::on(const event::ImbuementItem& item) {
  imbuementsShown(item.itemId, item.slots, toValue(item.activeSlots), toValue(item.imbuements),
                  toValue(item.ownedSources));
}

void Session::on(const event::AddVip& vip) { vips_[vip.id] = vip; }
void Session::on(const event::VipStateChange& change) {
  const auto vip = vips_.find(change.id);
  if (vip == vips_.end()) return debug("The server speaks of friend {}, who is not known.", change.id);
  vip->second.state = change.state;
  vip->second.groups = change.groups;
}

}  // namespace qn
