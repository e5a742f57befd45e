/*
 * Measures two costs of the compendium: cleaning about a megabyte of HTML built from one repeated
 * piece, and filling the window with a category of a thousand entries. The limits in the labels
 * are only printed beside the results, and nothing here fails when they are passed.
 */
#include <benchmark/benchmark.h>

#include "engine/system/data.h"
#include "engine/system/files.h"
#include "modules/game_compendium/compendium.h"
#include "modules/game_compendium/sanitizer.h"
#include "modules/testing.h"

namespace qn::game_compendium {
namespace {

void compendiumSanitizesMegabyte(benchmark::State& state, std::string_view piece) {
  std::string html;
  while (html.size() < 1 << 20) html += piece;
  for (auto _ : state) {
    std::vector<std::string> links;
    benchmark::DoNotOptimize(sanitizeHtml(html, &links));
  }
  state.SetLabel("limit 10 ms");
}
BENCHMARK_CAPTURE(compendiumSanitizesMegabyte, page,
                  "<p class='x'>Some words of a guide, with <a href='http://a/b'>a link</a> among them.</p>")
    ->Unit(benchmark::kMillisecond);
// This piece and the two below open something that never ends. A search for the end from each
// opening would make the time grow with the square of the length.
BENCHMARK_CAPTURE(compendiumSanitizesMegabyte, comments, "<!--")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(compendiumSanitizesMegabyte, scripts, "<script")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(compendiumSanitizesMegabyte, lists, "<ol")->Unit(benchmark::kMillisecond);

void compendiumListsThousandEntries(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_compendium"});
  game.play(1525);
  List entries;
  // Ids 0, 20, 40 and so on are headers, 50 in all. Entry 47 goes under 47 / 20 * 20 = 40.
  for (int id = 0; id < 1000; ++id)
    entries.push_back(Record{{"id", id},
                             {"type", id % 20 == 0 ? "GROUP HEADER" : "REGULAR"},
                             {"groupheaderid", id / 20 * 20},
                             {"category", "SUPPORT"},
                             {"headline", fmt::format("Entry {}", id)}});
  // The high date lets this cache win over an older file of the module.
  Files::the().write("/compendium_cache.json",
                     jsonEncode(Record{{"maxeditdate", 4'000'000'000}, {"gamenews", entries}}));
  loaded<Compendium>()->show();
  for (auto _ : state) {
    loaded<Compendium>()->ui().find("SUPPORT").click();
    root().updateLayout();
  }
  state.SetLabel("limit 20 ms");
}
BENCHMARK(compendiumListsThousandEntries)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_compendium
