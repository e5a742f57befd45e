/*
 * Measures three costs of the bar: taking in 500 events, filling an open calendar page again, and
 * loading and unloading the module. The labels carry the limits as text and enforce nothing.
 */
#include "modules/client_bottommenu/bottom_menu.h"

#include <benchmark/benchmark.h>

#include "engine/base/clock.h"
#include "modules/testing.h"

namespace qn::client_bottommenu {
namespace {

/// So close to each other that every cell around today is full.
List manyEvents() {
  constexpr int kDay = 86400;
  List events;
  // i / 4 is a whole number, so four events start on each day, from 40 days ago to 84 days ahead.
  // An event touches six days, so a day in the middle has 24, far more than the 4 that a cell
  // shows.
  for (int i = 0; i < 500; ++i)
    events.push_back(Record{{"name", fmt::format("Event {}", i)},
                            {"description", "Something happens in the town."},
                            {"startdate", unixTime() + (i / 4 - 40) * kDay},
                            {"enddate", unixTime() + (i / 4 - 35) * kDay},
                            {"colorlight", "#4f7a2f"},
                            {"colordark", "#34501f"}});
  return events;
}

void calendarOf500Events(benchmark::State& state) {
  ModuleGame game;
  game.load({"client_bottommenu"});
  const Value events = manyEvents();
  for (auto _ : state) {
    loaded<BottomMenu>()->setEventsSchedulerCalender(events);
    passTime(0);
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(calendarOf500Events)->Unit(benchmark::kMillisecond);

void calendarPage(benchmark::State& state) {
  ModuleGame game;
  game.load({"client_bottommenu"});
  loaded<BottomMenu>()->setEventsSchedulerCalender(manyEvents());
  // The events must be set before the click, since the calendar does not open without them. The
  // click also builds the window ahead of the timed loop.
  root().find("calendarButton").click();
  for (auto _ : state) {
    runScript("modules.client_bottommenu.reloadEventsSchedulerCurrentPage()");
    root().updateLayout();
    passTime(0);
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(calendarPage)->Unit(benchmark::kMillisecond);

void bottomBarLoads(benchmark::State& state) {
  ModuleGame game;
  for (auto _ : state) {
    game.load({"client_bottommenu"});
    root().updateLayout();
    ModuleLoader::the().unload("client_bottommenu");
    passTime(0);
  }
  state.SetLabel("limit 3 ms");
}
BENCHMARK(bottomBarLoads)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::client_bottommenu
