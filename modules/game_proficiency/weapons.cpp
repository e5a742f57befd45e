/*
 * Gathers the weapons that can have a proficiency and answers what the window asks about each:
 * where it is filed, which facts describe it and whether the player may wield it. findWeapons()
 * sends each type through marketItemOf(), which fills the gaps in the market's data, and the
 * filters then work on that completed record. One table of categories supplies both the labels and
 * the vocations to fall back on. The player is read from the session at each question, so a new
 * level or vocation needs no new list.
 */
#include "modules/game_proficiency/weapons.h"

#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/market_terms.h"
#include "modules/gamelib/players.h"

namespace qn::game_proficiency {
namespace {

// Names without a number count on from the one before: clubs are 18, distance 19, swords 20 and
// wands 21. A name put in between shifts those after it.
enum : int { kAxes = 17, kClubs, kDistanceWeapons, kSwords, kWandsRods, kFistWeapons = 27 };
enum : int { kKnight = 1, kPaladin = 2, kSorcerer = 4, kDruid = 8, kMonk = 16 };

// The entry for all weapons must stay first, since categoryOf() falls back on the first one.
constexpr WeaponCategory kCategories[] = {{kWeaponsAll, N_("Weapons: All"), 0},
                                          {kSwords, N_("Weapons: Swords"), 0},
                                          {kAxes, N_("Weapons: Axes"), 0},
                                          {kClubs, N_("Weapons: Clubs"), 0},
                                          {kDistanceWeapons, N_("Weapons: Distance"), kPaladin},
                                          {kWandsRods, N_("Weapons: Wands"), kSorcerer | kDruid},
                                          {kFistWeapons, N_("Weapons: Fist"), kMonk}};
/// By weapon type.
constexpr int kUnknownCategories[] = {kFistWeapons,     kClubs,          kAxes,       kSwords,
                                      kWandsRods,       kWeaponsAll,     kWeaponsAll, kDistanceWeapons,
                                      kDistanceWeapons, kDistanceWeapons};

/// That of all weapons for any other number.
const WeaponCategory& categoryOf(int number) {
  const auto* found = std::ranges::find(kCategories, number, &WeaponCategory::category);
  return found == std::end(kCategories) ? kCategories[0] : *found;
}

// Takes a weapon type or a category. Types index the table of ten, and a number outside it is
// looked up as a category: 3 gives swords by the table, 20 gives swords by itself. This holds as
// long as the weapon categories lie above the table's last index, 9.
const WeaponCategory& categoryOfType(int type) {
  return categoryOf(type >= 0 && type < std::ssize(kUnknownCategories) ? kUnknownCategories[type] : type);
}

MarketItem marketItemOf(ThingType& type) {
  MarketData market = type.marketData();
  // A category that is not one of weapons is replaced by that of the weapon type: with type 1 the
  // item is filed under clubs, 18.
  if (categoryOf(market.category).category == kWeaponsAll)
    market.category = static_cast<std::uint16_t>(getUnknownMarketCategory(type));
  if (market.showAs == 0) market.showAs = static_cast<std::uint16_t>(type.id());
  // The name is sought in the market's data, the cyclopedia and the type, in that order; the id as
  // text comes last, so there is something to show and sort by.
  if (market.name.empty()) market.name = type.cyclopediaName();
  if (market.name.empty()) market.name = type.name().empty() ? std::to_string(type.id()) : type.name();
  const Ref<Item> shown = Item::create(static_cast<std::uint16_t>(type.id()));
  needed(shown.get()).setShowAs(market.showAs);
  return {shown, &type, market, type.id(), market.showAs, toLower(market.name)};
}

}  // namespace

std::span<const WeaponCategory> weaponCategories() { return kCategories; }
std::string getWeaponCategoryString(int weaponType) { return categoryOfType(weaponType).label; }
int getUnknownMarketCategory(const ThingType& type) { return categoryOfType(type.equipment().weaponType).category; }

WeaponFacts factsOf(const Item* displayItem, const ThingType* type, const std::optional<MarketData>& market) {
  WeaponFacts facts;
  const ThingType* shown = displayItem ? &displayItem->thingType() : nullptr;  // it may wear another item's look
  for (const ThingType* each : {type, shown})
    if (each) facts.proficiencyIds.push_back(each->equipment().proficiencyId);
  // The record handed in goes before the type's own. The first one present decides on the knights,
  // which is why the categories are tested for being empty before this one is added; the name
  // comes from the first that has one.
  for (const std::optional<MarketData>& record : {market, type ? std::optional(type->marketData()) : std::nullopt}) {
    if (!record) continue;
    if (facts.marketCategories.empty()) facts.isForKnights = record->restrictVocation & kKnight;
    if (facts.name.empty()) facts.name = record->name;
    facts.marketCategories.push_back(record->category);
  }
  // The displayed item's market data counts here only when neither record was there, and its
  // category is not added.
  if (shown && facts.marketCategories.empty()) facts.isForKnights = shown->marketData().restrictVocation & kKnight;
  if (shown && facts.name.empty()) facts.name = shown->name();
  if (const ThingType* known = type ? type : shown) facts.weaponType = known->equipment().weaponType;
  facts.isTwoHanded = type && type->has(ThingAttribute::TwoHanded);
  return facts;
}

ProficiencyLadder ladderOf(const ProficiencyData& data, const WeaponFacts& weapon) {
  return {data.getWeaponProfessionType(weapon), data.getPerkLaneCount(data.getProficiencyIdForItem(weapon))};
}

bool MarketItem::fitsPlayerLevel() const {
  const LocalPlayer* player = session().localPlayer();
  const int ofType = thingType ? thingType->equipment().minimumLevel : 0;
  // The type's own minimum goes before the market's: with 80 and 50, a player of level 60 does not
  // fit. Without a player the level is 0, which fits only where no level is asked for.
  return (player ? player->values().level : 0) >= (ofType > 0 ? ofType : marketData.requiredLevel);
}

bool MarketItem::fitsPlayerVocation() const {
  const LocalPlayer* player = session().localPlayer();
  const int vocation = player ? static_cast<int>(wheelVocation(player->vocation())) : 0;
  // The market's restriction goes before the category's. Vocation 3 tests bit 1 << 2, which is 4:
  // it fits wands, whose bits are 4 | 8. Vocation 0 fits only what is open to all.
  const int allowed =
      marketData.restrictVocation ? marketData.restrictVocation : categoryOf(marketData.category).vocations;
  return allowed == 0 || (vocation > 0 && (allowed & 1 << (vocation - 1)));
}

std::vector<MarketItem> findWeapons() {
  std::vector<MarketItem> weapons;
  for (ThingType* type : ThingTypes::the().itemTypesWithProficiency()) weapons.push_back(marketItemOf(*type));
  // Weapons of the same name keep the order in which the types came.
  std::ranges::stable_sort(weapons, {}, &MarketItem::sortName);
  return weapons;
}

bool WeaponFilters::pass(const MarketItem& weapon) const {
  const auto hands = static_cast<MarketSlotFilter>(weapon.thingType ? weapon.thingType->equipment().clothSlot : 0);
  // Each button that is off lets everything through. Without a player the level button is ignored
  // too, while the vocation button still leaves out restricted weapons.
  return (!levelButton || !session().localPlayer() || weapon.fitsPlayerLevel()) &&
         (!vocButton || weapon.fitsPlayerVocation()) && (!oneButton || hands == MarketSlotFilter::OneHanded) &&
         (!twoButton || hands == MarketSlotFilter::TwoHanded);
}

}  // namespace qn::game_proficiency
