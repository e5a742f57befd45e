#pragma once

#include <map>

#include "engine/protocol/messages/wheel.h"
#include "rules/wheel_gems.h"

namespace qn::game_wheel {

using namespace qn::wheel;
using event::Gem;

/// A gem id for each domain.
using Vessels = std::array<int, kDomains>;
inline constexpr Vessels kEmptyVessels{kNoGem, kNoGem, kNoGem, kNoGem};

/// Whether its id, domain and quality make sense.
bool isKnown(const Gem& gem);
/// None for an id that none of them has.
const Gem* findGem(const std::vector<Gem>& gems, int id);
/// Each id at its gem's domain; those of unknown gems are dropped.
Vessels vesselsOf(const std::vector<int>& ids, const std::vector<Gem>& gems);
/// -1 where the gem has none.
int modInSlot(const Gem& gem, int slot);

/// The mod that a full vessel slice carries.
struct VesselMod {
  int bonusID = -1;
  bool supreme = false;
  int gemID = 0;
};
DESCRIBE(VesselMod, bonusID, supreme, gemID)

/// The wheel that is shown, as the server last reported it, with the plan that the player makes on it. Whatever follows
/// from these is worked out when it is asked for.
struct WheelState {
  std::uint32_t playerId = 0;
  bool isOwn = true;  // another player's can only be looked at
  int canView = 0;
  ChangeState changeState = ChangeState::Nothing;
  Vocation vocation = Vocation::None;
  int points = 0, scrollPoints = 0, fromAchievementType = 0;
  std::map<int, int> usedPromotionScrolls;  // points by item id
  std::vector<Gem> atelierGems;
  std::map<int, int> basicModsUpgrade, supremeModsUpgrade;  // tiers by mod id
  Plan plan;
  std::vector<int> equipedGems;         // in any order
  Vessels toldVessels = kEmptyVessels;  // which the plan may have changed since

  /// Without the gems of an unknown domain or quality, and the points that nothing opens.
  static WheelState of(const event::DestinyWheel& message, bool isOwn);

  // Points

  bool isLoaded() const { return vocation != Vocation::None; }
  bool mayChange() const { return isOwn && changeState == ChangeState::Everything; }
  bool sendsEachPoint() const {
    return isOwn && isLoaded() && (changeState == ChangeState::Nothing || changeState == ChangeState::OnlyAdding);
  }
  int extraGemPoints() const;
  int totalPoints() const { return points + extraGemPoints() + scrollPoints; }
  /// Below 0 for a plan that was made with more.
  int availablePoints() const { return totalPoints() - plan.used(); }
  bool canAddPoints(int slice, bool ignoreMaxPoint = false) const;
  bool canRemovePoints(int slice) const;
  /// What the masteries of equipped gems add to a domain.
  int extraPassivePoints(int domain) const;
  int revelationPoints(int domain) const { return plan.usedIn(domain) + extraPassivePoints(domain); }

  // Gems

  const Gem* gem(int id) const { return findGem(atelierGems, id); }
  bool isEquipped(int id) const;
  const Gem* equippedGem(int domain) const;
  Vessels vessels() const { return vesselsOf(equipedGems, atelierGems); }
  int gemCountIn(int domain) const;
  /// Of gems whose vessels have enough resonance.
  int damageAndHealing() const;
  /// By slice: a domain's full vessel slices carry its gem's mods in turn.
  std::map<int, VesselMod> equipedGemBonuses() const;

  // Mods

  /// None for one that the vocation does not have.
  const Mod* mod(int id, bool supreme) const { return findMod(vocation, id, supreme); }
  const Mod* modOf(const Gem& gem, int slot) const { return mod(modInSlot(gem, slot), slot == kSupremeSlot); }
  int tierOf(int modId, bool supreme) const;
  int ownTier(const Gem& gem, int slot) const { return tierOf(modInSlot(gem, slot), slot == kSupremeSlot); }
  /// No mod acts above the tiers of those before it in its gem.
  int effectiveTier(const Gem& gem, int slot) const;
  /// The first or second value of a mod in the gem that carries it; 0 when either is unknown.
  double valueOf(const VesselMod& carried, bool first) const;
  /// By mod id: how many gems carry it.
  std::map<int, int> modCounts(bool supreme) const;
  /// By mod id: the equipped gem that carries it.
  std::map<int, int> modsInVessels(bool supreme) const;
};

}  // namespace qn::game_wheel
