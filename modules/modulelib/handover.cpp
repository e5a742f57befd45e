#include "modules/modulelib/handover.h"

#include <map>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/game/session.h"
#include "modules/gamelib/character_file.h"

namespace qn::modulelib {

namespace {

constexpr int kReturnSeconds = 5 * 60;

/// Grows by the time for which the computer sleeps: the event loop's clock stands still then.
std::int64_t secondsAhead() { return unixTime() - clockMillis() / 1000; }

/// What waits to be taken over. It is made in the first game in which a module asks for something.
class Waiting : public Object {
 public:
  static Waiting& the() {
    const CodeOwnerScope nobody(nullptr);
    static const auto& waiting = *new Ref<Waiting>(make<Waiting>());
    return *waiting;
  }

  Waiting() : character_(characterKey(session().characterName())) {
    connect(this, session().gameStarted, [this] { begin(); });
    connect(this, session().connectionFailed, [this] {
      if (session().isOnline()) awaitReturn();
    });
    connect(this, session().loggedOut, [this] {
      if (session().isDead()) awaitReturn();
    });
  }

  void add(const char* key, std::any state, Outlasts what) {
    if (session().isOnline() || (awaitingReturn_ && what == Outlasts::LostConnection))
      states_.try_emplace(key, std::move(state), what);
  }
  std::any take(const char* key) {
    auto entry = states_.extract(key);
    return entry ? std::move(entry.mapped().first) : std::any();
  }

 private:
  void begin() {
    const std::string before = std::exchange(character_, characterKey(session().characterName()));
    const std::int64_t slept = secondsAhead() - std::exchange(aheadAtStart_, secondsAhead());
    if (!awaitingReturn_ || character_ != before || slept > kReturnSeconds) return giveUp();
    std::exchange(awaitingReturn_, nullptr)->cancel();
    std::erase_if(states_, [](const auto& entry) { return entry.second.second == Outlasts::Reload; });
  }
  void awaitReturn() {
    if (awaitingReturn_) awaitingReturn_->cancel();
    awaitingReturn_ = scheduleEvent(
        this, [this] { giveUp(); }, kReturnSeconds * 1000);
  }
  void giveUp() {
    if (awaitingReturn_) std::exchange(awaitingReturn_, nullptr)->cancel();
    states_.clear();
  }

  std::map<const char*, std::pair<std::any, Outlasts>> states_;
  std::string character_;  // who plays, or played last
  std::int64_t aheadAtStart_ = secondsAhead();
  Ref<Event> awaitingReturn_;  // while he may come back from a lost connection or a death
};

}  // namespace

void leaveForSuccessor(const char* key, std::any state, Outlasts what) {
  Waiting::the().add(key, std::move(state), what);
}

std::any takeFromPredecessor(const char* key) { return Waiting::the().take(key); }

}  // namespace qn::modulelib
