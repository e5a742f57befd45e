#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <cstdlib>

#include "engine/base/log.h"

namespace {

/// A line for each figure: what one round takes, its limit, and how much there was to do.
class Figures : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      fmt::print("{:<44} {:>9.3f} {:<3} {}", run.benchmark_name(), run.GetAdjustedRealTime(),
                 benchmark::GetTimeUnitString(run.time_unit),
                 run.error_occurred ? run.error_message : run.report_label);
      for (const auto& [name, counter] : run.counters) fmt::print("  {}={:.6g}", name, counter.value);
      fmt::print("\n");
      std::fflush(stdout);
    }
  }
};

}  // namespace

int main(int count, char** arguments) {
  ::setenv("SDL_AUDIODRIVER", "dummy", 0);
  qn::Log::the().setEchoed(false);
  benchmark::Initialize(&count, arguments);
  Figures figures;
  benchmark::RunSpecifiedBenchmarks(&figures);
}
