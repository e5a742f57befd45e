#include "engine/base/log.h"

#include <array>
#include <cstdio>

#include "engine/base/log_watch.h"

namespace qn {

namespace {
constexpr std::array kLevelNames = {"fine", "debug", "info", "warning", "error", "fatal"};
constexpr std::size_t kLinesKept = 4000;
}  // namespace

Log& Log::the() {
  static auto* log = new Log;
  return *log;
}

bool Log::open(const std::string& path) {
  if (file_) std::fclose(file_);
  file_ = std::fopen(path.c_str(), "we");
  // A second client truncates the same file. Appending avoids writing beyond the new end, which would leave a hole.
  if (file_) file_ = std::freopen(path.c_str(), "ae", file_);
  return file_ != nullptr;
}

void Log::write(LogLevel level, std::string text) {
  if (level < minimum_) return;
  Line line{level, std::move(text), std::time(nullptr)};
  if (logGate && !logGate(line)) return;
  std::tm time{};
  localtime_r(&line.time, &time);
  const std::string shown = fmt::format("{:02}:{:02}:{:02} {:<7} {}\n", time.tm_hour, time.tm_min, time.tm_sec,
                                        kLevelNames[static_cast<std::size_t>(level)], line.text);
  for (std::FILE* out : {file_, echoed_ ? stdout : nullptr}) {
    if (!out) continue;
    std::fwrite(shown.data(), 1, shown.size(), out);
    std::fflush(out);
  }
  if (lines_.size() >= kLinesKept) lines_.erase(lines_.begin(), lines_.begin() + kLinesKept / 4);
  lines_.push_back(line);
  if (logWatcher && level >= LogLevel::Warning) logWatcher(line);
  if (!hook_ || inHook_) return;
  inHook_ = true;
  try {
    auto hook = hook_;  // it may replace itself
    hook(line);
  } catch (const std::exception&) {
    // A failing hook must not break the code that is logging.
  }
  inHook_ = false;
}

void logText(LogLevel level, std::string text) { Log::the().write(level, std::move(text)); }

}  // namespace qn
