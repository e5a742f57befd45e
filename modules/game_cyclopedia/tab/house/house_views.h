#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_cyclopedia/tab/house/house_rows.h"

namespace qn::game_cyclopedia {

/// A "HouseItem" of the list.
void showHouseRow(Widget& row, const HouseRow& house);
/// The layout's "LateralBase", but for its buttons; without a house it is empty.
void showHouseDetail(Widget& pane, const HouseRow* house);

}  // namespace qn::game_cyclopedia
