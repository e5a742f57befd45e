/*
 * Times three jobs: painting a screen of frames and captions, copying quads that were painted
 * before, and laying out a long text. The input is built ahead of each timed loop, so that only
 * the job itself counts, and the results go to DoNotOptimize, or the compiler could drop the work.
 */
#include <benchmark/benchmark.h>

#include "engine/graphics/painter.h"

namespace qn {
namespace {

/// A full screen of windows: 2,000 frames of nine pieces, and as many captions.
void paintInterface(benchmark::State& state) {
  const std::vector<std::uint8_t> pixels(32 * 32 * 4, 255);
  const auto image = Image::fromPixels({32, 32}, pixels.data(), "frame");
  std::vector<TextLayout> captions;
  for (int i = 0; i < 2000; ++i) captions.emplace_back("Item " + std::to_string(i), nullptr);
  Quads quads;
  for (auto _ : state) {
    quads.clear();
    Painter painter(quads);
    for (int i = 0; i < 2000; ++i) {
      // Columns are 38 units apart and rows 26: the last item, 1999, is in column 49 and row 39,
      // at 1862, 1014.
      const int x = i % 50 * 38, y = i / 50 * 26;
      painter.frame(*image, {x, y, 36, 24}, {4, 4, 4, 4});
      painter.text(captions[static_cast<std::size_t>(i)], {x + 4, y + 4}, {});
    }
    benchmark::DoNotOptimize(quads.data());
  }
  // Each round clears the list first, so this is the count of the last round alone.
  state.counters["quads"] = static_cast<double>(quads.size() / 4);
}
BENCHMARK(paintInterface)->Unit(benchmark::kMicrosecond);

/// What was painted before is only copied.
void copyInterface(benchmark::State& state) {
  Quads kept;
  Painter painter(kept);
  for (int i = 0; i < 30000; ++i) painter.fill({i % 300, i / 300, 5, 5}, {});
  Quads quads;
  for (auto _ : state) {
    quads.clear();
    Painter(quads).quads(kept, {3, 4});
    benchmark::DoNotOptimize(quads.data());
  }
}
BENCHMARK(copyInterface)->Unit(benchmark::kMicrosecond);

void layOutLongText(benchmark::State& state) {
  std::string text;
  while (text.size() < 100'000) text += "He says that 25,340 of them have names. ";
  for (auto _ : state) benchmark::DoNotOptimize(TextLayout(text, nullptr, 400).size());
}
BENCHMARK(layOutLongText)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn
