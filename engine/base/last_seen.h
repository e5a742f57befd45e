#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/clock.h"

namespace qn {

constexpr int kHandMs = 200;  // nobody answers any faster to what he sees

/// What a place has shown until a moment ago. The player's hand follows his eye: when an answer of the server puts
/// something else there just before he presses, he still means what he saw.
///
///     seen_.changesFrom(item);                      // before the next one takes the place
///     if (const auto* aimed = seen_.aimedAt()) ...  // as he presses: else he means what is there now
template <class T>
class LastSeen {
 public:
  void changesFrom(T shown) {
    const std::int64_t now = clockMillis();
    std::erase_if(past_, [&](const Past& past) { return past.until <= now - kRememberedMs; });
    past_.push_back({std::move(shown), now});
  }
  /// The player has changed it himself, and knows what to expect there.
  void forget() { past_.clear(); }

  /// What was there at that moment, by the clock. Null: the same as now, or he has had the time to see the change.
  const T* at(std::int64_t moment) const {
    const std::int64_t from = std::max(moment, clockMillis() - kRememberedMs);
    const auto found = std::ranges::find_if(past_, [&](const Past& past) { return past.until > from; });
    return found == past_.end() ? nullptr : &found->shown;
  }
  /// What he saw when he set out for the press that is being heard.
  const T* aimedAt() const { return at(clockMillis() - kHandMs); }
  /// For a place that notes each thing as it vanishes: whether one that fits was still in sight when he set out.
  template <class F>
  bool hadWhenAiming(F isMeant) const {
    const std::int64_t from = clockMillis() - kHandMs;
    return std::ranges::any_of(past_, [&](const Past& past) { return past.until > from && isMeant(past.shown); });
  }

 private:
  static constexpr int kRememberedMs = 300;
  struct Past {
    T shown;
    std::int64_t until;
  };
  std::vector<Past> past_;  // the oldest first
};

}  // namespace qn
