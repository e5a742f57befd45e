#pragma once

#include "modules/game_wheel/state.h"

// Which actions on gems and mods are offered, and why the others are not.

namespace qn::game_wheel {

/// What the character has to pay with.
struct Funds {
  std::uint64_t gold = 0;  // carried and in the bank
  std::uint64_t lesserFragments = 0, greaterFragments = 0;
  std::array<std::uint64_t, kQualities> unrevealed{};
  bool isPaying = false;  // the server has not answered the last payment

  static Funds ofPlayer();
  std::uint64_t fragments(bool supreme) const { return supreme ? greaterFragments : lesserFragments; }
};

struct Offer {
  bool isLit = true;
  std::string tooltip;
};

/// For what needs WheelState::mayChange.
std::string whyUnchangeable();
/// For what needs WheelState::isOwn alone.
std::string whyNotOwn();

Offer revealOffer(const WheelState& state, const Funds& funds, int quality);
Offer switchOffer(const WheelState& state, const Funds& funds, const Gem& gem);
Offer destroyOffer(const WheelState& state, const Gem& gem);
/// For a mod below the highest tier.
Offer enhanceOffer(const WheelState& state, const Funds& funds, const Mod& mod);

}  // namespace qn::game_wheel
