/*
 * Turns a stored JSON value into a character's two loot lists, and builds the path of the older
 * file from the character's name. fits() and take() both rely on listsIn(), so a value that passes
 * the check is also one that loads. One bad part rejects the whole value.
 */
#include "modules/game_quickloot/loot_file.h"

#include <set>

#include "engine/base/text.h"

namespace qn::game_quickloot {
namespace {

std::optional<LootLists> listsIn(const Value& stored) {
  const Value &filter = stored.record().get("filter"), &loots = stored.record().get("loots");
  if (!filter.isNumber() || (filter.number() != 1 && filter.number() != 2) || loots.list().size() != 2) return {};
  LootLists lists{static_cast<int>(filter.number())};
  for (std::size_t i = 0; i < 2; ++i) {
    const Value& ids = loots.list()[i];
    // An empty list may be stored as {} instead of [], and is taken as empty.
    if (!ids.isList() && !detail::isEmptyTable(ids)) return {};
    std::set<double> seen;
    for (const Value& id : ids.list()) {
      if (!id.isNumber() || id.number() < 0 || id.number() > UINT16_MAX) return {};
      // A repeated id is kept once, at its first place: [7, 7] becomes [7].
      if (seen.insert(id.number()).second) lists.loots[i].push_back(static_cast<std::uint16_t>(id.number()));
    }
  }
  return lists;
}

}  // namespace

std::string lootFileOf(std::string_view character) {
  std::string name;
  bool wasBlank = false;
  for (const char each : toLower(character)) {
    const bool isBlank = each == ' ' || (each >= '\t' && each <= '\r');
    // The exchange has to run for each character to remember the one before. Two blanks in a row
    // thus give one underscore.
    if (std::exchange(wasBlank, isBlank) && isBlank) continue;
    name += static_cast<unsigned char>(each) <= ' ' || each == '\x7f' || each == '/' || each == '\\' ? '_' : each;
  }
  return "/settings/" + name + "_containers.json";
}

void LootFile::take(const Value& stored) const { lists_ = listsIn(stored).value_or(LootLists()); }

bool LootFile::fits(const Value& stored) {
  if (stored.isNone() || listsIn(stored)) return true;
  throw std::runtime_error("it is not a filter and two lists of ids");
}

}  // namespace qn::game_quickloot
