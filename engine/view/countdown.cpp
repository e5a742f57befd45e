/*
 * Runs a countdown as a chain of single events: each step sets the shade and the text, works out
 * when either will next look different, and schedules the following step. The pending event
 * doubles as the sign that the count runs. Times are taken from the clock and not added up from
 * the steps, so late events do not make it drift.
 */
#include "engine/view/countdown.h"

#include "engine/base/clock.h"
#include "engine/view/outlined_text.h"

namespace qn {
namespace {

/// Finer steps could not be seen on an icon.
constexpr int kStep = 50, kMostSteps = 100;

}  // namespace

Class& Countdown::type() {
  static Class c = Class::of<Countdown>("UICountdown", ProgressOverlay::type())
                       .property("duration", &Countdown::duration, &Countdown::setDuration)
                       .operation("start", &Countdown::start)
                       .operation("stop", &Countdown::stop)
                       .property("elapsed", &Countdown::elapsed)
                       .operation("isRunning", &Countdown::isRunning)
                       .property("timeShown", &Countdown::isTimeShown, &Countdown::setTimeShown)
                       .property("progressShown", &Countdown::isProgressShown, &Countdown::setProgressShown)
                       .signal(&Countdown::ended);
  return c;
}

// At 100 percent paint() draws no shade, which is the idle state.
Countdown::Countdown() { ProgressOverlay::setPercent(100); }

int Countdown::elapsed() const {
  return isRunning() ? static_cast<int>(std::min<std::int64_t>(clockMillis() - start_, duration_)) : elapsed_;
}

// Stopping first cancels the pending step, so two chains never run side by side. With a duration
// of 0 the count ends within this call, signal included.
void Countdown::start() {
  stop();
  elapsed_ = 0;
  start_ = clockMillis();
  advance();
}

void Countdown::stop() {
  if (!step_) return;
  // Has to come before step_ is dropped, as elapsed() reads the clock only while the count runs.
  elapsed_ = elapsed();
  step_->cancel();
  step_ = nullptr;
}

void Countdown::setPercent(double percent) {
  stop();
  if (percent >= 100) setText("", true);
  ProgressOverlay::setPercent(percent);
}

// Uses the base class's setPercent for its steps, because the one here would stop the count.
void Countdown::advance() {
  const int gone = static_cast<int>(std::min<std::int64_t>(clockMillis() - start_, duration_)), left = duration_ - gone;
  if (left <= 0) {
    elapsed_ = duration_;
    // Cleared before the signal, so a listener finds the count at rest and may start it again.
    step_ = nullptr;
    setPercent(100);
    ended(*this);
    return;
  }
  ProgressOverlay::setPercent(100.0 * gone / duration_);
  writeTime(left);
  // A duration of 30,000 gives steps of 300 ms, one of 2,000 the least step of 50. Never longer
  // than what is left, so the end is met on time.
  int wait = std::min(std::max(duration_ / kMostSteps, kStep), left);
  if (isTimeShown_) {
    const int unit = left > 60'000 ? 60'000 : left > 10'000 ? 1000 : 100;  // in which the time is written
    // Wakes when the written time changes: with 12,300 left it shows 13 and waits 300 ms, until
    // 12,000 shows 12.
    wait = std::min(wait, (left - 1) % unit + 1);
  }
  step_ = scheduleEvent(
      this, [this] { advance(); }, wait);
}

void Countdown::writeTime(int left) {
  if (!isTimeShown_) return setText("", true);
  // Rounded up, so a running count never shows 0.0: 50 ms give 0.1. At 9,950 the tenths come to
  // 100 and 10 is written; at 9,900 it is 9.9.
  const int tenths = (left + 99) / 100, seconds = (left + 999) / 1000;
  setText(seconds >= 60   ? std::to_string(seconds / 60) + "m"
          : tenths >= 100 ? std::to_string(seconds)
                          : std::to_string(tenths / 10) + "." + std::to_string(tenths % 10),
          true);
}

// Switched on during a count, the time appears with the next step.
void Countdown::setTimeShown(bool on) {
  isTimeShown_ = on;
  if (!on) setText("", true);
}

void Countdown::setProgressShown(bool on) {
  if (isProgressShown_ == on) return;
  isProgressShown_ = on;
  repaint();
}

void Countdown::paint(Painter& painter) {
  if (isProgressShown_ && percent() < 100 && !paddingRect().isEmpty())
    paintShare(painter, percent() / 100, 1, looks().background);
  if (!text().empty()) outlinedText(painter, textLayout(), textPosition(), looks().color);
}

}  // namespace qn
