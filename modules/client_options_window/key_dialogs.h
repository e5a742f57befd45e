#pragma once

#include "modules/corelib/keybind/keybind.h"

// The two small windows of the key editor. Each does its work in the preset in force, and destroys itself.
namespace qn::client_options_window {

/// Takes the keyboard, and gives the action the combination that the player presses and confirms.
Ref<Widget> openKeyCapture(KeyAction& action, Keybind::Place place, ChatMode mode);

enum class PresetTask { Add, Copy, Rename, Remove, ResetKeys };
/// Asks for a name, or whether the player is sure.
Ref<Widget> openPresetDialog(PresetTask task);

/// "Category: name".
std::string titleOf(const KeyAction& action);

}  // namespace qn::client_options_window
