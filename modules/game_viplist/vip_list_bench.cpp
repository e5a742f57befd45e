/*
 * Measures how long the friend list needs to take in a thousand friends and to show a change of
 * one. Both benchmarks send server events to a running game and then update the layout, so
 * building the rows counts as well. The list is opened, grouped and sorted by status before the
 * clock starts.
 */
#include "modules/game_viplist/vip_list.h"

#include <benchmark/benchmark.h>

#include "modules/testing.h"

namespace qn::game_viplist {
namespace {

constexpr std::uint32_t kFriends = 1000, kGroups = 10;

std::vector<std::uint8_t> groupsOf(std::uint32_t id) { return {static_cast<std::uint8_t>(id % kGroups + 1)}; }

struct FriendsGame : ModuleGame {
  FriendsGame() {
    load({"game_interface", "game_mainpanel", "game_viplist"});
    play(1525);
    loaded<VipList>()->open();
    loaded<VipList>()->setGrouped(true);
    loaded<VipList>()->sortBy("status");
  }
  void sendAll() {
    event::VipGroupChange groups;
    for (std::uint8_t id = 1; id <= kGroups; ++id) groups.groups.push_back({id, fmt::format("Group {}", id), true});
    server(groups);
    for (std::uint32_t id = 1; id <= kFriends; ++id) {
      // The factor scatters the names, so they do not arrive in order: ids 1 and 2 become 856 and
      // 703. As 1009 is prime and above kFriends, no two are equal.
      event::AddVip vip{id, fmt::format("Friend {}", id * 7919 % 1009)};
      vip.groups = groupsOf(id);
      server(vip);
    }
    show();
  }
  void show() {
    pass(0);
    root().updateLayout();
  }
};

void thousandFriendsArrive(benchmark::State& state) {
  FriendsGame game;
  for (auto _ : state) game.sendAll();
  state.SetLabel("limit 30 ms");
}
BENCHMARK(thousandFriendsArrive)->Unit(benchmark::kMillisecond);

void oneOfAThousandFriendsComes(benchmark::State& state) {
  FriendsGame game;
  game.sendAll();
  std::uint32_t turn = 0;
  for (auto _ : state) {
    // Turns 0 to 999 bring friends 1 to 1000 online, turns 1000 to 1999 take them offline again,
    // and so on. From the second round on, each event thus really changes a state.
    event::VipStateChange change{turn % kFriends + 1, turn / kFriends % 2 ? VipState::Offline : VipState::Online};
    change.groups = groupsOf(change.id);
    game.server(change);
    game.show();
    ++turn;
  }
  state.SetLabel("limit 0.3 ms");
}
BENCHMARK(oneOfAThousandFriendsComes)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_viplist
