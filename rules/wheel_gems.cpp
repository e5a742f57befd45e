/*
 * Prices, names and values for gems and their mods, mostly looked up in tables with a row for each
 * vocation. The mods themselves come from modsOf(), whose order findMod() relies on for its binary
 * search. effectValue() turns a mod's base into the figure for a tier: steps become points through
 * stepsWorth(), then raisedToTier() adds the tier's share.
 */
#include "rules/wheel_gems.h"

#include <algorithm>
#include <cmath>

namespace qn::wheel {

namespace {

// The place is the tier before the work, 0 to 2; asking for a step beyond the highest tier throws.
constexpr std::array<EnhanceCost, kHighestTier> kLesserResources{{{250'000, 4}, {1'000'000, 10}, {4'000'000, 24}}};
constexpr std::array<EnhanceCost, kHighestTier> kGreaterResources{{{1'000'000, 4}, {4'000'000, 10}, {12'000'000, 24}}};

// These go from the knight to the monk.

constexpr std::array kGemNames{"Bulwark Gem", "Falcon Gem", "Tempest Gem", "Grove Gem", "Lotus Gem"};
constexpr int kFirstGemItem = 52100;

struct BonusStep {
  int mana, life, capacity;
};
constexpr std::array<BonusStep, kVocations> kBonusStep{{{4, 12, 20}, {12, 8, 16}, {24, 4, 8}, {24, 4, 8}, {8, 8, 20}}};

constexpr std::array<std::array<std::string_view, kDomains>, kVocations> kRevelations{{
    {"Gift of Life", "Executioner's Throw", "Combat Mastery", "Avatar of Steel"},
    {"Gift of Life", "Divine Grenade", "Divine Empowerment", "Avatar of Light"},
    {"Gift of Life", "Beam Mastery", "Drain Body", "Avatar of Storm"},
    {"Gift of Life", "Blessing of the Grove", "Twin Bursts", "Avatar of Nature"},
    {"Gift of Life", "Spiritual Outburst", "Ascetic", "Avatar of Balance"},
}};

// Gives a negative row for a vocation numbered below the knight. The tables read with at() then
// throw, while stepsWorth() checks the vocation before it indexes.
int rowOf(Vocation vocation) { return static_cast<int>(vocation) - 1; }

double toHundredths(double value) { return std::floor(value * 100 + 0.5) / 100; }

}  // namespace

EnhanceCost enhanceCost(bool supreme, int tier) { return (supreme ? kGreaterResources : kLesserResources).at(tier); }

GemKind gemKind(Vocation vocation, int quality) {
  const std::string name =
      std::string(std::array{"Lesser ", "", "Greater "}.at(quality)) + kGemNames.at(rowOf(vocation));
  // The ids run on by quality within each vocation: a druid's greater gem is 52100 + 3 * 3 + 2 =
  // 52111.
  return {static_cast<std::uint16_t>(kFirstGemItem + rowOf(vocation) * kQualities + quality), name};
}

// Top left, top right, bottom right, bottom left: 0, 1, 3, 2 and back to 0.
int nextDomainClockwise(int domain) { return std::array{1, 3, 0, 2}.at(domain); }

const Mod* findMod(Vocation vocation, int id, bool supreme) {
  const std::vector<Mod>& mods = modsOf(vocation);
  const auto placeOf = [](const Mod& mod) { return std::pair(!mod.supreme, mod.id); };
  // Supreme mods come first, hence the negated flag in the key. The search may stop at the next
  // higher id, so the match is checked afterwards.
  const auto found = std::ranges::lower_bound(mods, std::pair(!supreme, id), {}, placeOf);
  return found != mods.end() && found->id == id && found->supreme == supreme ? &*found : nullptr;
}

double stepsWorth(BonusType type, Vocation vocation, double steps) {
  if (!isWheelVocation(vocation)) return 0;
  const BonusStep& step = kBonusStep[rowOf(vocation)];
  switch (type) {
    case BonusType::Life:
      return steps * step.life;
    case BonusType::Mana:
      return steps * step.mana;
    case BonusType::Capacity:
      return steps * step.capacity;
    default:
      return 0;
  }
}

double raisedToTier(double base, int tier) {
  constexpr int kPercent[] = {0, 10, 20, 50};
  return toHundredths(base + base * kPercent[std::clamp(tier, 0, kHighestTier)] / 100);
}

double effectValue(const ModEffect& effect, Vocation vocation, int tier) {
  if (effect.isFixed) return effect.base;
  // A cooldown grows by its base with each tier and is 0 at the first. At the highest it becomes a
  // whole number: 0.35 gives 0.35, 0.7 and then 1 instead of 1.05.
  if (effect.type == BonusType::Cooldown)
    return tier == kHighestTier ? std::round(effect.base * tier) : toHundredths(effect.base * tier);
  // Types without steps are worth 0 here and keep their base. Ten steps of life are 120 for a
  // knight, and 180 at tier 3.
  const double worth = stepsWorth(effect.type, vocation, effect.base);
  return raisedToTier(worth > 0 ? worth : effect.base, tier);
}

std::string_view revelationName(Vocation vocation, int domain) { return kRevelations.at(rowOf(vocation)).at(domain); }

}  // namespace qn::wheel
