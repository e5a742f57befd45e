#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_shop/protocol.h"

namespace qn::game_shop {

// The rows of the category list. A row's id is its title; only the selected row's top-level row is unfolded.

/// A sub-category goes into the row of its parent, which is there.
void addCategoryRow(Widget& list, const Category& category);
/// The title that a click on this row selects: its own, or that of its first sub-category.
std::string titleSelectedBy(const Widget& row);
/// None: no row is selected.
void markCategory(Widget& list, const std::optional<std::string>& selected);

}  // namespace qn::game_shop
