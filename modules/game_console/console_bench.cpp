/*
 * Measures how long the chat takes to show a newly heard line in a full tab, and to do heavier
 * work on a tab of long lines. The timed loops run on a FullTab, which has loaded the modules,
 * entered a game and filled "Local Chat" beforehand. The deeds are followed by a layout update
 * inside the loop, so that the layout they cause is counted too.
 */
#include <benchmark/benchmark.h>

#include "modules/game_console/chat.h"
#include "modules/game_console/console.h"
#include "modules/testing.h"

namespace qn::game_console {
namespace {

const std::string kShort = "Selling a fine plate armor, come to the depot";
const std::string kWrapped = kShort + ". " + kShort + ". " + kShort + ". " + kShort;

/// "Local Chat" is full.
struct FullTab : ModuleGame {
  // The limit equals the number of lines added, so the next line is already one too many.
  FullTab(std::int64_t lines, const std::string& text) {
    load({"game_interface", "game_console"});
    play();
    chat = &loaded<Console>()->chat();
    chat->tabs.setMaxLines(lines);
    while (lines--) chat->tabs.addText(chat->tabs.local(), text, speak::kSay);
  }
  Chat* chat;
};

void chatLineArrives(benchmark::State& state) {
  FullTab game(state.range(0), kShort);
  // Mira is not among these names, so her line passes the filter and reaches the tab.
  for (int i = 0; i < 5000; ++i) game.chat->filter.ignored.add("Pest " + std::to_string(i));
  game.chat->filter.useIgnoreList = true;
  const event::Talk talk{"Mira", 20, MessageMode::Say, kShort, 0, {}};
  for (auto _ : state) {
    game.server(talk);
    root().updateLayout();
  }
  state.SetLabel("limit 30 us");
}
BENCHMARK(chatLineArrives)->Arg(100)->Arg(5000)->Unit(benchmark::kMicrosecond);

void longChatTab(benchmark::State& state, void (*deed)(Chat&)) {
  FullTab game(1000, kWrapped);
  for (auto _ : state) {
    deed(*game.chat);
    root().updateLayout();
  }
  state.SetLabel("limit 8 ms");
}

// Without the layout in between, the server log would be left again before it was ever laid out.
void switchTo(Chat& chat) {
  chat.tabs.select(chat.tabs.serverLog());
  root().updateLayout();
  chat.tabs.select(chat.tabs.local());
}
// Alternates between two widths, as setting the same one again would change nothing.
void resize(Chat&) { root().setWidth(root().width() == 1020 ? 900 : 1020); }
void copyAll(Chat& chat) {
  chat.tabs.local().view().selectAll();
  benchmark::DoNotOptimize(chat.tabs.local().view().selectedText());
}
void showReadOnly(Chat& chat) { chat.readOnly.show(chat.tabs.local()); }

BENCHMARK_CAPTURE(longChatTab, switchTo, switchTo)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(longChatTab, resize, resize)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(longChatTab, copyAll, copyAll)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(longChatTab, showReadOnly, showReadOnly)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_console
