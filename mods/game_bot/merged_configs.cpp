/*
 * Merges two versions of a config against the text that both began from. JSON goes through the
 * general merge. Routes are merged row by row: the waypoints are matched with the old ones by
 * their longest common sequence, then the old rows are walked once while both sides' additions are
 * put in between. The settings rows are kept out of that and added at the end.
 */
#include "mods/game_bot/merged_configs.h"

#include <algorithm>
#include <functional>
#include <optional>

#include "engine/system/data.h"
#include "engine/system/merge.h"

namespace qn::game_bot {

namespace {

/// The settings are there once, and stand behind the waypoints.
bool isWaypoint(const corelib::StringPair& row) { return row[0] != "config" && row[0] != "extensions"; }

Rows waypointsOf(const Rows& rows) {
  Rows waypoints;
  std::ranges::copy_if(rows, std::back_inserter(waypoints), isWaypoint);
  return waypoints;
}

/// Where each row of `before` stands now, or none: the longest sequence that both have.
std::vector<std::optional<std::size_t>> placesNow(const Rows& before, const Rows& now) {
  // One row and one column more than needed, all zero, so that i + 1 and j + 1 stay in range at
  // the ends.
  std::vector common(before.size() + 1, std::vector<int>(now.size() + 1));  // how many from here on
  for (std::size_t i = before.size(); i-- > 0;)
    for (std::size_t j = now.size(); j-- > 0;)
      common[i][j] = before[i] == now[j] ? common[i + 1][j + 1] + 1 : std::max(common[i + 1][j], common[i][j + 1]);
  std::vector<std::optional<std::size_t>> places(before.size());
  // On a tie the old row is given up first. Places that are found rise from row to row, which
  // mergedRows needs to step forward through both lists.
  for (std::size_t i = 0, j = 0; i < before.size() && j < now.size();) {
    if (before[i] == now[j])
      places[i++] = j++;
    else
      common[i + 1][j] >= common[i][j + 1] ? ++i : ++j;
  }
  return places;
}

}  // namespace

// Without an earlier text the two are merged against no value. An error in reading any of the
// three gives back ours.
std::string mergedJson(const std::string& before, const std::string& ours, const std::string& theirs) {
  try {
    const Value old = before.empty() ? Value() : jsonDecode(before);
    return jsonEncode(merged(old, jsonDecode(ours), jsonDecode(theirs)), 2);
  } catch (const std::exception&) {
    return ours;
  }
}

Rows mergedRows(const Rows& before, const Rows& ours, const Rows& theirs) {
  // If one side changed nothing, the other is taken whole, with its settings.
  if (ours == before) return theirs;
  if (theirs == before) return ours;
  const Rows old = waypointsOf(before), own = waypointsOf(ours), others = waypointsOf(theirs);
  const auto inOwn = placesNow(old, own), inOthers = placesNow(old, others);
  Rows both;
  auto nextOwn = own.begin(), nextOther = others.begin();
  // Takes what each side has added up to the given ends, ours first. If both added the same rows,
  // they are taken once.
  const auto takeAdded = [&](auto ownEnd, auto othersEnd) {
    const bool isSame = std::equal(nextOwn, ownEnd, nextOther, othersEnd);
    both.insert(both.end(), nextOwn, ownEnd);
    if (!isSame) both.insert(both.end(), nextOther, othersEnd);
    nextOwn = ownEnd;
    nextOther = othersEnd;
  };
  // An old row stays only if both still have it. From "a b", with ours "a x b" and theirs "a",
  // comes "a x": x is taken as added before b, and b falls away because they deleted it.
  for (std::size_t i = 0; i < old.size(); ++i) {
    takeAdded(inOwn[i] ? own.begin() + *inOwn[i] : nextOwn, inOthers[i] ? others.begin() + *inOthers[i] : nextOther);
    if (inOwn[i] && inOthers[i]) both.push_back(old[i]);
    // Steps over the old row even when it was not kept, or it would be taken for an added one next
    // time.
    if (inOwn[i]) ++nextOwn;
    if (inOthers[i]) ++nextOther;
  }
  // What was added behind the last old row.
  takeAdded(own.end(), others.end());
  std::ranges::copy_if(ours, std::back_inserter(both), std::not_fn(isWaypoint));
  return both;
}

}  // namespace qn::game_bot
