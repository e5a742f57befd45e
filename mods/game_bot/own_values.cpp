/*
 * Lets scripts use a value at its usual place while each character has one of its own. keep()
 * notes what a new character would find there and then puts this character's stored value into the
 * sandbox, and note() copies the live values back under the character's key. places_ links the
 * two, as only places that were kept are noted.
 */
#include "mods/game_bot/own_values.h"

#include <algorithm>

#include "engine/game/session.h"
#include "mods/game_bot/choices.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {
namespace {

/// "storage._configs.cavebot_configs.selected"
std::string nameOf(const OwnValues::Place& place) {
  std::string name = place.front().asText();
  for (const Value& key : std::span(place).subspan(1)) name += '.' + key.asText();
  return name;
}

/// The table that holds the value of this place.
LiveTable holderOf(const OwnValues::Place& place, LiveTable outer) {
  // Stops before the last key, which callers use on the result. A place needs at least one key, as
  // size() - 1 would wrap around for an empty one.
  for (const Value& key : std::span(place).first(place.size() - 1)) outer = outer.child(key);
  return outer;
}

/// On whichever server.
bool hasAny(const LiveTable& all, const std::string& name) {
  return std::ranges::any_of(all.pairs(), [&](const auto& entry) {
    const std::string character = entry.first.asText();
    // "Ann" matches the keys "Ann" and "Ann, " with more behind it, but not "Anna".
    return character == name || character.starts_with(name + ", ");
  });
}

}  // namespace

OwnValues::Place OwnValues::placeNamed(std::string_view name) {
  Place place;
  for (const std::string_view key : split(name, '.')) {
    const auto number = toNumber(key);  // in a list
    place.push_back(number ? Value(*number) : Value(key));
  }
  return place;
}

OwnValues::OwnValues(ScriptSet& set)
    : set_(set),
      character_(set.host().character),
      wasShared_(!set.storage().pairs().empty() && !set.storage().get(kBeginnings).isTable()) {}

LiveTable OwnValues::ofAll(const Place& place) const { return set_.storage().child(kKey).child(nameOf(place)); }

void OwnValues::keep(const Place& place, Beginning beginning) {
  const auto holds = [&](const Place& kept) {
    // A kept record covers all that is in it: after {"storage", "a"}, keeping {"storage", "a",
    // "b"} changes nothing.
    return kept.size() <= place.size() && std::ranges::equal(kept, std::span(place).first(kept.size()));
  };
  if (std::ranges::any_of(places_, holds)) return;
  places_.push_back(place);
  const LiveTable holder = holderOf(place, set_.names()), all = ofAll(place);
  const Value first = beginning == Beginning::Nothing ? Value() : beginningAt(place, holder.get(place.back()).plain());
  // Read only after beginningAt(), which may just have stored a copy for this very character. A
  // value under the bare name is the second choice.
  Value own = all.get(character_);
  if (own.isNone()) own = all.get(session().characterName());
  holder.set(place.back(), (own.isNone() ? first : own).plain());
  takeParts(place);
}

Value OwnValues::beginningAt(const Place& place, const Value& present) const {
  const LiveTable beginnings = set_.storage().child(kBeginnings);
  const std::string name = nameOf(place);
  const bool isKnown = beginnings.get(name).isTable();
  const LiveTable beginning = beginnings.child(name);  // a list of one, or of none
  // Only the first keep() of a place notes the present value, so later changes by one character do
  // not become the beginning of another. In a formerly shared storage the list stays empty, and a
  // new character gets none.
  if (!isKnown && !wasShared_) beginning.append(present);
  if (!isKnown && wasShared_)
    for (const std::string& character : formerUsers())
      if (const LiveTable all = ofAll(place); !hasAny(all, character)) all.set(character, present);
  return beginning.get(1);
}

/// Former clients kept some of a record's fields for each character, and shared the others.
void OwnValues::takeParts(const Place& place) const {
  // The dot keeps "storage.ab.x" from counting as a part of "storage.a".
  const std::string prefix = nameOf(place) + '.';
  for (const auto& [name, values] : set_.storage().child(kKey).pairs()) {
    if (!name.asText().starts_with(prefix) || !values.isTable()) continue;
    const LiveTable all(values);
    const Value own = all.get(character_);
    if (own.isNone()) continue;
    const Place part = placeNamed(name.text());
    holderOf(part, set_.names()).set(part.back(), own);
    // Once taken, the part is cleared, or it would overwrite the newer field at the next start.
    all.set(character_, {});
  }
}

LiveTable OwnValues::settings(const Place& place, std::span<const Value> defaults) {
  keep(place);
  const LiveTable record = holderOf(place, set_.names()).child(place.back());
  // Of two defaults of the same kind for one key the earlier table's wins, as the record has it by
  // then.
  for (const Value& table : defaults)
    for (const auto& [key, value] : LiveTable(table).pairs())
      if (std::string_view(scriptTypeName(record.get(key))) != scriptTypeName(value)) record.set(key, value.plain());
  return record;
}

void OwnValues::note() const {
  for (const Place& place : places_) {
    const Value own = holderOf(place, set_.names()).get(place.back());
    ofAll(place).set(character_, own.isNone() ? Value(false) : own);  // with none, he would be new there
  }
}

}  // namespace qn::game_bot
