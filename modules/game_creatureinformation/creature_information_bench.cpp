/*
 * Measures what creature information by widgets costs against the map's own drawing. Crowd sets up
 * a game with 200 creatures; one benchmark times composing and painting while they walk, the other
 * times the making of a single widget.
 */
#include <benchmark/benchmark.h>

#include "engine/modules/application.h"
#include "modules/game_interface/game_interface.h"
#include "modules/testing.h"

namespace qn::game_creatureinformation {
namespace {

constexpr std::uint32_t kCrowd = 200;

/// A game with a crowd around the character, whose information is drawn by widgets or by the map.
struct Crowd : ModuleGame {
  explicit Crowd(bool byWidgets) {
    // Read before the module is loaded, because its onInit looks at the settings just once.
    Application::the().readDistribution("/modules/game_creatureinformation/by_widgets.qnml");
    load({"game_interface"});
    if (byWidgets) load({"game_creatureinformation"});
    play(1525);
    for (std::uint32_t id = 1; id <= kCrowd; ++id) server(event::AddThing{place(id, 0), 255, creature(id)});
  }
  // The application outlives the game, so the next benchmark would otherwise start with these
  // settings.
  ~Crowd() { Application::the().readDistribution("/data/distribution.qnml"); }

  static Position place(std::uint32_t id, int step) {
    // Fourteen columns and eleven rows make 154 squares, so later creatures share: 1 and 155 both
    // stand at 94, 95.
    return {static_cast<std::uint16_t>(93 + id % 14 + step), static_cast<std::uint16_t>(95 + id / 14 % 11), 7};
  }
};

/// A frame in which 200 creatures walk, without (0) and with widgets (1).
void crowdWalksWithInformation(benchmark::State& state) {
  Crowd game(state.range(0));
  int frame = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // All step aside at frame 0, back at frame 25, and so on, outside the measured time.
    if (frame % 25 == 0)
      for (std::uint32_t id = 1; id <= kCrowd; ++id)
        game.server(event::CreatureMove{id, Crowd::place(id, 1 - frame / 25 % 2)});
    game.pass(16);
    ++frame;
    state.ResumeTiming();
    loaded<GameInterface>()->mapPanel().compose();
    Interface::the().paint();
  }
  state.SetLabel("limit 1 ms more with widgets");
}
BENCHMARK(crowdWalksWithInformation)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void newInformationWidget(benchmark::State& state) {
  Crowd game(true);
  Creature& creature = *world().creature(1);
  // equip answers the signal, so each round destroys the former widget and fills a new one.
  for (auto _ : state) creature.created(creature);
  state.SetLabel("limit 50 us");
}
BENCHMARK(newInformationWidget)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_creatureinformation
