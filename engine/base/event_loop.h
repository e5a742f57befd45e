#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <source_location>
#include <vector>

#include "engine/base/class.h"

namespace boost::asio {
class io_context;
}

namespace qn {

/// A call that waits in the event loop.
class Event : public Object {
  OBJECT(Event)
 public:
  /// It never runs (again), also when it is due in this very turn. Harmless at any time.
  void cancel();
  /// Whether a one-time event has run.
  bool isExecuted() const { return executed_; }

 private:
  friend class EventLoop;
  Event(Object* owner, std::function<void()> callback, std::source_location place);

  std::function<void()> callback_;
  Weak<Object> owner_, code_;
  std::source_location place_;
  std::int64_t due_ = 0, period_ = 0;  // microseconds
  std::uint64_t order_ = 0;
  bool executed_ = false;
};

/// The one thread on which everything runs: events, sockets and whatever the window asks to be called for.
class EventLoop {
 public:
  static EventLoop& the();

  /// Runs until stop is called.
  void run();
  void stop() { stopped_ = true; }
  /// One turn: what is due now. Sleeps before it until something is due, but no longer than this.
  void turn(std::int64_t longestSleepMs = 0);

  Ref<Event> schedule(Object* owner, std::function<void()> callback, std::int64_t ms, std::int64_t periodMs,
                      std::source_location place);
  Ref<Event> next(Object* owner, std::function<void()> callback, bool front, std::source_location place);

  /// Sockets and their timers.
  boost::asio::io_context& sockets();
  /// Called at the end of every turn; gives the milliseconds until it wants to be called again, or -1.
  void setFrame(std::function<std::int64_t()> frame) { frame_ = std::move(frame); }

 private:
  EventLoop();
  void runEvent(Event& event);
  void runDue();
  std::int64_t untilNextDue() const;

  struct Later {
    bool operator()(const Ref<Event>& a, const Ref<Event>& b) const;
  };
  std::deque<Ref<Event>> immediate_;
  std::vector<Ref<Event>> waiting_;  // a heap by due time and order
  std::uint64_t order_ = 0;
  std::function<std::int64_t()> frame_;
  bool stopped_ = false;
  struct Sockets;
  Sockets* sockets_;
};

// An event ends with its owner, and with the module or script set whose code made it.

/// Runs once, this many milliseconds from now.
Ref<Event> scheduleEvent(Object* owner, std::function<void()> callback, std::int64_t ms,
                         std::source_location place = std::source_location::current());
/// Runs in the next turn: after every handler of the present event, and ahead of those waiting with `front`.
Ref<Event> addEvent(Object* owner, std::function<void()> callback, bool front = false,
                    std::source_location place = std::source_location::current());
/// Runs again and again until it is cancelled.
Ref<Event> cycleEvent(Object* owner, std::function<void()> callback, std::int64_t ms,
                      std::source_location place = std::source_location::current());

}  // namespace qn
