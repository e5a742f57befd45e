/*
 * Prepares the charms for display: listedCharms() filters, completes and sorts them, and
 * offerFor() works out the action, label, price and currency of one charm. Both follow either the
 * system with tiers or the one without, as hasTiers says.
 */
#include "modules/game_cyclopedia/tab/charms/charm_offer.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"

namespace qn::game_cyclopedia {

std::vector<event::Charm> listedCharms(std::vector<event::Charm> charms, bool hasTiers) {
  // Has to come first, because the loop below uses the result of charmType() without a check.
  std::erase_if(charms, [](const event::Charm& charm) { return !charmType(charm.id); });
  for (event::Charm& charm : charms) {
    if (charm.name.empty()) charm.name = charmType(charm.id)->name;
    if (charm.description.empty()) charm.description = tr(charmType(charm.id)->description);
  }
  // Negated so that higher tiers, or unlocked charms, come first; names break ties regardless of
  // case.
  std::ranges::stable_sort(charms, {}, [hasTiers](const event::Charm& charm) {
    return std::pair(hasTiers ? -charm.tier : -isUnlocked(charm), toLower(charm.name));
  });
  return charms;
}

CharmOffer offerFor(const event::Charm& charm, bool hasTiers) {
  if (!hasTiers) {
    if (!isUnlocked(charm)) return {CharmOffer::kUnlock, tr("Unlock"), charm.unlockPrice};
    if (charm.assigned) return {CharmOffer::kRemove, tr("Remove"), charm.removeCost, ResourceType::BankBalance};
    return {CharmOffer::kSelect, tr("Select"), 0, ResourceType::BankBalance};
  }
  // Needs a charm with a known type, such as those that listedCharms() leaves.
  const CharmType& type = *charmType(charm.id);
  const auto currency =
      type.category == CharmCategory::Major ? ResourceType::CharmPoints : ResourceType::MinorCharmEchoes;
  if (charm.tier >= kCharmTiers) return {CharmOffer::kNothing, tr("Fully Unlocked"), 0, currency};
  if (charm.tier == 0) return {CharmOffer::kUnlock, tr("Unlock"), type.priceAfter(0), currency};
  // The check above keeps the tier below kCharmTiers. At tier 1 this reads chance[1] and
  // priceAfter(1).
  return {CharmOffer::kUpgrade, tr("Upgrade to %d%%", type.chance[charm.tier]), type.priceAfter(charm.tier), currency};
}

}  // namespace qn::game_cyclopedia
