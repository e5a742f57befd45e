/*
 * Decides which uses the object dialog offers for an item and which one it selects at first.
 * offeredUses filters kItemUses by the item's attributes and keeps that order, on which
 * preselectedUse relies when it falls back to the first entry.
 */
#include "modules/game_actionbar/offered_uses.h"

#include <algorithm>

#include "rules/spells.h"

namespace qn::game_actionbar {
namespace {

bool isGear(const ThingType& item) { return item.has(ThingAttribute::Cloth) || item.equipment().classification > 0; }

bool canEquipItem(const ThingType& item, bool dataSayWhatIsWorn) {
  // A quiver is worn in the hand.
  const auto slot = static_cast<InventorySlot>(item.equipment().clothSlot);
  // Only containers for the back or for no particular place count as bags. A container worn
  // elsewhere, such as a quiver, can still be equipped.
  const bool isBag =
      item.has(ThingAttribute::Container) && (slot == InventorySlot::Other || slot == InventorySlot::Back);
  // When the data do not say what is worn, everything but a bag passes, even food.
  return !isBag && (!dataSayWhatIsWorn || isGear(item) || item.has(ThingAttribute::Ammunition) ||
                    item.has(ThingAttribute::WearOut));
}

}  // namespace

std::vector<UseType> offeredUses(const ThingType& item, bool dataSayWhatIsWorn) {
  const bool isMultiUse = item.has(ThingAttribute::MultiUse);
  std::vector<UseType> offered;
  for (const UseType use : kItemUses) {
    // The last branch covers the four uses with a target, which need MultiUse. That attribute
    // rules out plain Use, except for containers, which can be opened in any case.
    const bool suits = use == UseType::Equip ? canEquipItem(item, dataSayWhatIsWorn)
                       : use == UseType::Use
                           ? (item.has(ThingAttribute::Usable) && !isMultiUse) || item.has(ThingAttribute::Container)
                           : isMultiUse;
    if (suits) offered.push_back(use);
  }
  return offered;
}

UseType preselectedUse(const ThingType& item, const std::vector<UseType>& offered, UseType stored) {
  const auto isOffered = [&](UseType use) { return std::ranges::count(offered, use) > 0; };
  // A stored None is never in the list and so falls through. After it come attack runes, which
  // prefer a target to the user himself, and then gear, which prefers to be worn.
  if (isOffered(stored)) return stored;
  const RuneSpell* rune = runeSpellByItem(item.id());
  if (rune && rune->group.contains(SpellGroup::Attack) && isOffered(UseType::UseOnTarget)) return UseType::UseOnTarget;
  if (isGear(item) && isOffered(UseType::Equip)) return UseType::Equip;
  return offered.empty() ? UseType::None : offered.front();
}

}  // namespace qn::game_actionbar
