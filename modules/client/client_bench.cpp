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

}  // namespace
}  // namespace qn::client
