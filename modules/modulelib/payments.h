#pragma once

#include "engine/base/event_loop.h"
#include "engine/game/session.h"

namespace qn {

/// What the player pays for, in whatever window. While an answer is open nothing else is paid for, and every button
/// that costs something is grey:
///
///     connect(&window, payments().changed, [this] { showButton(); });
///     button.setEnabled(canAfford() && !payments().isOpen());
///
///     payments().send(request::BuyOffer{id});
class Payments {
 public:
  bool isOpen() const { return isOpen_; }
  /// Whether the server has dealt with the last one. Its answers have come, too.
  bool isAnswered() const { return !session().ping() || session().hasAnswered(pinged_); }

  /// False: nothing was sent, because another payment is still open or no game is on. A payment stays open for as long
  /// as a double click lasts, so that the second press buys nothing.
  template <class Request>
  bool send(Request request) {
    if (isOpen_ || !session().send(std::move(request))) return false;
    open();
    return true;
  }
  /// For a payment that was sent without send().
  void open();

  Signal<"onPaymentsChange"> changed;  // isOpen()

 private:
  friend Payments& payments();

  Payments();
  void settle();

  bool isOpen_ = false;
  std::int64_t pinged_ = 0;
  Ref<Event> least_;  // runs for as long as a double click lasts
};

Payments& payments();

}  // namespace qn
