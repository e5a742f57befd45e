#pragma once

#include <string>

namespace qn::game_inventory {

/// The more ounces, the fewer digits, always rounded down: "55.25", "123.4", "1,500", "250k".
std::string capacityText(double ounces);

}  // namespace qn::game_inventory
