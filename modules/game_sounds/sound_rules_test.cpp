/*
 * Tests playbackOf from three sides: the player's switches, the scaling by volume and distance,
 * and the match between the rules and the sound files. The listener stands at kHere throughout,
 * and effects without a place are heard from there.
 */
#include "modules/game_sounds/sound_rules.h"

#include "modules/module_test.h"

namespace qn::game_sounds {
namespace {

constexpr Position kHere{100, 100, 7};

TEST(SoundRules, EachSwitchSilencesItsOwnAlone) {
  using enum GameSound;
  using enum EffectSource;
  using S = SoundOptions;
  // No two cases may share a switch, or turning one off would silence both.
  const std::pair<bool S::*, event::SoundEffect> cases[] = {
      {&S::battleSoundOwnBattleSoundSubChannelsWeapons, {Weapon, Own}},
      {&S::battleSoundOtherPlayersSubChannelsWeapons, {Weapon, OtherPlayer}},
      {&S::battleSoundOwnBattleSoundSubChannelsHealing, {HealingSpell, Own}},
      {&S::battleSoundCreatureSubChannelsAttacksAndSpells, {AttackSpell, BossArea}},
      {&S::battleSoundCreatureSubChannelsNoisesDeath, {Death, OtherPlayer}},
      {&S::soundFoodAndBeverages, {Eating, Own}},
      {&S::soundNotificationsubChannelsPrivateMessages, {PrivateMessage}},
  };
  for (const auto& [off, silenced] : cases) {
    S options;
    options.*off = false;
    // Just the effect whose switch is off may fall silent; the others rely on the default options
    // letting them be heard.
    for (const auto& [own, effect] : cases) EXPECT_EQ(playbackOf(effect, kHere, options).has_value(), own != off);
  }
}

TEST(SoundRules, VolumeAndDistanceScale) {
  SoundOptions options;
  options.battleSoundCreature = 50;
  const auto at = [&](Position pos) { return playbackOf({GameSound::Noise, {}, pos}, kHere, options); };
  // 7 of 14 squares leave half, and half of 50 percent is 0.25.
  EXPECT_DOUBLE_EQ(at({107, 100, 7})->gain, 0.25);
  EXPECT_FALSE(at({120, 100, 7}));
  EXPECT_FALSE(at({100, 100, 8}));
  // A number without a rule is not played.
  EXPECT_FALSE(playbackOf({static_cast<GameSound>(999)}, kHere, options));
}

struct SoundFilesTest : ModuleTest {};

// Holds both ways: a number with a rule needs its file, and a file needs a rule that the default
// options let through.
TEST_F(SoundFilesTest, EverySoundHasItsFile) {
  for (int number = 0; number < 100; ++number)
    EXPECT_EQ(playbackOf({static_cast<GameSound>(number)}, kHere, {}).has_value(),
              Files::the().exists(fmt::format("/sounds/{}.wav", number)))
        << number;
}

}  // namespace
}  // namespace qn::game_sounds
