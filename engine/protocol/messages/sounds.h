#pragma once

#include "engine/protocol/records.h"

// Sounds that the server plays.

namespace qn {

/// Their numbers, which also name their files: "/sounds/5".
enum class GameSound : std::uint16_t {
  Weapon = 1,
  AttackSpell,
  HealingSpell,
  SupportSpell,
  Noise,
  Death,
  Eating,
  ItemMoved,
  Event,
  Ambience,
  Notice,
  PartyChange,
  FriendChange,
  // A line of the chat has come.
  PartyChat,
  GuildChat,
  LocalChat,
  PrivateMessage,
  NpcChat,
  GlobalChat,
  TeamFinder,
  RaidAnnouncement,
  SystemAnnouncement,
  Impact,  // of a blow or a spell on its victim
};

}  // namespace qn

namespace qn::event {

struct SoundEffect {
  GameSound sound{};
  EffectSource source{};
  std::optional<Position> pos;  // none: not from the map
  bool secondary = false;       // it goes with another one: the blow that lands after the swing
};
DESCRIBE(SoundEffect, sound, source, pos, secondary)

}  // namespace qn::event
