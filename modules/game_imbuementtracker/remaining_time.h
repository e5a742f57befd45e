#pragma once

#include <string>

#include "engine/base/geometry.h"
#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/hunting.h"

namespace qn::game_imbuementtracker {

/// Lets through the items whose first imbuement to end lasts from this many seconds on, up to the next filter's.
struct Filter {
  const char *key, *text;
  std::uint32_t from;
};
inline constexpr Filter kFilters[] = {{"showNoImbuements", N_("Without imbuements"), 0},
                                      {"showLessThan1h", N_("Less than 1 hour left"), 1},
                                      {"showBetween1hAnd3h", N_("1 to 3 hours left"), 3600},
                                      {"showMoreThan3h", N_("More than 3 hours left"), 10800}};

/// The one that decides whether the item is listed; none for an item that never is.
const Filter* filterOf(const event::TrackedItem& item);

struct TimeLabel {
  std::string text;  // empty when the time is up
  Color color;
};
TimeLabel labelOf(std::uint32_t seconds);

}  // namespace qn::game_imbuementtracker
