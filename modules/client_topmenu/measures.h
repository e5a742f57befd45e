#pragma once

#include <algorithm>
#include <string>

namespace qn::client_topmenu {

/// The round-trip time to the server, as it is displayed.
struct Lag {
  const char* level;  // "unknown", "low", "medium" or "high": names colours and pictures
  std::string onBar;  // "Ping: 34 ms"
  std::string onMap;  // "Low lag (34 ms)"
};
/// Below 0 it is not known.
Lag lagOf(int ping);

/// Frames a second over some time.
class FrameRates {
 public:
  void add(int rate) {
    lowest_ = isEmpty_ ? rate : std::min(lowest_, rate);
    highest_ = isEmpty_ ? rate : std::max(highest_, rate);
    isEmpty_ = false;
  }
  /// The lowest, the middle and the highest, a line each.
  std::string text() const;

 private:
  bool isEmpty_ = true;
  int lowest_ = 0, highest_ = 0;
};

}  // namespace qn::client_topmenu
