// Benchmarks of a frame of the map, each with its limit. The graphics driver is not measured.

#include <benchmark/benchmark.h>

#include "engine/base/clock.h"
#include "engine/view/attached_effect.h"
#include "engine/view/map_view.h"
#include "engine/view/paperdoll.h"
#include "engine/view/test_map.h"

namespace qn {
namespace {

/// A large screen full of squares with 8 things each, torches among them, and 100 creatures.
struct FullMap {
  TestMap map;
  Ref<MapView> view = make<MapView>();

  explicit FullMap(bool isAnimated = false) {
    const std::uint16_t ground = isAnimated ? TestMap::kWater : TestMap::kGrass;
    const std::uint16_t box = TestMap::kBox, coin = TestMap::kCoin, arch = TestMap::kArch;
    TestMap::lay(TestMap::at(80, 80), TestMap::at(120, 120), {ground, box, coin, coin, box, coin, coin, arch});
    for (int i = 0; i < 40; ++i)
      TestMap::lay(TestMap::at(90 + i % 8 * 3, 92 + i / 8 * 3), TestMap::at(90 + i % 8 * 3, 92 + i / 8 * 3),
                   {ground, box, coin, coin, TestMap::kTorch, coin, coin, arch});
    TestMap::enter(1, "Annika", TestMap::at(100, 100));
    for (int i = 0; i < 99; ++i)
      TestMap::enter(static_cast<std::uint32_t>(i + 2), "Somebody " + std::to_string(i),
                     TestMap::at(91 + i % 18, 95 + i / 18 * 2));
    view->setSize({2560, 1440});
    view->setKeepAspectRatio(false);
    view->follow(map.character.get());
    world().on(event::ChangeWorldTime{23, 0});
    view->compose();
  }
};

/// The character walks: every square stands elsewhere in each frame, and so do all lights and names.
void walk(benchmark::State& state) {
  FullMap full;
  for (auto _ : state) full.view->compose();
  state.counters["quads"] = static_cast<double>(full.view->quadCount());
  state.SetLabel("limit 1 ms");
}
BENCHMARK(walk)->Unit(benchmark::kMillisecond);

/// The frame in which every square's animation goes on.
void animate(benchmark::State& state) {
  FullMap full(true);
  for (auto _ : state) {
    state.PauseTiming();
    full.view->forgetSquares();
    state.ResumeTiming();
    full.view->compose();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(animate)->Unit(benchmark::kMillisecond);

/// 200 creatures, each with three effects and five pieces of gear.
void dressedCrowd(benchmark::State& state) {
  FullMap full;
  for (int i = 0; i < 100; ++i)
    TestMap::enter(static_cast<std::uint32_t>(i + 200), "Guest", TestMap::at(91 + i % 18, 94 + i / 18 * 2));
  for (Creature* creature : world().creatures()) {
    for (int i = 0; i < 3; ++i)
      Attachments::attach(*creature, AttachedEffects::the().effectOfThing(TestMap::kPerson, ThingCategory::Creature));
    for (int id = 1; id <= 5; ++id)
      Paperdolls::attach(*creature, Paperdolls::the().registerPaperdoll(id, TestMap::kPerson));
  }
  for (auto _ : state) full.view->compose();
  state.counters["quads"] = static_cast<double>(full.view->quadCount());
  state.SetLabel("limit 2 ms");
}
BENCHMARK(dressedCrowd)->Unit(benchmark::kMillisecond);

/// 100 creatures in a small crowd, all of whom have just said something.
void talkingCrowd(benchmark::State& state) {
  struct WithTexts : MapView {
    static void setUp(MapView& view) { (view.*&WithTexts::onSetup)(); }
  };
  FullMap full;
  WithTexts::setUp(*full.view);
  const std::size_t quiet = full.view->quadCount();
  for (int i = 0; i < 100; ++i)
    MapEffects::the().showSpeech("Somebody " + std::to_string(i), MessageMode::Say, "Hello everybody",
                                 TestMap::at(95 + i % 10, 95 + i / 10));
  for (auto _ : state) full.view->compose();
  if (full.view->quadCount() == quiet) state.SkipWithError("nobody is heard");
  MapEffects::the().clear();
  state.SetLabel("limit 5 ms");
}
BENCHMARK(talkingCrowd)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
