#pragma once

#include <utility>

namespace qn::game_npctrade {

/// Sets a flag until the end of the block, also when that throws.
class WhileSet {
 public:
  explicit WhileSet(bool& flag) : flag_(flag), before_(std::exchange(flag, true)) {}
  ~WhileSet() { flag_ = before_; }
  WhileSet(const WhileSet&) = delete;
  WhileSet& operator=(const WhileSet&) = delete;

 private:
  bool& flag_;
  bool before_;
};

}  // namespace qn::game_npctrade
