/*
 * Times the NPC trade with long lists, once for opening and closing an offer and once for a goods
 * message that arrives while the selling list stands. The fixture loads the module, starts a game
 * of the given version and keeps its two messages for the loops to send.
 */
#include <benchmark/benchmark.h>

#include "modules/game_npctrade/npc_trade.h"
#include "modules/testing.h"

namespace qn::game_npctrade {
namespace {

/// 1,000 entries in each list, and 500 goods. The benchmark's argument is the version.
struct LargeTrade : ModuleGame {
  explicit LargeTrade(const benchmark::State& state) {
    Definitions definitions;
    for (std::uint16_t id = kGrass; id < kGrass + 1000; ++id) {
      definitions.things[0].push_back({.id = id, .name = "thing"});
      // 7919 shares no factor with 1000, so the 1000 names differ and arrive unsorted, which gives
      // the sorting real work.
      offer.rows.push_back({{id}, fmt::format("Ware {}", id * 7919 % 1000), 100u + id, 20u + id % 90, 5u + id % 40});
      if (id % 2) goods.rows.push_back({{id}, 1u + id % 30});
    }
    load({"game_npctrade"});
    play(static_cast<int>(state.range(0)));
    ThingTypes::the().setDefinitions(std::move(definitions));
  }
  void open() {
    server(offer);
    server(goods);
    pass(0);
    root().updateLayout();
  }

  event::OpenNpcTrade offer;
  event::PlayerGoods goods{5000, {}};
};

void openingATradeOf1000Entries(benchmark::State& state) {
  LargeTrade game(state);
  for (auto _ : state) {
    game.open();
    game.server(event::CloseNpcTrade{});
  }
  state.SetLabel("limit 15 ms");
}
BENCHMARK(openingATradeOf1000Entries)->Arg(860)->Arg(1525)->Unit(benchmark::kMillisecond);

void messageOf500GoodsWhileSelling(benchmark::State& state) {
  LargeTrade game(state);
  // Rows without a buy price stay out of the buy list, so this offer has wares for selling alone.
  for (event::NpcOffer& row : game.offer.rows) row.buyPrice = 0;
  game.open();
  for (auto _ : state) {
    // The count changes before each message, so no two in a row are equal.
    ++game.goods.rows[7].count;
    game.server(game.goods);
    root().updateLayout();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(messageOf500GoodsWhileSelling)->Arg(860)->Arg(1525)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_npctrade
