/*
 * Decides whether an action on a gem or mod is lit and which lines its tooltip gives. An offer
 * starts lit unless a payment is pending, and the checks then run one after another without an
 * early return, so a player sees the reasons together, in the order of the checks. A refusal can
 * only darken an offer; no later step lights it again. A pending payment darkens an offer without
 * adding a line, and destroying a gem does not look at funds at all.
 */
#include "modules/game_wheel/gem_offers.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_wheel {

namespace {

// The line break goes in front of a further line, so the tooltip neither begins nor ends with one.
void tell(Offer& offer, const std::string& line) { offer.tooltip += (offer.tooltip.empty() ? "" : "\n") + line; }

void refuse(Offer& offer, const std::string& reason) {
  offer.isLit = false;
  tell(offer, reason);
}

// Adds at most one line. A gem equipped in the current state gets the caller's reason; one that
// was taken out but still stands in toldVessels is refused until the changes are applied.
void refuseInVessel(Offer& offer, const WheelState& state, const Gem& gem, const std::string& reason) {
  if (state.isEquipped(gem.gemID))
    refuse(offer, reason);
  else if (std::ranges::count(state.toldVessels, gem.gemID) > 0)
    refuse(offer, tr("Apply your changes first. Until then the gem stays in its vessel."));
}

}  // namespace

std::string whyUnchangeable() { return tr("This can only be done on your own wheel, in a protection zone."); }
std::string whyNotOwn() { return tr("This can only be done on your own wheel."); }

Funds Funds::ofPlayer() {
  const LocalPlayer* player = session().localPlayer();
  // Without a local player, or without a known balance, the amount is 0, so the checks on price
  // and stock refuse.
  const auto of = [&](ResourceType kind) { return player ? player->resourceBalance(kind).value_or(0) : 0; };
  // The values go in by position, in the order of the members of Funds. Lesser fragments, asked
  // for with false, must stay before greater ones, as a swap would still compile.
  return {of(ResourceType::BankBalance) + of(ResourceType::GoldEquipped),
          of(fragmentsFor(false)),
          of(fragmentsFor(true)),
          {of(kUnrevealedGems[0]), of(kUnrevealedGems[1]), of(kUnrevealedGems[2])},
          payments().isOpen()};
}

Offer revealOffer(const WheelState& state, const Funds& funds, int quality) {
  Offer offer{!funds.isPaying, {}};
  // Throws for a quality out of range, before the same number indexes the price table.
  const bool hasGem = funds.unrevealed.at(quality) > 0;
  const std::string price = groupThousands(kGemRevealPrice[quality]);
  if (funds.gold < kGemRevealPrice[quality]) refuse(offer, tr("You need at least %s gold to reveal this gem.", price));
  if (!hasGem) refuse(offer, tr("You have no unrevealed gem of this quality. Revealing one costs %s gold.", price));
  if (!state.mayChange()) refuse(offer, tr("Gems can only be revealed on your own wheel, in a protection zone."));
  if (state.atelierGems.size() >= kMostGems) refuse(offer, tr("Your atelier is full. Destroy a gem to make room."));
  return offer;
}

Offer switchOffer(const WheelState& state, const Funds& funds, const Gem& gem) {
  Offer offer{!funds.isPaying, {}};
  if (!state.mayChange()) refuse(offer, whyUnchangeable());
  const std::string price = groupThousands(kGemSwitchPrice[gem.gemType]);
  const bool canPay = funds.gold >= kGemSwitchPrice[gem.gemType];
  // The count includes this gem, so 1 means that it is the last one of its domain.
  if (state.gemCountIn(gem.gemDomain) < 2) refuse(offer, tr("You cannot switch the last gem of the domain."));
  if (!canPay) refuse(offer, tr("You need at least %s gold to change the domain of this gem.", price));
  if (gem.locked) refuse(offer, tr("Before you can change the domain of this gem, you must unlock it."));
  refuseInVessel(offer, state, gem, tr("You must remove the gem from its vessel before you can switch its domain."));
  // Only tells the price and leaves the light as it is. A player who cannot pay has already read
  // the price in the refusal above.
  if (canPay) tell(offer, tr("Switch the gem's domain one step clockwise by paying the free of %s gold.", price));
  return offer;
}

Offer destroyOffer(const WheelState& state, const Gem& gem) {
  Offer offer;
  if (!state.mayChange()) refuse(offer, whyUnchangeable());
  if (state.gemCountIn(gem.gemDomain) < 2) refuse(offer, tr("You cannot destroy the last gem of the domain."));
  if (gem.locked) refuse(offer, tr("Before you can destroy the gem, you must unlock it."));
  refuseInVessel(offer, state, gem, tr("The gem must be removed from its vessel before it can be destroyed."));
  return offer;
}

Offer enhanceOffer(const WheelState& state, const Funds& funds, const Mod& mod) {
  // On a foreign wheel the offer is dark without a line about it.
  Offer offer{state.isOwn && !funds.isPaying, {}};
  // The cost follows from the tier the mod has now, separately for basic and supreme mods.
  const EnhanceCost cost = enhanceCost(mod.supreme, state.tierOf(mod.id, mod.supreme));
  if (funds.gold < cost.price)
    refuse(offer, tr("You need at least %s gold to enhance mods of this quality.", groupThousands(cost.price)));
  if (funds.fragments(mod.supreme) < cost.fragment)
    refuse(offer, mod.supreme
                      ? tr("You need at least %s greater fragments to enhance mods of this quality.", cost.fragment)
                      : tr("You need at least %s lesser fragments to enhance mods of this quality.", cost.fragment));
  return offer;
}

}  // namespace qn::game_wheel
