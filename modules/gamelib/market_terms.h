#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

// How the market counts and names things. The stash, the loot containers, the action bars and the weapons' proficiency
// sort items by the same categories. Names are English; show them through tr.

namespace qn {

inline constexpr int kMarketMaxAmount = 2000, kMarketMaxAmountStackable = 64'000;  // in one offer
inline constexpr int kMarketMaxPrice = 999'999'999;
inline constexpr int kMarketMaxOffers = 100;  // of one player

enum class MarketAction : std::uint8_t { Buy, Sell };

enum class MarketRequest : std::uint16_t {
  MyHistory = 1,
  MyOffers,
  BrowseItem,
  OldMyOffers = 0xFFFE,  // these two in older versions
  OldMyHistory
};

enum class MarketOfferState : std::uint8_t { Active, Cancelled, Expired, Accepted, AcceptedEx = 255 };

enum class MarketCategory : std::uint8_t {
  All,
  Armors,
  Amulets,
  Boots,
  Containers,
  Decoration,
  Food,
  HelmetsHats,
  Legs,
  Others,
  Potions,
  Rings,
  Runes,
  Shields,
  Tools,
  Valuables,
  Ammunition,
  Axes,
  Clubs,
  DistanceWeapons,
  Swords,
  WandsRods,
  PremiumScrolls,
  QuendCoins,
  CreatureProducts,
  Quivers,
  SoulCores,
  FistWeapons,
  MetaWeapons = 255  // all weapons together
};
/// The range of those that an item can have.
inline constexpr MarketCategory kFirstMarketCategory = MarketCategory::Armors,
                                kLastMarketCategory = MarketCategory::FistWeapons;

/// How many hands a weapon takes; the numbers are those of the inventory slot that its type names.
enum class MarketSlotFilter : std::uint8_t { TwoHanded = 0, OneHanded = 6, Any = 255 };

/// The first three narrow a list of items; the last one widens a search.
enum class MarketFilter : std::uint8_t { Vocation = 1, Level, Depot, SearchAll };

// Empty for what has no name.

std::string_view marketName(MarketOfferState state);
std::string_view marketName(MarketCategory category);
std::string_view marketName(MarketSlotFilter filter);
/// Of a line in an item's description; they count from 1.
std::string_view marketDescriptionName(int line);

/// The filters that a category of weapons offers; none for other categories.
std::span<const MarketSlotFilter> marketSlotFilters(MarketCategory category);

}  // namespace qn
