#include "modules/game_battle/list_settings.h"

#include "engine/base/translate.h"

namespace qn::game_battle {
namespace {

const Record& defaultFilters() {
  static const Record filters = [] {
    Record all;
    for (const SortFlag& flag : kSortFlags) all.set(flag.name, &flag == kSortFlags);
    return all;
  }();
  return filters;
}

}  // namespace

Record ListSettings::loadFilters() const {
  const Record& stored = get("filters").record();
  return stored.isEmpty() ? defaultFilters() : stored;
}

bool ListSettings::getFilter(const std::string& flag) const {
  const Record& stored = get("filters").record();
  return Config::asFlag((stored.has(flag) ? stored : defaultFilters()).get(flag));
}

bool ListSettings::setFilter(const std::string& flag) const {
  Record filters = loadFilters();
  const bool isSortFlag = defaultFilters().has(flag);
  if (!isSortFlag && !filters.has(flag)) return false;
  if (isSortFlag)
    for (const SortFlag& other : kSortFlags) filters.set(other.name, false);
  filters.set(flag, !getFilter(flag));
  set("filters", std::move(filters));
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
