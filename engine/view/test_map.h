/*
 * Builds a small world for tests out of things with plain colours. The constructor makes sprites
 * and definitions, installs them for the whole process and begins the world with a player; the
 * destructor ends that world. Tests then lay tiles and let creatures enter by the events that the
 * world handles. Session, thing types and world are shared, so two of these at once would replace
 * each other's.
 */
#pragma once

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/things/definitions.h"

namespace qn {

/// A small world of plain colours, so that pixels tell what was drawn.
class TestMap {
 public:
  enum : std::uint16_t { kGrass = 100, kSand, kRoof, kBox, kTorch, kWater, kArch, kCoin };
  enum : std::uint16_t { kPerson = 1, kBear };
  // Both can be 1, since ids are kept apart by category.
  enum : std::uint16_t { kPuff = 1, kArrow = 1 };
  static constexpr Color kGreen{0, 160, 0}, kYellow{200, 180, 0}, kRed{200, 0, 0}, kBrown{120, 70, 20},
      kOrange{255, 140, 0}, kBlue{0, 0, 200}, kLightBlue{80, 80, 255}, kGray{128, 128, 128}, kWhite{255, 255, 255};

  TestMap() {
    using enum ThingAttribute;
    Dialect dialect = Dialect::of(1525);
    Definitions definitions;
    std::vector<SpritePixels> sprites;
    /// A plain square with a transparent margin, or the next of several.
    const auto sprite = [&](Color color, int margin = 0) {
      SpritePixels pixels{};
      for (int y = margin; y < kSpriteSize - margin; ++y)
        for (int x = margin; x < kSpriteSize - margin; ++x) {
          // Four bytes for each pixel, row by row. The margin keeps its zeros and so stays
          // transparent.
          std::uint8_t* at = &pixels[static_cast<std::size_t>(y * kSpriteSize + x) * 4];
          at[0] = color.r, at[1] = color.g, at[2] = color.b, at[3] = 255;
        }
      sprites.push_back(pixels);
      // The size after adding serves as the id, so the first sprite is 1.
      return static_cast<std::uint32_t>(sprites.size());
    };
    // The reference holds only until the next add() of the same category, which may move the
    // records. So each record is finished before the next is added.
    const auto add = [&](ThingCategory category, std::uint16_t id, std::vector<ThingAttribute> attributes,
                         std::vector<std::uint32_t> pictures) -> ThingRecord& {
      ThingRecord record{.id = id, .attributes = std::move(attributes)};
      record.frames.sprites.value = std::move(pictures);
      auto& things = definitions.things[static_cast<std::size_t>(category)];
      things.push_back(std::move(record));
      return things.back();
    };
    using enum ThingCategory;
    add(Item, kGrass, {Ground, FullGround}, {sprite(kGreen)});
    add(Item, kSand, {Ground, FullGround}, {sprite(kYellow)});
    add(Item, kRoof, {Ground, FullGround}, {sprite(kRed)});
    add(Item, kBox, {}, {sprite(kBrown, 8)}).elevation = 8;
    add(Item, kTorch, {}, {sprite(kOrange, 12)}).light = {4, 206};
    ThingRecord& water = add(Item, kWater, {Ground, FullGround}, {sprite(kBlue), sprite(kLightBlue)});
    // One sprite and one pair of times for each of the two phases.
    water.frames.phases = 2;
    water.frames.timing.value.phases = {{40, 40}, {40, 40}};
    add(Item, kArch, {OnTop}, {sprite(kGray, 10)});
    ThingRecord& coin = add(Item, kCoin, {Stackable}, {});
    // 4 by 2 patterns need 8 pictures. The margin shrinks from 15 to 8, so each square is 2 pixels
    // wider than the one before and its size tells which was drawn.
    coin.frames.patternsX = 4, coin.frames.patternsY = 2;
    for (int i = 0; i < 8; ++i) coin.frames.sprites.value.push_back(sprite(kYellow, 15 - i));
    // Half of the person takes the colour of the head.
    ThingRecord& person = add(Creature, kPerson, {}, {});
    // 2 layers for each of 4 patterns make 8 entries: figure, then mask, four times over. The same
    // two sprites serve all of them.
    person.frames.layers = 2, person.frames.patternsX = 4;
    const std::uint32_t figure = sprite(kWhite, 4), mask = sprite({255, 255, 0}, 10);
    for (int i = 0; i < 4; ++i) person.frames.sprites.value.insert(person.frames.sprites.value.end(), {figure, mask});
    ThingRecord& bear = add(Creature, kBear, {}, {});
    // A picture of 2 by 2 sprites, hence four entries.
    bear.frames.width = bear.frames.height = 2;
    for (int i = 0; i < 4; ++i) bear.frames.sprites.value.push_back(sprite(kBrown));
    ThingRecord& puff = add(Effect, kPuff, {}, {sprite(kWhite, 6), sprite(kGray, 6)});
    puff.frames.phases = 2;
    puff.frames.timing.value.phases = {{60, 60}, {60, 60}};
    ThingRecord& arrow = add(Missile, kArrow, {}, {});
    // 3 by 3 patterns need 9 pictures. Their red runs from 40 to 200 in steps of 20, so a pixel
    // tells which one was drawn.
    arrow.frames.patternsX = arrow.frames.patternsY = 3;
    for (int i = 0; i < 9; ++i)
      arrow.frames.sprites.value.push_back(sprite({static_cast<std::uint8_t>(20 * i + 40), 0, 0}, 14));

    session().setClientVersion(1525);
    ThingTypes::the().setDefinitions(std::move(definitions));
    // The sprites are written and read back in the same dialect, so tests go through the real file
    // format.
    ThingTypes::the().setSprites(SpriteFile(SpriteFile::write(1, sprites, dialect), dialect));
    character = make<LocalPlayer>(1u);
    world().begin(character);
  }
  ~TestMap() { world().begin(nullptr); }

  static Position at(int x, int y, int z = 7) {
    return {static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), static_cast<std::uint8_t>(z)};
  }
  // Both corners are included, and the floor is that of the first: 0, 0 to 2, 1 makes 6 tiles.
  // Each tile gets the same items in the given order, and the world hears of them all in one
  // event.
  static void lay(const Position& from, const Position& to, std::vector<std::uint16_t> items) {
    event::MapTiles map;
    for (int y = from.y; y <= to.y; ++y)
      for (int x = from.x; x <= to.x; ++x) {
        map.tiles.push_back({at(x, y, from.z), {}});
        for (std::uint16_t id : items) {
          ThingData thing;
          thing.item = ItemData{id, 1};
          map.tiles.back().things.push_back(thing);
        }
      }
    world().on(map);
  }
  // The world makes the creature from the event, so it is looked up by its id afterwards; the call
  // needs a place where the world accepts it.
  static Creature& enter(std::uint32_t id, const std::string& name, const Position& at, std::uint16_t look = kPerson) {
    ThingData thing{.category = 1};
    thing.creature = CreatureData{.id = id, .name = name, .type = CreatureType::Monster, .healthPercent = 100};
    thing.creature->outfit.type = look;
    thing.creature->speed = 300;
    world().on(event::AddThing{at, 255, thing});
    return *world().creature(id);
  }

  // Released after the destructor's body has run, when the world has already let go of the player.
  Ref<LocalPlayer> character;
};

}  // namespace qn
