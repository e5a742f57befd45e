/*
 * Sorts the tradable item types into the categories of the market window and tests single types
 * against the player's filters. configureList() has to run before itemsOf() and typeOf() can find
 * anything; it fills entries_, then marketItems_ with pointers into it. The server's weapon
 * categories, fists apart, appear in the window under ids of its own, so such an item is kept
 * under both ids and under that for all weapons.
 */
#include "modules/game_market/catalogue.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/market_terms.h"

namespace qn::game_market {
namespace {

using enum MarketCategory;

// Ties an id of the window to the server category whose items it shows.
struct Group {
  int id;
  const char* label;
  MarketCategory content;
};
constexpr Group kGroups[] = {
    {WeaponsAmmo, N_("Weapons: Ammo"), Ammunition}, {WeaponsAxes, N_("Weapons: Axes"), Axes},
    {WeaponsClubs, N_("Weapons: Clubs"), Clubs},    {WeaponsDistance, N_("Weapons: Distance"), DistanceWeapons},
    {WeaponsSwords, N_("Weapons: Swords"), Swords}, {WeaponsWands, N_("Weapons: Wands"), WandsRods}};

// Categories besides the weapons for which the class filter is offered.
constexpr MarketCategory kWithClasses[] = {Armors,  Boots,     HelmetsHats,      Legs,
                                           Shields, Valuables, CreatureProducts, Quivers};
// Item ids left out of the catalogue even when they carry market data.
constexpr int kNeverListed[] = {49870, 14258};

bool isAmong(const auto& all, auto one) { return std::ranges::find(all, one) != std::end(all); }
bool isFist(int category) { return category == static_cast<int>(MarketCategory::FistWeapons); }

// Searches by the server's category; the window's own ids stand in Group::id and are not compared.
const Group* groupOf(int category) {
  const auto* found = std::ranges::find(kGroups, static_cast<MarketCategory>(category), &Group::content);
  return found == std::end(kGroups) ? nullptr : found;
}

}  // namespace

// Goes through the server ids 1 to 31, puts the window's group in place of a weapon category and
// skips ids without a name. The order follows the English labels, whatever the language shown.
std::vector<Category> categoryList() {
  std::vector<Category> list;
  for (int id = 1; id <= Catalogue::kLastServerCategory; ++id) {
    if (const Group* group = groupOf(id))
      list.push_back({group->id, group->label});
    else if (const std::string_view name = marketName(static_cast<MarketCategory>(id)); !name.empty())
      list.push_back({id, std::string(name)});
  }
  std::ranges::sort(list, {}, &Category::label);
  std::swap(list[0], list[1]);  // armours are asked for most
  // Added after the sort, so that it stands last.
  list.push_back({WeaponsAll, N_("Weapons: All")});
  return list;
}

// Takes ids as the window lists them: 101 to 106 pass, while ammunition, 100, does not. Fist
// weapons have no group in the list and come under their server category.
bool hasHandFilter(int category) { return isFist(category) || (category >= WeaponsAxes && category <= WeaponsAll); }

bool hasClassFilter(int category) {
  return hasHandFilter(category) || isAmong(kWithClasses, static_cast<MarketCategory>(category));
}

bool checkSortMarketOptions(const ThingType& type, const Filters& filters, int level, Vocation vocation) {
  const std::optional<MarketData>& market = type.record().market;
  if (!market || (filters.levelButton && market->requiredLevel > level)) return false;
  // restrictVocation has one bit for each base vocation, and 0 restricts nobody. Vocations above
  // 10 count as their base: 12 becomes 2 and tests bit 1, so a mask of 2 admits both 2 and 12.
  // Vocation 0 fails on a restricted item.
  if (filters.vocButton && market->restrictVocation > 0) {
    const int number = static_cast<int>(vocation), base = number > 10 ? number - 10 : number;
    if (base < 1 || base > 16 || !(market->restrictVocation >> (base - 1) & 1)) return false;
  }
  const Equipment& equipment = type.equipment();
  const auto hands = static_cast<MarketSlotFilter>(equipment.clothSlot);
  // With both hand filters on nothing could pass, so the caller keeps at most one of them set.
  if (filters.oneButton && hands != MarketSlotFilter::OneHanded) return false;
  if (filters.twoButton && hands != MarketSlotFilter::TwoHanded) return false;
  if (filters.classFilter != -1 && equipment.classification != filters.classFilter) return false;
  return filters.tierFilter == 0 || equipment.classification > 0;
}

// Class 4 reaches tier 10, the others the tier of their own number: class 2 gives 2, and an item
// without a class 0.
int highestTier(const ThingType& type) {
  const int classification = type.equipment().classification;
  return classification == 4 ? 10 : classification;
}

const std::string& marketNameOf(const ThingType& type) {
  return type.record().market ? type.record().market->name : type.name();
}

void Catalogue::configureList() {
  const ThingTypes& types = ThingTypes::the();
  // edition_ starts at -1 and takes the new edition here, so a second call for the same edition
  // leaves entries and pointers as they are.
  if (std::exchange(edition_, types.edition()) == types.edition()) return;
  entries_.clear();
  marketItems_.clear();
  for (ThingType* type : types.itemTypes(ThingCategory::Item, ThingAttribute::Market)) {
    const std::optional<MarketData>& market = type->record().market;
    if (market && market->category >= 1 && market->category <= kLastServerCategory &&
        !isAmong(kNeverListed, type->id()))
      entries_.push_back({type, toLower(market->name)});
  }

  // Pointers are taken once entries_ is complete, since growing the vector would move its
  // elements. Sorting pointers also leaves entries_ by id, as typeOf() needs it.
  std::vector<const Entry*> byName;
  for (const Entry& entry : entries_) byName.push_back(&entry);
  std::ranges::stable_sort(byName, {}, &Entry::lowerName);
  // A sword lands in three lists: its server category, WeaponsSwords and WeaponsAll. Filling them
  // in the order of byName leaves each list sorted by name.
  for (const Entry* entry : byName) {
    const int category = entry->type->record().market->category;
    const Group* group = groupOf(category);
    marketItems_[category].push_back(entry);
    if (group) marketItems_[group->id].push_back(entry);
    if (group || isFist(category)) marketItems_[WeaponsAll].push_back(entry);
  }
}

// An unknown category gives a shared empty list, so the reference is valid in either case. The
// entries pointed to last until configureList() reads another edition.
const std::vector<const Catalogue::Entry*>& Catalogue::itemsOf(int category) const {
  static const std::vector<const Entry*> none;
  const auto found = marketItems_.find(category);
  return found == marketItems_.end() ? none : found->second;
}

// A binary search, which relies on entries_ standing in ascending order of id.
ThingType* Catalogue::typeOf(int itemId) const {
  const auto found =
      std::ranges::lower_bound(entries_, itemId, {}, [](const Entry& entry) { return entry.type->id(); });
  return found != entries_.end() && found->type->id() == itemId ? found->type.get() : nullptr;
}

}  // namespace qn::game_market
