/*
 * Decides whether a server sound is heard, on which channel and how loudly. playbackOf looks up
 * the sound's row in kRules, asks the player's switch named there, and multiplies the channel's
 * volume by the nearness. panOf stands apart: callers ask it for the side. Nothing is stored, so
 * equal arguments give equal results.
 */
#include "modules/game_sounds/sound_rules.h"

#include <cmath>

namespace qn::game_sounds {

namespace {

using enum GameSound;
using S = SoundOptions;

// Here the gain reaches 0, having fallen evenly from 1 at the listener.
constexpr double kEarshot = 14;  // squares

// One way a sound can be heard: its channel, and the option that switches it.
struct Rule {
  GameSound sound;
  SoundKind channel;
  bool S::*heard;  // none: always
};

/// A sound of a fight has a row for each of the three channels on which it can be.
constexpr Rule kRules[] = {
    {Weapon, SoundKind::OwnBattles, &S::battleSoundOwnBattleSoundSubChannelsWeapons},
    {AttackSpell, SoundKind::OwnBattles, &S::battleSoundOwnBattleSubChannelsAttack},
    {HealingSpell, SoundKind::OwnBattles, &S::battleSoundOwnBattleSoundSubChannelsHealing},
    {SupportSpell, SoundKind::OwnBattles, &S::battleSoundOwnBattleSoundSubChannelsSupport},
    {Weapon, SoundKind::OtherPlayers, &S::battleSoundOtherPlayersSubChannelsWeapons},
    {AttackSpell, SoundKind::OtherPlayers, &S::battleSoundOtherPlayersSubChannelsAttack},
    {HealingSpell, SoundKind::OtherPlayers, &S::battleSoundOtherPlayersSubChannelsHealing},
    {SupportSpell, SoundKind::OtherPlayers, &S::battleSoundOtherPlayersSubChannelsSupport},
    {Weapon, SoundKind::Creature, &S::battleSoundCreatureSubChannelsAttacksAndSpells},
    {AttackSpell, SoundKind::Creature, &S::battleSoundCreatureSubChannelsAttacksAndSpells},
    {HealingSpell, SoundKind::Creature, &S::battleSoundCreatureSubChannelsAttacksAndSpells},
    {SupportSpell, SoundKind::Creature, &S::battleSoundCreatureSubChannelsAttacksAndSpells},
    {Noise, SoundKind::Creature, &S::battleSoundCreatureSubChannelsNoises},
    {Death, SoundKind::Creature, &S::battleSoundCreatureSubChannelsNoisesDeath},
    {Eating, SoundKind::Item, &S::soundFoodAndBeverages},
    {ItemMoved, SoundKind::Item, &S::soundMoveItem},
    {Event, SoundKind::Event, nullptr},
    {Ambience, SoundKind::Ambient, nullptr},
    // Not on the interface's channel, which the switch of the clicks turns off.
    {Notice, SoundKind::Effect, &S::soundNotificationUIInteractions},
    {PartyChange, SoundKind::Effect, &S::soundUIsubChannelsJoinLeaveParty},
    {FriendChange, SoundKind::Effect, &S::soundUIsubChannelsVipLoginLogout},
    {PartyChat, SoundKind::Effect, &S::soundNotificationsubChannelsParty},
    {GuildChat, SoundKind::Effect, &S::soundNotificationsubChannelsGuild},
    {LocalChat, SoundKind::Effect, &S::soundNotificationsubChannelsLocalChat},
    {PrivateMessage, SoundKind::Effect, &S::soundNotificationsubChannelsPrivateMessages},
    {NpcChat, SoundKind::Effect, &S::soundNotificationsubChannelsNPC},
    {GlobalChat, SoundKind::Effect, &S::soundNotificationsubChannelsGlobal},
    {TeamFinder, SoundKind::Effect, &S::soundNotificationsubChannelsTeamFinder},
    {RaidAnnouncement, SoundKind::Effect, &S::soundNotificationsubChannelsRaidAnnouncements},
    {SystemAnnouncement, SoundKind::Effect, &S::soundNotificationsubChannelsSystemAnnouncements},
};

// Gives the first row that fits, or null for a sound without one. The comparison with SupportSpell
// relies on the order of the enum: the four sounds of a fight must not lie above it, and the
// others must, or they would be matched by fighter too.
const Rule* ruleOf(const event::SoundEffect& effect) {
  // Whatever is neither the player's own nor another player's counts as a creature's, BossArea for
  // example.
  const SoundKind fighter = effect.source == EffectSource::Own           ? SoundKind::OwnBattles
                            : effect.source == EffectSource::OtherPlayer ? SoundKind::OtherPlayers
                                                                         : SoundKind::Creature;
  for (const Rule& rule : kRules)
    if (rule.sound == effect.sound && (rule.sound > SupportSpell || rule.channel == fighter)) return &rule;
  return nullptr;
}

/// In percent. The other channels have their volume themselves.
int volumeOn(SoundKind channel, const S& options) {
  switch (channel) {
    case SoundKind::OwnBattles:
      return options.battleSoundOwnBattle;
    case SoundKind::OtherPlayers:
      return options.battleSoundOtherPlayers;
    case SoundKind::Creature:
      return options.battleSoundCreature;
    case SoundKind::Effect:
      return options.soundUI;
    default:
      return 100;
  }
}

}  // namespace

double distanceOf(const Position& from, const Position& listener) {
  // The floor is left out, so callers for whom it matters must compare z themselves.
  return std::hypot(from.x - listener.x, from.y - listener.y);
}

double panOf(const Position& from, const Position& listener) {
  // 5 squares to the right give 0.5; 12 would give 1.2 and are held at 0.8, which is reached at 8
  // squares.
  return std::clamp((from.x - listener.x) / 10.0, -0.8, 0.8);
}

// For an impact only the lookup uses the weapon's row; place and the secondary mark still come
// from the effect itself.
std::optional<Playback> playbackOf(const event::SoundEffect& effect, const Position& listener, const S& options) {
  // An impact is heard when the weapon of the same fighter is.
  const Rule* rule = ruleOf(effect.sound == Impact ? event::SoundEffect{Weapon, effect.source} : effect);
  // The null test of the rule must come first, and a row without a switch skips the option.
  if (!rule || (rule->heard && !(options.*rule->heard))) return std::nullopt;
  // Volumes above 100 count as 100, so the gain cannot exceed 1.
  const int volume = std::min(volumeOn(rule->channel, options), 100);
  const Position from = effect.pos.value_or(listener);
  const double nearness = 1 - distanceOf(from, listener) / kEarshot;
  // A volume of 1 is as silent as 0. At exactly 14 squares the nearness is 0 and the sound is
  // dropped, as is one from another floor, however near.
  if (volume <= 1 || nearness <= 0 || from.z != listener.z) return std::nullopt;
  // A secondary sound changes channel but keeps the switch and volume of its rule's channel. With
  // volume 80 at 7 squares the gain is 0.8 * 0.5 = 0.4.
  return Playback{effect.secondary ? SoundKind::Secondary : rule->channel, volume / 100.0 * nearness};
}

}  // namespace qn::game_sounds
