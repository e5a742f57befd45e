#pragma once

#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_interface/thing_menu.h"

namespace qn::game_interface {

/// Fills the menu with all that can be done with these things now.
void addMenuEntries(PopupMenu& menu, const MenuThings& things, const ThingMenu& additions);

enum class PartyOffer { None, Join, Invite, Revoke, PassLeadership };
/// What a player with the first shield can do about one with the second.
PartyOffer partyOffer(Shield own, Shield other);

}  // namespace qn::game_interface
