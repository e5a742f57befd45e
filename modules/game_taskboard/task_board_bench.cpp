#include <benchmark/benchmark.h>

#include "engine/html/binding_watch.h"
#include "engine/protocol/messages/tasks.h"
#include "modules/game_taskboard/task_board.h"
#include "modules/testing.h"

namespace qn::game_taskboard {
namespace {

struct FullBoard : ModuleGame {
  FullBoard() {
    load({"game_taskboard"});
    play(1525);
    server(event::BountyServerData{{2, 1, 1}, {{0, 1, 0, 500, 0, 1}, {1, 2}, {2, 3}}, {4, {300, 350, 50}}});
    event::WeeklyServerData week{{.difficulty = 1, .totalTaskSlots = 9, .maxExperience = 100, .extraSlot = 1}};
    for (std::uint16_t each = 0; each < 9; ++each) {
      week.monsters.push_back({each, 0, 500});
      week.items.push_back({100, 0, 5});
    }
    server(week);
    for (std::uint16_t id = 1; id <= 200; ++id)
      shop.offers.push_back({id, "An offer", "With a few words about what it is good for.", 10u * id, 0,
                             std::uint8_t(id % 6), 128, 0, 0, 0, 0, 0, 100});
  }
  static void open(int tab) {
    loaded<TaskBoardController>()->show();
    loaded<TaskBoardController>()->selectTab(tab);
    settle();
  }
  static void settle() {
    BindingWatch::the().update();
    root().updateLayout();
  }
  event::ShopData shop;
};

void taskShopShows200Offers(benchmark::State& state) {
  FullBoard game;
  for (auto _ : state) {
    state.PauseTiming();
    loaded<TaskBoardController>()->hide();
    game.pass(0);
    game.open(TaskBoardController::kShop);
    state.ResumeTiming();
    game.server(game.shop);
    game.settle();
  }
  state.SetLabel("limit: 15 ms");
}
BENCHMARK(taskShopShows200Offers)->Unit(benchmark::kMillisecond);

void taskShopOf200OffersFollowsTheBalance(benchmark::State& state) {
  FullBoard game;
  game.open(TaskBoardController::kShop);
  game.server(game.shop);
  game.settle();
  std::uint64_t balance = 0;
  for (auto _ : state) {
    session().balanceChanged(balance = 2000 - balance, 0, ResourceType::TaskHunting);  // every offer changes
    game.settle();
  }
  state.SetLabel("limit: 0.5 ms");
}
BENCHMARK(taskShopOf200OffersFollowsTheBalance)->Unit(benchmark::kMillisecond);

void aKillUpdateWithTheTaskBoardClosed(benchmark::State& state) {
  FullBoard game;
  std::uint16_t kills = 0;
  for (auto _ : state) {
    kills = (kills + 1) % 500;
    kills % 2 ? game.server(event::WeeklyKillUpdate{8, kills, 500})
              : game.server(event::BountyKillUpdate{1, kills, 500});
  }
  state.SetLabel("limit: 20 us");
}
BENCHMARK(aKillUpdateWithTheTaskBoardClosed)->Unit(benchmark::kMicrosecond);

void aPassOverAStillTaskBoard(benchmark::State& state) {
  FullBoard game;
  game.open(static_cast<int>(state.range(0)));
  game.server(game.shop);
  game.settle();
  for (auto _ : state) BindingWatch::the().update();
  state.SetLabel("limit: 0.1 ms");
}
BENCHMARK(aPassOverAStillTaskBoard)->DenseRange(1, 3)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_taskboard
