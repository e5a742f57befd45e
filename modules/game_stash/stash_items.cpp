/*
 * Remembers the kinds that the stash has reported and gives out filtered, ordered copies of them.
 * report() updates the amounts in known_ and keeps byName_, a list of pointers into it, sorted by
 * name; categories() and listed() walk that list. Kinds that are no longer held stay in both and
 * are only marked, so their names and types are looked up once.
 */
#include "modules/game_stash/stash_items.h"

#include <algorithm>
#include <set>

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/market_terms.h"
#include "rules/imbuement_sources.h"

namespace qn::game_stash {
namespace {

/// The others are called as on the market.
constexpr std::pair<MarketCategory, const char*> kOwnLabels[] = {{MarketCategory::HelmetsHats, N_("Helmets/Hats")},
                                                                 {MarketCategory::WandsRods, N_("Wands/Rods")},
                                                                 {MarketCategory::Quivers, N_("Quiver")}};

}  // namespace

std::string_view categoryLabel(int category) {
  // The range is tested before the cast, so 0 and negative filter values get an empty label.
  if (category < static_cast<int>(kFirstMarketCategory) || category > static_cast<int>(kLastMarketCategory)) return {};
  for (const auto& [own, label] : kOwnLabels)
    if (static_cast<int>(own) == category) return label;
  return marketName(static_cast<MarketCategory>(category));
}

std::vector<std::string> buyingTraders() {
  // The set drops the repeats of a trader who buys several items, and gives the order.
  std::set<std::string> names;
  for (const ThingType* type : ThingTypes::the().itemTypes(ThingCategory::Item, ThingAttribute::Market))
    for (const NpcSale& sale : type->npcSales())
      if (sale.buyPrice > 0) names.insert(sale.name);
  return {names.begin(), names.end()};
}

void StashItems::report(const std::vector<event::StashedItem>& items) {
  const std::size_t before = known_.size();
  // Whatever the report does not name stays marked as not held, and is skipped when listing.
  for (auto& entry : known_) entry.second.isHeld = false;
  known_.reserve(items.size());
  for (const event::StashedItem& item : items) {
    const auto [entry, isNew] = known_.try_emplace(item.itemId);
    Known& known = entry->second;
    known.amount = item.amount;
    known.isHeld = true;
    if (!isNew) continue;
    // The pointer stays valid when the map grows, since an unordered_map does not move its
    // elements.
    byName_.push_back(&known);
    known.itemId = item.itemId;
    known.type = ThingTypes::the().thingType(item.itemId);
    // An id without a type keeps an empty name and category 0, so it sorts to the front.
    if (!known.type) continue;
    known.lowerName = toLower(known.type->name());
    if (known.type->has(ThingAttribute::Market) && known.type->record().market)
      known.category = known.type->record().market->category;
  }
  // Nothing is ever erased from known_, so an equal size means no new kind, and the old order
  // still holds.
  if (known_.size() == before) return;
  std::ranges::sort(byName_, [](const Known* a, const Known* b) {
    const int order = a->lowerName.compare(b->lowerName);
    return order != 0 ? order < 0 : a->itemId < b->itemId;
  });
}

std::vector<int> StashItems::categories() const {
  std::set<int> held;
  for (const Known* item : byName_)
    if (item->isHeld) held.insert(item->category);
  std::vector<int> categories(held.begin(), held.end());
  // Drops the categories without a label, such as the 0 of items that have no market record.
  std::erase_if(categories, [](int category) { return categoryLabel(category).empty(); });
  std::ranges::sort(categories, {}, categoryLabel);
  return categories;
}

// An empty search is found in every name and so excludes nothing. A category of 0 skips both
// category tests, -1 applies the imbuement test, and a positive one has to match exactly.
bool StashItems::passes(const Known& item, const StashFilter& filter, std::string_view lowerSearch) {
  if (!item.isHeld || item.lowerName.find(lowerSearch) == std::string::npos) return false;
  if (filter.category == StashFilter::kImbuementItems && !isImbuementSource(item.itemId)) return false;
  if (filter.category > 0 && item.category != filter.category) return false;
  if (filter.trader.empty()) return true;
  // The category is above 0 only if a type was found, so this test also guards the use of
  // item.type.
  return item.category > 0 && std::ranges::any_of(item.type->npcSales(), [&](const NpcSale& sale) {
           return sale.buyPrice > 0 && equalsIgnoringCase(sale.name, filter.trader);
         });
}

std::vector<StashEntry> StashItems::listed(const StashFilter& filter) const {
  const std::string search = toLower(trim(filter.search));
  std::vector<const Known*> items;
  for (const Known* item : byName_)
    if (passes(*item, filter, search)) items.push_back(item);

  // Equals stay as they are: by name, then by id.
  if (filter.order == StashOrder::NameDown) std::ranges::stable_sort(items, std::greater(), &Known::lowerName);
  // Amounts of 5, 9 and 5 for a, b and c come out as b, a, c. NameUp needs no sorting, as byName_
  // already has that order.
  if (filter.order == StashOrder::MostFirst) std::ranges::stable_sort(items, std::greater(), &Known::amount);
  if (filter.order == StashOrder::FewestFirst) std::ranges::stable_sort(items, std::less(), &Known::amount);

  std::vector<StashEntry> entries;
  entries.reserve(items.size());
  for (const Known* item : items) entries.push_back({item->itemId, item->amount, item->type});
  return entries;
}

}  // namespace qn::game_stash
