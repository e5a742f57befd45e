/*
 * Times two costs of the terminal: taking lines while it is hidden, and bringing lines to the view
 * and laying them out while it is shown. Loading the module happens before the timed loop, so it
 * does not count.
 */
#include "modules/client_terminal/terminal.h"

#include <benchmark/benchmark.h>

#include "modules/testing.h"

namespace qn::client_terminal {
namespace {

const std::string kLine = "12:00:00 A line of the log, as long as they usually are, with a number: 123456";

void hundredThousandLinesWhileHidden(benchmark::State& state) {
  ModuleGame game;
  game.load({"client_terminal"});
  Terminal& terminal = *loaded<Terminal>();
  for (auto _ : state)
    for (int i = 0; i < 100'000; ++i) terminal.addLine(kLine, "white");
  state.SetLabel("limit 20 ms");
}
BENCHMARK(hundredThousandLinesWhileHidden)->Unit(benchmark::kMillisecond);

void flushOfAFullTerminal(benchmark::State& state) {
  ModuleGame game;
  game.load({"client_terminal"});
  Terminal& terminal = *loaded<Terminal>();
  terminal.show();
  for (auto _ : state) {
    for (int i = 0; i < 128; ++i) terminal.addLine(kLine, "white");
    terminal.flushLines();
    // Layout is updated inside the loop, so that the cost which new lines cause there is measured
    // with the flush.
    root().updateLayout();
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(flushOfAFullTerminal)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::client_terminal
