#pragma once

#include "modules/client_topmenu/top_menu.h"

// The ways to an option that need no window. All end with their owner.
namespace qn::client_options_window {

/// The top bar's button that mutes, and shows whether all is muted.
void addAudioButton(Object* owner, TopMenu& menu);
/// Full screen, the indicators, names and bars, and the mute.
void addKeyActions(Object* owner);
/// Puts the key preset in force that the player chooses. A character who enters gets the one with which he last played,
/// or with that option the one that is named like him. The first time it is his vocation's; without a vocation, a new
/// one that is named like him.
void followPresetChoices(Object* owner);
/// Keeps for the character who plays which preset he has.
void rememberPreset(Object* game);

}  // namespace qn::client_options_window
