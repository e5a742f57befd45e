#pragma once

#include <optional>

#include "engine/game/thing.h"
#include "engine/toolkit/widget.h"

// How much an item is worth, and how its slot tells it.

namespace qn {

enum class Rarity { White, Grey, Green, Blue, Purple, Yellow };

/// By what is paid for one on average.
Rarity rarityOf(std::uint32_t gold);
Color rarityColor(Rarity rarity);

/// Frames a slot by its item's rarity, or by none, in the manner that the player chose. Only servers that colour their
/// loot want it; a slot with a picture of its own keeps it when there is nothing to frame.
void showRarity(Widget& slot, const ThingType* item);
inline void showRarity(Widget& slot, const Item* item) { showRarity(slot, item ? &item->thingType() : nullptr); }

/// Shows an upgraded item's tier on the slot's child "tier", if it has one; 0 hides it.
void showTier(Widget& slot, int tier, bool isSmall = true);

}  // namespace qn
