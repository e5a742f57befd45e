/*
 * Carries the orders to attack, follow and set the fight modes, and the events that report
 * targets, cooldowns, death and unjustified kills. Attack and follow have separate requests and
 * events, with one more request that cancels both. The modes are also sent one by one, so changing
 * one does not mean repeating the others.
 */
#pragma once

#include "engine/protocol/records.h"

// Attacking, cooldowns and death.

namespace qn::request {

struct Attack {
  std::uint32_t creature = 0;
};
DESCRIBE(Attack, creature)

struct CancelAttack {};
DESCRIBE(CancelAttack)

struct Follow {
  std::uint32_t creature = 0;
};
DESCRIBE(Follow, creature)

struct CancelFollow {};
DESCRIBE(CancelFollow)

struct CancelAttackAndFollow {};
DESCRIBE(CancelAttackAndFollow)

struct SetFightMode {
  FightMode mode{};
};
DESCRIBE(SetFightMode, mode)

struct SetChaseMode {
  ChaseMode mode{};
};
DESCRIBE(SetChaseMode, mode)

struct SetSafeFight {
  bool on = false;
};
DESCRIBE(SetSafeFight, on)

struct SetPVPMode {
  PvpMode mode{};
};
DESCRIBE(SetPVPMode, mode)

}  // namespace qn::request

namespace qn::event {

/// Creature 0 ends it.
struct AttackingCreatureChange {
  std::uint32_t creature = 0;
};
DESCRIBE(AttackingCreatureChange, creature)

struct FollowingCreatureChange {
  std::uint32_t creature = 0;
};
DESCRIBE(FollowingCreatureChange, creature)

struct SpellCooldown {
  std::uint16_t spellId = 0;
  // A length of time and not a moment: 2000 is two seconds from when it is applied.
  std::uint32_t delay = 0;  // milliseconds
};
DESCRIBE(SpellCooldown, spellId, delay)

struct SpellGroupCooldown {
  // A group has its own number range, one byte wide, so it must not be looked up as a spellId.
  std::uint8_t groupId = 0;
  std::uint32_t delay = 0;  // milliseconds
};
DESCRIBE(SpellGroupCooldown, groupId, delay)

struct MultiUseCooldown {
  std::uint32_t delay = 0;  // milliseconds
};
DESCRIBE(MultiUseCooldown, delay)

struct PassiveData {
  std::uint32_t current = 0, maximum = 0;
  bool decays = false;
};
DESCRIBE(PassiveData, current, maximum, decays)

struct Death {
  DeathKind kind{};
  std::uint8_t penalty = 0;  // percent of the full one
};
DESCRIBE(Death, kind, penalty)

/// How many more unjustified kills each period allows.
struct UnjustifiedPointsChange {
  // Absent and 0 differ: 0 says that no further kill is allowed, absent that no number was given
  // for that period.
  std::optional<std::uint8_t> day, week, month;
  std::uint8_t skullTime = 0;  // days
};
DESCRIBE(UnjustifiedPointsChange, day, week, month, skullTime)

struct OpenPvpSituationsChange {
  std::uint8_t count = 0;
};
DESCRIBE(OpenPvpSituationsChange, count)

}  // namespace qn::event
