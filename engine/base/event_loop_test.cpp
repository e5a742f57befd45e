/*
 * Tests the loop's order, cancelling, repeating and long waits under a held clock, so that a wait
 * can pass by a jump of the clock. Callbacks record what ran or when, runFor turns the loop for a
 * given time, and the record is then compared.
 */
#include "engine/base/event_loop.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/held_clock.h"

namespace qn {
namespace {

// Each turn may sleep only for the time that is left, so a later event does not draw the clock
// past the end.
void runFor(std::int64_t ms) {
  const std::int64_t end = freshMillis() + ms;
  while (freshMillis() < end) EventLoop::the().turn(end - freshMillis());
}

TEST(EventLoop, RunsByDueTimeAndOrder) {
  const HeldClock held;
  std::string order;
  scheduleEvent(nullptr, [&] { order += "c"; }, 20);
  scheduleEvent(nullptr, [&] { order += "b"; }, 0);
  scheduleEvent(nullptr, [&] { order += "never"; }, INT64_MAX);
  addEvent(nullptr, [&] {
    order += "a";
    scheduleEvent(nullptr, [&] { order += "!"; }, 0);  // a later turn, though it is due at once
    addEvent(nullptr, [&] { order += "?"; });
  });
  addEvent(nullptr, [&] { order += "0"; }, true);
  EventLoop::the().turn();
  EXPECT_EQ(order, "0ab");
  runFor(40);
  // The queue runs before the heap, so "?" precedes "!" although it was added after it.
  EXPECT_EQ(order, "0ab?!c");
}

TEST(EventLoop, ACancelledEventNeverRuns) {
  const HeldClock held;
  int runs = 0;
  Ref<Event> second = scheduleEvent(nullptr, [&] { ++runs; }, 0);
  scheduleEvent(nullptr, [&] { second->cancel(); }, -5);
  Ref<Event> cycle;
  cycle = cycleEvent(nullptr, [&] {
    if (++runs == 3) cycle->cancel();
  }, 1);
  Ref<Object> owner = make<Object>();
  scheduleEvent(owner.get(), [&] { runs += 100; }, 5);
  owner->destroy();
  second->cancel();
  runFor(30);
  EXPECT_EQ(runs, 3);
}

TEST(EventLoop, KeepsAPeriodThroughWork) {
  const HeldClock held;
  std::vector<std::int64_t> times;
  const std::int64_t start = freshMillis();
  Ref<Event> cycle = cycleEvent(nullptr, [&] {
    times.push_back(freshMillis() - start);
    // In microseconds: the second run starts at 20 ms and ends at 55, so the next multiple of the
    // period is 60.
    HeldClock::skip(times.size() == 2 ? 35'000 : 4000);  // the work
  }, 10);
  runFor(75);
  cycle->cancel();
  EXPECT_EQ(times, (std::vector<std::int64_t>{10, 20, 60, 70}));  // the turns missed during long work are not made up
}

TEST(EventLoop, AHeldClockJumpsOverADayAndTheWallClockFollows) {
  const std::int64_t began = unixTime();
  std::int64_t firedAt = 0;
  {
    const HeldClock held;
    scheduleEvent(nullptr, [&] { firedAt = unixTime(); }, 86'400'000);
    // One millisecond short of the day the event must still wait.
    runFor(86'400'000 - 1);
    EXPECT_EQ(firedAt, 0);
    runFor(1);
  }
  EXPECT_NEAR(firedAt - began, 86'400, 1);
  EXPECT_GE(unixTime(), firedAt);
}

}  // namespace
}  // namespace qn
