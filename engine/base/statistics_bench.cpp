/*
 * Measures what one scope of a profiling probe costs, once while statistics are collected and once
 * while they are paused, cycling through 200 line numbers.
 */
#include <benchmark/benchmark.h>

#include "engine/base/statistics.h"

namespace qn {
namespace {

void probe(benchmark::State& state) {
  state.range(0) ? Statistics::resume() : Statistics::pause();
  unsigned line = 0;
  for (auto _ : state) {
    const ProfileScope probe(Work::Timer, "bench", ++line % 200);
    benchmark::ClobberMemory();
  }
  Statistics::pause();
  state.SetLabel(state.range(0) ? "limit 50 ns while on" : "limit 2 ns while paused");
}
BENCHMARK(probe)->Arg(1)->Arg(0);

}  // namespace
}  // namespace qn
