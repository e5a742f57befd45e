#pragma once

#include <deque>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"
#include "modules/game_notifications/banner_contents.h"

namespace qn::game_notifications {

/// Unrolls banners over the map, one after the other. It has widgets and a timer only while one is shown.
class BannerQueue : public Object {
 public:
  void destroy() override;

  /// One that is on show, or waits already, is not shown again.
  void show(BannerContents contents);
  /// Also those that wait.
  void hideImmediate();
  /// Takes the present one off the screen. Those that wait are shown before the next.
  void interrupt() { unload(); }
  /// "idle", "opening", "holding" or "closing".
  const char* state() const { return state_; }

 private:
  void processNext();
  void fill();
  void animateOpen(int frame);
  void animateClose(int frame);
  void showFrame(int frame);
  /// The texts, from this moment on.
  void fadeIn(std::int64_t since);
  void fadeOut(std::int64_t since);
  void setContentOpacity(double opacity);
  /// The next step, unless a script has destroyed the banner by then.
  void after(int ms, std::function<void()> step);
  void unload();

  std::deque<BannerContents> waiting_;
  const char* state_ = "idle";
  BannerContents shown_;  // while there is a step
  Weak<Widget> view_;
  Ref<Event> step_;
};

}  // namespace qn::game_notifications
