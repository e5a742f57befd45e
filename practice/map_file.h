#pragma once

#include <string>
#include <vector>

#include "engine/protocol/records.h"

// The practice world's town, as tools/practice makes it and the server reads it. Its bytes follow from these structs
// (see wire.h).

namespace qn {

/// An item on the map or in a container.
struct MapItem {
  std::uint16_t id = 0;
  std::uint16_t count = 0;                                        // of a stack, else 0
  std::string text;                                               // what is written on it
  std::vector<std::pair<std::uint16_t, std::uint16_t>> contents;  // ids and counts
};
DESCRIBE(MapItem, id, count, text, contents)

/// All things of a square, ground first, in the order in which they are drawn.
using MapStack = std::vector<MapItem>;

struct MapFloor {
  std::uint8_t z = 7;
  /// Row by row, which stack lies on the square: 0 for none, 1 for the first.
  std::vector<std::uint16_t> squares;
};
DESCRIBE(MapFloor, z, squares)

/// A named part of the town on one floor; both corners belong to it.
struct MapPlace {
  std::string name;
  std::string kind;  // "temple", "depot", "shop", "house", "bank", "wild"
  Position from, to;
  bool isProtected = false;  // nobody fights there

  bool holds(const Position& at) const {
    return at.z == from.z && at.x >= from.x && at.x <= to.x && at.y >= from.y && at.y <= to.y;
  }
};
DESCRIBE(MapPlace, name, kind, from, to, isProtected)

/// Who steps on, or uses, the thing at `from` comes to `to`.
struct MapPassage {
  Position from, to;
  bool isUsed = false;  // a ladder or a grate, not stairs
};
DESCRIBE(MapPassage, from, to, isUsed)

/// Creatures that live around a place.
struct MapSpawn {
  std::string race;
  Position at;
  std::uint8_t radius = 3;
  std::uint8_t count = 1;
  std::uint16_t seconds = 60;  // until one comes back
};
DESCRIBE(MapSpawn, race, at, radius, count, seconds)

/// Somebody who lives in the town. What a trader sells and pays for stands in the game data (NpcSale).
struct MapCitizen {
  std::string name;
  Outfit outfit;
  Position at;
  std::uint8_t radius = 2;  // how far he strolls
  std::string greeting, farewell;
  std::vector<std::pair<std::string, std::string>> answers;  // a word, and what he says to it
  std::vector<std::string> sayings;                          // what he says to nobody
  bool trades = false;
};
DESCRIBE(MapCitizen, name, outfit, at, radius, greeting, farewell, answers, sayings, trades)

struct MapLoot {
  std::uint16_t item = 0;
  std::uint16_t count = 1;    // at most
  std::uint8_t chance = 100;  // percent
};
DESCRIBE(MapLoot, item, count, chance)

/// What the bestiary tells of a kind of monster.
struct MapLore {
  std::uint8_t stars = 1, occurrence = 0;
  std::array<std::uint32_t, 3> goals{};  // kills
  std::uint16_t charmPoints = 0;         // for the last goal
  bool isRanged = false;
  std::vector<std::int16_t> resistances;  // percent of the usual damage, in the order of CombatElement
  std::optional<std::uint8_t> boss;       // its category; a boss stands in the bosstiary instead
};
DESCRIBE(MapLore, stars, occurrence, goals, charmPoints, isRanged, resistances, boss)

/// What a kind of monster can do; its name and looks stand in the game data (Race).
struct MapMonster {
  std::string race;
  std::uint32_t health = 1, experience = 0;
  std::uint16_t speed = 100, attack = 0, defense = 0;
  std::uint16_t corpse = 0;
  std::vector<MapLoot> loot;
  MapLore lore = {};
};
DESCRIBE(MapMonster, race, health, experience, speed, attack, defense, corpse, loot, lore)

struct TownMap {
  std::string name;
  std::uint16_t x = 0, y = 0;  // its north-western square
  std::uint16_t width = 0, height = 0;
  Position temple;  // where characters begin and come back to life
  std::vector<MapStack> stacks;
  std::vector<MapFloor> floors;
  std::vector<MapPlace> places;
  std::vector<MapPassage> passages;
  std::vector<MapSpawn> spawns;
  std::vector<MapCitizen> citizens;
  std::vector<MapMonster> monsters;

  /// The things of a square, or none.
  const MapStack* stackAt(const Position& at) const {
    if (at.x < x || at.y < y || at.x >= x + width || at.y >= y + height) return nullptr;
    for (const MapFloor& floor : floors)
      if (floor.z == at.z) {
        const std::size_t stack = floor.squares[std::size_t(at.y - y) * width + (at.x - x)];
        return stack > 0 ? &stacks[stack - 1] : nullptr;
      }
    return nullptr;
  }
};
DESCRIBE(TownMap, name, x, y, width, height, temple, stacks, floors, places, passages, spawns, citizens, monsters)

inline std::string writeTown(const TownMap& town) {
  OutputMessage out;
  writeTo(out, town);
  return std::move(out.bytes());
}

/// Throws BrokenMessage for bytes that are no town.
inline TownMap readTown(std::string_view bytes) {
  InputMessage in(bytes);
  TownMap town;
  readFrom(in, town);
  if (in.unread() > 0) throw BrokenMessage("the map is longer than its content");
  for (const MapFloor& floor : town.floors) {
    if (floor.squares.size() != std::size_t(town.width) * town.height) throw BrokenMessage("a floor lacks squares");
    for (std::uint16_t stack : floor.squares)
      if (stack > town.stacks.size()) throw BrokenMessage("a square holds what does not exist");
  }
  return town;
}

}  // namespace qn
