#pragma once

#include "modules/game_wheel/state.h"

// What a whole plan grants, added up for the panels beside the wheel.

namespace qn::game_wheel {

struct ConvictionPerk {
  Conviction kind;
  std::string perk;
  std::optional<double> points;  // neither for a special perk
  std::optional<std::string> stringPoint;
  Value tooltip;
};
DESCRIBE(ConvictionPerk, perk, points, stringPoint, tooltip)

/// By their places in the list, which count from 1 and have gaps.
std::map<int, ConvictionPerk> convictionPerks(const WheelState& state);

struct VesselBonus {
  std::string bonusType, text;
  Value value;  // a number, or a text as it is shown; -1 for a heading
  Value tooltip = {};
};
DESCRIBE(VesselBonus, bonusType, text, value, tooltip)

/// What the mods on full vessel slices grant.
std::vector<VesselBonus> vesselBonuses(const WheelState& state);

/// A line of a panel; one without a name parts two groups.
struct PerkRow {
  std::string perk, value;
  Value info = {};

  friend bool operator==(const PerkRow&, const PerkRow&) = default;
};
using PerkRows = std::vector<PerkRow>;

/// Hit points, mana, capacity and mitigation.
std::array<std::string, 4> dedicationValues(const Dedications& totals);
PerkRows convictionRows(const WheelState& state);
PerkRows vesselRows(const WheelState& state);
/// The domains in the order of the revelation panel and the summary.
inline constexpr int kRevelationOrder[kDomains] = {3, 1, 0, 2};
/// With its stage at so many points.
PerkRow revelationRow(Vocation vocation, int domain, int points);
PerkRows summaryRows(const WheelState& state);

}  // namespace qn::game_wheel
