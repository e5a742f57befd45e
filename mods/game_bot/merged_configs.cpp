#include "mods/game_bot/merged_configs.h"

#include <algorithm>

#include "engine/system/data.h"
#include "engine/system/merge.h"

namespace qn::game_bot {

namespace {

bool contains(const Rows& rows, const corelib::StringPair& row) { return std::ranges::count(rows, row) > 0; }
/// These are there once, and stand behind the waypoints.
bool isWaypoint(const corelib::StringPair& row) { return row[0] != "config" && row[0] != "extensions"; }

}  // namespace

std::string mergedJson(const std::string& before, const std::string& ours, const std::string& theirs) {
  try {
    const Value old = before.empty() ? Value() : jsonDecode(before);
    return jsonEncode(merged(old, jsonDecode(ours), jsonDecode(theirs)), 2);
  } catch (const std::exception&) {
    return ours;
  }
}

Rows mergedRows(const Rows& before, Rows ours, const Rows& theirs) {
  if (ours == before) return theirs;
  std::erase_if(ours,
                [&](const auto& row) { return isWaypoint(row) && contains(before, row) && !contains(theirs, row); });
  for (std::size_t i = 0; i < theirs.size(); ++i) {
    if (!isWaypoint(theirs[i]) || contains(before, theirs[i]) || contains(ours, theirs[i])) continue;
    const auto previous = i > 0 ? std::ranges::find(ours, theirs[i - 1]) : ours.end();
    ours.insert(previous == ours.end() ? ours.begin() : previous + 1, theirs[i]);
  }
  return ours;
}

}  // namespace qn::game_bot
