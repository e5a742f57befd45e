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
/// An answer that does not come within some seconds is no longer waited for.
class ServerRequests {
 public:
  template <class Request>
  bool send(Request request) {
    if (!session().send(std::move(request))) return false;
    unanswered_ = isWaiting() ? unanswered_ + 1 : 1;
    lastTime_ = clockMillis();
    isClosed_ = false;
    return true;
  }
  /// For what costs something: sends nothing while an answer is awaited, and once for a double click.
  template <class Request>
  bool sendOnce(Request request) {
    const bool isSecondClick = clockMillis() - lastTime_ < kDoubleClickMs;
    return !isWaiting() && !isSecondClick && send(std::move(request));
  }
  bool isWaiting() const { return unanswered_ > 0 && clockMillis() - lastTime_ < kPatienceMs; }

  /// An answer has come, or a message that may be one. False: it was asked for before the window closed, and must not
  /// open it again.
  bool answered() {
    const bool isWanted = !isClosed_ || !isWaiting();
    if (unanswered_ > 0) --unanswered_;
    if (isWanted) isClosed_ = false;
    return isWanted;
  }
  void windowClosed() { isClosed_ = true; }

 private:
  static constexpr std::int64_t kPatienceMs = 5000, kDoubleClickMs = 500;

  int unanswered_ = 0;
  std::int64_t lastTime_ = -kDoubleClickMs;
  bool isClosed_ = false;
};

}  // namespace qn
