#pragma once

#include <cstdint>
#include <map>

namespace qn {

/// What the player has recently put on a tracker, or taken off it, by its id. For a while this overrides the server's
/// reports, which may have been sent before.
class TrackingChoices {
 public:
  void choose(std::uint16_t id, bool isTracked);
  /// The effective state, given the server's report. A report that agrees ends the override.
  bool settle(std::uint16_t id, bool isReported);
  /// Those that still count.
  std::map<std::uint16_t, bool> live() const;

 private:
  struct Choice {
    bool isTracked;
    std::int64_t expiresAt;
  };
  std::map<std::uint16_t, Choice> choices_;
};

}  // namespace qn
