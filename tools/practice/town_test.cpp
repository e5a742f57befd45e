/*
 * Builds the practice world once from its text files and checks it as a whole: ids must have
 * definitions, a search on foot from the temple must come near the citizens, spawns and places,
 * and the town must come back the same after writing and reading. These tests share one world
 * through world(), which is handed out as const, so none can disturb the next. The last test reads
 * tables from literals instead.
 */
#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "engine/things/thing_types.h"
#include "tools/practice/tile_package.h"
#include "tools/practice/town.h"

namespace qn::art {
namespace {

/// The practice world as it is shipped.
struct World {
  // The order of these members matters: they are built from top to bottom, and the catalogue takes
  // things, creatures and tiles, while the town takes the catalogue.
  std::vector<Row> things = readTable(readText("tools/practice/things.txt"), 3);
  std::vector<Row> creatures = readTable(readText("tools/practice/creatures.txt"), 3);
  TilePackage tiles;
  Catalogue catalogue{things, creatures, tiles};
  TownMap town = makeTown(readText("tools/practice/town.txt"), catalogue, things, creatures);
  Ref<ThingTypes> types = make<ThingTypes>();

  World() { types->setDefinitions(catalogue.definitions()); }
};
// Built at the first call, and kept until the program ends, as nothing deletes it.
const World& world() {
  static const World* world = new World;
  return *world;
}

/// Whether a player can stand there, once he has opened the doors.
bool canStand(const Position& at) {
  const MapStack* stack = world().town.stackAt(at);
  if (!stack || !world().types->thingType(stack->front().id)->has(ThingAttribute::Ground)) return false;
  for (const MapItem& item : *stack) {
    const ThingType* type = world().types->thingType(item.id);
    // Closed doors block too, so a blocking thing passes if "door" stands anywhere in its name.
    if (type->has(ThingAttribute::NotWalkable) && type->name().find("door") == std::string::npos) return false;
  }
  return true;
}

// A breadth-first search by straight steps and passages; a square that could be entered only
// diagonally stays out.
std::set<std::tuple<int, int, int>> reachable() {
  std::set<std::tuple<int, int, int>> seen;
  std::deque<Position> next = {world().town.temple};
  while (!next.empty()) {
    const Position at = next.front();
    next.pop_front();
    // A blocked square never gets into the set, and one already seen is not spread from again,
    // which ends the search.
    if (!canStand(at) || !seen.emplace(at.x, at.y, at.z).second) continue;
    for (const MapPassage& passage : world().town.passages)
      if (passage.from == at) next.push_back(passage.to);
    for (const auto& [x, y] : {std::pair(0, 1), {0, -1}, {1, 0}, {-1, 0}})
      next.push_back({std::uint16_t(at.x + x), std::uint16_t(at.y + y), at.z});
  }
  return seen;
}

TEST(PracticeWorld, HasEveryThingThatTheClientKnowsByNumber) {
  for (int id : {3031, 3035, 3043, 22118, 3497, 3498, 3499, 3500, 3502, 12902, 37160, 37110, 51442, 30, 266, 268})
    EXPECT_TRUE(world().types->thingType(id)) << id;
  // The second layer is the mask by which an outfit is coloured.
  for (int look : {128, 130, 136})
    EXPECT_EQ(world().types->thingType(look, ThingCategory::Creature)->frames().layers, 2);
}

TEST(PracticeWorld, IsMadeOfThingsThatExist) {
  for (const MapStack& stack : world().town.stacks)
    for (const MapItem& item : stack) ASSERT_TRUE(world().types->thingType(item.id)) << item.id;
  for (const MapMonster& monster : world().town.monsters) {
    EXPECT_TRUE(monster.corpse == 0 || world().types->thingType(monster.corpse)) << monster.race;
    for (const MapLoot& loot : monster.loot)
      EXPECT_TRUE(world().types->thingType(loot.item)) << monster.race << loot.item;
  }
  for (const auto& [id, name, outfit, category] : world().catalogue.definitions().staticData.value.races)
    EXPECT_TRUE(world().types->thingType(outfit->type, ThingCategory::Creature)) << name;
}

TEST(PracticeWorld, CanBeWalkedFromTheTempleToEveryPlaceAndCreature) {
  const auto seen = reachable();
  // Looks at a square of 2 * radius + 1 each way on the same floor: radius 3 gives 49 places. So a
  // citizen on a blocked square still passes.
  const auto isNear = [&](const Position& at, int radius) {
    for (int y = -radius; y <= radius; ++y)
      for (int x = -radius; x <= radius; ++x)
        if (seen.contains({at.x + x, at.y + y, at.z})) return true;
    return false;
  };
  for (const MapCitizen& citizen : world().town.citizens) EXPECT_TRUE(isNear(citizen.at, 3)) << citizen.name;
  for (const MapSpawn& spawn : world().town.spawns)
    EXPECT_TRUE(isNear(spawn.at, spawn.radius)) << spawn.race << spawn.at.text();
  for (const MapPlace& place : world().town.places) {
    const Position middle{std::uint16_t((place.from.x + place.to.x) / 2),
                          std::uint16_t((place.from.y + place.to.y) / 2), place.from.z};
    EXPECT_TRUE(isNear(middle, 2)) << place.name << " " << int(place.from.z);
  }
}

TEST(PracticeWorld, IsReadAsItWasWritten) {
  const std::string bytes = writeTown(world().town);
  const TownMap read = readTown(bytes);
  // Comparing bytes covers whatever writeTown() stores, without naming the fields.
  EXPECT_EQ(writeTown(read), bytes);
  EXPECT_EQ(read.stackAt(read.temple)->front().id, world().town.stackAt(read.temple)->front().id);
  EXPECT_FALSE(read.stackAt({1, 1, 7}));
  EXPECT_THROW(readTown(bytes.substr(0, bytes.size() / 2)), BrokenMessage);
  TownMap broken = read;
  broken.floors[0].squares[0] = 65535;
  EXPECT_THROW(readTown(writeTown(broken)), BrokenMessage);
}

TEST(Table, SaysWhereARowIsWrong) {
  // Row 7 overrides both traits of its heading, weight 5 with 3 and pickup with "no", which has()
  // takes as absent. Row 8 inherits pickup.
  const auto rows = readTable("[Food]  pickup weight=5\n# none\n7  red apple  apple  weight=3 pickup=no\n8  pear\n", 3);
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0].name(), "red apple");
  EXPECT_EQ(rows[0].number("weight"), 3);
  EXPECT_FALSE(rows[0].has("pickup"));
  EXPECT_TRUE(rows[1].has("pickup"));
  EXPECT_EQ(rows[1].tile(), "");
  EXPECT_THROW(readTable("\n[Food\n", 3), std::runtime_error);
}

}  // namespace
}  // namespace qn::art
