#pragma once

#include "practice/item.h"

namespace qn::practice {

/// Whether it has an imbuement that has not run out.
bool isImbued(const Item& item);
/// For each slot that the item has where it is worn, the picture of its imbuement; 0 for a free one.
std::vector<std::uint16_t> imbuementPictures(const Item& item);

}  // namespace qn::practice
