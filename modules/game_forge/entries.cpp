/*
 * Flattens the server's lists of forge items into entries for the template, adding labels, badges
 * and rarity frames. Fusion items and donors are sorted by tier, while the other lists keep the
 * order of their groups.
 */
#include "modules/game_forge/entries.h"

#include "engine/things/thing_types.h"
#include "modules/gamelib/item_worth.h"

#include <fmt/format.h>

namespace qn::game_forge {
namespace {

void append(Entries& entries, const std::vector<event::ForgeItem>& items, std::optional<int> slot) {
  for (const event::ForgeItem& item : items) {
    // The values follow the order of Entry's fields. Three items 100 of tier 2 get the key 100_2
    // and the label 3 / 1.
    Entry entry{item.id,
                item.tier,
                item.count,
                fmt::format("{}_{}", item.id, item.tier),
                fmt::format("{} / 1", item.count),
                slot,
                badgeOf(item.tier)};
    if (const std::optional<RarityFrame> frame = rarityFrame(ThingTypes::the().thingType(item.id))) {
      entry.imagePath = frame->picture;
      entry.rarityClipObject = frame->clip;
    }
    entries.push_back(std::move(entry));
  }
}

void sortByTier(Entries& entries) {
  // The negated tier sorts downwards while ids rise: tier 2 with id 70 precedes tier 1 with id 50.
  std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return std::pair(-entry.tier, entry.id); });
}

}  // namespace

std::optional<Rect> badgeOf(int tier) { return tier > 0 ? std::optional(tierClip(tier)) : std::nullopt; }

Entries fusionEntries(const std::vector<event::ForgeItem>& items) {
  Entries entries;
  append(entries, items, std::nullopt);
  sortByTier(entries);
  return entries;
}

Entries groupedEntries(const Ordered<std::uint16_t, std::vector<event::ForgeItem>>& groups) {
  Entries entries;
  for (const auto& [slot, items] : groups) append(entries, items, slot);
  return entries;
}

TransferEntries transferEntries(const Ordered<std::uint16_t, event::ForgeTransfer>& groups) {
  TransferEntries entries;
  for (const auto& [slot, group] : groups) {
    append(entries.donors, group.donors, slot);
    append(entries.receivers, group.receivers, slot);
  }
  // Sorting mixes the groups, so a donor's group is known only by its slot.
  sortByTier(entries.donors);
  return entries;
}

}  // namespace qn::game_forge
