/*
 * Builds a tiny two-floor world for tests: the thing types, the map with its passages and one
 * inhabitant, and both as files in a temporary folder. testTown() reads its squares from a
 * drawing, and at() turns a place in that drawing into a position in the world, so tests and map
 * count from the same corner.
 */
#pragma once

#include "engine/system/disk_folder.h"
#include "engine/system/temporary_folder.h"
#include "engine/things/definitions.h"
#include "practice/map_file.h"

// A world that is small enough to be known by heart, for tests:
//
//     z 7   #########     A temple T, stairs > down to the cellar, a ladder H up from there,
//           #.......#     a door +, a chest C with an apple, and a chair h.
//           #.T.>.C.#
//           #.......#     (1000, 1000) is the corner.
//           ####+####
//           #...h...#
//           #########

namespace qn::practice {

inline constexpr std::uint16_t kGrass = 4400, kWall = 1100, kClosedDoor = 1629, kOpenDoor = 1630, kStairs = 1960,
                               kLadder = 1948, kChest = 2365, kChair = 2330, kTurnedChair = 2331, kApple = 3585,
                               kSword = 3264, kAnvil = 2309, kBackpack = 2854, kBag = 2853;

// at(4, 2) is (1004, 1002, 7), the square of the stairs.
inline Position at(int x, int y, int z = 7) {
  return {static_cast<std::uint16_t>(1000 + x), static_cast<std::uint16_t>(1000 + y), static_cast<std::uint8_t>(z)};
}

inline Definitions testDefinitions() {
  using enum ThingAttribute;
  Definitions definitions;
  // Gives each type the same speed, weight and sprite, so that a test depends only on the
  // attributes and capacity named below.
  const auto add = [&](std::uint16_t id, const char* name, std::vector<ThingAttribute> attributes, int capacity = 0) {
    ThingRecord record{.id = id, .name = name, .attributes = std::move(attributes)};
    record.capacity = static_cast<std::uint8_t>(capacity);
    record.groundSpeed = 100;
    record.weight = 100;
    record.frames.sprites.value = {0};
    // Makes the bag and the backpack wearable on the back; the chest has a capacity too, but stays
    // furniture.
    if (capacity > 0 && id != kChest) record.equipment = Equipment{.clothSlot = std::uint8_t(InventorySlot::Back)};
    definitions.things[0].push_back(std::move(record));
  };
  add(kWall, "wall", {OnBottom, NotWalkable, NotMoveable, BlockProjectile});
  add(kClosedDoor, "closed door", {OnBottom, NotWalkable, NotMoveable, BlockProjectile});
  add(kOpenDoor, "open door", {OnBottom, NotMoveable});
  add(kLadder, "ladder", {OnBottom, NotMoveable});
  add(kStairs, "stairs", {OnBottom, NotMoveable});
  add(kChair, "chair", {OnBottom, NotMoveable});
  add(kTurnedChair, "chair", {OnBottom, NotMoveable});
  add(kChest, "chest", {NotMoveable, NotWalkable, Container}, 2);
  add(kBag, "bag", {Pickupable, Container}, 2);
  add(kBackpack, "backpack", {Pickupable, Container}, 20);
  add(kSword, "sword", {Pickupable});
  add(kAnvil, "anvil", {Pickupable});
  // Changes the type added last, so it has to stay right behind the anvil. All others weigh 100.
  definitions.things[0].back().weight = 1'000'000;
  add(kApple, "apple", {Pickupable, Stackable});
  add(kGrass, "grass", {Ground, NotMoveable});
  return definitions;
}

inline TownMap testTown() {
  TownMap town{.name = "Test", .x = 1000, .y = 1000, .width = 9, .height = 7, .temple = at(2, 2)};
  // Each string is a row from north to south, 9 letters for the width and 7 rows for the height
  // given above.
  const std::string drawn[] = {"#########", "#.......#", "#.T.>.C.#", "#.......#",
                               "####+####", "#...h...#", "#########"};
  const std::map<char, std::uint16_t> letters = {{'#', kWall},       {'>', kStairs}, {'C', kChest},
                                                 {'+', kClosedDoor}, {'h', kChair},  {'H', kLadder}};
  for (std::uint8_t z : {7, 8}) {
    MapFloor floor{z, {}};
    for (int y = 0; y < 7; ++y)
      for (int x = 0; x < 9; ++x) {
        char letter = drawn[y][static_cast<std::size_t>(x)];
        // The cellar has the same walls, a ladder under the stairs and bare grass elsewhere, so
        // door, chest and chair exist only on floor 7.
        if (z == 8 && letter != '#') letter = letter == '>' ? 'H' : '.';
        MapStack stack{{.id = kGrass}};
        // Grass lies at the bottom of each stack. '.' and 'T' are not among the letters and add
        // nothing to it.
        if (letters.contains(letter)) stack.push_back({.id = letters.at(letter)});
        // back() is the chest that the line before has put there.
        if (letter == 'C') stack.back().contents = {{kApple, 5}};
        town.stacks.push_back(stack);
        // Taken after the push, so the numbers begin at 1: the first floor's 63 squares have 1 to
        // 63, and the cellar begins with 64.
        floor.squares.push_back(static_cast<std::uint16_t>(town.stacks.size()));
      }
    town.floors.push_back(floor);
  }
  // Each way ends one square south of the stairs or the ladder, so whoever arrives does not stand
  // on the way back.
  town.passages = {{at(4, 2), at(4, 3, 8)}, {at(4, 2, 8), at(4, 3), true}};
  // In the room behind the door, in the corner beside the east wall.
  town.citizens = {
      {.name = "Hild", .at = at(7, 5), .radius = 0, .greeting = "Hello, |PLAYERNAME|.", .farewell = "Bye."}};
  return town;
}

/// The same as files, in a folder of its own that ends with it: what a server reads and writes.
struct TestFolder : TemporaryFolder {
  // The definitions are written for version 860, which is also what TestClient speaks by default.
  TestFolder() {
    const DiskFolder folder(place());
    folder.write("made/practice/town.map", writeTown(testTown()), Durability::Unsynced);
    folder.write("made/data/things/860/Quend.dat", writeDefinitions(testDefinitions(), Dialect::of(860)),
                 Durability::Unsynced);
  }
};

}  // namespace qn::practice
