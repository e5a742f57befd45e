#pragma once

#include <algorithm>
#include <optional>

#include "engine/base/translation_marker.h"

namespace qn::game_unjustifiedpoints {

/// A time in which unjustified kills are counted.
struct Period {
  const char *id, *tooltip;
  int limit;                 // twice as many under a red or black skull
  int green, yellow, parts;  // a bar has the colour up to so many parts of the limit
};
inline constexpr Period kDay{"day", N_("Unjustified points gained during the last 24 hours.\n%i kill%s left."), 3, 1, 2,
                             3},
    kWeek{"week", N_("Unjustified points gained during the last 7 days.\n%i kill%s left."), 5, 2, 3, 5},
    kMonth{"month", N_("Unjustified points gained during the last 30 days.\n%i kill%s left."), 10, 4, 8, 10};

struct KillStatus {
  int kills, allowed, limit;
  const char* color;
};

/// An allowance that the server has not told is the whole limit.
inline KillStatus standingIn(const Period& period, std::optional<int> allowed, bool hasGraveSkull) {
  const int limit = period.limit * (hasGraveSkull ? 2 : 1), kills = std::max(limit - allowed.value_or(limit), 0);
  const auto isWithin = [&](int parts) { return kills * period.parts <= limit * parts; };
  return {kills, allowed.value_or(limit), limit,
          isWithin(period.green)    ? "green"
          : isWithin(period.yellow) ? "yellow"
                                    : "red"};
}

}  // namespace qn::game_unjustifiedpoints
