#pragma once

#include "practice/player.h"

namespace qn::practice {

/// How many pieces of this id an item holds at any depth, itself included.
inline std::uint64_t countIn(const Item& item, std::uint16_t id) {
  std::uint64_t count = item.id() == id ? static_cast<std::uint64_t>(item.count()) : 0;
  for (const Ref<Item>& inside : item.contents()) count += countIn(*inside, id);
  return count;
}

/// The same over all that a player wears and carries.
inline std::uint64_t carriedCount(const Player& player, std::uint16_t id) {
  std::uint64_t count = 0;
  for (const Ref<Item>& worn : player.worn)
    if (worn) count += countIn(*worn, id);
  return count;
}

}  // namespace qn::practice
