#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "engine/protocol/numbers.h"
#include "rules/charms.h"

namespace qn::game_cyclopedia {

/// The server's charms that the catalogue knows, with its texts where theirs are empty: the furthest developed first,
/// then by name.
std::vector<event::Charm> listedCharms(std::vector<event::Charm> charms, bool hasTiers);

inline bool isUnlocked(const event::Charm& charm) { return charm.tier > 0 || charm.unlocked; }

/// What the button under a charm does.
struct CharmOffer {
  enum Kind { kUnlock, kUpgrade, kSelect, kRemove, kNothing } kind = kNothing;
  std::string label;
  std::uint32_t price = 0;
  ResourceType currency = ResourceType::CharmPoints;  // BankBalance: any gold
};
/// For a charm of listedCharms.
CharmOffer offerFor(const event::Charm& charm, bool hasTiers);

}  // namespace qn::game_cyclopedia
