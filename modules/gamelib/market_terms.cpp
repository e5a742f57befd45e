/*
 * Looks up the English names of market values in constant tables, and picks the hand filters that
 * fit a category. The enum overloads share one search by value, while description lines are found
 * by position. A value with no row gives an empty view. What is returned points into static data,
 * so callers may keep it.
 */
#include "modules/gamelib/market_terms.h"

#include <algorithm>

#include "engine/base/translation_marker.h"

namespace qn {
namespace {

template <class E>
struct Named {
  E value;
  std::string_view name;
};

// Searched by value, since AcceptedEx is 255 and could not serve as an index into five rows.
constexpr Named<MarketOfferState> kStates[] = {{MarketOfferState::Active, "active"},
                                               {MarketOfferState::Cancelled, "cancelled"},
                                               {MarketOfferState::Expired, "expired"},
                                               {MarketOfferState::Accepted, "accepted"},
                                               {MarketOfferState::AcceptedEx, "acceptedEx"}};

constexpr Named<MarketSlotFilter> kSlotFilters[] = {{MarketSlotFilter::TwoHanded, "Two-Handed"},
                                                    {MarketSlotFilter::OneHanded, "One-Handed"},
                                                    {MarketSlotFilter::Any, "Any"}};

using enum MarketCategory;
// N_ only marks a name for translators and leaves it in English, so whoever shows one passes it
// through tr. A category added to the enum needs a row here, or its name comes out empty.
constexpr Named<MarketCategory> kCategories[] = {
    {All, N_("All")},
    {Armors, N_("Armors")},
    {Amulets, N_("Amulets")},
    {Boots, N_("Boots")},
    {Containers, N_("Containers")},
    {Decoration, N_("Decoration")},
    {Food, N_("Food")},
    {HelmetsHats, N_("Helmets and Hats")},
    {Legs, N_("Legs")},
    {Others, N_("Others")},
    {Potions, N_("Potions")},
    {Rings, N_("Rings")},
    {Runes, N_("Runes")},
    {Shields, N_("Shields")},
    {Tools, N_("Tools")},
    {Valuables, N_("Valuables")},
    {Ammunition, N_("Ammunition")},
    {Axes, N_("Axes")},
    {Clubs, N_("Clubs")},
    {DistanceWeapons, N_("Distance Weapons")},
    {Swords, N_("Swords")},
    {WandsRods, N_("Wands and Rods")},
    {PremiumScrolls, N_("Premium Scrolls")},
    {QuendCoins, N_("Quend Coins")},
    {CreatureProducts, N_("Creature Products")},
    {Quivers, N_("Quivers")},
    {SoulCores, N_("Soul Cores")},
    {FistWeapons, N_("Fist Weapons")},
    {MetaWeapons, N_("Weapons")},
};

constexpr std::string_view kDescriptionLines[] = {"Armor",
                                                  "Attack",
                                                  "Container",
                                                  "Defense",
                                                  "Description",
                                                  "Use Time",
                                                  "Combat",
                                                  "Min Level",
                                                  "Min Magic Level",
                                                  "Vocation",
                                                  "Rune",
                                                  "Ability",
                                                  "Charges",
                                                  "Weapon Type",
                                                  "Weight",
                                                  "Augment",
                                                  "Imbuing Slots",
                                                  "Magic Shield",
                                                  "Cleave",
                                                  "Reflection",
                                                  "Perfect Show",
                                                  "Upgrade Classification",
                                                  "Tier",
                                                  "Elemental Bond",
                                                  "Mantra",
                                                  "Imbuement Effect"};

template <class E, std::size_t N>
std::string_view nameIn(const Named<E> (&table)[N], E value) {
  // The projection compares only the value of a row; the first match wins, and end means there is
  // none.
  const auto* found = std::ranges::find(table, value, &Named<E>::value);
  return found == std::end(table) ? std::string_view() : found->name;
}

}  // namespace

std::string_view marketName(MarketOfferState state) { return nameIn(kStates, state); }
std::string_view marketName(MarketCategory category) { return nameIn(kCategories, category); }
std::string_view marketName(MarketSlotFilter filter) { return nameIn(kSlotFilters, filter); }

std::string_view marketDescriptionName(int line) {
  // Numbers outside 1 to 26, such as 0 or 27, are turned away before the array is read. ssize is
  // signed, so the comparison with an int stays a signed one.
  return line >= 1 && line <= std::ssize(kDescriptionLines) ? kDescriptionLines[line - 1] : std::string_view();
}

std::span<const MarketSlotFilter> marketSlotFilters(MarketCategory category) {
  // Static, because the returned span refers to this array after the call. Any stands first so
  // that a span of length one holds just that.
  static constexpr MarketSlotFilter kFilters[] = {MarketSlotFilter::Any, MarketSlotFilter::TwoHanded,
                                                  MarketSlotFilter::OneHanded};
  constexpr MarketCategory kHeld[] = {Axes, Clubs, DistanceWeapons, Swords, WandsRods, FistWeapons};
  if (std::ranges::find(kHeld, category) != std::end(kHeld)) return kFilters;
  // Ammunition gets Any alone; other categories not listed above get an empty span, MetaWeapons
  // and Quivers among them.
  return std::span(kFilters).first(category == Ammunition ? 1 : 0);
}

}  // namespace qn
