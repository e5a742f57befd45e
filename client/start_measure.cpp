#include "client/start_measure.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"

namespace qn {

namespace {

constexpr double kMostMs = 200, kMostMegabytes = 100;

/// What the program itself occupies: other programs share the rest of it.
double ownMegabytes() {
  std::ifstream file("/proc/self/smaps_rollup");
  for (std::string line; std::getline(file, line);)
    if (line.starts_with("Pss:")) return toNumber(words(line)[1]).value_or(0) / 1024;
  return 0;
}

bool print(const char* what, double value, double most, const char* unit) {
  fmt::print("{:<32}{:6.0f} {} (at most {:.0f})\n", what, value, unit, most);
  return value <= most;
}

}  // namespace

int measureStart(Launch launch) {
  launch.offScreen = true;
  const double before = ownMegabytes();
  if (!Window::the().open({1020, 644}, true)) return 1;
  const double driver = ownMegabytes() - before;
  const std::int64_t start = freshMicros();

  bool isGood = false;
  launch.started = [&] {
    // The next turn begins when the frame is drawn.
    addEvent(nullptr, [&] {
      const double ms = static_cast<double>(freshMicros() - start) / 1000, megabytes = ownMegabytes() - driver;
      const bool isFast = print("Until the login window is drawn:", ms, kMostMs, "ms");
      const bool isSmall = print("Memory:", megabytes, kMostMegabytes, "MB");
      isGood = isFast && isSmall;
      Application::the().exit();
    });
  };
  const int result = runClient(launch);
  return result ? result : !isGood;
}

}  // namespace qn
