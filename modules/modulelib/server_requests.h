#pragma once

#include "engine/base/clock.h"
#include "engine/game/session.h"

namespace qn {

/// What a window has asked the server and not heard yet. It keeps a slow line from doing what the player did not mean:
///
///     if (requests_.sendOnce(request::BuyOffer{id})) showAsBought();  // a second click buys nothing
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
  /// For what is bought again and again at one price: sends nothing while an answer is awaited.
  template <class Request>
  bool sendInTurn(Request request) {
    return isSettled() && send(std::move(request));
  }
  /// For what costs something: the same, and once for a double click, which a fast answer may come between.
  template <class Request>
  bool sendOnce(Request request) {
    const bool isSecondClick = clockMillis() - lastCost_ < kDoubleClickMs;
    if (isSecondClick || !sendInTurn(std::move(request))) return false;
    lastCost_ = clockMillis();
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
  /// The same for requests that have no certain answer: called at each sign of one, and at each ping.
  void endOnceRead() {
    if (isRead()) unanswered_ = 0;
  }
  void windowClosed() { isClosed_ = true; }

 private:
  static constexpr std::int64_t kPatienceMs = 5000, kDoubleClickMs = 500;

  /// Until the server has read the last request, what has come may have answered something else.
  bool isSettled() const { return !isWaiting() && isRead(); }

  int unanswered_ = 0;
  std::int64_t pinged_ = 0, lastTime_ = 0, lastCost_ = -kDoubleClickMs;
  bool isClosed_ = false;
};

}  // namespace qn
