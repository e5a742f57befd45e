/*
 * Reads and changes the stored choices of one battle list, the sort flags among them. A choice is
 * stored twice: by character under the name plus "ByCharacter", and under the plain name as the
 * last one made. Reading takes the character's own first, then the last one made, and for filters
 * the defaults of a new list.
 */
#include "modules/game_battle/list_settings.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_battle {
namespace {

const Record& defaultFilters() {
  static const Record filters = [] {
    Record all;
    // The comparison is of addresses, so it holds for the first entry alone: sortAscByDisplayTime
    // is on and the other seven are off.
    for (const SortFlag& flag : kSortFlags) all.set(flag.name, &flag == kSortFlags);
    return all;
  }();
  return filters;
}

}  // namespace

Record ListSettings::choice(const std::string& name) const {
  const Record& own = get(name + "ByCharacter").record().get(characterKey(session().characterName())).record();
  return own.isEmpty() ? get(name).record() : own;
}

void ListSettings::choose(const std::string& name, Record value) const {
  Record all = get(name + "ByCharacter").record();
  all.set(characterKey(session().characterName()), value);
  set(name + "ByCharacter", std::move(all));
  set(name, std::move(value));
}

Record ListSettings::loadFilters() const {
  const Record stored = choice("filters");
  return stored.isEmpty() ? defaultFilters() : stored;
}

bool ListSettings::getFilter(const std::string& flag) const {
  const Record stored = choice("filters");
  return Config::asFlag((stored.has(flag) ? stored : defaultFilters()).get(flag));
}

bool ListSettings::setFilter(const std::string& flag) const {
  Record filters = loadFilters();
  const bool isSortFlag = defaultFilters().has(flag);
  if (!isSortFlag && !filters.has(flag)) return false;
  if (isSortFlag)
    for (const SortFlag& other : kSortFlags) filters.set(other.name, false);
  // getFilter still reads the settings, which the clearing above has not reached, so this flips
  // the old value. Choosing sortAscByName while it is on writes false, and then no sort flag is
  // on.
  filters.set(flag, !getFilter(flag));
  choose("filters", std::move(filters));
  return true;
}

std::optional<Sort> ListSettings::chosenSort() const {
  const Record filters = loadFilters();
  for (const SortFlag& flag : kSortFlags)
    if (Config::asFlag(filters.get(flag.name))) return flag.sort;
  return std::nullopt;
}

std::string ListSettings::name() const {
  const std::string stored = get("customName").isNone() ? "" : get("customName").asText();
  return stored.empty() ? usualName() : stored;
}

std::string ListSettings::usualName() { return tr("Battle List"); }

}  // namespace qn::game_battle
