/*
 * Chooses the market items that a category or a search lists, and words what traders ask and pay
 * for them. ItemCatalog collects the items once, with lower-case names, and answers inCategory and
 * search from that collection; ItemFilter is applied in both. The free functions keep no state:
 * they tell which filters a category has, format trader lines and read a typed price.
 */
#include "modules/game_cyclopedia/tab/items/item_catalog.h"

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "modules/game_cyclopedia/item_values.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/market_terms.h"
#include "modules/gamelib/players.h"

namespace qn::game_cyclopedia {
namespace {

// kAllWeapons is no category of an item but gathers several of them. kUnsorted is a category that
// also takes in those without a row below.
constexpr int kUnsorted = 31, kAllWeapons = 1000;

// An id that has no row here, such as 22, is listed under "Unsorted" by belongsTo. Adding a row
// takes its items out of there.
constexpr ItemCategory kCategories[] = {
    {1, N_("Armors")},
    {2, N_("Amulets")},
    {3, N_("Boots")},
    {4, N_("Containers")},
    {24, N_("Creature Products")},
    {5, N_("Decoration")},
    {6, N_("Food")},
    {30, N_("Gold")},
    {7, N_("Helmets and Hats")},
    {8, N_("Legs")},
    {9, N_("Others")},
    {10, N_("Potions")},
    {25, N_("Quivers")},
    {11, N_("Rings")},
    {12, N_("Runes")},
    {13, N_("Shields")},
    {26, N_("Soul Cores")},
    {14, N_("Tools")},
    {kUnsorted, N_("Unsorted")},
    {15, N_("Valuables")},
    {16, N_("Weapons: Ammo")},
    {17, N_("Weapons: Axe")},
    {18, N_("Weapons: Clubs")},
    {19, N_("Weapons: Distance")},
    {27, N_("Weapons: Fist")},
    {20, N_("Weapons: Swords")},
    {21, N_("Weapons: Wands")},
    {kAllWeapons, N_("Weapons: All")},
};

/// The one trader who travels.
constexpr std::string_view kVariousLocationsNpcName = "Pedlar Quill";

bool isAmong(int categoryId, std::initializer_list<MarketCategory> categories) {
  return std::ranges::any_of(categories, [&](MarketCategory one) { return static_cast<int>(one) == categoryId; });
}

// Ammunition is not among them, so "Weapons: All" leaves it out and its own category has no filter
// by hands.
bool isWeapon(int categoryId) {
  using enum MarketCategory;
  return isAmong(categoryId, {Axes, Clubs, DistanceWeapons, Swords, WandsRods, FistWeapons});
}

bool belongsTo(int listed, int itemsCategory) {
  if (listed == kAllWeapons) return isWeapon(itemsCategory);
  if (listed == kUnsorted && std::ranges::count(kCategories, itemsCategory, &ItemCategory::id) == 0) return true;
  return listed == itemsCategory;
}

// `price` chooses the side of the trade, and a price of 0 means that the trader does not deal that
// way. A trader with several entries keeps the price and place of the first that counts. For the
// travelling one, a second such entry replaces the place by "Various Locations".
std::vector<std::string> linesFor(const std::vector<NpcSale>& sales, std::uint32_t NpcSale::*price) {
  std::vector<NpcSale> traders;
  for (const NpcSale& sale : sales) {
    if (sale.*price == 0) continue;
    const auto known = std::ranges::find(traders, sale.name, &NpcSale::name);
    if (known == traders.end())
      traders.push_back(sale);
    else if (sale.name == kVariousLocationsNpcName)
      known->location = tr("Various Locations");
  }
  std::vector<std::string> lines;
  for (const NpcSale& trader : traders)
    lines.push_back(tr("%s gp, %s\nResidence: %s", groupThousands(trader.*price), trader.name, trader.location));
  return lines;
}

}  // namespace

std::span<const ItemCategory> itemCategories() { return kCategories; }

bool hasHandedFilter(int categoryId) { return categoryId == kAllWeapons || isWeapon(categoryId); }

bool hasClassificationFilter(int categoryId) {
  using enum MarketCategory;
  return hasHandedFilter(categoryId) || isAmong(categoryId, {Armors, HelmetsHats, Valuables, CreatureProducts});
}

// A criterion that is not set lets everything through; those that are set must all hold. An item
// without market data never passes.
bool ItemFilter::passes(const ThingType& type) const {
  const auto& market = type.record().market;
  if (!market) return false;
  // A mask of 0 means that there is no restriction.
  if (vocation && market->restrictVocation > 0) {
    const int base = static_cast<int>(baseVocation(*vocation));
    // Bit 0 belongs to base vocation 1. With a mask of 0b1000 only base 4 passes, as 0b1000 >> 3
    // leaves 1. The range is tested first, so the shift stays between 0 and 15, and a player
    // without a vocation fails on restricted items.
    if (base < 1 || base > 16 || !(market->restrictVocation >> (base - 1) & 1)) return false;
  }
  if (level && market->requiredLevel > *level) return false;
  const Equipment& equipment = type.equipment();
  const auto slot = static_cast<MarketSlotFilter>(equipment.clothSlot);
  if (oneHanded && slot != MarketSlotFilter::OneHanded) return false;
  if (twoHanded && slot != MarketSlotFilter::TwoHanded) return false;
  // kNoClass is -1 and becomes 0 here, which is the class of an item without one. A choice of 3 is
  // compared as 3.
  return classification == kAnyClass || equipment.classification == std::max(classification, 0);
}

ItemCatalog::ItemCatalog() {
  for (ThingType* type : ThingTypes::the().itemTypes(ThingCategory::Item, ThingAttribute::Market))
    if (type->record().market) entries_.push_back({type, toLower(type->cyclopediaName())});
}

ItemCatalog::Types ItemCatalog::inCategory(int categoryId, const ItemFilter& filter) const {
  std::vector<const Entry*> found;
  for (const Entry& entry : entries_)
    if (belongsTo(categoryId, entry.type->record().market->category) && filter.passes(*entry.type))
      found.push_back(&entry);
  // Stable, so items of the same name keep the order of the catalog.
  std::ranges::stable_sort(found, {}, &Entry::name);
  Types types;
  for (const Entry* entry : found) types.push_back(entry->type);
  return types;
}

ItemCatalog::Types ItemCatalog::search(std::string_view text, const ItemFilter& filter) const {
  // A text of nothing but spaces becomes empty and is found in every name, so the caller has to
  // decide beforehand whether there is a search at all.
  const std::string wanted = toLower(trim(text));
  Types types, withinWords;
  for (const Entry& entry : entries_) {
    const std::size_t start = entry.name.find(wanted);
    if (start == entry.name.npos || !filter.passes(*entry.type)) continue;
    // For "sword", "fire sword" and "sword ring" go to the first group, as the text is followed
    // there by the end or a space; "swordfish" goes to the second.
    const std::size_t end = start + wanted.size();
    (end == entry.name.size() || entry.name[end] == ' ' ? types : withinWords).push_back(entry.type);
  }
  std::ranges::move(withinWords, std::back_inserter(types));
  return types;
}

SaleLines formatSaleData(const std::vector<NpcSale>& sales) {
  return {linesFor(sales, &NpcSale::salePrice), linesFor(sales, &NpcSale::buyPrice)};
}

std::optional<std::uint32_t> typedPrice(std::string_view text) {
  if (text.empty()) return std::nullopt;
  std::uint64_t price = 0;
  // Other characters are skipped. The limit is applied after each digit and not at the end, so a
  // long run of digits cannot overflow: from 999,999,999 the next step stays below ten thousand
  // million and is cut back again.
  for (char c : text)
    if (c >= '0' && c <= '9') price = std::min<std::uint64_t>(price * 10 + (c - '0'), ItemValues::kHighestPrice);
  return static_cast<std::uint32_t>(price);
}

}  // namespace qn::game_cyclopedia
