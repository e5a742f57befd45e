/*
 * Measures how long the two windows with 2,000 races take to show new data, to search and to
 * scroll. A FullPicker loads the module, starts a session and fills the static data and both
 * messages once, outside the timed loop. Each turn of a loop then changes something and paints, so
 * the time covers the way from the change to the finished picture.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/html/binding_watch.h"
#include "engine/protocol/messages/tasks.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "modules/testing.h"

namespace qn::game_taskboard {
namespace {

enum Picker { kPreferred, kSoulseals };

/// One of the two windows, open with 2,000 races.
struct FullPicker : ModuleGame {
  explicit FullPicker(Picker picker) : isPreferred(picker == kPreferred) {
    load({"game_taskboard"});
    play(1525);
    StaticData data;
    for (std::uint16_t id = 1; id <= 2000; ++id) {
      // 77 and 2,000 share no factor, so no two ids get the same number, and the order by name
      // differs from that by id: id 1 gives 77, id 26 gives 2.
      data.races.push_back({id, fmt::format("creature of the kind {}", id * 77 % 2000), Outfit{.type = 21}});
      preferred.raceIds.push_back(id);
      soulseals.seals.push_back({.raceId = id, .category = id % 6 + 1, .soulsealPoints = 10, .done = id % 7 == 0});
    }
    // This has to come before the first message, as names are looked up while the message is read.
    ThingTypes::the().setStaticData(data);
    // Slots 4 and 5 are locked. The five slots prefer races 1 to 5, which therefore drop out of
    // the list on offer.
    for (std::uint8_t slot = 1; slot <= 5; ++slot) preferred.slots.push_back({slot, slot > 3, slot});
    if (isPreferred) runScript("modules.game_taskboard.TaskBoardController:showPreferred()");
    receive();
  }
  void receive() {
    isPreferred ? server(preferred) : server(soulseals);
    paint();
  }
  static void paint() {
    root().updateLayout();
    benchmark::DoNotOptimize(Interface::the().paint().size());
  }

  bool isPreferred;
  event::PreferredServerData preferred;
  event::SoulsealsData soulseals;
};

void pickerShows2000Races(benchmark::State& state, Picker picker) {
  FullPicker game(picker);
  for (auto _ : state) {
    // The first id alternates between 1 and 4097, which has no static data, so no two messages in
    // a row are alike.
    game.preferred.raceIds[0] ^= 4096;
    game.soulseals.seals[0].done ^= true;
    game.receive();
  }
  state.SetLabel("limit: 10 ms");
}
BENCHMARK_CAPTURE(pickerShows2000Races, preferred, kPreferred)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(pickerShows2000Races, soulseals, kSoulseals)->Unit(benchmark::kMillisecond);

void pickerSearches2000Races(benchmark::State& state, Picker picker) {
  FullPicker game(picker);
  Widget& search = root().find(game.isPreferred ? "monsterSearch" : "soulsealSearch");
  for (int turn = 0; auto _ : state) {
    // The text differs from turn to turn, because setting the same search text again does no
    // filtering.
    search.setText(++turn % 2 ? "kind 1" : "kind");
    game.paint();
  }
  state.SetLabel("limit: 2 ms");
}
BENCHMARK_CAPTURE(pickerSearches2000Races, preferred, kPreferred)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(pickerSearches2000Races, soulseals, kSoulseals)->Unit(benchmark::kMillisecond);

void pickerScrollsByARow(benchmark::State& state, Picker picker) {
  FullPicker game(picker);
  auto& bar = root().find(game.isPreferred ? "monsterListScroll" : "soulsealListScroll").find<ScrollBar>("scrollBar");
  for (int row = 0; auto _ : state) {
    // The remainder is taken before the product: after step 1,899 the bar returns to 0, so it
    // stays short of the end of the list.
    bar.setValue(++row % 1900 * (game.isPreferred ? 44 : 38));
    game.paint();
  }
  state.SetLabel("limit: 0.3 ms");
}
BENCHMARK_CAPTURE(pickerScrollsByARow, preferred, kPreferred)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(pickerScrollsByARow, soulseals, kSoulseals)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_taskboard
