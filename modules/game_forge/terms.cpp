/*
 * Keeps the forge's prices as the server tells them and answers what a tier costs. Terms::take
 * stores the lists under tier plus one, and classPrice and convergencePrice read them through
 * listedFor, which adds the same one. Change that shift in both places or in neither.
 */
#include "modules/game_forge/terms.h"

#include "engine/game/session.h"
#include "engine/things/thing_types.h"

namespace qn::game_forge {
namespace {

TierPrices normalizeTierPriceEntries(const std::vector<event::TierPrice>& entries) {
  TierPrices prices;
  for (const event::TierPrice& entry : entries) prices[entry.tier + 1] = entry.price;
  return prices;
}

std::optional<std::uint64_t> listedFor(const TierPrices& prices, int tier) {
  // The range is checked before one is added, so a huge tier cannot overflow.
  const auto found = tier >= 0 && tier <= UINT8_MAX ? prices.find(tier + 1) : prices.end();
  return found == prices.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

Balances Balances::now() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return {};
  const auto of = [player](ResourceType kind) { return player->resourceBalance(kind).value_or(0); };
  return {of(ResourceType::ForgeDust), of(ResourceType::ForgeSliver), of(ResourceType::ForgeCores),
          player->totalMoney()};
}

void Terms::take(const event::ForgeData& told) {
  data = told;
  dustLimit = told.maxDustLevel;
  // Cleared first, so a classification missing from a list that isn't empty loses its old prices.
  if (!told.classPrices.empty()) classPrices.clear();
  for (const event::ClassPrices& each : told.classPrices)
    classPrices[each.classId] = normalizeTierPriceEntries(each.tiers);
  if (!told.convergenceFusionPrices.empty())
    convergenceFusionPrices = normalizeTierPriceEntries(told.convergenceFusionPrices);
  if (!told.convergenceTransferPrices.empty())
    convergenceTransferPrices = normalizeTierPriceEntries(told.convergenceTransferPrices);
}

std::uint64_t classPrice(const ClassPrices& prices, int itemId, int tier, bool isTransfer) {
  const ThingType* type = ThingTypes::the().thingType(itemId);
  const int classification = type ? type->equipment().classification : 0;
  const auto found = prices.find(classification);
  // An unknown item counts as classification 0, which has no price even if one is listed.
  if (classification == 0 || found == prices.end()) return 0;
  const std::uint64_t own = listedFor(found->second, tier).value_or(0);
  // A transfer at tier 3 costs what tier 2 lists, or tier 3's own price if tier 2 has none.
  return isTransfer && tier > 0 ? listedFor(found->second, tier - 1).value_or(own) : own;
}

std::uint64_t convergencePrice(const TierPrices& prices, int tier, bool isTransfer) {
  const std::uint64_t own = listedFor(prices, tier).value_or(0);
  // From tier 2 up a transfer costs its own tier's price; at tier 0 it costs nothing.
  if (!isTransfer || tier > 1) return own;
  return tier == 1 ? listedFor(prices, 0).value_or(own) : 0;  // a listed tier 0 stands for tier 1
}

}  // namespace qn::game_forge
