/*
 * Times three jobs on sixteen open containers: one item coming and going, all containers opened
 * again, and all windows rebuilt. The fixture turns on sorting by name before it opens anything,
 * so every run includes the cost of sorting. Each loop also brings the layout up to date, since
 * the player waits for that too.
 */
#include <benchmark/benchmark.h>

#include "modules/game_containers/containers.h"
#include "modules/testing.h"

namespace qn::game_containers {
namespace {

/// Sixteen containers of 36 slots, all but full and sorted by name.
struct ManyContainers : ModuleGame {
  ManyContainers() {
    load({"game_interface", "game_containers"});
    root().setSize({1020, 8000});
    play(1525);
    loaded<ContainerWindows>()->onContainersMenuAction("sortAscByName");
    openAll();
  }
  static void openAll() {
    // With 35 of 36 slots taken, the item that a benchmark adds still fits.
    event::ContainerOpen open{.item = {kBag}, .name = "bag", .capacity = 36, .size = 35, .unlocked = true};
    for (std::uint16_t item = 0; item < open.size; ++item)
      open.items.push_back({static_cast<std::uint16_t>(kSword + item % 3), item});
    for (; open.container < 16; ++open.container) server(open);
    root().updateLayout();
  }
};

void containerItemAddedAndRemoved(benchmark::State& state) {
  ManyContainers game;
  for (auto _ : state) {
    // Adding and then removing at slot 0 leaves container 7 as it was, so each round starts from
    // the same state.
    game.server(event::AddItem{7, 0, {game.kCoin, 5}});
    game.server(event::RemoveItem{7, 0});
    root().updateLayout();
  }
  state.SetLabel("limit: 100 us for each of the two");
}
BENCHMARK(containerItemAddedAndRemoved)->Unit(benchmark::kMicrosecond);

void containersReopened(benchmark::State& state) {
  ManyContainers game;
  // The numbers 0 to 15 are open already, so this measures opening over existing windows.
  for (auto _ : state) game.openAll();
  state.SetLabel("limit: 5 ms");
}
BENCHMARK(containersReopened)->Unit(benchmark::kMillisecond);

void containerWindowsMadeAnew(benchmark::State& state) {
  ManyContainers game;
  for (auto _ : state) {
    loaded<ContainerWindows>()->reloadContainers();
    root().updateLayout();
    game.pass(0);
  }
  state.SetLabel("limit: 5 ms");
}
BENCHMARK(containerWindowsMadeAnew)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_containers
