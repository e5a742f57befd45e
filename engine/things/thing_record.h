#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/protocol/records.h"

// What the game's data files say of its things. Their bytes follow from these structs (see wire.h).

namespace qn {

enum class ThingCategory : std::uint8_t { Item, Creature, Effect, Missile, Invalid, ExternalTexture };
/// Of these there are files, lists and types.
inline constexpr std::size_t kThingCategories = 4;

/// Scripts know the numbers 0 to 33 and from 253 on.
enum class ThingAttribute : std::uint8_t {
  Ground,
  GroundBorder,
  OnBottom,
  OnTop,
  Container,
  Stackable,
  ForceUse,
  MultiUse,
  Writable,
  WritableOnce,
  FluidContainer,
  Splash,
  NotWalkable,
  NotMoveable,
  BlockProjectile,
  NotPathable,
  Pickupable,
  Hangable,
  HookSouth,
  HookEast,
  Rotateable,
  Light,
  DontHide,
  Translucent,
  Displacement,
  Elevation,
  LyingCorpse,
  AnimateAlways,
  MinimapColor,
  LensHelp,
  FullGround,
  Look,
  Cloth,
  Market,
  Usable,
  Wrapable,
  Unwrapable,
  FloorChange,
  IgnoreLook,
  TopEffect,
  Podium,
  WearOut,
  ClockExpire,
  Expire,
  ExpireStop,
  Ammunition,
  DualWield,
  WheelGem,
  TwoHanded,
  NoMoveAnimation = 253,
  Chargeable = 254
};

/// A field that travels only while a feature is off.
template <Feature F, class T>
struct Unless {
  T value{};
  static bool travels(const Dialect& dialect) { return !dialect.has(F); }
};

/// How long one phase of an animation shows: a time between both, in milliseconds.
struct PhaseTime {
  std::uint16_t shortest = 0, longest = 0;
};
DESCRIBE(PhaseTime, shortest, longest)

struct ThingTiming {
  bool synchronous = true;      // all things of the type show the same phase
  std::uint16_t loops = 0;      // 0: for ever
  std::uint8_t firstPhase = 0;  // 255: any
  std::vector<PhaseTime> phases;
};
DESCRIBE(ThingTiming, synchronous, loops, firstPhase, phases)

/// The sprites of a thing: so many in width and height, for each layer, pattern and phase.
///
/// Patterns of items follow their place on the map, or what a stack or fluid container holds. Those of creatures are
/// the direction (x), the plain look and its addons (y), and whether they ride (z); layer 1 says where the colours of
/// the outfit go: yellow head, red body, green legs, blue feet. Those of missiles are the nine directions.
struct ThingFrames {
  std::uint8_t width = 1, height = 1;
  std::uint8_t realSize = 32;  // pixels of the square that holds the thing
  std::uint8_t layers = 1, patternsX = 1, patternsY = 1, patternsZ = 1, phases = 1;
  When<Feature::GameEnhancedAnimations, ThingTiming> timing;
  Unless<Feature::GameSpritesU32, std::vector<std::uint16_t>> shortNumbers;  // in the file only
  When<Feature::GameSpritesU32, std::vector<std::uint32_t>> sprites;

  /// How many sprites the counts above ask for.
  std::size_t spriteCount() const {
    return std::size_t(width) * height * layers * patternsX * patternsY * patternsZ * phases;
  }
  /// The sprite's number, 0 for none. Column and row count from the right lower corner, which is the thing's square.
  std::uint32_t sprite(int column, int row, int layer = 0, int x = 0, int y = 0, int z = 0, int phase = 0) const {
    const std::size_t at =
        (((((std::size_t(phase) * patternsZ + z) * patternsY + y) * patternsX + x) * layers + layer) * height + row) *
            width +
        column;
    return at < sprites.value.size() ? sprites.value[at] : 0;
  }
};
DESCRIBE(ThingFrames, width, height, realSize, layers, patternsX, patternsY, patternsZ, phases, timing, shortNumbers,
         sprites)

/// Which of its eight patterns a stackable item shows (x first): for 1, 2, 3, 5, 10, 25, 50 and 100 pieces.
inline int stackPattern(int count) {
  constexpr int kSteps[] = {2, 3, 5, 10, 25, 50, 100};
  int pattern = 0;
  for (int step : kSteps) pattern += count >= step;
  return pattern;
}

struct ThingLight {
  std::uint8_t intensity = 0;  // squares that it reaches
  std::uint8_t color = 0;      // 36 r + 6 g + b, each 0 to 5
};
DESCRIBE(ThingLight, intensity, color)

/// Pixels to the left and up.
struct Displacement {
  std::int16_t x = 0, y = 0;
};
DESCRIBE(Displacement, x, y)

/// What the player market says of an item.
struct MarketData {
  std::uint16_t category = 0;
  std::string name;
  std::uint16_t requiredLevel = 0;
  std::uint16_t restrictVocation = 0;  // bit v-1 for vocation v; 0 for none
  std::uint16_t showAs = 0;            // another item's id, 0 for its own
};
DESCRIBE(MarketData, category, name, requiredLevel, restrictVocation, showAs)

/// What wearing and fighting ask of an item.
struct Equipment {
  std::uint8_t clothSlot = 0;   // an InventorySlot; 0 also for two-handed weapons
  std::uint8_t weaponType = 0;  // 1 club, 2 axe, 3 sword, 4 wand, 5 shield, 7 bow, 8 throwing, 9 crossbow
  std::uint8_t classification = 0;
  std::uint16_t minimumLevel = 0;
  std::uint16_t proficiencyId = 0;
  std::uint8_t attack = 0, defense = 0, armor = 0;
};
DESCRIBE(Equipment, clothSlot, weaponType, classification, minimumLevel, proficiencyId, attack, defense, armor)

struct ThingRecord {
  std::uint16_t id = 0;
  std::string name, description;
  std::vector<ThingAttribute> attributes;
  std::uint16_t groundSpeed = 0;  // higher is slower
  std::uint16_t textLength = 0;   // of what can be written on it
  std::uint16_t elevation = 0;    // pixels by which it lifts what lies on it
  std::uint16_t minimapColor = 0;
  std::uint16_t lensHelp = 0;
  std::uint16_t ambientSound = 0;    // the numbered sound that it makes all the time; 0: none
  std::uint16_t cyclopediaType = 0;  // 0: not in the encyclopaedia
  std::uint8_t capacity = 0;         // places of a container
  std::uint32_t weight = 0;          // hundredths of an ounce
  std::uint32_t meanPrice = 0;
  ThingLight light;
  Displacement displacement;
  std::optional<Equipment> equipment;
  std::optional<MarketData> market;
  ThingFrames frames;
  /// A creature's walking animation. Where the file lacks it, the later phases of `frames` are the steps.
  When<Feature::GameIdleAnimations, std::optional<ThingFrames>> walking;
};
DESCRIBE(ThingRecord, id, name, description, attributes, groundSpeed, textLength, elevation, minimapColor, lensHelp,
         ambientSound, cyclopediaType, capacity, weight, meanPrice, light, displacement, equipment, market, frames,
         walking)

/// A kind of monster.
struct Race {
  std::uint16_t id = 0;
  std::string name;
  std::optional<Outfit> outfit;
  std::string category;
};
DESCRIBE(Race, id, name, outfit, category)

/// What one trader asks and pays for an item; 0: not traded that way.
struct NpcSale {
  std::string name, location;
  std::uint32_t salePrice = 0, buyPrice = 0;
};
DESCRIBE(NpcSale, name, location, salePrice, buyPrice)

struct ItemSales {
  std::uint16_t item = 0;
  std::vector<NpcSale> sales;
};
DESCRIBE(ItemSales, item, sales)

/// What never changes about a house that characters can rent.
struct HouseFacts {
  std::uint32_t id = 0;
  std::string name, description, town;
  std::uint32_t rent = 0;  // gold a month
  std::uint16_t beds = 0, sqm = 0;
  bool isGuildHall = false, isShop = false;
};
DESCRIBE(HouseFacts, id, name, description, town, rent, beds, sqm, isGuildHall, isShop)

/// What is known of the world without having seen it.
struct StaticData {
  std::vector<Race> races;
  std::vector<ItemSales> sales;
  std::vector<HouseFacts> houses;
};
DESCRIBE(StaticData, races, sales, houses)

}  // namespace qn
