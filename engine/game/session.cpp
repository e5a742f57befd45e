#include "engine/game/session.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/game/slot_requests.h"
#include "engine/game/world.h"
#include "engine/protocol/connection.h"

namespace qn {
namespace {

// Milliseconds.
constexpr int kLogoutTime = 5000;    // in which a logout is expected where the server answers no pings
constexpr int kSoundSilence = 4000;  // longer without an answer, the connection counts as bad
constexpr int kLateAnswer = 1000;    // by which an answer may take longer than the last one did
constexpr int kLostAnswer = 3000;    // after which an answer may be lost, and another ping is sent
constexpr int kShortestPing = 50;

/// Waits before the ping is measured anew, at this interval.
void pause(int ms, int interval, Ref<Event>& measuring) {
  if (measuring) measuring->cancel();
  measuring = scheduleEvent(
      &session(), [interval] { session().setPingInterval(interval); }, ms);
}

}  // namespace

Session& Session::the() {
  static Ref<Session> session = make<Session>();
  return *session;
}

Session::Session()
    : dialect_(Dialect::of(0)), dialectBefore_(dialect_), slotRequests_(std::make_unique<SlotRequests>()) {}

Session::~Session() = default;

void Session::setClientVersion(int version) {
  if (version == dialect_.version) return;
  dialect_ = dialectBefore_ = Dialect::of(version);
  clientVersionChanged(version);
}

void Session::setFeature(Feature feature, bool on) {
  dialect_.set(feature, on);
  if (connection_) connection_->setDialect(dialect_);
  if (state_ == State::Offline) dialectBefore_ = dialect_;
}

void Session::open(std::function<void(OutputMessage)> send) {
  begin(State::LoggingIn);
  send_ = std::move(send);
}

void Session::begin(State state) {
  end();
  forget();
  ++number_;
  state_ = state;
}

void Session::end() {
  if (state_ == State::Offline) return;
  const bool wasOnline = state_ == State::Online;
  const int number = number_;
  state_ = State::Offline;
  send_ = nullptr;
  if (connection_) connection_->close();
  connection_ = nullptr;
  if (nextPing_) nextPing_->cancel();
  if (wasOnline) {
    if (isLoggingOut()) loggedOut();
    gameEnded();
  }
  // A handler may have started the next session.
  if (number == number_) forget();
}

void Session::forget() {
  state_ = State::Offline;
  characterName_.clear();
  worldName_.clear();
  player_ = nullptr;
  attacked_ = followed_ = nullptr;
  // Every character begins with these at the server too.
  fightMode_ = FightMode::Balanced;
  chaseMode_ = ChaseMode::DontChase;
  safeFight_ = true;
  pvpMode_ = PvpMode::WhiteDove;
  containers_.clear();
  vips_.clear();
  memory_ = {};
  isEnding_ = false;
  logoutAsked_ = 0;
  pings_.clear();
  pingedBeforeAttack_ = pingedBeforeFollow_ = 0;
  *slotRequests_ = {};
  ping_.reset();
  dialect_ = dialectBefore_;
  world().begin(nullptr);
}

void Session::cancelLogin() {
  if (!isOnline()) end();
}

void Session::safeLogout() { send(request::SafeLogout()); }

void Session::forceLogout() {
  logoutAsked_ = clockMillis();
  end();
}

bool Session::isLoggingOut() const { return logoutAsked_ && (ping_ || clockMillis() - logoutAsked_ < kLogoutTime); }

void Session::fail(const std::string& description, int code) {
  if (state_ == State::Offline) return;
  const int number = number_;
  // A server may just close the line when it lets the player go. One that was silent before has not heard his request.
  const bool wasSilent = ping_ && !pings_.empty() && freshMillis() - pings_.front() > *ping_ + kLateAnswer;
  if (!isOnline() || !isLoggingOut() || wasSilent) connectionFailed(description, code);
  if (number == number_) end();
}

bool Session::transmit(const MessageKind& kind, const void* request) {
  OutputMessage message(dialect_);
  if (!send_ || !writeBody(message, kind, request)) return false;
  send_(std::move(message));
  return true;
}

bool Session::isConnectionSound() const {
  const bool answersPings = ping_.has_value();  // old servers do not
  return isOnline() && (!answersPings || pings_.empty() || clockMillis() - pings_.front() < kSoundSilence);
}

std::uint64_t Session::receivedPackets() const { return connection_ ? connection_->receivedMessages() : 0; }
std::uint64_t Session::receivedBytes() const { return connection_ ? connection_->receivedBytes() : 0; }

void Session::setPingInterval(int ms) {
  pingInterval_ = std::max(ms, kShortestPing);
  if (!isOnline()) return;
  const auto measure = [this] {
    if (pings_.empty() || clockMillis() - pings_.back() >= kLostAnswer) measurePing();
    const std::int64_t waited = pings_.empty() ? 0 : clockMillis() - pings_.front();
    if (ping_ && waited > *ping_) pinged(static_cast<int>(waited));
  };
  const CodeOwnerScope ofTheGame(nullptr);  // not of a script, whose end would end it
  if (nextPing_) nextPing_->cancel();
  nextPing_ = cycleEvent(this, measure, pingInterval_);
  measure();
}

std::int64_t Session::measurePing() {
  const std::int64_t now = std::max(freshMillis(), pings_.empty() ? 0 : pings_.back() + 1);  // each its own
  if (!send(request::Ping())) return now;
  pings_.push_back(now);
  return now;
}

void Session::on(const event::PingBack&) {
  if (pings_.empty()) {
    // So they were only late: the line has stood, and goes on.
    if (ping_ >= kLostAnswer) pause(kShortestPing, pingInterval_, nextPing_);
    return;
  }
  ping_ = static_cast<int>(std::max<std::int64_t>(freshMillis() - pings_.front(), 0));
  if (pings_.front() > logoutAsked_) logoutAsked_ = 0;  // the server has heard the request, and does not let him go
  pings_.pop_front();
  // It may answer the last one, and the others be lost. If they are only late, they come before the next ping.
  if (*ping_ >= kLostAnswer && !pings_.empty()) {
    pings_.clear();
    pause(kSoundSilence, pingInterval_, nextPing_);
  }
  slotRequests_->goOn();
  if (ping_) pinged(*ping_);  // what has waited may have ended the game
}

Thing* Session::find(const ThingRef& reference) const {
  const Position& place = reference.pos;
  if (reference.creatureId) return world().creature(reference.creatureId);
  if (!place.isValid()) return findPlayerItem(reference.itemId);
  if (place.isInContainer()) {
    const Container* container = this->container(place.container());
    return container ? container->item(place.z) : nullptr;
  }
  if (!place.isOnMap()) return player_ ? player_->inventoryItem(static_cast<InventorySlot>(place.y)) : nullptr;
  const Tile* tile = world().tile(place);
  return tile && reference.stackPos < tile->things().size() ? tile->things()[reference.stackPos].get() : nullptr;
}

Item* Session::findPlayerItem(std::uint16_t itemId, int subType, int tier) const {
  for (auto slot = InventorySlot::Head; player_ && slot <= InventorySlot::Ammo; slot = InventorySlot(int(slot) + 1))
    if (Item* item = player_->inventoryItem(slot); item && item->isKind(itemId, subType)) return item;
  return findInContainers(itemId, subType, tier);
}

}  // namespace qn
