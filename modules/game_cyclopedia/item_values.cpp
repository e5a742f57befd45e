/*
 * Works out what an item is worth and keeps the list of tracked drops, both on top of the stored
 * prices_. An own price goes first, then what NPCs pay or the market average. Changes to prices or
 * their source raise valueChanged with the resulting value. Tracking lives in two places, the
 * stored list and the registered dropTrackers, so questions look at both and setTracked writes to
 * both.
 */
#include "modules/game_cyclopedia/item_values.h"

#include "engine/things/thing_types.h"
#include "modules/gamelib/item_worth.h"

namespace qn {

Class& ItemValues::type() {
  static Class c =
      Class::of<ItemValues>("Items", Object::type())
          .nameSpace()
          .operation("getCurrentItemValue",
                     [](ItemValues& values, const Value& item) {
                       const ThingType* type = itemTypeOf(item);
                       // An item that cannot be resolved is worth 0 to a script.
                       return type ? values.getCurrentItemValue(type->record().id) : 0;
                     })
          .operation("getNpcValue",
                     [](ItemValues&, const Value& item, std::optional<bool> useBuyPrice) {
                       return getNpcValue(itemTypeOf(item), useBuyPrice.value_or(true));
                     })
          .operation("getMarketOfferAverages", [](ItemValues&, std::uint16_t id) { return getMarketOfferAverages(id); })
          .operation("isInDropTracker", &ItemValues::isInDropTracker)
          .operation("addToDropTracker", &ItemValues::addToDropTracker)
          .operation("removeFromDropTracker", &ItemValues::removeFromDropTracker)
          .operation("removeFromDropTrackerDirectly", &ItemValues::removeFromDropTrackerDirectly)
          .operation("removeAllFromDropTrackerDirectly", &ItemValues::removeAllFromDropTrackerDirectly)
          .operation("refreshCurrentItem", &ItemValues::refreshCurrentItem)
          .operation("saveJson", &ItemValues::saveJson)
          .signal(&ItemValues::valueChanged)
          .signal(&ItemValues::trackingChanged);
  return c;
}

// Values

std::uint32_t ItemValues::getCurrentItemValue(std::uint16_t itemId) const {
  // An own price of 0 counts as well, since the test is whether there is one.
  if (const auto own = ownPrice(itemId)) return *own;
  const std::uint32_t average = getMarketOfferAverages(itemId), paid = getNpcValue(ThingTypes::the().thingType(itemId));
  // With 100 from an NPC and an average of 150 the value is 100, or 150 if the market is
  // preferred. Without an NPC price the average stands, even if it is 0; a preferred market
  // without an average falls back to the NPC.
  return paid == 0 || (average > 0 && prefersMarket(itemId)) ? average : paid;
}

std::uint32_t ItemValues::getNpcValue(const ThingType* type, bool useBuyPrice) {
  if (!type) return 0;
  std::uint32_t most = 0;
  // The highest price over all sales: 80 and 95 give 95, and no sales give 0.
  for (const NpcSale& sale : type->npcSales()) most = std::max(most, useBuyPrice ? sale.buyPrice : sale.salePrice);
  return most;
}

std::optional<std::uint32_t> ItemValues::ownPrice(std::uint16_t itemId) const {
  const auto& prices = prices_->customSalePrices;
  const auto found = prices.find(itemId);
  // Capped on reading too, because the stored map may hold more than setOwnPrice would let in.
  return found == prices.end() ? std::nullopt : std::optional(std::min(found->second, kHighestPrice));
}

void ItemValues::setOwnPrice(std::uint16_t itemId, std::optional<std::uint32_t> price) {
  if (price)
    prices_.change().customSalePrices[itemId] = std::min(*price, kHighestPrice);
  else
    prices_.change().customSalePrices.erase(itemId);
  // Asked for after the change, so taking an own price away reports the NPC or market value that
  // now applies.
  valueChanged(itemId, getCurrentItemValue(itemId));
}

void ItemValues::setPrefersMarket(std::uint16_t itemId, bool on) {
  // No change means no signal and no write.
  if (prefersMarket(itemId) == on) return;
  if (on)
    prices_.change().primaryLootValueSources[itemId] = "market";
  else
    prices_.change().primaryLootValueSources.erase(itemId);
  valueChanged(itemId, getCurrentItemValue(itemId));
}

// Tracked drops

bool ItemValues::isInDropTracker(std::uint16_t itemId) const {
  const auto& mirrored = prices_->dropTrackerItems;
  // A stored false counts as not tracked here, but a tracker can still say yes below.
  if (const auto found = mirrored.find(itemId); found != mirrored.end() && found->second) return true;
  return std::ranges::any_of(dropTrackers.entries(),
                             [&](const DropTracker& tracker) { return tracker.isTracked(itemId); });
}

std::vector<std::uint16_t> ItemValues::trackedItems() const {
  std::vector<std::uint16_t> ids;
  for (const auto& [id, isTracked] : prices_->dropTrackerItems)
    if (isTracked) ids.push_back(id);
  return ids;
}

void ItemValues::setTracked(std::uint16_t itemId, bool on) {
  // The trackers are told first, so listeners of trackingChanged, which mirror raises, find both
  // sides in agreement.
  for (const DropTracker& tracker : dropTrackers.entries()) tracker.setTracked(itemId, on);
  mirror(itemId, on);
}

// Touches the stored list only. An untracked item is erased rather than stored as false, and each
// change is saved at once, before the signal.
void ItemValues::mirror(std::uint16_t itemId, bool on) {
  if (on)
    prices_.change().dropTrackerItems[itemId] = true;
  else
    prices_.change().dropTrackerItems.erase(itemId);
  saveJson();
  trackingChanged();
}

// Empties the stored list without a call to the trackers, unlike setTracked, and raises one signal
// for the whole list.
void ItemValues::removeAllFromDropTrackerDirectly() {
  prices_.change().dropTrackerItems.clear();
  saveJson();
  trackingChanged();
}

}  // namespace qn
