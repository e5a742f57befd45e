#pragma once

#include <string>

#include "modules/corelib/keybind/hotkey.h"

namespace qn::game_preset_hotkeys {

/// Does what the hotkey is for. An item that the player does not carry does nothing.
void perform(const Hotkey& hotkey);

/// Whether it goes on while its key is held.
bool repeats(HotkeyAction action);

/// What is said to cast the spell: exura sio "Ann"
std::string spellText(const HotkeyData& spell);

}  // namespace qn::game_preset_hotkeys
