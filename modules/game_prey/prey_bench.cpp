/*
 * Times two things with a thousand races in the prey dialog: the server message that brings the
 * whole list, and a change of the search text. Both include the layout that follows.
 */
#include <benchmark/benchmark.h>

#include <numeric>

#include "modules/game_prey/prey.h"
#include "modules/testing.h"

namespace qn::game_prey {
namespace {

struct FullList : ModuleGame {
  event::PreyListSelection all{0, std::vector<std::uint16_t>(1000)};
  FullList() {
    load({"game_prey"});
    play(1525);
    loaded<Prey>()->show();
    // The ids run from 1 to 1000.
    std::iota(all.raceIds.begin(), all.raceIds.end(), 1);
    server(all);
  }
};

void preyShowsThousandRaces(benchmark::State& state) {
  FullList game;
  for (auto _ : state) {
    game.server(game.all);
    root().updateLayout();
  }
  state.SetLabel("limit 10 ms");
}
BENCHMARK(preyShowsThousandRaces)->Unit(benchmark::kMillisecond);

void preySearchKey(benchmark::State& state) {
  FullList game;
  Widget& search = loaded<Prey>()->ui().find("searchEdit");
  for (auto _ : state) {
    // Alternates, so that each round sets a text that differs from the last.
    search.setText(search.text() == "c" ? "cr" : "c");
    root().updateLayout();
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(preySearchKey)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_prey
