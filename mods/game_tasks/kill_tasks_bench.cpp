/*
 * Times one server push of 300 tasks, from its arrival to the finished layout of the window.
 */
#include <benchmark/benchmark.h>

#include "engine/system/data.h"
#include "mods/game_tasks/kill_tasks.h"
#include "modules/testing.h"

namespace qn::game_tasks {
namespace {

void pushOfThreeHundredTasks(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_tasks"});
  game.play();
  // The window has to exist before the loop: without it a push only stores the tasks, and no rows
  // would be measured.
  loaded<KillTasks>()->toggleWindow();
  List tasks;
  for (int id = 1; id <= 300; ++id)
    tasks.push_back(Record{{"id", id},
                           {"name", fmt::format("Monster {}", id)},
                           {"looktype", Record{{"type", 21}}},
                           {"kills", 25},
                           {"exp", 1500}});
  // Encoded once, so that the loop does not time it.
  const event::ExtendedOpcode push{215, jsonEncode(Record{{"allTasks", tasks}, {"playerTasks", List()}})};
  for (auto _ : state) {
    game.server(push);
    root().updateLayout();
  }
  state.SetLabel("limit 3 ms");
}
BENCHMARK(pushOfThreeHundredTasks)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_tasks
