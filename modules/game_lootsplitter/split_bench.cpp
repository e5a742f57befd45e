/*
 * Times the whole way from a hunt's text to its transfers, for many members and for one member
 * behind a million letters without a line break. The limit is a mere label on the result; nothing
 * here compares it with the time taken.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "modules/game_lootsplitter/split.h"

namespace qn::game_lootsplitter {
namespace {

std::string huntOf(int members) {
  std::string text = "Session data: ";
  // The factor scatters the balances: 0, 7919, 5838 and so on.
  for (int i = 0; i < members; ++i)
    text += fmt::format("\nHunter {}\nLoot: 1\nSupplies: 1\nBalance: {}\nDamage: 1\nHealing: 1", i, i * 7919 % 10'000);
  return text;
}

void lootSplitterSplits(benchmark::State& state, const std::string& text, const char* limit) {
  for (auto _ : state) benchmark::DoNotOptimize(splitText(*readHunters(text), {}));
  state.SetLabel(limit);
}
BENCHMARK_CAPTURE(lootSplitterSplits, hundredMembers, huntOf(100), "limit 2 ms")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(lootSplitterSplits, megabyteOfMembers, huntOf(16'000), "limit 50 ms")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(lootSplitterSplits, megabyteOfLetters, "Session data:" + std::string(1'000'000, 'L') + huntOf(1),
                  "limit 50 ms")
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_lootsplitter
