#pragma once

#include <cstdint>

namespace qn::practice {

/// Look types from the first to the last.
struct LookRange {
  std::uint16_t first, last;
  bool holds(std::uint16_t lookType) const { return lookType >= first && lookType <= last; }
};

// Where tools/practice/creatures.txt and wares.txt have their mounts, and the outfits that only the shops sell.
inline constexpr LookRange kTownMounts{300, 399}, kShopMounts{1200, 1399}, kShopOutfits{1000, 1199};

/// The server numbers its mounts apart from their looks; "data/XML/mounts.xml" lists both for scripts.
inline constexpr std::uint16_t kMountIdToLook = kTownMounts.first - 1;

}  // namespace qn::practice
