#pragma once

#include <string>
#include <utility>

namespace qn {

/// During its lifetime, missing pictures and fonts are reported with the file and line that name them.
class SourceLineScope {
 public:
  SourceLineScope(const std::string& file, int line)
      : file_(file), line_(line), before_(std::exchange(latest_, this)) {}
  ~SourceLineScope() { latest_ = before_; }
  SourceLineScope(const SourceLineScope&) = delete;
  SourceLineScope& operator=(const SourceLineScope&) = delete;

  /// "/modules/M/window.qnui:12: " to begin a report with, or nothing.
  static std::string place() {
    if (!latest_ || latest_->file_.empty()) return {};
    return latest_->file_ + ":" + std::to_string(latest_->line_) + ": ";
  }

 private:
  static inline const SourceLineScope* latest_ = nullptr;
  const std::string& file_;
  int line_;
  const SourceLineScope* before_;
};

}  // namespace qn
