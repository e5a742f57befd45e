#pragma once

#include <algorithm>
#include <cstdint>

namespace qn {

/// The creature products that imbuements use up, by their item ids.
inline constexpr std::uint16_t kImbuementSources[] = {
    5877,  // green dragon scale
    5882,  // red dragon scale
    5891,  // bat wing
    5893,  // white hide
    5895,  // black hide
    5896,  // bear paw
    5897,  // wolf paw
    5898,  // beholder eye
    5899,  // spider silk
    5902,  // honeycomb
    5905,  // vampire dust
    5906,  // demon head
    5910,  // serpent skin
    5911,  // tooth
    5912,  // heart
};

constexpr bool isImbuementSource(int itemId) {
  return std::ranges::find(kImbuementSources, itemId) != std::end(kImbuementSources);
}

}  // namespace qn
