#pragma once

#include "engine/base/geometry.h"
#include "engine/protocol/messages/forge.h"

namespace qn::game_forge {

/// The items of one kind and tier that the player carries, as the template shows them. As it is made, it is no item.
struct Entry {
  int id = -1, tier = 0, count = 0;
  std::string key, countLabel = "0 / 1";
  std::optional<int> slot;               // the group in which the server listed it
  std::optional<Rect> clip, targetClip;  // of the badges of its tier and of the one that it will have
  int targetTier = 0;
  std::optional<std::string> imagePath;  // the frame for its worth
  std::optional<Rect> rarityClipObject;

  bool isPicked() const { return id >= 0; }
};
DESCRIBE(Entry, id, tier, count, key, countLabel, slot, clip, targetClip, targetTier, imagePath, rarityClipObject)

using Entries = std::vector<Entry>;

struct TransferEntries {
  Entries donors, receivers;
};
DESCRIBE(TransferEntries, donors, receivers)

/// None for tier 0.
std::optional<Rect> badgeOf(int tier);
/// The highest tiers first, and by id among equals.
Entries fusionEntries(const std::vector<event::ForgeItem>& items);
Entries groupedEntries(const Ordered<std::uint16_t, std::vector<event::ForgeItem>>& groups);
/// Donors are in the order of fusions.
TransferEntries transferEntries(const Ordered<std::uint16_t, event::ForgeTransfer>& groups);

}  // namespace qn::game_forge
