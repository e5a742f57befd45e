/*
 * Carries the request for one page about a character and the records that hold the answers:
 * general and combat figures, badges, deaths, kills, belongings, looks and a store summary. There
 * is no logic here. Small row records come first and the message records that hold them follow,
 * since a member's type must be declared before it is used. After each record DESCRIBE receives
 * its name and its fields in the order of declaration, so a field added to a record has to be
 * added to that list too. Percentages do not share one unit across the pages, so check the unit
 * before carrying a value from one record to another.
 */
#pragma once

#include "engine/protocol/records.h"

// The encyclopaedia's pages about a character.

namespace qn::request {

/// Character 0 is the own one. The extras are 23 and 1 for deaths and kills, else 0.
struct RequestCharacterInfo {
  std::uint32_t characterId = 0;
  // Starts as the enum's value 0, whichever page that is, so set it before sending.
  CharacterInfo kind{};
  // Both stay 0 unless the caller fills them in, so a request for deaths or kills must set extra1
  // to 23 and extra2 to 1 itself.
  std::uint16_t extra1 = 0, extra2 = 0;
};
DESCRIBE(RequestCharacterInfo, characterId, kind, extra1, extra2)

}  // namespace qn::request

namespace qn::event {

// The number fields start at 0, so a fresh record never holds leftover memory. Many neighbours
// share a type: a field put in the middle would shift the values of a positional brace initialiser
// without a compile error.
struct GeneralStats {
  std::uint16_t level = 0;
  std::uint8_t levelPercent = 0;
  std::uint16_t baseXpGainRate = 0, xpBoost = 0;
  // 2520 here is 42 hours.
  std::uint16_t stamina = 0;           // minutes
  // Sixteen bits of seconds end at 65535, a little over 18 hours. The boosts in
  // ParseCyclopediaStoreSummary are 32 bits wide, so copying one into this field could cut it
  // short.
  std::uint16_t remainingXpBoost = 0;  // seconds
  std::uint32_t maxHealth = 0, mana = 0;
  std::uint8_t soul = 0;
  std::uint16_t speed = 0;
  std::uint16_t regeneration = 0;     // seconds
  std::uint16_t offlineTraining = 0;  // minutes
  std::uint16_t magicLevel = 0;
  // Finer than levelPercent, which is a single byte: 5025 here is 50.25 percent.
  std::uint16_t magicLevelPercent = 0;  // hundredths of a percent
  std::uint16_t baseMagicLevel = 0;
};
DESCRIBE(GeneralStats, level, levelPercent, baseXpGainRate, xpBoost, stamina, remainingXpBoost, maxHealth, mana, soul,
         speed, regeneration, offlineTraining, magicLevel, magicLevelPercent, baseMagicLevel)

struct SkillLevel {
  std::uint16_t level = 0, baseLevel = 0;
  std::uint8_t percent = 0;
};
DESCRIBE(SkillLevel, level, baseLevel, percent)

struct CharacterGeneralStats {
  GeneralStats stats;
  // The place in the array is the only sign of which skill an entry belongs to, so the order must
  // be kept. There are always seven entries, and those not filled in read as level 0.
  std::array<SkillLevel, 7> skills{};  // fist to fishing
};
DESCRIBE(CharacterGeneralStats, stats, skills)

struct Badge {
  std::uint16_t id = 0;
  std::string name;
};
DESCRIBE(Badge, id, name)

struct CharacterBadges {
  bool showAccountInfo = false;
  // Bytes and not flags, so more than two states fit; do not compare them with true.
  std::uint8_t online = 0, premium = 0;
  // No title and an empty title are two different things here. Test for presence before reading
  // it.
  std::optional<std::string> loyaltyTitle;
  std::vector<Badge> badges;
};
DESCRIBE(CharacterBadges, showAccountInfo, online, premium, loyaltyTitle, badges)

struct CombatStats {
  CombatElement attackElement{};
  std::uint16_t attackValue = 0;
  std::uint8_t convertedDamagePercent = 0;
  // Holds an element even when nothing is converted, because an enum cannot be empty. Look at
  // convertedDamagePercent first: at 0 this element has no share of the damage.
  CombatElement convertedDamageElement{};
  std::uint16_t defence = 0, armour = 0;
  std::uint8_t blessings = 0;
};
DESCRIBE(CombatStats, attackElement, attackValue, convertedDamagePercent, convertedDamageElement, defence, armour,
         blessings)

struct AdditionalSkill {
  // Both numbers are handed to DESCRIBE, unused before value. Dropping the first would change the
  // described shape of the record.
  std::uint16_t unused = 0, value = 0;
};
DESCRIBE(AdditionalSkill, unused, value)

struct ForgeSkill {
  Skill skill{};
  std::uint16_t value = 0;
};
DESCRIBE(ForgeSkill, skill, value)

struct PerfectShot {
  // The range is written out in each entry, so a list of these may have gaps or come in any order.
  // ReachStats::perfectShotDamage goes by position instead.
  std::uint8_t range = 0;
  std::uint16_t damage = 0;
};
DESCRIBE(PerfectShot, range, damage)

struct Reduction {
  CombatElement element{};
  // Signed, unlike the other 16-bit values of this page, so it can also hold a negative reduction.
  std::int16_t value = 0;
};
DESCRIBE(Reduction, element, value)

struct Concoction {
  std::uint16_t itemId = 0;
  std::uint32_t seconds = 0;
};
DESCRIBE(Concoction, itemId, seconds)

/// Skill values in hundredths of a percent.
struct CharacterCombatStats {
  CombatStats stats;
  double mitigation = 0;
  // Told apart by index: 0 is critical chance, 1 critical damage, 2 life leech and 3 mana leech. A
  // value of 1250 is 12.5 percent.
  std::array<AdditionalSkill, 4> additionalSkills{};  // critical chance and damage, life and mana leech
  std::vector<ForgeSkill> forgeSkills;
  std::vector<PerfectShot> perfectShot;
  std::vector<Reduction> reductions;
  std::vector<Concoction> concoctions;
};
DESCRIBE(CharacterCombatStats, stats, mitigation, additionalSkills, forgeSkills, perfectShot, reductions, concoctions)

struct TargetBonus {
  // The target is known by its name alone; there is no number to look it up by.
  std::string name;
  double value = 0;
};
DESCRIBE(TargetBonus, name, value)

struct SkillBonus {
  // BonusStats uses this record for skills and for spells alike, so what the number refers to
  // depends on the list it was found in.
  std::uint16_t skillId = 0;
  double valueA = 0;
};
DESCRIBE(SkillBonus, skillId, valueA)

struct ElementValue {
  // Each value brings its own element, so a list may leave elements out. Search it by element and
  // do not index it.
  CombatElement element{};
  double value = 0;
};
DESCRIBE(ElementValue, element, value)

struct RangeChance {
  std::uint8_t range = 0;
  double chance = 0;
};
DESCRIBE(RangeChance, range, chance)

struct DamageStats {
  // weaponElementType is a double like its neighbours and not a CombatElement, so it needs a
  // conversion before it can be compared with one.
  double flatDamage = 0, flatDamageBase = 0, flatDamageWheel = 0, weaponAttack = 0, weaponElementType = 0,
         weaponFlatModifier = 0, weaponDamage = 0, weaponSkillLevel = 0, weaponSkillModifier = 0,
         weaponElementDamage = 0;
};
DESCRIBE(DamageStats, flatDamage, flatDamageBase, flatDamageWheel, weaponAttack, weaponElementType, weaponFlatModifier,
         weaponDamage, weaponSkillLevel, weaponSkillModifier, weaponElementDamage)

struct LeechStats {
  // The totals stand beside their parts as separate numbers. Nothing here adds the parts up or
  // checks that they match, so changing a part leaves the total as it was.
  double lifeLeechTotal = 0, lifeLeechBase = 0, lifeLeechImbuement = 0, lifeLeechWheel = 0, lifeLeechEventBonus = 0,
         lifeGainHit = 0, lifeGainKill = 0, manaLeechTotal = 0, manaLeechBase = 0, manaLeechImbuement = 0,
         manaLeechWheel = 0, manaLeechEventBonus = 0, manaGainHit = 0, manaGainKill = 0;
};
DESCRIBE(LeechStats, lifeLeechTotal, lifeLeechBase, lifeLeechImbuement, lifeLeechWheel, lifeLeechEventBonus,
         lifeGainHit, lifeGainKill, manaLeechTotal, manaLeechBase, manaLeechImbuement, manaLeechWheel,
         manaLeechEventBonus, manaGainHit, manaGainKill)

struct BonusStats {
  double onslaught = 0, onslaughtBase = 0, onslaughtBonus = 0, onslaughtEventBonus = 0, damagePowerfulFoes = 0;
  std::vector<TargetBonus> damageSpecificTargets;
  // Three lists of one type, so swapping two of them compiles. Only the list's name tells a skill
  // from a damage spell or a healing spell.
  std::vector<SkillBonus> extraDamageSkills, extraDamageSpells, extraHealingSpells;
};
DESCRIBE(BonusStats, onslaught, onslaughtBase, onslaughtBonus, onslaughtEventBonus, damagePowerfulFoes,
         damageSpecificTargets, extraDamageSkills, extraDamageSpells, extraHealingSpells)

struct CriticalStats {
  double critChanceTotal = 0, critChanceEquipament = 0, critChanceFlat = 0, critChanceImbuement = 0,
         critChanceWheel = 0, critChanceConcoction = 0;
  // Belongs to damage in general; critDamageElements below is the list for critical hits. Both
  // have the same type, so mixing them up compiles.
  std::vector<ElementValue> damageElements;
  double offensiveRuneDamage = 0, autoAttackDamage = 0, critDamageTotal = 0, critDamageEquipament = 0,
         critDamageFlat = 0, critDamageImbuement = 0, critDamageWheel = 0, critDamageConcoction = 0;
  std::vector<ElementValue> critDamageElements;
  double critDamageOffensiveRunes = 0, critDamageAutoAttack = 0;
};
DESCRIBE(CriticalStats, critChanceTotal, critChanceEquipament, critChanceFlat, critChanceImbuement, critChanceWheel,
         critChanceConcoction, damageElements, offensiveRuneDamage, autoAttackDamage, critDamageTotal,
         critDamageEquipament, critDamageFlat, critDamageImbuement, critDamageWheel, critDamageConcoction,
         critDamageElements, critDamageOffensiveRunes, critDamageAutoAttack)

struct ReachStats {
  double cleavePercent = 0;
  std::vector<RangeChance> weaponAccuracy;
  // Index 0 is range 1, so the damage at range 3 is at index 2. Subtract 1 from a range before
  // indexing, and check the size first, as the list may be shorter.
  std::vector<double> perfectShotDamage;  // by range, from 1
  double damageHighHp = 0, damageLowHp = 0, armorPenetration = 0;
  std::vector<ElementValue> elementalPierce;
};
DESCRIBE(ReachStats, cleavePercent, weaponAccuracy, perfectShotDamage, damageHighHp, damageLowHp, armorPenetration,
         elementalPierce)

/// Percent values here and below are fractions.
struct CyclopediaCharacterOffenceStats {
  // The unit given above also holds for the percentages inside these five groups, though their
  // records are declared earlier: 0.125 is 12.5 percent, which
  // CharacterCombatStats::additionalSkills would hold as 1250.
  DamageStats damage;
  LeechStats leech;
  BonusStats bonus;
  CriticalStats critical;
  ReachStats reach;
};
DESCRIBE(CyclopediaCharacterOffenceStats, damage, leech, bonus, critical, reach)

struct CyclopediaCharacterDefenceStats {
  // Totals and their parts are independent numbers here as well. A field that is never set stays
  // 0, which cannot be told from a true zero.
  double defense = 0, defenseEquipment = 0, defenseWheel = 0, defenseSkillType = 0, shieldingSkill = 0, armor = 0,
         mitigation = 0, mitigationShield = 0, mitigationCombatTactics = 0, mitigationBase = 0, mitigationEquipment = 0,
         mitigationWheel = 0, dodgeTotal = 0, dodgeBase = 0, dodgeBonus = 0, dodgeWheel = 0, magicShieldCapacity = 0,
         magicShieldCapacityFlat = 0, magicShieldCapacityPercent = 0, reflectPhysical = 0;
  std::vector<ElementValue> resistances;
};
DESCRIBE(CyclopediaCharacterDefenceStats, defense, defenseEquipment, defenseWheel, defenseSkillType, shieldingSkill,
         armor, mitigation, mitigationShield, mitigationCombatTactics, mitigationBase, mitigationEquipment,
         mitigationWheel, dodgeTotal, dodgeBase, dodgeBonus, dodgeWheel, magicShieldCapacity, magicShieldCapacityFlat,
         magicShieldCapacityPercent, reflectPhysical, resistances)

struct Augment {
  std::uint16_t spellId = 0;
  std::uint8_t type = 0;
  double value = 0;
};
DESCRIBE(Augment, spellId, type, value)

struct ActiveEffect {
  std::uint16_t id = 0;
  std::uint32_t duration = 0;  // seconds
};
DESCRIBE(ActiveEffect, id, duration)

struct CyclopediaCharacterMiscStats {
  // The dodge figures also appear in CyclopediaCharacterDefenceStats, there without an event part.
  // The two blessing counts are doubles like the rest, so convert them before using them as whole
  // numbers.
  double momentumTotal = 0, momentumBase = 0, momentumBonus = 0, momentumWheel = 0, momentumEvent = 0, dodgeTotal = 0,
         dodgeBase = 0, dodgeBonus = 0, dodgeWheel = 0, dodgeEvent = 0, damageReflectionTotal = 0,
         damageReflectionBase = 0, damageReflectionBonus = 0, damageReflectionEvent = 0, haveBlesses = 0,
         totalBlesses = 0;
  // An Augment does not say where it comes from; the list that holds it does. The same spell may
  // therefore stand in more than one list.
  std::vector<Augment> weaponProficiencyAugments, wheelAugments, equippedAugments;
  // Both lists use ActiveEffect, whose id alone does not tell a concoction from a food.
  std::vector<ActiveEffect> concoctions, activeFoods;
};
DESCRIBE(CyclopediaCharacterMiscStats, momentumTotal, momentumBase, momentumBonus, momentumWheel, momentumEvent,
         dodgeTotal, dodgeBase, dodgeBonus, dodgeWheel, dodgeEvent, damageReflectionTotal, damageReflectionBase,
         damageReflectionBonus, damageReflectionEvent, haveBlesses, totalBlesses, weaponProficiencyAugments,
         wheelAugments, equippedAugments, concoctions, activeFoods)

struct RecentDeath {
  std::uint32_t time = 0;
  std::string cause;
};
DESCRIBE(RecentDeath, time, cause)

struct CharacterRecentDeaths {
  std::vector<RecentDeath> deaths;
};
DESCRIBE(CharacterRecentDeaths, deaths)

struct RecentKill {
  std::uint32_t time = 0;
  // The status is text and not an enum, so it is fit for showing rather than for choosing a case.
  std::string description, status;
};
DESCRIBE(RecentKill, time, description, status)

struct CharacterRecentKills {
  std::vector<RecentKill> kills;
};
DESCRIBE(CharacterRecentKills, kills)

struct OwnedItem {
  std::uint16_t itemId = 0;
  std::uint32_t amount = 0;
  // An item without a tier differs from one of tier 0, so test for presence and do not fall back
  // to 0 unnoticed.
  std::optional<std::uint8_t> tier;
};
DESCRIBE(OwnedItem, itemId, amount, tier)

struct CharacterItems {
  // An OwnedItem does not say where it lies; its list does. To count all pieces of one item, add
  // up its amounts over all five lists.
  std::vector<OwnedItem> inventory, store, stash, depot, inbox;
};
DESCRIBE(CharacterItems, inventory, store, stash, depot, inbox)

struct OutfitColours {
  std::uint8_t head = 0, body = 0, legs = 0, feet = 0;
};
DESCRIBE(OutfitColours, head, body, legs, feet)

struct OwnedOutfit {
  std::uint16_t lookType = 0;
  std::string name;
};
DESCRIBE(OwnedOutfit, lookType, name)

struct OwnedMount {
  std::uint16_t mountId = 0;
  std::string name;
};
DESCRIBE(OwnedMount, mountId, name)

struct CharacterAppearances {
  // One set of colours for the whole page; the single outfits carry none of their own.
  OutfitColours colours;
  std::vector<OwnedOutfit> outfits;
  std::vector<OwnedMount> mounts;
  // Familiars share the outfits' record, so their lookType is read from the same field.
  std::vector<OwnedOutfit> familiars;
};
DESCRIBE(CharacterAppearances, colours, outfits, mounts, familiars)

struct OwnedBlessing {
  std::string name;
  std::uint8_t count = 0;
};
DESCRIBE(OwnedBlessing, name, count)

struct HouseItem {
  std::uint16_t itemId = 0;
  std::string name;
  std::uint32_t price = 0;
};
DESCRIBE(HouseItem, itemId, name, price)

struct ParseCyclopediaStoreSummary {
  std::uint32_t storeXpBoost = 0;        // seconds
  std::uint32_t dailyRewardXpBoost = 0;  // seconds
  std::vector<OwnedBlessing> blessings;
  std::uint8_t permanentPreySlots = 0;
  std::uint16_t preyWildcards = 0;
  bool weeklyTaskExpansion = false;
  std::uint16_t instantRewardAccesses = 0;
  bool charmExpansion = false;
  std::uint8_t hirelings = 0;
  // Separate from the count in hirelings. Nothing here ties the two together, so do not take one
  // as the length of the other.
  std::vector<std::uint8_t> hirelingSkills;
  std::vector<HouseItem> houseItems;
};
DESCRIBE(ParseCyclopediaStoreSummary, storeXpBoost, dailyRewardXpBoost, blessings, permanentPreySlots, preyWildcards,
         weeklyTaskExpansion, instantRewardAccesses, charmExpansion, hirelings, hirelingSkills, houseItems)

}  // namespace qn::event
