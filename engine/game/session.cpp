/*
 * Leads one session after another from login to end, and answers what state the current one is in.
 * begin() closes and clears the previous session before it counts number_ up; end() goes offline,
 * tells the listeners and then forgets the data. Handlers may start a new session in the middle of
 * this, so end() and fail() compare number_ before they touch anything more. Open pings tell
 * whether a logout is still pending and whether the line is silent.
 */
#include "engine/game/session.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/game/world.h"
#include "engine/protocol/connection.h"

namespace qn {
namespace {

// Milliseconds.
constexpr int kLogoutTime = 5000;    // in which a logout is expected where the server answers no pings
constexpr int kSoundSilence = 4000;  // longer without an answer, the connection counts as bad
constexpr int kLateAnswer = 1000;    // by which an answer may take longer than the last one did

}  // namespace

Session& Session::the() {
  static Ref<Session> session = make<Session>();
  return *session;
}

Session::Session() : dialect_(Dialect::of(0)), dialectBefore_(dialect_) {}

Session::~Session() = default;

void Session::setClientVersion(int version) {
  // Naming the same version again keeps the features switched since.
  if (version == dialect_.version) return;
  dialect_ = dialectBefore_ = Dialect::of(version);
  clientVersionChanged(version);
}

void Session::setFeature(Feature feature, bool on) {
  dialect_.set(feature, on);
  if (connection_) connection_->setDialect(dialect_);
  // Switched while offline, a feature outlasts sessions; switched later, it goes when forget()
  // restores dialectBefore_.
  if (state_ == State::Offline) dialectBefore_ = dialect_;
}

void Session::open(std::function<void(OutputMessage)> send) {
  begin(State::LoggingIn);
  // Set after begin(), whose end() would clear it.
  send_ = std::move(send);
}

void Session::begin(State state) {
  end();
  // Needed besides end(), which returns at once when already offline. It also sets the state to
  // Offline, so the new state comes after it.
  forget();
  ++number_;
  state_ = state;
}

void Session::end() {
  if (state_ == State::Offline) return;
  const bool wasOnline = state_ == State::Online;
  const int number = number_;
  // Offline before any handler runs: a nested end() then returns at once, and requests are no
  // longer sent.
  state_ = State::Offline;
  send_ = nullptr;
  if (connection_) connection_->close();
  connection_ = nullptr;
  if (wasOnline) {
    // Asked before forget() clears the pings and the time of the logout.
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
  combat_ = {};
  containers_.clear();
  slots_ = {};
  vips_.clear();
  memory_ = {};
  isEnding_ = false;
  logoutAsked_ = 0;
  pings_.end();
  dialect_ = dialectBefore_;
  world().begin(nullptr);
}

void Session::cancelLogin() {
  if (!isOnline()) end();
}

void Session::safeLogout() { send(request::SafeLogout()); }

void Session::forceLogout() {
  // Leaves a ping open, by which end() recognizes the player's own logout.
  logoutAsked_ = measurePing();
  end();
}

bool Session::isLoggingOut() const {
  if (logoutAsked_ == 0) return false;
  // Once the ping sent after the request is answered, the server has read the request and the
  // player is still in. Without pings, a logout asked at 10000 counts until 14999.
  return ping() ? !hasAnswered(logoutAsked_) : clockMillis() - logoutAsked_ < kLogoutTime;
}

void Session::fail(const std::string& description, int code) {
  if (state_ == State::Offline) return;
  const int number = number_;
  // A server may just close the line when it lets the player go. One that was silent before has not heard his request.
  const bool wasSilent = ping() && pings_.waited() > *ping() + kLateAnswer;
  // After a last answer of 200 ms, more than 1200 ms of waiting is silence, and the loss is
  // reported even during a logout.
  if (!isOnline() || !isLoggingOut() || wasSilent) connectionFailed(description, code);
  if (number == number_) end();
}

bool Session::transmit(const MessageKind& kind, const void* request) {
  OutputMessage message(dialect_);
  // On false, send() skips the request's local effects.
  if (!send_ || !writeBody(message, kind, request)) return false;
  send_(std::move(message));
  return true;
}

bool Session::isConnectionSound() const {
  return isOnline() && (!ping() || pings_.waited() < kSoundSilence);  // old servers answer no pings
}

std::uint64_t Session::receivedPackets() const { return connection_ ? connection_->receivedMessages() : 0; }
std::uint64_t Session::receivedBytes() const { return connection_ ? connection_->receivedBytes() : 0; }

void Session::on(const event::PingBack&) {
  if (!pings_.answer()) return;
  slots_.goOn();
  if (ping()) pinged(*ping());  // what has waited may have ended the game
}

Thing* Session::find(const ThingRef& reference) const {
  const Position& place = reference.pos;
  if (reference.creatureId) return world().creature(reference.creatureId);
  // Without a valid place, the item's id alone decides.
  if (!place.isValid()) return findPlayerItem(reference.itemId);
  if (place.isInContainer()) {
    const Container* container = this->container(place.container());
    return container ? container->item(place.z) : nullptr;
  }
  // Neither in a container nor on the map, the thing is worn, and y is its slot.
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
