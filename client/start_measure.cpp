#include "client/start_measure.h"

#include <fmt/format.h>
#include <unistd.h>

#include <ctime>
#include <fstream>

#include "engine/base/foreign_time.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/toolkit/interface.h"

namespace qn {

namespace {

// It takes 93 ms, of which the system needs 25 to load 70 libraries.
constexpr double kMostMs = 100, kMostMegabytes = 50;

/// Memory that the process has written to. Its code and the driver's are only mapped, and do not count.
double ownMegabytes() {
  std::ifstream file("/proc/self/smaps_rollup");
  for (std::string line; std::getline(file, line);)
    if (line.starts_with("Pss_Anon:")) return toNumber(words(line)[1]).value_or(0) / 1024;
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

void print(const char* what, double value, const char* unit, double limit) {
  fmt::print("{:<44} {:>9.3f} {:<3} limit {:.0f} {}\n", what, value, unit, limit, unit);
}

}  // namespace

int measureStart(Launch launch) {
  launch.offScreen = true;
  std::optional<ForeignTime> driver;
  launch.opening = [&] { driver.emplace(); };
  launch.opened = [&] { driver.reset(); };

  launch.started = [&] {
    // The whole frame except the graphics driver's work.
    Interface::the().paint();
    const double work = static_cast<double>(ForeignTime::ownMicros()) / 1000;
    print("start: own work until the login window", work, "ms", kMostMs);
    fmt::print("  {:.0f} ms by the clock, with the driver\n", ownMs());
    print("start: memory", ownMegabytes(), "MB", kMostMegabytes);
    Application::the().exit();
  };
  return runClient(launch);
}

}  // namespace qn
