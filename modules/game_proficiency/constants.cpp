/*
 * Answers the name of a constant with its value: a number for perk types and augments, a path for
 * the images, or a table. The tables are not stored but built at each request, from the experience
 * ladders and the weapon categories. Names are compared exactly, and one that matches nothing
 * gives a default Value.
 */
#include "modules/game_proficiency/constants.h"

#include "modules/game_proficiency/perks.h"
#include "modules/game_proficiency/weapons.h"

namespace qn::game_proficiency {
namespace {

/// By type.
constexpr std::string_view kPerkTypes[] = {"PERK_WEAPON_ATTACK",
                                           "PERK_SHIELD_DEFENSE",
                                           "PERK_WEAPON_DEFENSE",
                                           "PERK_SKILL_BONUS",
                                           "PERK_MAGIC_BONUS",
                                           "PERK_SPELL_AUGMENT",
                                           "PERK_BESTIARY_DAMAGE",
                                           "PERK_POWERFUL_FOE_DAMAGE",
                                           "PERK_CRITICAL_CHANCE",
                                           "PERK_ELEMENTAL_CRITICAL_CHANCE",
                                           "PERK_RUNE_CRITICAL_CHANCE",
                                           "PERK_MELEE_CRITICAL_CHANCE",
                                           "PERK_CRITICAL_DAMAGE",
                                           "PERK_ELEMENTAL_CRITICAL_DAMAGE",
                                           "PERK_RUNE_CRITICAL_DAMAGE",
                                           "PERK_MELEE_CRITICAL_DAMAGE",
                                           "PERK_MANA_LEECH",
                                           "PERK_LIFE_LEECH",
                                           "PERK_MANA_ON_HIT",
                                           "PERK_LIFE_ON_HIT",
                                           "PERK_MANA_ON_KILL",
                                           "PERK_LIFE_ON_KILL",
                                           "PERK_PERFECT_SHOT",
                                           "PERK_HIT_CHANCE",
                                           "PERK_ATTACK_RANGE",
                                           "PERK_MELEE_SKILL_FLAT_DAMAGE",
                                           "PERK_SPELL_SKILL_FLAT_DAMAGE",
                                           "PERK_HEALING_SKILL_FLAT_DAMAGE",
                                           "PERK_ARMOR_PENETRATION",
                                           "PERK_PIERCE",
                                           "PERK_DAMAGE_VS_FULL_HP",
                                           "PERK_DAMAGE_VS_LOW_HP"};
// These numbers have gaps, so each name carries its own, unlike the perk types, whose place in
// their array is their number.
constexpr std::pair<std::string_view, int> kAugments[] = {
    {"AUGMENT_NONE", 0},         {"AUGMENT_BASE_BASE", 2},        {"AUGMENT_HEALING", 3},
    {"AUGMENT_CHAIN_LENGTH", 5}, {"AUGMENT_COOLDOWN", 6},         {"AUGMENT_LIFE_LEECH", 14},
    {"AUGMENT_MANA_LEECH", 15},  {"AUGMENT_CRITICAL_DAMAGE", 16}, {"AUGMENT_CRITICAL_CHANCE", 17}};

Value experienceTable() {
  List levels;
  // The regular ladder alone decides how many rows there are, ending before the first level whose
  // threshold is not above zero. The loop relies on the ladder giving such a threshold past its
  // last level.
  for (int level = 1; ProficiencyLadder("regular", 0).thresholdOf(level) > 0; ++level) {
    Record row;
    // One row holds the thresholds of the same level on all three ladders. Rows begin with level
    // 1, so the first row of the list is that level.
    for (const char* column : {"regular", "knight", "crossbow"})
      row.set(column, ProficiencyLadder(column, 0).thresholdOf(level));
    levels.emplace_back(row);
  }
  return levels;
}

// The two member pointers say which field of a category becomes the key and which the value, so
// the same code maps numbers to labels and labels back to numbers.
template <class Key, class Mapped>
Value categoryMap(Key WeaponCategory::*key, Mapped WeaponCategory::*mapped) {
  // A key that is a C string becomes a std::string, because a map would otherwise compare the
  // pointers and not the letters.
  std::map<std::conditional_t<std::is_pointer_v<Key>, std::string, Key>, Value> map;
  // When two categories share a key, the later one replaces the earlier.
  for (const WeaponCategory& each : weaponCategories()) map[each.*key] = each.*mapped;
  return toValue(map);
}

}  // namespace

Value constantNamed(std::string_view name) {
  using Category = WeaponCategory;
  // The distance from the start of the array is the type: "PERK_SKILL_BONUS" is the fourth entry
  // and gives 3. A new name put in the middle would shift the number of each one after it.
  if (const auto* perk = std::ranges::find(kPerkTypes, name); perk != std::end(kPerkTypes)) return perk - kPerkTypes;
  // "AUGMENT_NONE" gives the number 0, which is an answer, not the default Value for an unknown
  // name.
  for (const auto& [known, id] : kAugments)
    if (known == name) return id;
  if (name == "PROFICIENCY_IMAGE_PATH") return proficiencyImage("");
  if (name == "ExperienceTable") return experienceTable();
  if (name == "WeaponCategoryToString") return categoryMap(&Category::category, &Category::label);
  // The reverse of the map above, with labels as keys.
  if (name == "WeaponStringToCategory") return categoryMap(&Category::label, &Category::category);
  if (name == "WeaponCategoryVocation") return categoryMap(&Category::category, &Category::vocations);
  return {};
}

}  // namespace qn::game_proficiency
