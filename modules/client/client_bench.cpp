#include <benchmark/benchmark.h>

#include "modules/testing.h"

namespace qn::client {
namespace {

/// What one of the most frequent messages costs while every module listens.
void healthWithAllModules(benchmark::State& state) {
  ModuleGame game;
  game.loadAll();
  game.play(1525);
  std::uint8_t percent = 0;
  for (auto _ : state) {
    percent = percent % 100 + 1;
    game.server(event::CreatureHealthPercentChange{game.kPlayer, percent});
  }
}
BENCHMARK(healthWithAllModules)->Unit(benchmark::kMicrosecond);

/// So many creatures on the screen's squares, told in one message.
void creaturesComeIntoSight(benchmark::State& state) {
  ModuleGame game;
  game.loadAll();
  game.play(1525);
  event::MapTiles empty;
  for (int y = 94; y < 100; ++y)
    for (int x = 92; x < 108; ++x) empty.tiles.push_back({game.at(x, y), {game.item(game.kGrass)}});
  event::MapTiles crowded = empty;
  for (std::uint32_t i = 0; i < state.range(); ++i)
    crowded.tiles[i % crowded.tiles.size()].things.push_back(game.creature(1000 + i));
  for (auto _ : state) {
    game.server(crowded);
    state.PauseTiming();
    game.pass(1000);
    game.server(empty);
    game.pass(1000);
    state.ResumeTiming();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(creaturesComeIntoSight)->Arg(400)->Arg(1600)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::client
