/*
 * Measures the server's delay with a queue of the times at which unanswered pings went out. send()
 * appends to it, answer() takes the oldest, and a repeating event sends a new ping only while the
 * queue is empty.
 */
#include "engine/game/pings.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"

namespace qn {

constexpr int kShortestInterval = 50;  // milliseconds

std::int64_t Pings::send() {
  // Two pings within one millisecond still get different times, such as 1000 and 1001, so
  // hasAnswered() can tell them apart.
  latest_ = std::max(freshMillis(), latest_ + 1);
  if (session().send(request::Ping())) open_.push_back(latest_);
  return latest_;
}

int Pings::waited() const {
  return open_.empty() ? 0 : static_cast<int>(std::max(clockMillis() - open_.front(), std::int64_t{0}));
}

void Pings::setInterval(int ms) {
  interval_ = std::max(ms, kShortestInterval);
  if (!session().isOnline()) return;
  const auto measure = [this] {
    if (open_.empty()) send();
    if (last_ && waited() > *last_) session().pinged(waited());  // the line has become slow, or stands
  };
  const CodeOwnerScope ofTheGame(nullptr);  // not of a script, whose end would end it
  if (measuring_) measuring_->cancel();
  measuring_ = cycleEvent(&session(), measure, interval_);
  measure();
}

void Pings::end() {
  if (measuring_) measuring_->cancel();
  open_.clear();
  last_.reset();
}

bool Pings::answer() {
  if (open_.empty()) return false;
  last_ = static_cast<int>(std::max(freshMillis() - open_.front(), std::int64_t{0}));
  open_.pop_front();
  return true;
}

}  // namespace qn
