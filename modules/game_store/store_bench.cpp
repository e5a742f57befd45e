/*
 * Measures how long the store takes to accept a list of a thousand offers and lay out its window
 * again.
 */
#include <benchmark/benchmark.h>

#include "modules/game_store/store.h"
#include "modules/testing.h"

namespace qn::game_store {
namespace {

void storeShowsThousandOffers(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_store"});
  game.play(1525);
  game.server(event::ParseStoreGetCoin{500, 500});
  loaded<Store>()->show();
  // The list is built before the timed loop, so formatting the names does not count towards the
  // result.
  event::ParseStoreCreateProducts list;
  for (std::uint32_t id = 1; id <= 1000; ++id)
    list.offers.push_back({.id = id, .name = fmt::format("Mount {}", id), .price = id, .picture = {3, 300}});
  for (auto _ : state) {
    game.server(list);
    root().updateLayout();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(storeShowsThousandOffers)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_store
