#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/protocol/messages/loot.h"
#include "engine/things/thing_type.h"

// What the stash holds, and how the player narrows and orders it.

namespace qn::game_stash {

struct StashEntry {
  std::uint16_t itemId = 0;
  std::uint32_t amount = 0;
  Ref<ThingType> type;  // none for an id that the game's data lack
};

enum class StashOrder { NameUp, NameDown, MostFirst, FewestFirst };

struct StashFilter {
  static constexpr int kAnyCategory = 0, kImbuementItems = -1;

  std::string search;
  int category = kAnyCategory;  // or one of the market
  std::string trader;           // who buys it; empty: any
  StashOrder order = StashOrder::NameUp;
};
DESCRIBE(StashFilter, search, category, trader, order)

/// Empty for a category of the market that the stash does not offer.
std::string_view categoryLabel(int category);
/// All who buy something from players, in alphabetical order.
std::vector<std::string> buyingTraders();

class StashItems {
 public:
  /// In place of all that it held.
  void report(const std::vector<event::StashedItem>& items);
  /// Those of which it holds something, by their labels.
  std::vector<int> categories() const;
  std::vector<StashEntry> listed(const StashFilter& filter) const;

 private:
  struct Known {
    std::uint16_t itemId = 0;
    Ref<ThingType> type;
    std::string lowerName;
    int category = 0;
    std::uint32_t amount = 0;
    bool isHeld = false;
  };
  static bool passes(const Known& item, const StashFilter& filter, std::string_view lowerSearch);

  std::unordered_map<std::uint16_t, Known> known_;  // all that it has ever held
  std::vector<const Known*> byName_;                // the same
};

}  // namespace qn::game_stash
