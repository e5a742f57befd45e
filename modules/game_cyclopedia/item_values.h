#pragma once

#include <map>

#include "engine/game/thing.h"
#include "modules/gamelib/character_file.h"
#include "modules/modulelib/registry.h"

namespace qn {

namespace game_cyclopedia {

/// What a character's file holds, by item id.
struct ItemPrices {
  std::map<std::uint16_t, Value> primaryLootValueSources;  // any entry means the market
  std::map<std::uint16_t, std::uint32_t> customSalePrices;
  std::map<std::uint16_t, bool> dropTrackerItems;
};
DESCRIBE(ItemPrices, primaryLootValueSources, customSalePrices, dropTrackerItems)

}  // namespace game_cyclopedia

/// What one item of a type is worth to the character, and whose drops he wants counted.
///
///     if (auto* cyclopedia = loaded<Cyclopedia>()) gold = cyclopedia->items().getCurrentItemValue(itemId);
class ItemValues : public Object {
  OBJECT(ItemValues)
 public:
  static constexpr std::uint32_t kHighestPrice = 999'999'999;

  /// His own price, 0 too; else the market's average where he prefers it and it is known; else what traders pay.
  std::uint32_t getCurrentItemValue(std::uint16_t itemId) const;
  /// The most that a trader pays for it, or asks for it; 0 when none does.
  static std::uint32_t getNpcValue(const ThingType* type, bool useBuyPrice = true);
  /// 0: it is not known. No server tells it so far.
  static std::uint32_t getMarketOfferAverages(std::uint16_t) { return 0; }

  std::optional<std::uint32_t> ownPrice(std::uint16_t itemId) const;
  void setOwnPrice(std::uint16_t itemId, std::optional<std::uint32_t> price);
  bool prefersMarket(std::uint16_t itemId) const { return prices_->primaryLootValueSources.contains(itemId); }
  void setPrefersMarket(std::uint16_t itemId, bool on);
  /// The player has changed an item's price or its source: its id, and what it is worth now.
  Signal<"onItemValueChange", std::uint16_t, std::uint32_t> valueChanged;

  // Tracked drops. The window that counts them has a list of its own, of which this is a mirror.

  struct DropTracker {
    std::function<bool(std::uint16_t itemId)> isTracked;
    std::function<void(std::uint16_t itemId, bool on)> setTracked;
  };
  Registry<DropTracker> dropTrackers;

  /// In the mirror, or in a tracker's list.
  bool isInDropTracker(std::uint16_t itemId) const;
  void addToDropTracker(std::uint16_t itemId) { setTracked(itemId, true); }
  void removeFromDropTracker(std::uint16_t itemId) { setTracked(itemId, false); }
  /// The mirror, which a tracker adds to its list at login.
  std::vector<std::uint16_t> trackedItems() const;
  // For a tracker that has already changed its own list: it is not asked again.
  void removeFromDropTrackerDirectly(std::uint16_t itemId) { mirror(itemId, false); }
  void removeAllFromDropTrackerDirectly();
  /// Raises trackingChanged, for which the items tab shows anew what is tracked.
  void refreshCurrentItem() { trackingChanged(); }
  Signal<"onTrackingChange"> trackingChanged;

  void saveJson() { prices_.save(); }

 private:
  void setTracked(std::uint16_t itemId, bool on);
  void mirror(std::uint16_t itemId, bool on);

  CharacterFile<game_cyclopedia::ItemPrices> prices_{"itemprices.json"};
};

}  // namespace qn
