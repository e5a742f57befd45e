#pragma once

#include "engine/base/clock.h"
#include "engine/game/session.h"

namespace qn {

/// What a window has asked the server and not heard yet. An answer that comes after it was closed must not open it:
///
///     void onOffers(const event::Offers& offers) {
///       if (!requests_.answered()) return;  // he has closed the window since he asked
///       show(offers);
///
/// An answer that does not come within some seconds is no longer waited for, unless the line itself has stopped.
class ServerRequests {
 public:
  template <class Request>
  bool send(Request request) {
    if (!session().send(std::move(request))) return false;
    unanswered_ = isWaiting() ? unanswered_ + 1 : 1;
    lastTime_ = clockMillis();
    pinged_ = session().measurePing();
    isClosed_ = false;
    return true;
  }
  bool isWaiting() const { return unanswered_ > 0 && (clockMillis() - lastTime_ < kPatienceMs || !isRead()); }
  /// Whether the server has dealt with the last one, also when it has not answered. True where it answers no pings.
  bool isRead() const { return !session().ping() || session().hasAnswered(pinged_); }

  /// An answer has come, or a message that may be one. False: it was asked for before the window closed, and must not
  /// open it again.
  bool answered() {
    const bool isWanted = !isClosed_ || isSettled();
    if (unanswered_ > 0) --unanswered_;
    if (isWanted) isClosed_ = false;
    return isWanted;
  }
  void windowClosed() { isClosed_ = true; }

 private:
  static constexpr std::int64_t kPatienceMs = 5000;

  /// Until the server has read the last request, what has come may have answered something else.
  bool isSettled() const { return !isWaiting() && isRead(); }

  int unanswered_ = 0;
  std::int64_t pinged_ = 0, lastTime_ = 0;
  bool isClosed_ = false;
};

}  // namespace qn
