#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/game/thing.h"
#include "engine/toolkit/widget.h"

// How much an item is worth, and how its slot tells it.

namespace qn {

enum class Rarity { White, Grey, Green, Blue, Purple, Yellow };

/// By what is paid for one on average.
Rarity rarityOf(std::uint32_t gold);
Color rarityColor(Rarity rarity);

struct RarityFrame {
  const char* picture;
  Rect clip;  // empty for the plain slot of a cheap item
};
/// In the manner that the player chose; none when he wants no frames, and for no item.
std::optional<RarityFrame> rarityFrame(const ThingType* item);

/// Frames a slot by its item's rarity, or by none, in the manner that the player chose. Only servers that colour their
/// loot want it; a slot with a picture of its own keeps it when there is nothing to frame.
void showRarity(Widget& slot, const ThingType* item);
inline void showRarity(Widget& slot, const Item* item) { showRarity(slot, item ? &item->thingType() : nullptr); }
/// The same for an item that would cost so much on average.
void showPriceFrame(Widget& slot, std::uint32_t gold);

/// Of an item that a script names by itself, by its type or by its id; none for anything else.
const ThingType* itemTypeOf(const Value& item);

/// Where a tier's badge lies in its strip.
Rect tierClip(int tier, bool isSmall = true);
/// Shows an upgraded item's tier on the slot's child "tier", if it has one; 0 hides it.
void showTier(Widget& slot, int tier, bool isSmall = true);

struct LootPiece {
  std::string_view text;
  std::optional<Rarity> rarity;  // of a known item's name
  std::string_view color = {};   // "#rrggbb", of words that bring their own

  /// Empty for plain words.
  std::string colorText() const { return rarity ? rarityColor(*rarity).text() : std::string(color); }
};
/// A loot message, which names items as "{id|name}" and may colour words as "{words, #rrggbb}", cut into those and what
/// stands between them.
std::vector<LootPiece> lootPieces(std::string_view text);
/// The same for Widget::setColoredText: each name in the colour of what it is worth.
List lootText(std::string_view text);

}  // namespace qn
