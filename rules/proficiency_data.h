#pragma once

#include <map>

#include "engine/base/convert.h"

// The file that lists the perks of weapons, and how a weapon finds its entry there.

namespace qn {

/// Fields are named as in the file.
struct ProficiencyPerk {
  int Type = -1;
  double Value = 0;  // a fraction where it is a share, milliseconds for a cooldown
  std::optional<int> SpellId, AugmentType;
  std::optional<std::string> BestiaryName;
  std::optional<int> DamageType, ElementId, SkillId, Range;
};
DESCRIBE(ProficiencyPerk, Type, Value, SpellId, AugmentType, BestiaryName, DamageType, ElementId, SkillId, Range)

struct ProficiencyLevel {
  std::vector<ProficiencyPerk> Perks;  // one of them can be chosen
};
DESCRIBE(ProficiencyLevel, Perks)

struct ProficiencyEntry {
  int ProficiencyId = 0;
  std::optional<std::string> Name, Category;
  std::vector<ProficiencyLevel> Levels;
};
DESCRIBE(ProficiencyEntry, ProficiencyId, Name, Category, Levels)

/// The weapon types of the game's data.
namespace weapon_type {
enum : int { kFist, kClub, kAxe, kSword, kWand, kShield, kSling, kBow, kThrown, kCrossbow };
}

/// What is known of a weapon.
struct WeaponFacts {
  std::vector<int> proficiencyIds;  // that the game's data give it, the most trusted first
  std::string name;
  std::optional<int> weaponType;
  bool isTwoHanded = false;
  std::vector<int> marketCategories;  // likewise
  bool isForKnights = false;
};

class ProficiencyData {
 public:
  /// The entry of one-handed swords, when nothing at all is known.
  static constexpr int kFallbackId = 6;

  /// The entries of the decoded file, in place of those before. False, with none left, for what is no list or record.
  bool read(const Value& file);

  /// None for an id that is not loaded.
  const ProficiencyEntry* getContentById(int id) const;
  int getPerkLaneCount(int id) const;
  /// By the game's data, its own name, its tier, its market category, its weapon type; else any.
  int getProficiencyIdForItem(const WeaponFacts& weapon) const;
  /// "regular", "knight" or "crossbow", unless its entry names another class.
  std::string getWeaponProfessionType(const WeaponFacts& weapon) const;

  /// The entry that is named after the item.
  std::optional<int> findItemSpecificProficiency(std::string_view name, std::optional<int> weaponType,
                                                 bool isTwoHanded) const;
  /// The entry of the item's tier and class. Without a weapon type, the name tells the class.
  std::optional<int> getProficiencyIdByItemName(std::string_view name, std::optional<int> weaponType,
                                                bool isTwoHanded) const;

 private:
  std::optional<int> idNamed(const std::string& name) const;

  std::map<int, ProficiencyEntry> content_;
  std::map<std::string, int> nameIndex_;  // in lower case
};

std::string_view detectItemTier(std::string_view name);
/// "sword", "axe", "club", "bow", "throw", "fist", "wand" or "rod".
std::optional<std::string_view> detectWeaponTypeFromName(std::string_view name);
std::optional<int> weaponTypeOfClassWord(std::string_view word);
std::optional<int> getProficiencyIdFromCategory(int marketCategory);
int getDefaultProficiencyId(int weaponTypeOrCategory);

}  // namespace qn
