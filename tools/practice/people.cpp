/*
 * Turns the table of creatures and the "Creatures" and "Citizens" sections of the town's text into
 * the monsters, spawns and citizens of a TownMap. settle drives it: the races come first, then the
 * sections in their order, so that each spawn can be checked against races that are already in the
 * map. Lines are read as rows by readTable, and traits they lack fall back to the defaults given
 * here. Places stay in the map's own coordinates, which makeTown shifts later.
 */
#include <fmt/format.h>

#include <stdexcept>

#include "engine/base/text.h"
#include "tools/practice/town.h"

namespace qn::art {
namespace {

/// "name  12,34  radius=3 ..." as a row with two columns.
Row rowOf(const std::string& line) { return readTable(line, 2).at(0); }

// The race, the place and the traits must be parted by two blanks: "rat  12,34  radius=5" gives
// radius 5, count 1 and 60 seconds. A line without a place throws from at(0).
MapSpawn spawnOf(const std::string& line) {
  const Row row = rowOf(line);
  MapSpawn spawn;
  spawn.race = row.columns.at(0);
  spawn.at = placesIn(row.columns.at(1)).at(0);
  // placesIn puts everything on floor 7, so another floor has to be set after it.
  spawn.at.z = row.number("z", 7);
  spawn.radius = row.number("radius", 3);
  spawn.count = row.number("count", 1);
  spawn.seconds = row.number("seconds", 60);
  return spawn;
}

MapCitizen citizenOf(const std::string& line) {
  const Row row = rowOf(line);
  MapCitizen citizen;
  citizen.name = row.columns.at(0);
  citizen.at = placesIn(row.columns.at(1)).at(0);
  citizen.radius = row.number("radius", 2);
  citizen.trades = row.has("trades");
  citizen.outfit = outfitOf(row);
  return citizen;
}

void teach(MapCitizen& citizen, std::string_view line) {
  line = trim(line);
  const std::string word(line.substr(0, line.find(' ')));
  std::string speech(trim(line.substr(word.size())));
  if (word == "greets")
    citizen.greeting = speech;
  else if (word == "parts")
    citizen.farewell = speech;
  else if (word == "says")
    citizen.sayings.push_back(speech);
  else
    citizen.answers.emplace_back(word, speech);
}

std::vector<MapLoot> lootOf(const std::string& text) {
  std::vector<MapLoot> loot;
  if (text.empty()) return loot;
  for (std::string_view part : split(text, ',')) {  // "3031x10:60"
    const auto halves = split(part, ':');
    const auto item = split(halves.at(0), 'x');
    // "3031x10:60" gives 3031, 10 and 60; "3031" alone gives 3031, 1 and 100.
    loot.push_back({std::uint16_t(toNumber(item[0]).value_or(0)),
                    std::uint16_t(item.size() > 1 ? toNumber(item[1]).value_or(1) : 1),
                    std::uint8_t(halves.size() > 1 ? toNumber(halves[1]).value_or(100) : 100)});
  }
  return loot;
}

/// What it takes to know a race, and what that is worth, by its stars.
constexpr struct {
  std::array<std::uint32_t, 3> goals;
  std::uint16_t charmPoints;
} kStudies[] = {{{3, 6, 10}, 250}, {{4, 10, 20}, 400}, {{5, 15, 30}, 600}, {{5, 20, 40}, 900}, {{10, 25, 50}, 1500}};
// Resistances are stored without names, so this order is what tells them apart in MapLore.
constexpr std::string_view kElements[] = {"physical", "fire", "earth", "energy", "ice", "holy", "death", "healing"};

MapLore loreOf(const Row& row) {
  // The clamp keeps the index into kStudies valid: "stars=9" counts as 5 and takes the goals 10,
  // 25, 50 and 1500 points.
  MapLore lore{.stars = std::uint8_t(std::clamp<int>(row.number("stars", 1), 1, std::size(kStudies))),
               .occurrence = std::uint8_t(row.number("rare")),
               .isRanged = row.has("ranged")};
  lore.goals = kStudies[lore.stars - 1].goals;
  lore.charmPoints = kStudies[lore.stars - 1].charmPoints;
  for (std::string_view element : kElements) lore.resistances.push_back(std::int16_t(row.number(element, 100)));
  if (row.has("boss")) lore.boss = std::uint8_t(row.number("boss"));
  return lore;
}

}  // namespace

Outfit outfitOf(const Row& row) {
  Outfit outfit;
  outfit.type = row.number("look");
  const std::string colors = row.text("colors");
  const auto parts = split(colors, ',');
  std::uint8_t* fields[] = {&outfit.head, &outfit.body, &outfit.legs, &outfit.feet};
  // Colours count from the head down, so "78,69" sets head and body and leaves legs and feet as
  // they were. Values after the fourth are ignored.
  for (std::size_t i = 0; i < parts.size() && i < 4; ++i) *fields[i] = std::uint8_t(toNumber(parts[i]).value_or(0));
  return outfit;
}

void settle(const std::vector<Section>& text, const std::vector<Row>& creatures, TownMap& map) {
  for (const Row& row : creatures) {
    if (row.section != "Races") continue;
    map.monsters.push_back({row.name(), std::uint32_t(row.number("health", 1)), std::uint32_t(row.number("exp")),
                            std::uint16_t(row.number("speed", 100)), std::uint16_t(row.number("attack")),
                            std::uint16_t(row.number("defense")), std::uint16_t(row.number("corpse")),
                            lootOf(row.text("loot")), loreOf(row)});
  }
  for (const Section& section : text) {
    if (section.kind == "Creatures")
      for (const std::string& line : section.lines) {
        map.spawns.push_back(spawnOf(line));
        const std::string& race = map.spawns.back().race;
        if (std::none_of(map.monsters.begin(), map.monsters.end(), [&](const MapMonster& m) { return m.race == race; }))
          throw std::runtime_error(fmt::format("town.txt: there is no kind of monster called {}", race));
      }
    if (section.kind == "Citizens")
      for (const std::string& line : section.lines) {
        // Indented lines belong to the citizen above them, so the first citizen's own line must
        // come before any of these.
        if (line.starts_with(' '))
          teach(map.citizens.back(), line);
        else
          map.citizens.push_back(citizenOf(line));
      }
  }
}

}  // namespace qn::art
