#pragma once

#include "engine/protocol/messages/hunting.h"
#include "practice/item.h"

namespace qn::practice {

/// A state of items.
struct Imbued {
  static constexpr const char* kKeptAs = "imbuements";
  std::vector<event::ActiveImbuement> active;
};
DESCRIBE(Imbued, active)

/// Whether it has an imbuement that has not run out.
bool isImbued(const Item& item);
/// For each slot that the item has where it is worn, the picture of its imbuement; 0 for a free one.
std::vector<std::uint16_t> imbuementPictures(const Item& item);

}  // namespace qn::practice
