/*
 * Measures three things the tools do while someone is working: the search for script references, a
 * mouse move in inspect mode and the loading of a long layout. Each benchmark first builds its
 * data in a fresh ModuleGame, outside the timed loop, and shows its time limit as the label.
 */
#include <benchmark/benchmark.h>

#include "engine/toolkit/input_router.h"
#include "modules/dev_qnui/references.h"
#include "modules/testing.h"

namespace qn::dev_qnui {
namespace {

/// Over the real sources, filled up to 150,000 lines with copies of them.
void findReferences(benchmark::State& state) {
  ModuleGame game;
  std::vector<std::string> sources;
  std::size_t lines = 0;
  for (const std::string& path : Files::the().listFiles("/modules")) {
    if (!path.ends_with(".cpp") || path.ends_with("_test.cpp") || path.ends_with("_bench.cpp")) continue;
    sources.push_back(*Files::the().read(path));
    lines += std::ranges::count(sources.back(), '\n');
  }
  // Takes the sources in turn until the total is reached, so it needs at least one and may
  // overshoot by part of a file.
  for (std::size_t i = 0; lines < 150'000; ++i) {
    const std::string& text = sources[i % sources.size()];
    Files::the().written().write(fmt::format("/mods/copies/{}.cpp", i), text, Durability::Unsynced);
    lines += std::ranges::count(text, '\n');
  }
  const WidgetFacts facts{.id = "closeButton", .styleName = "Button", .source = "/modules/game_minimap/minimap.qnui:1"};
  for (auto _ : state) benchmark::DoNotOptimize(discoverScriptReferences(facts));
  state.SetLabel("limit 60 ms");
}
BENCHMARK(findReferences)->Unit(benchmark::kMillisecond);

/// The pointer is over the lowest of 20,000 widgets, so all are tried.
void inspectorMouseMove(benchmark::State& state) {
  ModuleGame game;
  game.load({"dev_qnui"});
  // 200 windows with 99 children each make 200 * (1 + 99) = 20,000 widgets.
  for (int i = 0; i < 200; ++i) {
    const Ref<Widget> window = Widget::createNeeded("UIWidget", &root());
    // The window made first lies lowest. The others start at x = 200, out of the pointer's reach,
    // so none of them ends the search early.
    window->setRect({i == 0 ? 0 : 200, 0, 100, 100});
    for (int k = 0; k < 99; ++k)
      Widget::createNeeded("UIWidget", window.get())->setRect({window->rect().x + k, 0, 1, 100});
  }
  runScript("modules.dev_qnui.setInspectMode(true)");
  int x = 0;
  // x runs through 0 to 89 and the strips are 1 wide, so each move meets a different widget than
  // the one before.
  for (auto _ : state) InputRouter::the().moveMouse({++x % 90, 50});
  state.SetLabel("limit 0.3 ms");
}
BENCHMARK(inspectorMouseMove)->Unit(benchmark::kMillisecond);

void loadLongLayout(benchmark::State& state) {
  ModuleGame game;
  game.load({"dev_qnui"});
  // One line for the window and six for each of the 500 buttons make 3,001.
  std::string text = "MainWindow\n";
  for (int i = 0; i < 500; ++i)
    text += fmt::format(
        "  Button\n    id: b{0}\n    text: {0}\n    anchors.top: parent.top\n    anchors.left: parent.left\n"
        "    margin-top: {0}\n",
        i);
  Files::the().write("/long.qnui", text);
  runScript("modules.dev_qnui.toggle() rootWidget:descendantById('pathEdit'):setText('long')");
  for (auto _ : state) {
    runScript("modules.dev_qnui.loadTarget()");
    // Counts the layout of the new widgets into the measured time.
    root().updateLayout();
  }
  state.SetLabel("limit 30 ms for 3,000 lines");
}
BENCHMARK(loadLongLayout)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::dev_qnui
