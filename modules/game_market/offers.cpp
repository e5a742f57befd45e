/*
 * Works out totals, stock counts and the amounts that can be traded, testing large products by
 * division so that they do not overflow.
 */
#include "modules/game_market/offers.h"

#include <limits>

namespace qn::game_market {
namespace {

constexpr std::int64_t kEndless = std::numeric_limits<std::int64_t>::max();

}  // namespace

std::int64_t Offer::total(std::int64_t pieces) const {
  if (pieces <= 0) return 0;
  return price > static_cast<std::uint64_t>(kEndless / pieces) ? kEndless : static_cast<std::int64_t>(price) * pieces;
}

void applyUpdate(Offers& list, const Offers& arrived) {
  // A single offer updates its entry; an empty answer, several offers or an unknown key leave the
  // list as it is.
  if (arrived.size() != 1) return;
  const auto listed = std::ranges::find(list, arrived.front().key(), &Offer::key);
  if (listed != list.end()) *listed = arrived.front();
}

Stock::Stock(const std::vector<Entry>& entries) {
  for (const Entry& entry : entries) entries_[entry.itemId].push_back(entry);
}

std::optional<std::int64_t> Stock::countOf(Ware ware) const {
  // None means that no entry matches, unlike a count of 0. An entry without a tier matches any,
  // and the highest count wins: 7 for tier 0 beside 6 without a tier gives 7.
  std::optional<std::int64_t> highest;
  if (const auto found = entries_.find(ware.itemId); found != entries_.end())
    for (const Entry& entry : found->second)
      if (entry.tier.value_or(ware.tier) == ware.tier)
        highest = std::max<std::int64_t>(highest.value_or(0), entry.count);
  return highest;
}

AmountRange amountsUpTo(Ware ware, std::int64_t most) {
  const std::int64_t step = ware.isCoin() ? kCoinLot : 1;
  if (most < step) return {.step = step};
  return {step, most / step * step, step};
}

std::int64_t affordable(std::int64_t money, std::uint64_t price) {
  return price == 0 ? kEndless : static_cast<std::int64_t>(static_cast<std::uint64_t>(money) / price);
}

AmountRange amountsToOffer(Ware ware, bool isStackable, std::int64_t price, std::int64_t pieces) {
  std::int64_t most = std::min<std::int64_t>(pieces, mostPiecesInOffer(isStackable || ware.isCoin()));
  // Holds the whole offer to the highest piece price: at 600,000,000,000 one piece is left.
  if (!ware.isCoin()) most = std::min(most, affordable(kHighestPiecePrice, static_cast<std::uint64_t>(price)));
  return amountsUpTo(ware, most);
}

bool isTooLarge(std::int64_t price, std::int64_t amount) {
  // Up to 2 to the 53rd a double holds whole numbers exactly.
  return amount > 0 && price > (std::int64_t{1} << 53) / amount;
}

std::int64_t getCoinStepValue(std::int64_t amount) {
  // The step is 1 below 100, 10 from 100, 100 from 1000, and stops at 1,000,000.
  std::int64_t step = 1;
  while (step < 1'000'000 && amount >= step * 100) step *= 10;
  return step;
}

}  // namespace qn::game_market
