// Benchmarks of the minimap on a large screen at every zoom, each with its limit.

#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/toolkit/interface.h"
#include "engine/view/minimap_view.h"

namespace qn {
namespace {

/// A land of 2048 by 2048 squares, dragged across the screen.
void drag(benchmark::State& state) {
  const auto zoom = static_cast<int>(state.range(0));
  Ref<MinimapView> view = make<MinimapView>();
  view->setStaticMap(true);
  for (int y = 0; y < 2048; ++y)
    for (int x = 0; x < 2048; ++x)
      view->store().set({static_cast<std::uint16_t>(31'000 + x), static_cast<std::uint16_t>(31'000 + y), 7},
                        {true, true, 100, (x / 7 + y / 5) % 215 + 1});
  root().setSize({2560, 1440});
  root().addChild(view);
  view->setRect({0, 0, 2560, 1440});
  view->setZoom(zoom);
  double way = 0;
  for (auto _ : state) {
    way = std::fmod(way + 0.7, 500);
    view->setCameraPosition({31'700 + way, 32'000, 7});
    benchmark::DoNotOptimize(Interface::the().paint().data());
  }
  state.SetLabel("limit 0.5 ms");
  root().destroyChildren();
}
BENCHMARK(drag)->DenseRange(-5, 5, 2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
