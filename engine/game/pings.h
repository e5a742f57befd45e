#pragma once

#include <deque>
#include <optional>

#include "engine/base/event_loop.h"

namespace qn {

/// How long the server takes to answer, and what it has read by then. It reads and answers in order: each answer is the
/// oldest open ping's, and all that was sent before that one has been read.
class Pings {
 public:
  /// Sends one, and tells when: milliseconds of the clock, for each ping others.
  std::int64_t send();
  bool hasAnswered(std::int64_t pinged) const { return open_.empty() || open_.front() > pinged; }
  /// The same, but true where the server answers no pings: nobody is to wait for it.
  bool hasRead(std::int64_t pinged) const { return !last_ || hasAnswered(pinged); }

  /// Milliseconds that the last answer took. None before the first, and on servers that answer no pings.
  std::optional<int> last() const { return last_; }
  /// Milliseconds since the oldest open one.
  int waited() const;
  /// Between two measurements; 0 for as many as make sense.
  void setInterval(int ms);
  void start() { setInterval(interval_); }
  void end();

  /// An answer has come. False when nothing was asked.
  bool answer();
  /// What was to come may be lost: nobody waits for it any more.
  void giveUp() { open_.clear(); }

 private:
  std::deque<std::int64_t> open_;  // when they were sent
  std::int64_t latest_ = 0;
  std::optional<int> last_;
  int interval_ = 1000;
  Ref<Event> measuring_;
};

}  // namespace qn
