#include "mods/game_bot/own_values.h"

#include <algorithm>

#include "engine/game/session.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {
namespace {

/// "storage._configs.cavebot_configs.selected"
std::string nameOf(const OwnValues::Place& place) {
  std::string name = place.front().asText();
  for (const Value& key : std::span(place).subspan(1)) name += '.' + key.asText();
  return name;
}

/// The table that holds the value; none while there is no such table.
std::optional<LiveTable> holderOf(const OwnValues::Place& place, const LiveTable& names) {
  Value holder = names.asValue();
  for (const Value& key : std::span(place).first(place.size() - 1)) {
    holder = LiveTable(holder).get(key);
    if (!holder.isTable()) return std::nullopt;
  }
  return LiveTable(holder);
}

}  // namespace

OwnValues::OwnValues(ScriptSet& set) : set_(set), character_(set.host().character) {}

LiveTable OwnValues::ofAll(const Place& place) const { return set_.storage().child(kKey).child(nameOf(place)); }

void OwnValues::keep(const Place& place, Newcomer newcomer) {
  if (std::ranges::count(places_, place, &std::pair<Place, Newcomer>::first) > 0) return;
  places_.emplace_back(place, newcomer);
  // What an older client has left is whoever's comes first.
  const bool isNobodys = !set_.storage().child(kKey).get(nameOf(place)).isTable();
  const LiveTable all = ofAll(place);
  if (const std::string& name = session().characterName(); name != character_ && all.get(character_).isNone()) {
    // Kept when servers were not told apart: the first one takes it over.
    all.set(character_, all.get(name));
    all.set(name, {});
  }
  const Value own = all.get(character_);
  const auto holder = holderOf(place, set_.names());
  if (holder && (!own.isNone() || (!isNobodys && newcomer == Newcomer::BeginsWithNothing)))
    holder->set(place.back(), own);
}

void OwnValues::note() const {
  for (const auto& [place, newcomer] : places_) {
    const LiveTable all = ofAll(place);
    const auto holder = holderOf(place, set_.names());
    const Value own = holder ? holder->get(place.back()) : all.get(character_);
    // Who leaves nothing there is no newcomer any more, to whom another's value could fall.
    all.set(character_, own.isNone() && newcomer == Newcomer::TakesWhatIsThere ? Value(false) : own);
  }
}

}  // namespace qn::game_bot
