#include "engine/base/event_loop.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/clock.h"

namespace qn {
namespace {

void runFor(std::int64_t ms) {
  const std::int64_t end = freshMillis() + ms;
  while (freshMillis() < end) EventLoop::the().turn(end - freshMillis());
}

TEST(EventLoop, RunsByDueTimeAndOrder) {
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
  EXPECT_EQ(order, "0ab?!c");
}

TEST(EventLoop, ACancelledEventNeverRuns) {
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
  std::vector<std::int64_t> late;  // behind the rhythm of 10 ms
  const std::int64_t start = freshMicros();
  Ref<Event> cycle = cycleEvent(nullptr, [&] {
    late.push_back((freshMicros() - start) / 1000 % 10);
    std::this_thread::sleep_for(std::chrono::milliseconds(late.size() == 2 ? 35 : 4));
  }, 10);
  runFor(205);
  cycle->cancel();
  EXPECT_GE(late.size(), 3u);
  EXPECT_LE(late.size(), 18u);  // the turns missed during the long work are run once
  // A busy machine may be late now and then; a rhythm that drifts would be late by more each time.
  EXPECT_LE(*std::min_element(late.end() - 3, late.end()), 3);
}

}  // namespace
}  // namespace qn
