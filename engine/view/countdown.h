#pragma once

#include "engine/base/event_loop.h"
#include "engine/view/progress_overlay.h"

namespace qn {

/// Counts down over an icon by itself: what is left as a shade that goes away clockwise, and as a time.
///
/// Idle it stands at 100 percent and shows nothing.
class Countdown : public ProgressOverlay {
  OBJECT(Countdown)
 public:
  Countdown();
  int duration() const { return duration_; }  // milliseconds, here and below
  void setDuration(int ms) { duration_ = std::max(ms, 0); }
  /// From the beginning, also while it runs.
  void start();
  /// It stays where it is.
  void stop();
  int elapsed() const;
  bool isRunning() const { return step_ != nullptr; }
  /// Ends a count that runs.
  void setPercent(double percent) override;

  bool isTimeShown() const { return isTimeShown_; }
  void setTimeShown(bool on);
  bool isProgressShown() const { return isProgressShown_; }
  void setProgressShown(bool on);

  Signal<"onCountdownEnd", Countdown&> ended;

 protected:
  void paint(Painter& painter) override;

 private:
  void advance();
  void writeTime(int left);

  int duration_ = 0, elapsed_ = 0;
  std::int64_t start_ = 0;
  Ref<Event> step_;
  bool isTimeShown_ = true, isProgressShown_ = true;
};

}  // namespace qn
