#pragma once

#include "modules/game_analyser/curve.h"

namespace qn::game_analyser {

/// Damage or healing as it comes: its sum, its rate in points a second, and the graph of that rate. In session mode the
/// rate is that of the last hour, and the graph has one average for each minute.
class HitMeter {
 public:
  explicit HitMeter(std::int64_t windowMs) : windowMs_(windowMs) {}

  void add(std::uint32_t amount);
  /// The mode stays.
  void clear();
  void setSessionMode(bool on);
  /// Once a second.
  void step();
  /// Takes a minute's average, if a minute has passed.
  void updateMinuteData();

  std::int64_t total() const { return total_; }
  /// As of the last step.
  std::int64_t current() const { return current_; }
  std::int64_t highest() const { return highest_; }
  /// What came within so long, over the time since the first of it, at least a second.
  std::int64_t rateWithin(std::int64_t ms) const;
  std::size_t keptHits() const { return hits_.size(); }

  void showGraph(LineGraph& graph, Widget& axis);

 private:
  struct Hit {
    std::int64_t tick, totalBefore;
  };
  struct Minute {
    double average;
    std::int64_t end;
  };
  static constexpr std::size_t kPoints = 400, kSessionPoints = 3600, kMinutes = 60;

  std::deque<Hit>::const_iterator firstSince(std::int64_t tick) const;
  std::int64_t totalBefore(std::int64_t tick) const;
  void forgetOldHits();

  std::int64_t windowMs_, total_ = 0, current_ = 0, highest_ = 0, lastMinuteUpdate_ = 0;
  bool isSessionMode_ = false;
  std::deque<Hit> hits_;  // of the last hour
  std::deque<Minute> minutes_;
  Curve curve_{kPoints};
};

}  // namespace qn::game_analyser
