#pragma once

#include <fmt/format.h>

#include <ctime>
#include <functional>
#include <string>
#include <string_view>

namespace qn {

enum class LogLevel { Fine, Debug, Info, Warning, Error, Fatal };

/// The program's log: a file, the standard output, and a hook for a window that shows it.
class Log {
 public:
  struct Line {
    LogLevel level;
    std::string text;
    std::time_t time;
  };
  using Hook = std::function<void(const Line&)>;

  static Log& the();

  /// False when the file cannot be written; the log then goes on without it.
  bool open(const std::string& path);
  void write(LogLevel level, std::string text);
  /// Lines below this level are dropped.
  void setMinimumLevel(LogLevel level) { minimum_ = level; }
  LogLevel minimumLevel() const { return minimum_; }
  /// Hears every line from now on; one at a time, none removes it. What it logs itself does not reach it.
  void setHook(Hook hook) { hook_ = std::move(hook); }
  /// The latest lines, oldest first.
  const std::vector<Line>& lines() const { return lines_; }
  /// Whether lines go to the standard output too.
  void setEchoed(bool on) { echoed_ = on; }

 private:
  Log() = default;
  LogLevel minimum_ = LogLevel::Debug;
  bool echoed_ = true;
  bool inHook_ = false;
  Hook hook_;
  std::vector<Line> lines_;
  std::FILE* file_ = nullptr;
};

void logText(LogLevel level, std::string text);

// The format is always written in the code; what comes from outside is an argument.
template <class... A>
void debug(fmt::format_string<A...> format, A&&... arguments) {
  logText(LogLevel::Debug, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void info(fmt::format_string<A...> format, A&&... arguments) {
  logText(LogLevel::Info, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void warning(fmt::format_string<A...> format, A&&... arguments) {
  logText(LogLevel::Warning, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void error(fmt::format_string<A...> format, A&&... arguments) {
  logText(LogLevel::Error, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void fatal(fmt::format_string<A...> format, A&&... arguments) {
  logText(LogLevel::Fatal, fmt::format(format, std::forward<A>(arguments)...));
}

}  // namespace qn
