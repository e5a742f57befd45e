#pragma once

#include <string>

#include "modules/corelib/string_pairs.h"

namespace qn::game_bot {

// What two clients have made of one text since it was `before`. Where they contradict each other, ours holds.

/// Ours when one of the others cannot be read.
std::string mergedJson(const std::string& before, const std::string& ours, const std::string& theirs);

using Rows = std::vector<corelib::StringPair>;
/// Of a route: a waypoint that the other client has added stands between the same ones as there.
Rows mergedRows(const Rows& before, const Rows& ours, const Rows& theirs);

}  // namespace qn::game_bot
