#pragma once

#include "modules/client_topmenu/top_menu.h"

// The ways to an option that need no window. All end with their owner.
namespace qn::client_options_window {

/// The top bar's button that mutes, and shows whether all is muted.
void addAudioButton(Object* owner, TopMenu& menu);
/// Full screen, the indicators, names and bars, and the mute.
void addKeyActions(Object* owner);
/// Puts the key preset in force that the player chooses, or that is named like the character who enters.
void followPresetChoices(Object* owner);

}  // namespace qn::client_options_window
