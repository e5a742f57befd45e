#pragma once

#include <span>

#include "engine/protocol/numbers.h"
#include "engine/things/thing_type.h"

// Which items the tab lists, and what it says of their traders.

namespace qn::game_cyclopedia {

struct ItemCategory {
  int id;  // of the market's data
  const char* name;
};
/// In the order of the list.
std::span<const ItemCategory> itemCategories();
bool hasHandedFilter(int categoryId);
bool hasClassificationFilter(int categoryId);

struct ItemFilter {
  static constexpr int kAnyClass = 0, kNoClass = -1;

  std::optional<Vocation> vocation;
  std::optional<int> level;
  bool oneHanded = false, twoHanded = false;
  int classification = kAnyClass;

  bool passes(const ThingType& type) const;
};
DESCRIBE(ItemFilter, vocation, level, oneHanded, twoHanded, classification)

/// All items that the market knows, as they are when this is made.
class ItemCatalog {
 public:
  using Types = std::vector<Ref<ThingType>>;

  ItemCatalog();
  /// By name.
  Types inCategory(int categoryId, const ItemFilter& filter) const;
  /// The names that hold the text. First come those in which it ends a word; else they are by id.
  Types search(std::string_view text, const ItemFilter& filter) const;

 private:
  struct Entry {
    Ref<ThingType> type;
    std::string name;  // in lower case
  };
  std::vector<Entry> entries_;
};

struct SaleLines {
  std::vector<std::string> selling, buying;  // as the traders see it
};
DESCRIBE(SaleLines, selling, buying)
/// One line for each trader, with his first price.
SaleLines formatSaleData(const std::vector<NpcSale>& sales);

/// The digits of what was typed, as a price: none for an empty text, 0 for one without digits.
std::optional<std::uint32_t> typedPrice(std::string_view text);

}  // namespace qn::game_cyclopedia
