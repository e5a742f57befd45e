/*
 * Runs callbacks on one thread, from a queue for the next turn and a heap ordered by due time. A
 * turn sleeps until an event is due or a socket has work, polls the sockets, then runs the queue
 * and after it the due part of the heap. Both go through runEvent, which drops an event whose
 * owner or code is gone and logs the exceptions of a callback. Between turns, run asks the frame
 * callback how long the next sleep may be.
 */
#include "engine/base/event_loop.h"

#include <algorithm>
#include <boost/asio/io_context.hpp>
#include <chrono>

#include "engine/base/census.h"
#include "engine/base/clock.h"
#include "engine/base/held_clock.h"
#include "engine/base/log.h"
#include "engine/base/statistics.h"

namespace qn {

namespace {

/// Scripts and servers may name any time; a year is as good as never.
std::int64_t microsOf(std::int64_t ms) { return std::clamp<std::int64_t>(ms, 0, 365 * 86'400'000LL) * 1000; }

/// Sleeps until a socket is ready or the timeout passes, and runs the socket's handlers.
void sleepUntilArrival(boost::asio::io_context& sockets, std::int64_t micros) {
  // With the clock held and no outside work awaited there is no real wait: ready handlers run, and
  // if there were none, the clock skips the whole timeout.
  if (HeldClock::isHeld() && !OutsideWork::isAwaited()) {
    if (sockets.poll() == 0) HeldClock::skip(micros);
    return;
  }
  const bool hasArrived = sockets.run_one_for(std::chrono::microseconds(micros)) > 0;
  if (HeldClock::isHeld() && !hasArrived) HeldClock::skip(micros);
}

}  // namespace

struct EventLoop::Sockets {
  boost::asio::io_context context;
  // Keeps the context from stopping while it has no work.
  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work{context.get_executor()};
};

Class& Event::type() {
  static Class c = Class::of<Event>("Event", Object::type())
                       .operation("cancel", &Event::cancel)
                       .operation("isExecuted", &Event::isExecuted);
  return c;
}

Event::Event(Object* owner, std::function<void()> callback, std::source_location place)
    : callback_(std::move(callback)), owner_(owner), code_(CodeOwnerScope::code()), place_(place) {
  Census::note(this, place);
  if (owner && owner->isDestroyed()) cancel();  // its owner is gone already
}

// The event stays in its queue or heap. Without a callback runEvent passes over it, and runDue
// does not put it back.
void Event::cancel() {
  Census::forget(this);
  callback_ = nullptr;
  period_ = 0;
}

bool EventLoop::Later::operator()(const Ref<Event>& a, const Ref<Event>& b) const {
  // Reversed, because the heap functions keep the largest element in front: here that is the
  // earliest due and, among equals, the lowest order.
  return a->due_ != b->due_ ? a->due_ > b->due_ : a->order_ > b->order_;
}

EventLoop::EventLoop() : sockets_(new Sockets) {}

EventLoop& EventLoop::the() {
  static auto* loop = new EventLoop;
  return *loop;
}

boost::asio::io_context& EventLoop::sockets() { return sockets_->context; }

Ref<Event> EventLoop::schedule(Object* owner, std::function<void()> callback, std::int64_t ms, std::int64_t periodMs,
                               std::source_location place) {
  Ref<Event> event = new Event(owner, std::move(callback), place);
  event->due_ = freshMicros() + microsOf(ms);
  event->period_ = microsOf(periodMs);
  event->order_ = ++order_;
  waiting_.push_back(event);
  std::ranges::push_heap(waiting_, Later());
  return event;
}

Ref<Event> EventLoop::next(Object* owner, std::function<void()> callback, bool front, std::source_location place) {
  Ref<Event> event = new Event(owner, std::move(callback), place);
  // Of two events added with front, the later one runs first.
  front ? immediate_.push_front(event) : immediate_.push_back(event);
  return event;
}

void EventLoop::runEvent(Event& event) {
  if ((!event.owner_ && event.owner_.wasSet()) || (!event.code_ && event.code_.wasSet())) event.cancel();
  if (!event.callback_) return;
  CallStack stack;
  CodeOwnerScope code(event.code_.get());
  // A repeating event keeps its callback; a copy is called, since the callback may cancel its own event.
  auto callback = event.period_ ? event.callback_ : std::exchange(event.callback_, nullptr);
  event.executed_ = event.period_ == 0;
  if (event.executed_) Census::forget(&event);
  const std::int64_t start = realMicros();
  try {
    const ProfileScope probe(Work::Timer, event.place_.file_name(), event.place_.line());
    callback();
  } catch (const std::exception& failure) {
    error("{}:{}: {}", event.place_.file_name(), event.place_.line(), failure.what());
  }
  if (const std::int64_t took = realMicros() - start; took > 100'000)
    debug("{}:{} took {} ms", event.place_.file_name(), event.place_.line(), took / 1000);
}

void EventLoop::runDue() {
  // What the callbacks schedule now belongs to a later turn.
  const std::int64_t now = freshMicros();
  // Events made by the callbacks get a higher order than this, so one scheduled with 0 ms waits
  // even if the clock has not moved.
  const std::uint64_t last = order_;
  std::deque<Ref<Event>> immediate;
  immediate.swap(immediate_);
  for (const Ref<Event>& event : immediate) runEvent(*event);

  while (!waiting_.empty() && waiting_.front()->due_ <= now && waiting_.front()->order_ <= last) {
    std::ranges::pop_heap(waiting_, Later());
    // Taken out before it runs, since the callback may push onto the heap and move its elements.
    Ref<Event> event = std::move(waiting_.back());
    waiting_.pop_back();
    runEvent(*event);
    if (!event->period_ || !event->callback_) continue;
    // Keep the original phase; periods missed during long work result in a single run.
    const std::int64_t behind = std::max<std::int64_t>(freshMicros() - event->due_, 0);
    // Due at 100 ms with a period of 10 and done at 125, it is 25 behind: 25 / 10 + 1 = 3 periods
    // are added, which gives 130. The check above keeps the divisor from being 0.
    event->due_ += (behind / event->period_ + 1) * event->period_;
    event->order_ = ++order_;
    waiting_.push_back(event);
    std::ranges::push_heap(waiting_, Later());
  }
}

std::int64_t EventLoop::untilNextDue() const {
  if (!immediate_.empty()) return 0;
  if (waiting_.empty()) return std::int64_t{3600} * 1000 * 1000;
  return std::max<std::int64_t>(waiting_.front()->due_ - freshMicros(), 0);
}

void EventLoop::turn(std::int64_t longestSleepMs) {
  auto& context = sockets_->context;
  // With the default limit of 0 the turn does not sleep at all.
  const std::int64_t sleep = std::min(untilNextDue(), longestSleepMs * 1000);
  CallStack stack;
  const std::int64_t before = freshMicros();
  if (sleep > 0) {
    releaseClock();
    sleepUntilArrival(context, sleep);
  }
  Statistics::countTurn(freshMicros() - before);
  advanceClock();
  {
    const ProfileScope probe(Work::Loop, "network and input");
    context.poll();
  }
  const ProfileScope probe(Work::Loop, "timers");
  runDue();
}

void EventLoop::run() {
  // A stop made before run is forgotten here. One made during a turn lets that turn and its frame
  // call finish.
  stopped_ = false;
  std::int64_t untilFrame = 0;
  while (!stopped_) {
    turn(untilFrame < 0 ? 60'000 : untilFrame);
    const ProfileScope probe(Work::Loop, "frame");
    untilFrame = frame_ ? frame_() : -1;
  }
}

Ref<Event> scheduleEvent(Object* owner, std::function<void()> callback, std::int64_t ms, std::source_location place) {
  return EventLoop::the().schedule(owner, std::move(callback), ms, 0, place);
}

Ref<Event> addEvent(Object* owner, std::function<void()> callback, bool front, std::source_location place) {
  return EventLoop::the().next(owner, std::move(callback), front, place);
}

Ref<Event> cycleEvent(Object* owner, std::function<void()> callback, std::int64_t ms, std::source_location place) {
  // A period of 0 marks a one-time event, so a cycle of 0 ms or less repeats after 1 ms.
  return EventLoop::the().schedule(owner, std::move(callback), ms, std::max<std::int64_t>(ms, 1), place);
}

}  // namespace qn
