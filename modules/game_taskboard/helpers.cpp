/*
 * Looks up balances and the looks of races, and reads numbers and records out of loosely typed
 * script values. Missing data gives a fallback instead of an error.
 */
#include "modules/game_taskboard/helpers.h"

#include "engine/game/session.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_taskboard {

std::uint64_t balanceOf(ResourceType kind) {
  const LocalPlayer* player = session().localPlayer();
  return player ? player->resourceBalance(kind).value_or(0) : 0;
}

RaceLook lookOfRace(int raceId) {
  const std::optional<Race> race = raceId > 0 ? ThingTypes::the().race(raceId) : std::nullopt;
  if (!race) return {tr("Unknown"), {}};
  // A race with data but no name still keeps its outfit.
  return {race->name.empty() ? tr("Unknown") : capitalizeWords(race->name), race->outfit};
}

RaceLook lookOfWeeklyRace(int raceId) { return raceId == 0 ? RaceLook{tr("Any Creature")} : lookOfRace(raceId); }

std::optional<std::int64_t> wholeOf(const Value& value) {
  // A text is tried as a number first: "12" goes on to the conversion, "abc" ends here with none.
  if (!value.isNumber() && !(value.isText() && toNumber(value.text()))) return {};
  return fromValue<std::int64_t>(value);
}

std::int64_t wholeIn(const Record& record, std::string_view field, std::int64_t otherwise) {
  return wholeOf(record.get(field)).value_or(otherwise);
}

std::vector<Record> recordsOf(const Value& list) {
  // Kept in a variable so that the list lives as long as the loop over it.
  const Value entries = list.plain();
  std::vector<Record> records;
  for (const Value& entry : entries.list()) records.push_back(entry.plain().record());
  return records;
}

}  // namespace qn::game_taskboard
