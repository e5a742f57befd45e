#pragma once

#include <algorithm>
#include <cstdint>

// What client and server both know of an offer on the market.

namespace qn {

/// Transferable coins are traded as this item, and only in whole lots.
inline constexpr std::uint16_t kCoinItem = 22118;
inline constexpr int kCoinLot = 25;

inline constexpr std::int64_t kHighestPiecePrice = 999'999'999'999;

constexpr int mostPiecesInOffer(bool isStackable) { return isStackable ? 64'000 : 2000; }

/// What placing an offer costs: a fiftieth of its worth, within bounds.
constexpr std::int64_t marketFee(std::int64_t piecePrice, std::int64_t amount) {
  constexpr std::int64_t kLeast = 20, kMost = 1'000'000, kShare = 50;
  if (amount > 0 && piecePrice > kMost * kShare / amount) return kMost;
  return std::max((piecePrice * amount + kShare - 1) / kShare, kLeast);
}

}  // namespace qn
