/*
 * Holds one payment open until the double click time has run out and the server has answered,
 * whichever is later. The timer, each ping and the game's end all lead to settle(), which closes
 * it.
 */
#include "modules/modulelib/payments.h"

namespace qn {

namespace {
constexpr int kDoubleClickMs = 500;
}  // namespace

Payments& payments() {
  static auto* payments = new Payments;
  return *payments;
}

Payments::Payments() {
  const CodeOwnerScope nobody(nullptr);  // shared by all modules, so not owned by the first caller
  connect(nullptr, session().pinged, [this] { settle(); });
  connect(nullptr, session().gameEnded, [this] {
    pinged_ = 0;
    // settle() does nothing while least_ is set, so the timer has to go first.
    if (least_) std::exchange(least_, nullptr)->cancel();
    settle();
  });
}

void Payments::open() {
  const CodeOwnerScope nobody(nullptr);
  pinged_ = session().measurePing();
  isOpen_ = true;
  least_ = scheduleEvent(
      nullptr,
      [this] {
        least_ = nullptr;
        settle();
      },
      kDoubleClickMs);
  changed();
}

void Payments::settle() {
  if (!isOpen_ || least_ || !isAnswered()) return;
  isOpen_ = false;
  changed();
}

}  // namespace qn
