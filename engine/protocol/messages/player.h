/*
 * Reports the local player's values, mostly one small event for each value or closely related
 * group. The events hold new values rather than differences, so a receiver can store them without
 * knowing the previous ones. Current and base values come separately, as with SkillChange and
 * BaseSkillChange, and a bonus can only be worked out once both are known. Scales differ between
 * events: some shares are fractions, others whole percents. The one request starts offline
 * training.
 */
#pragma once

#include "engine/protocol/records.h"

// The local player's values.

namespace qn::request {

struct StartOfflineTraining {
  // This numbering is particular to the request, so a Skill should not be cast to it without a
  // check.
  std::uint8_t skill = 0;  // 5 is the magic level here
};
DESCRIBE(StartOfflineTraining, skill)

}  // namespace qn::request

namespace qn::event {

struct ExperienceChange {
  std::uint64_t experience = 0;
};
DESCRIBE(ExperienceChange, experience)

struct LevelChange {
  std::uint16_t level = 0;
  // Half a level is 5000 with the feature and 50 without it, so the value means nothing until the
  // feature has been checked.
  std::uint16_t percent = 0;  // up to 10000 with GameLevelPercentU16, else up to 100
};
DESCRIBE(LevelChange, level, percent)

struct HealthChange {
  // Both can be 0, so a bar that divides by maximum must handle that first. The same goes for mana
  // and the mana shield.
  std::uint32_t health = 0, maximum = 0;
};
DESCRIBE(HealthChange, health, maximum)

struct ManaChange {
  std::uint32_t mana = 0, maximum = 0;
};
DESCRIBE(ManaChange, mana, maximum)

struct ManaShieldChange {
  std::uint32_t shield = 0, maximum = 0;
};
DESCRIBE(ManaShieldChange, shield, maximum)

struct SoulChange {
  std::uint8_t soul = 0;
};
DESCRIBE(SoulChange, soul)

struct FreeCapacityChange {
  // A double keeps parts of an ounce, which the whole numbers for total and base capacity cannot.
  double free = 0;  // ounces
};
DESCRIBE(FreeCapacityChange, free)

struct TotalCapacityChange {
  std::uint32_t total = 0;
};
DESCRIBE(TotalCapacityChange, total)

struct BaseCapacityChange {
  std::uint32_t base = 0;
};
DESCRIBE(BaseCapacityChange, base)

struct StaminaChange {
  std::uint16_t minutes = 0;
};
DESCRIBE(StaminaChange, minutes)

struct OfflineTrainingChange {
  std::uint16_t minutes = 0;
};
DESCRIBE(OfflineTrainingChange, minutes)

struct RegenerationChange {
  std::int32_t seconds = 0;
};
DESCRIBE(RegenerationChange, seconds)

struct SpeedChange {
  std::uint16_t speed = 0;
};
DESCRIBE(SpeedChange, speed)

struct BaseSpeedChange {
  std::uint16_t speed = 0;
};
DESCRIBE(BaseSpeedChange, speed)

struct MagicLevelChange {
  std::uint16_t level = 0;
  // One byte ends at 255, so the scale up to 10000 that LevelChange may use cannot occur here.
  std::uint8_t percent = 0;
};
DESCRIBE(MagicLevelChange, level, percent)

struct BaseMagicLevelChange {
  std::uint16_t level = 0;
};
DESCRIBE(BaseMagicLevelChange, level)

struct SkillChange {
  Skill skill{};
  std::uint16_t level = 0;
  std::uint8_t percent = 0;
};
DESCRIBE(SkillChange, skill, level, percent)

struct BaseSkillChange {
  Skill skill{};
  std::uint16_t level = 0;
};
DESCRIBE(BaseSkillChange, skill, level)

struct StatesChange {
  // Masks must be 64 bits wide as well: shifting a plain int 1 by 40 is undefined, while
  // std::uint64_t{1} << 40 works.
  std::uint64_t states = 0;  // bits of PlayerState
};
DESCRIBE(StatesChange, states)

struct VocationChange {
  Vocation vocation{};
};
DESCRIBE(VocationChange, vocation)

struct HarmonyChange {
  std::uint8_t harmony = 0;
};
DESCRIBE(HarmonyChange, harmony)

struct SereneChange {
  bool serene = false;
};
DESCRIBE(SereneChange, serene)

struct BlessingsChange {
  // Several blessings can be set at once, so test single bits instead of comparing the whole
  // number. visualState is one value out of a list, not a set of bits.
  std::uint16_t blessings = 0;   // bits of Blessing
  std::uint8_t visualState = 0;  // 1 grey, 2 gold, 3 green
};
DESCRIBE(BlessingsChange, blessings, visualState)

/// Shares here and below are fractions: 0.125 is 12.5 percent.
struct FlatDamageHealingChange {
  // A whole number, not one of the fractions.
  std::uint32_t bonus = 0;
};
DESCRIBE(FlatDamageHealingChange, bonus)

struct AttackInfoChange {
  std::uint32_t attack = 0;
  CombatElement element{};
};
DESCRIBE(AttackInfoChange, attack, element)

struct ConvertedDamageChange {
  double share = 0, convertedElement = 0;
};
DESCRIBE(ConvertedDamageChange, share, convertedElement)

struct ImbuementsChange {
  // To show a percentage, multiply by 100: a critChance of 0.125 becomes 12.5.
  double lifeLeech = 0, manaLeech = 0, critChance = 0, critDamage = 0, onslaught = 0;
};
DESCRIBE(ImbuementsChange, lifeLeech, manaLeech, critChance, critDamage, onslaught)

struct DefenseInfoChange {
  std::uint32_t defence = 0, armour = 0, mantra = 0;
  double mitigation = 0, dodge = 0, damageReflection = 0;
};
DESCRIBE(DefenseInfoChange, defence, armour, mantra, mitigation, dodge, damageReflection)

struct CombatAbsorbValuesChange {
  // An element may be missing from the map. Look it up with find, because operator[] would insert
  // a 0 entry and needs a map that is not const.
  std::map<CombatElement, double> absorbs;
};
DESCRIBE(CombatAbsorbValuesChange, absorbs)

struct ForgeBonusesChange {
  double momentum = 0, transcendence = 0, amplification = 0;
};
DESCRIBE(ForgeBonusesChange, momentum, transcendence, amplification)

struct ExperienceRateChange {
  ExperienceRate kind{};
  // Whole percents, unlike the fractions above: 150 stands for a factor of 1.5.
  std::uint16_t percent = 0;
};
DESCRIBE(ExperienceRateChange, kind, percent)

struct MultiOfflineTrainingDialog {};
DESCRIBE(MultiOfflineTrainingDialog)

struct ResourcesBalanceChange {
  // Belongs to the one resource named by type, so balances must be kept apart by type.
  std::uint64_t balance = 0;
  ResourceType type{};
};
DESCRIBE(ResourcesBalanceChange, balance, type)

struct SpellsChange {
  std::vector<std::uint16_t> clientIds;
};
DESCRIBE(SpellsChange, clientIds)

struct TakeScreenshot {
  std::uint8_t type = 0;
};
DESCRIBE(TakeScreenshot, type)

}  // namespace qn::event
