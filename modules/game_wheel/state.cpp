/*
 * Turns the server's wheel message into a WheelState and works out points, gems and mods from it
 * on demand. WheelState::of leaves out gems that fit no domain or quality, so vesselsOf can index
 * by domain. The other methods build on lookups that answer null, -1 or 0 when something is
 * missing, and they test for those answers. Nothing derived is kept except toldVessels, so a
 * change to the plan or the vessels shows in the next call.
 */
#include "modules/game_wheel/state.h"

#include <algorithm>

#include "engine/base/log.h"

namespace qn::game_wheel {

namespace {

// Visits either the supreme mod or the others, never both, because the two kinds have separate id
// ranges and tier maps. Empty slots are skipped.
template <class F>
void forEachMod(const Gem& gem, bool supreme, F visit) {
  for (int slot = 0; slot <= gem.gemType; ++slot)
    if ((slot == kSupremeSlot) == supreme && modInSlot(gem, slot) >= 0) visit(modInSlot(gem, slot));
}

}  // namespace

bool isKnown(const Gem& gem) { return gem.gemID >= 0 && isDomain(gem.gemDomain) && gem.gemType < kQualities; }

const Gem* findGem(const std::vector<Gem>& gems, int id) {
  // Negative ids stand for empty vessels and must not match a gem that has a negative id itself.
  if (id < 0) return nullptr;
  const auto found = std::ranges::find(gems, id, &Gem::gemID);
  // Points into the vector, so it holds only until the vector is changed.
  return found == gems.end() ? nullptr : &*found;
}

Vessels vesselsOf(const std::vector<int>& ids, const std::vector<Gem>& gems) {
  Vessels vessels = kEmptyVessels;
  // When two ids belong to one domain, the later one stays.
  for (int id : ids)
    if (const Gem* gem = findGem(gems, id)) vessels.at(gem->gemDomain) = id;
  return vessels;
}

int modInSlot(const Gem& gem, int slot) {
  // Slots above the gem's quality count as empty, whatever their fields hold: a gem of type 0 has
  // only its lesser mod.
  if (slot < 0 || slot > gem.gemType) return -1;
  return slot == 0 ? gem.lesserBonus : slot == 1 ? gem.regularBonus : gem.supremeBonus;
}

WheelState WheelState::of(const event::DestinyWheel& message, bool isOwn) {
  WheelState state{.playerId = message.playerId,
                   .isOwn = isOwn,
                   .canView = message.canView,
                   .changeState = static_cast<ChangeState>(message.changeState),
                   .vocation = static_cast<Vocation>(message.vocationId),
                   .points = message.points,
                   .scrollPoints = message.scrollPoints,
                   .fromAchievementType = message.earnedFromAchievements,
                   .usedPromotionScrolls = {message.usedPromotionScrolls.begin(), message.usedPromotionScrolls.end()},
                   .atelierGems = {},
                   .basicModsUpgrade = {message.basicUpgraded.begin(), message.basicUpgraded.end()},
                   .supremeModsUpgrade = {message.supremeUpgraded.begin(), message.supremeUpgraded.end()},
                   .plan = {message.pointInvested},
                   .equipedGems = message.equipedGems};
  state.plan.dropUnopened();
  // A shorter list is filled up with kNoGem: one id sent gives that id and three empty vessels. A
  // longer list keeps its extra entries.
  if (state.equipedGems.size() < kDomains) state.equipedGems.resize(kDomains, kNoGem);
  for (const Gem& gem : message.atelierGems) {
    if (gem.gemID < 0)
      debug("[GemAtelier] Skipping gem with invalid ID: {}", gem.gemID);
    else if (!isKnown(gem))
      debug("[GemAtelier] Skipping gem of an unknown domain or quality: {}", gem.gemID);
    else
      state.atelierGems.push_back(gem);
  }
  // Has to follow the loop, since vessels() finds each gem's domain through atelierGems.
  state.toldVessels = state.vessels();
  return state;
}

// Points

int WheelState::extraGemPoints() const {
  int count = 0;
  // Each mod at exactly the highest tier is worth one point, basic and supreme alike.
  for (const auto* tiers : {&basicModsUpgrade, &supremeModsUpgrade})
    for (const auto& [id, tier] : *tiers) count += tier == kHighestTier;
  return count;
}

bool WheelState::canAddPoints(int slice, bool ignoreMaxPoint) const {
  if (!isLoaded() || !isOwn) return false;
  // ignoreMaxPoint waives both the slice's limit and the points left, but the slice must still be
  // open.
  return plan.isOpen(slice) && (ignoreMaxPoint || (!plan.isFull(slice) && availablePoints() > 0));
}

bool WheelState::canRemovePoints(int slice) const {
  // Taking points away needs ChangeState::Everything, while canAddPoints does not look at
  // changeState.
  return plan.isLit(slice) && mayChange() && plan.isDispensable(slice);
}

int WheelState::extraPassivePoints(int domain) const {
  double sum = 0;
  for (int vessel = 0; vessel < kDomains; ++vessel) {
    // A supreme mod counts only once its vessel's resonance exceeds the supreme slot. It may serve
    // a domain other than its vessel's, so all vessels are searched.
    const Gem* gem = plan.resonance(vessel) > kSupremeSlot ? equippedGem(vessel) : nullptr;
    const Mod* supreme = gem ? modOf(*gem, kSupremeSlot) : nullptr;
    if (supreme && supreme->domain == domain)
      sum += effectValue(supreme->first, vocation, effectiveTier(*gem, kSupremeSlot));
  }
  // Rounded down after summing, so that fractions from several gems add up: 0.5 and 0.5 give 1.
  return static_cast<int>(sum);
}

// Gems

bool WheelState::isEquipped(int id) const { return id >= 0 && std::ranges::count(equipedGems, id) > 0; }

const Gem* WheelState::equippedGem(int domain) const {
  const Gem* first = nullptr;  // in the server's order
  // Both pointers lead into atelierGems, so the smaller one is the gem that the server listed
  // first, whatever the order of equipedGems.
  for (int id : equipedGems)
    if (const Gem* each = gem(id); each && each->gemDomain == domain && (!first || each < first)) first = each;
  return first;
}

int WheelState::gemCountIn(int domain) const {
  return static_cast<int>(std::ranges::count(atelierGems, domain, &Gem::gemDomain));
}

int WheelState::damageAndHealing() const {
  int sum = 0;
  // A gem of type 0 needs resonance 1, one of type 1 needs 2. Each adds 1, a supreme gem 2.
  for (int domain = 0; domain < kDomains; ++domain)
    if (const Gem* gem = equippedGem(domain); gem && plan.resonance(domain) > gem->gemType)
      sum += gem->gemType == kSupremeSlot ? 2 : 1;
  return sum;
}

std::map<int, VesselMod> WheelState::equipedGemBonuses() const {
  std::map<int, VesselMod> carried;
  for (int domain = 0; domain < kDomains; ++domain) {
    const Gem* gem = equippedGem(domain);
    if (!gem) continue;
    int slot = 0;
    for (int id : domainOrder(domain)) {
      // The slot moves on only after a slice has taken a mod. If the first vessel slice is not
      // full but the second is, the second carries the lesser mod. Once the gem has no mod left,
      // the remaining slices get no entry.
      if (slice(id).conviction != Conviction::Vessel || !plan.isFull(id) || modInSlot(*gem, slot) < 0) continue;
      carried[id] = {modInSlot(*gem, slot), slot == kSupremeSlot, gem->gemID};
      ++slot;
    }
  }
  return carried;
}

// Mods

int WheelState::tierOf(int modId, bool supreme) const {
  const std::map<int, int>& tiers = supreme ? supremeModsUpgrade : basicModsUpgrade;
  const auto found = tiers.find(modId);
  // The server's tier is clamped, as it may lie outside the known range. A mod that is not listed
  // has tier 0.
  return found == tiers.end() ? 0 : std::clamp(found->second, 0, kHighestTier);
}

int WheelState::effectiveTier(const Gem& gem, int slot) const {
  int tier = kHighestTier;
  // With own tiers 1, 0 and 1, the three slots act at tiers 1, 0 and 0.
  for (int each = 0; each <= std::clamp(slot, 0, kSupremeSlot); ++each) tier = std::min(tier, ownTier(gem, each));
  return tier;
}

double WheelState::valueOf(const VesselMod& carried, bool first) const {
  const Gem* in = gem(carried.gemID);
  const Mod* known = mod(carried.bonusID, carried.supreme);
  if (!in || !known || (!first && !known->second)) return 0;
  // VesselMod does not tell the slot, so it is found by id. A mod that is both lesser and regular
  // counts as lesser, which leaves its tier unlimited by the second slot.
  const bool isRegular = carried.bonusID != in->lesserBonus && carried.bonusID == in->regularBonus;
  const int slot = carried.supreme ? kSupremeSlot : isRegular;
  return effectValue(first ? known->first : *known->second, vocation, effectiveTier(*in, slot));
}

std::map<int, int> WheelState::modCounts(bool supreme) const {
  std::map<int, int> counts;
  // Counts equipped and stored gems alike; a mod without a gem has no entry.
  for (const Gem& each : atelierGems) forEachMod(each, supreme, [&](int id) { ++counts[id]; });
  return counts;
}

std::map<int, int> WheelState::modsInVessels(bool supreme) const {
  std::map<int, int> carriers;
  // If two equipped gems carry the same mod, the later one is named.
  for (int gemId : equipedGems)
    if (const Gem* each = gem(gemId)) forEachMod(*each, supreme, [&](int id) { carriers[id] = gemId; });
  return carriers;
}

}  // namespace qn::game_wheel
