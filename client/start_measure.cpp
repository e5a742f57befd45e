#include "client/start_measure.h"

#include <fmt/format.h>
#include <unistd.h>

#include <ctime>
#include <fstream>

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

/// Since the system made this process, to a hundredth of a second.
double ownMs() {
  std::ifstream file("/proc/self/stat");
  const std::string line(std::istreambuf_iterator<char>(file), {});
  constexpr std::size_t kStart = 19;  // counted from behind the program's name
  const double ticks = toNumber(words(line.substr(line.rfind(')') + 1)).at(kStart)).value_or(0);
  timespec now{};
  ::clock_gettime(CLOCK_BOOTTIME, &now);
  return (static_cast<double>(now.tv_sec) - ticks / static_cast<double>(::sysconf(_SC_CLK_TCK))) * 1000 +
         static_cast<double>(now.tv_nsec) / 1e6;
}

bool print(const char* what, double value, double most, const char* unit) {
  fmt::print("{:<32}{:6.0f} {} (at most {:.0f})\n", what, value, unit, most);
  return value <= most;
}

}  // namespace

int measureStart(Launch launch) {
  launch.offScreen = true;
  const double megabytesBefore = ownMegabytes(), msBefore = ownMs();
  if (!Window::the().open({1020, 644}, true)) return 1;
  const double driversMs = ownMs() - msBefore, driversMegabytes = ownMegabytes() - megabytesBefore;

  bool isGood = false;
  launch.started = [&] {
    // The next turn begins when the frame is drawn.
    const auto report = [&] {
      const bool isFast = print("Until the login window is drawn:", ownMs() - driversMs, kMostMs, "ms");
      const bool isSmall = print("Memory:", ownMegabytes() - driversMegabytes, kMostMegabytes, "MB");
      isGood = isFast && isSmall;
      Application::the().exit();
    };
    addEvent(nullptr, report, true);
  };
  const int result = runClient(launch);
  return result ? result : !isGood;
}

}  // namespace qn
