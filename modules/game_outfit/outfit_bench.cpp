/*
 * Measures the outfit window with a large offer: opening a list, picking a colour, searching, and
 * the moving floor of the preview. Each benchmark builds its FullWardrobe before the timed loop,
 * so loading is not counted. The limits are only labels in the output.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/outfits.h"
#include "modules/testing.h"

namespace qn::game_outfit {
namespace {

constexpr std::uint16_t kKnight = 131, kFirstMount = 300;

/// The window of a player who is offered 300 outfits and 250 mounts. Those in sight have the practice world's pictures.
struct FullWardrobe : ModuleGame {
  FullWardrobe() {
    load({"game_things", "game_attachedeffects", "game_outfit"});
    play(1525);
    server(event::CreatureOutfitChange{kPlayer, {.type = kKnight, .addons = 3}});
    event::OutfitWindow offer;
    // Look types run from 1 to 300, so the worn 131 is among them; the mounts run from 300 to 549.
    for (std::uint16_t i = 1; i <= 300; ++i) offer.outfits.push_back({i, fmt::format("Outfit {}", i), 3, 0});
    for (std::uint16_t i = kFirstMount; i < kFirstMount + 250; ++i)
      offer.mounts.push_back({i, fmt::format("Mount {}", i), 0});
    server(offer);
    open("outfit");
    frame();
  }
  static Widget& find(std::string_view id) { return root().find("outfitWindow").find(id); }
  static void open(const char* row) { find("settings").childById(row)->find("check").click(); }
  // Using the result keeps the compiler from dropping the work.
  static void frame() { benchmark::DoNotOptimize(Interface::the().paint().size()); }
};

void openOutfitList(benchmark::State& state) {
  FullWardrobe game;
  int turn = 0;
  for (auto _ : state) {
    // The constructor leaves the outfit list open, so the first turn already switches, to mounts.
    game.open(++turn % 2 ? "mount" : "outfit");
    game.frame();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(openOutfitList)->Unit(benchmark::kMillisecond);

void clickOutfitColor(benchmark::State& state) {
  FullWardrobe game;
  int turn = 0;
  for (auto _ : state) {
    // Goes through 1 to 132, then 0, so no two clicks in a row hit the same box.
    game.find(fmt::format("colorBox{}", ++turn % 133)).click();
    game.frame();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(clickOutfitColor)->Unit(benchmark::kMillisecond);

void searchOutfits(benchmark::State& state) {
  FullWardrobe game;
  int turn = 0;
  // The text differs each time, so there is always a change to handle. No frame is painted here.
  for (auto _ : state) game.find("search").setText(++turn % 2 ? "outfit 1" : "outfit");
  state.SetLabel("limit 1 ms");
}
BENCHMARK(searchOutfits)->Unit(benchmark::kMillisecond);

void previewFloorTick(benchmark::State& state) {
  FullWardrobe game;
  const Widget& floor = game.find("floor");
  for (auto _ : state) {
    const Point before = floor.position();
    passTime(50);
    game.frame();
    // A floor at rest would make the measurement meaningless, so the run ends with an error.
    if (floor.position() == before) return state.SkipWithError("the floor stands still");
  }
  state.SetLabel("limit 0.3 ms");
}
BENCHMARK(previewFloorTick)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_outfit
