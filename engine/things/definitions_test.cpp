/*
 * Sends a coin and a rat through writeDefinitions and readDefinitions under all eight combinations
 * of the three features. It also checks that files with a wrong length, and things with a wrong
 * number of sprites, are refused.
 */
#include "engine/things/definitions.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

constexpr Feature kForms[] = {Feature::GameSpritesU32, Feature::GameEnhancedAnimations, Feature::GameIdleAnimations};

/// The features that change the file, by the bits of a number.
Dialect dialectOf(int bits) {
  // Bit i switches kForms[i], so 5 turns on GameSpritesU32 and GameIdleAnimations.
  Dialect dialect;
  for (int i = 0; i < 3; ++i) dialect.set(kForms[i], bits >> i & 1);
  return dialect;
}

// Four patterns make four sprites a phase: framesOf(2, 14) holds the numbers 14 to 21. The counts
// must be set before the loop, which asks spriteCount.
ThingFrames framesOf(std::uint8_t phases, std::uint32_t firstSprite) {
  ThingFrames frames;
  frames.patternsX = 4;
  frames.phases = phases;
  for (std::size_t i = 0; i < frames.spriteCount(); ++i) frames.sprites.value.push_back(firstSprite + i);
  frames.timing.value.phases.assign(phases, {100, 200});
  return frames;
}

Definitions sample() {
  Definitions definitions;
  definitions.signature = 0xABCD1234;
  definitions.revision = 7;
  ThingRecord coin;
  coin.id = 3031;
  coin.name = "gold coin";
  coin.attributes = {ThingAttribute::Stackable, ThingAttribute::Pickupable, ThingAttribute::Market};
  coin.market = MarketData{.category = 23, .name = "Gold Coin"};
  coin.frames = framesOf(1, 1);
  ThingRecord rat;
  rat.id = 20;
  rat.frames = framesOf(1, 10);
  rat.walking.value = framesOf(2, 14);
  definitions.things[0] = {coin};
  definitions.things[1] = {rat};
  definitions.staticData.value.races = {{1, "Rat", Outfit{.type = 20}, "mammal"}};
  return definitions;
}

TEST(Definitions, ReadsWhatWasWrittenForTheSameFeaturesAndNothingElse) {
  for (int written = 0; written < 8; ++written) {
    const std::string bytes = writeDefinitions(sample(), dialectOf(written));
    for (int asked = 0; asked < 8; ++asked) {
      if (asked != written) {
        EXPECT_THROW(readDefinitions(bytes, dialectOf(asked)), BrokenMessage) << written << " as " << asked;
        continue;
      }
      const Definitions read = readDefinitions(bytes, dialectOf(asked));
      EXPECT_EQ(read.signature, 0xABCD1234u);
      EXPECT_EQ(read.things[0].at(0).market->name, "Gold Coin");
      // Pattern 3 of the coin is at index 3, and its numbers begin at 1.
      EXPECT_EQ(read.things[0].at(0).frames.sprite(0, 0, 0, 3), 4u);
      // Standing and walking are apart, whether or not the file keeps them apart.
      const ThingRecord& rat = read.things[1].at(0);
      // Without GameIdleAnimations the file holds three phases in one list, of which the first
      // becomes standing again.
      EXPECT_EQ(rat.frames.phases, 1);
      EXPECT_EQ(rat.walking.value->phases, 2);
      // Phase 1 and pattern 1 give index 1 * 4 + 1 = 5, and 14 + 5 = 19.
      EXPECT_EQ(rat.walking.value->sprite(0, 0, 0, 1, 0, 0, 1), 19u);
      EXPECT_EQ(read.staticData.value.races.at(0).outfit->type, 20);
    }
  }
}

TEST(Definitions, RefusesFilesThatAreCutOrTooLong) {
  const std::string bytes = writeDefinitions(sample(), dialectOf(0));
  // Takes every shorter length, the empty file included.
  for (std::size_t length = 0; length < bytes.size(); ++length)
    EXPECT_THROW(readDefinitions(bytes.substr(0, length), dialectOf(0)), BrokenMessage) << length;
  EXPECT_THROW(readDefinitions(bytes + "x", dialectOf(0)), BrokenMessage);
}

TEST(Definitions, RefusesThingsWithoutTheSpritesThatTheyCount) {
  Definitions definitions = sample();
  // The counts now ask for 8 sprites while 4 are there. Writing does not compare them, so it is
  // complete that throws when the file is read.
  definitions.things[0][0].frames.width = 2;
  EXPECT_THROW(readDefinitions(writeDefinitions(definitions, dialectOf(1)), dialectOf(1)), BrokenMessage);
}

}  // namespace
}  // namespace qn
