#pragma once

#include <optional>

#include "engine/base/value.h"

namespace qn {

/// The items of a list or of a script's table as they are: tables among them stay the script's own. None for any other
/// value.
std::optional<List> itemsOf(const Value& value);

// A script's table as it is now, without a copy. Positions count from 0.

std::size_t lengthOfTable(const Value& table);
Value itemOfTable(const Value& table, std::size_t position);

}  // namespace qn
