#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "rules/wheel.h"

// The gems of the progression wheel: their mods, and what it costs to work on them.

namespace qn::wheel {

/// Lesser, regular and greater. A gem of quality q has the mod slots 0 to q; the last of a greater one is supreme.
inline constexpr int kQualities = 3, kSupremeSlot = 2;
/// Tiers count from 0, and are shown as the grades I to IV.
inline constexpr int kHighestTier = 3;
inline constexpr std::size_t kMostGems = 225;
inline constexpr int kNoGem = -1;

enum class GemAction : std::uint8_t { Destroy, Reveal, Switch, Lock, Enhance };
/// What the server lets the player change.
enum class ChangeState : std::uint8_t { Nothing, Everything, OnlyAdding };

// Gold, by quality.
inline constexpr std::uint64_t kGemRevealPrice[kQualities] = {125'000, 1'000'000, 6'000'000};
inline constexpr std::uint64_t kGemSwitchPrice[kQualities] = {125'000, 250'000, 1'000'000};

inline constexpr ResourceType kUnrevealedGems[kQualities] = {ResourceType::LesserGems, ResourceType::RegularGems,
                                                             ResourceType::GreaterGems};
inline ResourceType fragmentsFor(bool supreme) {
  return supreme ? ResourceType::GreaterFragment : ResourceType::LesserFragment;
}

struct EnhanceCost {
  std::uint64_t price;
  unsigned fragment;
};
/// From this tier to the next.
EnhanceCost enhanceCost(bool supreme, int tier);

/// A vocation's gem of one quality.
struct GemKind {
  std::uint16_t itemId;  // while it is unrevealed
  std::string name;
};
GemKind gemKind(Vocation vocation, int quality);
int nextDomainClockwise(int domain);

enum class BonusType { Defense, Life, Mana, Capacity, Mitigation, Special, Augment, Cooldown, Revelation };

struct ModEffect {
  BonusType type;
  std::string name;      // "Hit Points"; of a resistance just "Fire"
  double base;           // for life, mana and capacity: steps; for a cooldown: what each tier adds
  bool isFixed = false;  // the same at every tier, and written out in the mod's tooltip
};

struct Mod {
  int id = 0;  // basic and supreme mods count apart
  bool supreme = false;
  ModEffect first;
  std::optional<ModEffect> second = {};
  std::string tooltip = {};  // with a placeholder for each value that is not fixed
  std::string desc = {};
  bool showDesc = false;     // the description heads the tooltip
  std::string subject = {};  // the spell of an augment, the perk of a mastery
  int domain = -1;           // to which a mastery adds revelation points
};

/// All that a vocation's gems can carry: the supreme mods, then the basic ones, each by rising id.
const std::vector<Mod>& modsOf(Vocation vocation);
/// None when the vocation has no such mod.
const Mod* findMod(Vocation vocation, int id, bool supreme);

/// What so many steps of life, mana or capacity are worth; 0 for any other type.
double stepsWorth(BonusType type, Vocation vocation, double steps);
double raisedToTier(double base, int tier);
double effectValue(const ModEffect& effect, Vocation vocation, int tier);

/// "Gift of Life"
std::string_view revelationName(Vocation vocation, int domain);

}  // namespace qn::wheel
