/*
 * Gathers the lines that the log's watcher receives and compares them, on request, with the texts
 * that a test expected or allowed. All of it lies in one shared record, which takeLogFaults
 * exchanges for an empty one, so that each call judges only what came since the one before.
 */
#include "engine/base/test_log.h"

#include <set>

#include "engine/base/log_watch.h"

namespace qn {

namespace {

struct Watched {
  // A set, so a line logged many times is reported once.
  std::set<std::string> lines;
  std::vector<std::string> expected, allowed;
};

Watched& watched() {
  static auto* watched = new Watched;  // the program logs until its very end
  return *watched;
}

}  // namespace

void expectLog(std::string part) {
  watched().expected.push_back(part);
  // Without this, the expected line would itself be reported as unexpected.
  allowLog(std::move(part));
}

void allowLog(std::string part) { watched().allowed.push_back(std::move(part)); }

void watchLog() {
  logWatcher = [](const Log::Line& line) { watched().lines.insert(line.text); };
}

std::string takeLogFaults() {
  const Watched seen = std::exchange(watched(), {});
  const auto holds = [](const std::string& line, const std::string& part) { return line.find(part) != line.npos; };
  std::string faults;
  for (const std::string& line : seen.lines)
    if (std::ranges::none_of(seen.allowed, [&](const std::string& part) { return holds(line, part); }))
      faults += "Logged, but not expected (see expectLog): " + line + "\n";
  for (const std::string& part : seen.expected)
    if (std::ranges::none_of(seen.lines, [&](const std::string& line) { return holds(line, part); }))
      faults += "Expected, but not logged: " + part + "\n";
  return faults;
}

}  // namespace qn
