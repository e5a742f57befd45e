/*
 * Times the three heavy moments of the market: entering it, searching it and scrolling through
 * offers. Each benchmark starts from a LargeMarket, a running game with 10,000 wares whose server
 * has already sent the market entry. The limits are only labels in the report and fail nothing.
 */
#include <benchmark/benchmark.h>

#include "engine/toolkit/library/scroll_bar.h"
#include "modules/game_market/market.h"
#include "modules/game_market/test_wares.h"
#include "modules/testing.h"

namespace qn::game_market {
namespace {

struct LargeMarket : ModuleGame {
  LargeMarket() {
    load({"game_market"});
    defineWares(10'000);
    play(1525);
    // A tenth of the wares lie in the depot, five of each at tier 0.
    for (std::uint16_t each = 0; each < 1000; ++each) entry.depot.push_back({std::uint16_t(kFirstWare + each), {0}, 5});
    server(entry);
  }
  event::MarketEnter entry;
};

/// The first of a game: the items are read and the window is built.
void enteringAMarketOf10000Items(benchmark::State& state) {
  LargeMarket game;
  for (auto _ : state) {
    state.PauseTiming();
    // New wares and a new game, set up off the clock, make every round a first entry.
    defineWares(10'000);
    game.play(1525);
    state.ResumeTiming();
    game.server(game.entry);
    root().updateLayout();
  }
  state.SetLabel("limit: 10 ms");
}
BENCHMARK(enteringAMarketOf10000Items)->Unit(benchmark::kMillisecond)->Iterations(20);

/// Each search finds all of them.
void aLetterAmong10000MarketItems(benchmark::State& state) {
  LargeMarket game;
  Widget& search = root().find("searchText");
  for (auto _ : state) {
    // The text alternates between n and nu, so each round really changes the search.
    search.setText(search.text() == "n" ? "nu" : "n");
    root().updateLayout();
  }
  state.SetLabel("limit: 1000 us");
}
BENCHMARK(aLetterAmong10000MarketItems)->Unit(benchmark::kMicrosecond);

void aScrollStepAmong5000Offers(benchmark::State& state) {
  LargeMarket game;
  loaded<Market>()->onShowRedirect(*ThingTypes::the().thingType(kFirstWare));
  for (std::uint32_t each = 0; each < 5000; ++each)
    game.server(event::MarketReadOffer{1, 5, each, kFirstWare, "Somebody", 1000 + each, 0, 1'800'000'000 + each, 3});
  // The 5000 offers only gather in the visit until this event passes them to the window.
  game.server(event::MarketBrowse{3, kFirstWare});
  root().updateLayout();
  auto& bar = root().find("mainMarket").find("sellOffersList").find<ScrollBar>("scrollBar");
  if (bar.maximum() <= 0) throw std::logic_error("there is nothing to scroll");
  for (auto _ : state) {
    // At the end the bar jumps back to the top, so every round moves it.
    bar.value() < bar.maximum() ? bar.increment() : bar.setValue(0);
    root().updateLayout();
  }
  state.SetLabel("limit: 100 us");
}
BENCHMARK(aScrollStepAmong5000Offers)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_market
