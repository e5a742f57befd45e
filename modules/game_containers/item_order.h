#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/game/thing.h"

// In which order a window shows the items of a container. The container itself keeps its own.

namespace qn::game_containers {

struct ItemOrder {
  enum class Key { Name, Weight, Expiry, StackSize };
  enum class Grouping {
    None,
    ContainersFirst,
    FilledContainersFirst,  // then the empty ones, then the rest
  };

  Key key = Key::Name;
  bool isDescending = false;
  Grouping grouping = Grouping::None;
};

/// What settings and menu call "sortAscByName" and so on; none for any other name.
std::optional<ItemOrder> itemOrderNamed(std::string_view name);

/// The slots of the items, in the order in which they are shown. Equal items stay in the order of their slots.
std::vector<int> sortedSlots(std::span<const Ref<Item>> items, const ItemOrder& order);

}  // namespace qn::game_containers
