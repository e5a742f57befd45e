#pragma once

#include <functional>

#include "engine/base/value.h"

namespace qn::game_bot {

using RuleEdited = std::function<void(const std::string& name, const Record& rule)>;

/// The window for one rule of a target list, in the place of an open one. Any field may be missing in the given rule;
/// the edited one has all.
void openMonsterEditor(const std::string& name, const Record& rule, RuleEdited edited);

}  // namespace qn::game_bot
