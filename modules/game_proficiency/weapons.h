#pragma once

#include "engine/game/thing.h"
#include "rules/proficiency_data.h"
#include "rules/proficiency_levels.h"

// The weapons that the window lists, and who may wield them.

namespace qn::game_proficiency {

/// Beside the market's categories: the list of all weapons.
inline constexpr int kWeaponsAll = 32;

struct WeaponCategory {
  int category;
  const char* label;
  int vocations;  // bits; 0: all
};
/// In the order in which the window offers them.
std::span<const WeaponCategory> weaponCategories();
/// The label for a weapon type or a category.
std::string getWeaponCategoryString(int weaponType);
/// Where a type is filed whose market category is not one of weapons.
int getUnknownMarketCategory(const ThingType& type);

/// From whichever of the three are known.
WeaponFacts factsOf(const Item* displayItem, const ThingType* type, const std::optional<MarketData>& market = {});
ProficiencyLadder ladderOf(const ProficiencyData& data, const WeaponFacts& weapon);

struct MarketItem {
  Ref<Item> displayItem;
  Ref<ThingType> thingType;
  MarketData marketData;              // with the category, name and look that the window uses
  int originalId = 0, displayId = 0;  // the server knows the first
  std::string sortName;

  WeaponFacts facts() const { return factsOf(displayItem.get(), thingType.get(), marketData); }
  bool fitsPlayerLevel() const;
  bool fitsPlayerVocation() const;
};
DESCRIBE(MarketItem, displayItem, thingType, marketData, originalId, displayId)

/// All that can have a proficiency, by name.
std::vector<MarketItem> findWeapons();

struct WeaponFilters {
  bool levelButton = false, vocButton = false, oneButton = false, twoButton = false;

  bool pass(const MarketItem& weapon) const;
};
DESCRIBE(WeaponFilters, levelButton, vocButton, oneButton, twoButton)

}  // namespace qn::game_proficiency
