#include <benchmark/benchmark.h>

#include "engine/toolkit/library/scroll_bar.h"
#include "modules/client_options_window/options_window.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/testing.h"

namespace qn::client_options_window {
namespace {

constexpr const char* kModule = "client_options_window";

struct Game : ModuleGame {
  Game() { load({"client_options", "client_topmenu", kModule}); }
  ~Game() { owner_->destroy(); }
  static OptionsWindow& window() { return *loaded<OptionsWindow>(); }
  void openKeys(int actions) {
    for (int i = 0; i < actions; ++i) keybind().add(owner_.get(), {"Windows", "Show/hide window " + std::to_string(i)});
    window().openOptionsCategory("Controls", "General Hotkeys");
  }

 private:
  Ref<Object> owner_ = make<Object>();
};

void optionsWindowAtTheStart(benchmark::State& state) {
  Game game;
  for (auto _ : state) {
    ModuleLoader::the().unload(kModule);
    ModuleLoader::the().load(kModule);
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(optionsWindowAtTheStart)->Unit(benchmark::kMillisecond);

void optionsWindowFirstOpening(benchmark::State& state) {
  Game game;
  for (auto _ : state) {
    ModuleLoader::the().unload(kModule);
    ModuleLoader::the().load(kModule);
    game.window().show();
    root().updateLayout();
  }
  state.SetLabel("limit 15 ms");
}
BENCHMARK(optionsWindowFirstOpening)->Unit(benchmark::kMillisecond);

/// With all pages made, whose controls all listen.
void optionsSliderStep(benchmark::State& state) {
  Game game;
  game.window().call("getPanels", {});
  game.window().show();
  ScrollBar& bar = game.window().panel("generalPanel")->find("walkTurnDelay").find<ScrollBar>("valueBar");
  for (auto _ : state) bar.setValue(static_cast<double>((bar.value() + 1) % 500));
  state.SetLabel("limit 0.2 ms");
}
BENCHMARK(optionsSliderStep)->Unit(benchmark::kMillisecond);

void keyTableOf300Rebuilt(benchmark::State& state) {
  Game game;
  game.openKeys(300);
  for (auto _ : state) {
    game.window().call("updateKeybinds", {});
    root().updateLayout();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(keyTableOf300Rebuilt)->Unit(benchmark::kMillisecond);

void keyTableOf300Searched(benchmark::State& state) {
  Game game;
  game.openKeys(300);
  Widget& field = game.window().panel("keybindsPanel")->find("field");
  for (auto _ : state) {
    field.setText(field.text() == "window 1" ? "window 2" : "window 1");
    root().updateLayout();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(keyTableOf300Searched)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::client_options_window
