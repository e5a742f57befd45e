/*
 * Remembers for each character which bars and groups are shown, in one settings record under the
 * character's name.
 */
#include "modules/game_skills/shown_parts.h"

#include "engine/system/settings.h"

namespace qn::game_skills {
namespace {

/// By the character's name: 1 for a row whose bar is hidden, and a flag for each group.
constexpr const char* kNode = "skills-hide";

const Record& entry() { return settings().node(kNode).get(session().characterName()).record(); }

void store(std::string_view key, Value value) {
  // Nothing is written while offline or when the value is unchanged.
  if (!session().isOnline() || entry().get(key) == value) return;
  Record changed = entry();
  changed.set(key, std::move(value));
  settings().merge(kNode, {{session().characterName(), std::move(changed)}});
}

const char* keyOf(StatGroup group) {
  constexpr const char* kKeys[] = {"offenceStats_visible", "defenceStats_visible", "miscStats_visible"};
  return kKeys[static_cast<std::size_t>(group)];
}

}  // namespace

// Bars are stored the other way round from groups: 1 means hidden.
bool isBarWanted(std::string_view rowId) { return !Config::asFlag(entry().get(rowId)); }
void setBarWanted(std::string_view rowId, bool on) { store(rowId, on ? 0 : 1); }
// A group with no stored choice is wanted.
bool isGroupWanted(StatGroup group) { return !entry().has(keyOf(group)) || Config::asFlag(entry().get(keyOf(group))); }
void setGroupWanted(StatGroup group, bool on) { store(keyOf(group), on); }

}  // namespace qn::game_skills
