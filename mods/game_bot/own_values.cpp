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

/// The table that holds the value; none while there is no such table.
std::optional<LiveTable> holderOf(const OwnValues::Place& place, const LiveTable& names) {
  Value holder = names.asValue();
  for (const Value& key : std::span(place).first(place.size() - 1)) {
    holder = LiveTable(holder).get(key);
    if (!holder.isTable()) return std::nullopt;
  }
  return LiveTable(holder);
}

/// What one of his name has on another server, or else from an older client.
Value ofNamesake(const LiveTable& all) {
  const std::string name = session().characterName();
  std::string namesake;
  for (const auto& [user, value] : all.pairs())
    if (const std::string key = user.asText(); key.starts_with(name + ", ") && (namesake.empty() || key < namesake))
      namesake = key;
  return all.get(namesake.empty() ? name : namesake).plain();
}

bool isOfThisClient(const std::pair<Value, Value>& entry) {
  const std::string user = entry.first.asText();
  return hasUsedBot(user.substr(0, user.find(", ")));
}

/// Whoever has his macros there: every set keeps them.
std::vector<std::string> usersOf(const LiveTable& storage) {
  const Value macros = storage.child(OwnValues::kKey).get("storage._macros");
  if (!macros.isTable()) return olderUsers();
  std::vector<std::string> users;
  for (const auto& [user, states] : LiveTable(macros).pairs()) users.push_back(user.asText());
  return users;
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

OwnValues::OwnValues(ScriptSet& set) : set_(set), character_(set.host().character), users_(usersOf(set.storage())) {}

LiveTable OwnValues::ofAll(const Place& place) const { return set_.storage().child(kKey).child(nameOf(place)); }

bool OwnValues::isKept(const Place& place) const {
  return std::ranges::any_of(places_, [&](const Place& kept) {
    return kept.size() <= place.size() && std::ranges::equal(kept, std::span(place).first(kept.size()));
  });
}

void OwnValues::reserve(const Place& place) {
  if (place.size() > 1 && place[0] == Value("storage") && !isReserved(place[1])) reserved_.push_back(place[1]);
}

void OwnValues::keep(const Place& place, Kind kind) {
  reserve(place);
  if (isKept(place)) return;
  places_.push_back(place);
  const auto holder = holderOf(place, set_.names());
  const bool isKeptForAll = !set_.storage().child(kKey).get(nameOf(place)).isTable();
  const LiveTable all = ofAll(place);
  if (isKeptForAll && holder && kind != Kind::Hunt) {
    for (const std::string& user : users_) all.set(user, holder->get(place.back()).plain());
    keepInner(nameOf(place) + '.', all);
  }
  Value own = all.get(character_);
  if (own.isNone() && kind != Kind::Hunt) own = ofNamesake(all);
  if (own.isNone() && kind == Kind::Rules && holder && std::ranges::none_of(all.pairs(), isOfThisClient))
    own = holder->get(place.back());
  if (holder && (!own.isNone() || kind != Kind::Choice)) holder->set(place.back(), own);
}

void OwnValues::keepInner(const std::string& prefix, const LiveTable& all) const {
  for (const auto& [name, values] : set_.storage().child(kKey).pairs()) {
    if (!name.asText().starts_with(prefix) || !values.isTable()) continue;
    const Place inner = placeNamed(std::string_view(name.text()).substr(prefix.size()));
    for (const auto& [user, value] : LiveTable(values).pairs()) {
      if (!all.get(user).isTable()) continue;
      LiveTable record = all.child(user);
      for (const Value& key : std::span(inner).first(inner.size() - 1)) record = record.child(key);
      record.set(inner.back(), value);
    }
  }
}

LiveTable OwnValues::settings(const Place& place, const LiveTable& switches, const LiveTable& shared,
                              const LiveTable& rules) {
  reserve(place);
  LiveTable record = set_.names();
  for (const Value& key : place) record = record.child(key);
  for (const auto& [values, kind] : {std::pair(switches, Kind::Switch), std::pair(rules, Kind::Rules)})
    for (const auto& [key, value] : values.pairs()) {
      Place own = place;
      own.push_back(key);
      keep(own, kind);
    }
  for (const LiveTable& defaults : {switches, shared, rules})
    for (const auto& [key, value] : defaults.pairs())
      if (std::string_view(scriptTypeName(record.get(key))) != scriptTypeName(value)) record.set(key, value.plain());
  return record;
}

void OwnValues::note() const {
  for (const Place& place : places_) {
    const auto holder = holderOf(place, set_.names());
    if (!holder) continue;
    const Value own = holder->get(place.back());
    ofAll(place).set(character_, own.isNone() ? Value(false) : own);  // with none, he would be new there
  }
}

}  // namespace qn::game_bot
