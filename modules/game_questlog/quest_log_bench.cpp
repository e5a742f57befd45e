/*
 * Times the open quest log with 500 quests: once for a whole new list from the server and once for
 * a changed search text, both with the layout that follows.
 */
#include <benchmark/benchmark.h>

#include "modules/game_questlog/quest_log.h"
#include "modules/testing.h"

namespace qn::game_questlog {
namespace {

struct ManyQuests : ModuleGame {
  event::QuestLog log;
  ManyQuests() {
    load({"game_questlog"});
    play();
    loaded<QuestLog>()->show();
    // As 37 and 500 share no factor, the names all differ yet come unsorted: ids 1, 2 and 14 give
    // 37, 74 and 18.
    for (std::uint16_t id = 1; id <= 500; ++id)
      log.quests.push_back({id, fmt::format("Quest {}", id * 37 % 500), id % 3 == 0});
    server(log);
  }
};

void questLogLists(benchmark::State& state) {
  ManyQuests game;
  for (auto _ : state) {
    game.server(game.log);
    root().updateLayout();
  }
  state.SetLabel("limit 5 ms");
}
BENCHMARK(questLogLists)->Unit(benchmark::kMillisecond);

void questLogSearchKey(benchmark::State& state) {
  ManyQuests game;
  Widget& search = loaded<QuestLog>()->ui().find("textEditSearchQuest");
  for (auto _ : state) {
    search.setText(search.text() == "t 1" ? "t 12" : "t 1");
    root().updateLayout();
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(questLogSearchKey)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_questlog
