#pragma once

#include <string>
#include <vector>

#include "tools/practice/table.h"

namespace qn::art {

/// The bot's script "items.lua": what traders pay for each of these things, and which of them are supplies.
std::string itemTablesScript(const std::vector<Row>& things);

}  // namespace qn::art
