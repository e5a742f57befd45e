#pragma once

#include <functional>

#include "engine/base/object.h"

namespace qn::game_bot {

class ScriptSet;

/// A route or a hunt ends when the character dies: this switches it off while it is on. The bot's window tells of the
/// death, and once more at his next login, unless he hunts again by then.
void endWithDeath(ScriptSet& set, Object* owner, std::function<bool()> isOn, std::function<void()> switchOff);

}  // namespace qn::game_bot
