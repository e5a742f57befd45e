#pragma once

#include <array>
#include <cstdint>
#include <span>

// Charms: bonuses that a character buys and binds to a race that he knows completely.

namespace qn {

enum class CharmCategory { All, Major, Minor };
enum class CharmKind { Undefined, Offensive, Defensive, Passive };
/// What a client asks of a charm. Unlock also gives the next tier.
enum class CharmAction : std::uint8_t { Unlock, Bind, Clear, ResetAll };

/// From this client version on charms have tiers, and the minor ones are paid with echoes.
inline constexpr int kFirstWithCharmTiers = 1410;
inline constexpr int kCharmTiers = 3;

struct CharmType {
  const char *name, *description;
  CharmCategory category;
  CharmKind type;
  std::array<int, kCharmTiers> chance;            // percent
  std::array<std::uint32_t, kCharmTiers> points;  // to reach each tier

  /// Of the tier after this one; 0 when there is none.
  std::uint32_t priceAfter(int tier) const { return tier >= 0 && tier < kCharmTiers ? points[tier] : 0; }
};

/// In the order of their ids, from 0.
std::span<const CharmType> charmTypes();
/// None for an unknown id.
const CharmType* charmType(int id);

}  // namespace qn
