#include <benchmark/benchmark.h>

#include "modules/game_notifications/screenshot_writer.h"
#include "modules/testing.h"

namespace qn::game_notifications {
namespace {

/// What the event loop does for a picture of 1920 by 1080 that it has read from the driver.
void handingOverAScreenshot(benchmark::State& state) {
  ModuleGame game;
  const Picture picture{{1920, 1080}, std::vector<std::uint8_t>(1920 * 1080 * 4, 90)};
  for (auto _ : state) {
    state.PauseTiming();
    Picture read = picture;
    Ref<ScreenshotWriter> writer = make<ScreenshotWriter>();
    state.ResumeTiming();
    writer->write(std::move(read), "/auto_screenshots/bench");
    state.PauseTiming();
    std::exchange(writer, nullptr)->destroy();
    state.ResumeTiming();
  }
  state.SetLabel("limit: 10 ms");
}
BENCHMARK(handingOverAScreenshot)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
}  // namespace qn::game_notifications
