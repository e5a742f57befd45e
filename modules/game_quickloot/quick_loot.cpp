#include "modules/game_quickloot/quick_loot.h"

namespace qn {

MODULE(game_quickloot, QuickLoot, 1060)

Class& QuickLoot::type() {
  static Class c = Class::of<QuickLoot>("QuickLoot", Controller::type());
  return c;
}

QuickLoot::List QuickLoot::activeList() const { return Skipped; }

bool QuickLoot::lootExists(std::uint16_t itemId, std::optional<List> list) const {
  return std::ranges::count(lists_[list.value_or(activeList()) - 1], itemId) > 0;
}

void QuickLoot::addLootList(std::uint16_t itemId, std::optional<List> list) {
  if (!lootExists(itemId, list)) lists_[list.value_or(activeList()) - 1].push_back(itemId);
}

void QuickLoot::removeLootList(std::uint16_t itemId, std::optional<List> list) {
  std::erase(lists_[list.value_or(activeList()) - 1], itemId);
}

void QuickLoot::show() {}
void QuickLoot::hide() {}
void QuickLoot::toggle() {}

}  // namespace qn
