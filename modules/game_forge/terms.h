#pragma once

#include <map>

#include "engine/protocol/messages/forge.h"

namespace qn::game_forge {

enum ForgeAction : std::uint8_t { kFusion, kTransfer, kDustToSliver, kSliverToCore, kIncreaseDustLimit };

/// What the player has to pay with at this moment.
struct Balances {
  std::uint64_t dust = 0, slivers = 0, cores = 0, gold = 0;
  static Balances now();
};

/// By the listed tier plus one.
using TierPrices = std::map<int, std::uint64_t>;
/// By an item's classification.
using ClassPrices = std::map<int, TierPrices>;

/// The server's prices and limits.
struct Terms : RefCounted {
  /// A list of prices that it leaves empty stays as it was.
  void take(const event::ForgeData& told);

  event::ForgeData data;
  ClassPrices classPrices;
  TierPrices convergenceFusionPrices, convergenceTransferPrices;
  std::optional<int> dustLimit;  // as either message has last told it
};

// In gold, for an item of this tier; 0 when none is listed.

std::uint64_t classPrice(const ClassPrices& prices, int itemId, int tier, bool isTransfer);
std::uint64_t convergencePrice(const TierPrices& prices, int tier, bool isTransfer);

}  // namespace qn::game_forge
