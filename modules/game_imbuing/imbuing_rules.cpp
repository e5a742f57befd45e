/*
 * Answers questions about the server's imbuing data without touching the window: what the player
 * owns against what is needed, which level an imbuement has, and what sits in a slot. Both designs
 * ask here, so they agree on these rules.
 */
#include "modules/game_imbuing/imbuing_rules.h"

#include <algorithm>

#include "engine/base/text.h"

namespace qn::game_imbuing {

OwnedSources::OwnedSources(const std::vector<ItemData>& items) {
  for (const ItemData& item : items)
    if (item.id != 0) counts_[item.id] = item.count;
}

int OwnedSources::countOf(const event::ImbuementSource& source) const {
  // An item that the server did not list counts as 0 owned, so a source that needs 1 of it is not
  // covered.
  const auto found = counts_.find(source.item.id);
  return found == counts_.end() ? 0 : found->second;
}

bool OwnedSources::covers(const event::Imbuement& imbuement) const {
  // True also for an imbuement without sources.
  return std::ranges::all_of(imbuement.sources, [this](const auto& source) { return covers(source); });
}

std::string OwnedSources::countText(const event::ImbuementSource& source) const {
  return std::to_string(countOf(source)) + "/" + std::to_string(source.item.count);
}

std::optional<int> baseLevelOf(const event::Imbuement& imbuement) {
  // The type wins over the group and is passed on as it is. Without it the place of the group's
  // name counts: "Intricate" gives 1, and an unknown name gives none.
  if (imbuement.type) return *imbuement.type;
  constexpr std::string_view kGroups[] = {"Basic", "Intricate", "Powerful"};
  const auto* found = std::ranges::find(kGroups, imbuement.group);
  if (found == std::end(kGroups)) return std::nullopt;
  return static_cast<int>(found - kGroups);
}

const event::ImbuedSlot* occupiedSlot(const event::ImbuementItem& item, int slot) {
  // With 2 slots, 0 and 1 pass and 2 gives null. The check also keeps the cast below from wrapping
  // a number such as 256 to 0. The result points into the item, so it must not be kept once the
  // item is replaced.
  if (slot < 0 || slot >= item.slots) return nullptr;
  const auto found = item.activeSlots.find(static_cast<std::uint8_t>(slot));
  return found != item.activeSlots.end() && found->second.imbuement.id != 0 ? &found->second : nullptr;
}

}  // namespace qn::game_imbuing
