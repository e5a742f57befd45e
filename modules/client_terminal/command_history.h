#pragma once

#include <algorithm>
#include <string>
#include <vector>

namespace qn::client_terminal {

/// The typed commands, and the position while the player browses them.
class CommandHistory {
 public:
  static constexpr std::size_t kLongest = 1000;

  /// Oldest first.
  const std::vector<std::string>& entries() const { return entries_; }
  /// Unless it repeats the newest. The player stands on a fresh line again.
  void add(const std::string& command) {
    position_ = 0;
    if (entries_.empty() || entries_.back() != command) entries_.push_back(command);
    if (entries_.size() > kLongest) entries_.erase(entries_.begin());
  }
  /// So many entries towards the oldest, or back to the fresh line, which keeps what was typed.
  std::string step(int steps, const std::string& typed) {
    if (position_ == 0) fresh_ = typed;
    position_ = std::clamp(position_ + steps, 0, static_cast<int>(entries_.size()));
    return position_ ? entries_.end()[-position_] : fresh_;
  }

 private:
  std::vector<std::string> entries_;
  std::string fresh_;
  int position_ = 0;
};

}  // namespace qn::client_terminal
