#pragma once

#include <string>
#include <utility>

namespace qn {

/// During its lifetime, missing pictures and fonts are reported with the file and line that name them.
class AskedFrom {
 public:
  AskedFrom(const std::string& file, int line) : file_(file), line_(line), before_(std::exchange(latest_, this)) {}
  ~AskedFrom() { latest_ = before_; }
  AskedFrom(const AskedFrom&) = delete;
  AskedFrom& operator=(const AskedFrom&) = delete;

  /// "/modules/M/window.qnui:12: " to begin a report with, or nothing.
  static std::string place() {
    if (!latest_ || latest_->file_.empty()) return {};
    return latest_->file_ + ":" + std::to_string(latest_->line_) + ": ";
  }

 private:
  static inline const AskedFrom* latest_ = nullptr;
  const std::string& file_;
  int line_;
  const AskedFrom* before_;
};

}  // namespace qn
