#pragma once

#include <cstdint>

namespace qn {

inline constexpr std::uint32_t kBackpackPrice = 20, kBackpackSlots = 20;

/// In how many backpacks a trader packs a purchase, for who wants that.
constexpr std::uint32_t backpacksFor(std::uint32_t amount, bool isStackable) {
  return isStackable ? 1 : (amount + kBackpackSlots - 1) / kBackpackSlots;
}

constexpr std::uint64_t purchasePrice(std::uint32_t price, std::uint32_t amount, bool isStackable, bool withBackpacks) {
  return std::uint64_t{price} * amount + (withBackpacks ? kBackpackPrice * backpacksFor(amount, isStackable) : 0);
}

/// How many pieces, up to `most`, the money pays for.
constexpr std::uint32_t affordablePieces(std::uint64_t money, std::uint32_t price, bool isStackable, bool withBackpacks,
                                         std::uint32_t most) {
  std::uint32_t least = 0;
  while (least < most) {
    const std::uint32_t middle = least + (most - least + 1) / 2;
    if (purchasePrice(price, middle, isStackable, withBackpacks) <= money)
      least = middle;
    else
      most = middle - 1;
  }
  return least;
}

}  // namespace qn
