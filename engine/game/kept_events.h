#pragma once

#include <tuple>

#include "engine/protocol/messages/combat.h"
#include "engine/protocol/messages/dialogs.h"
#include "engine/protocol/messages/party.h"
#include "engine/protocol/messages/player.h"
#include "engine/protocol/messages/rewards.h"

namespace qn {

/// Messages that hold until the next one of their kind, and that no object of the world keeps: Session::latest has
/// them.
using KeptEvents =
    std::tuple<event::GmActions, event::UnjustifiedPointsChange, event::OpenPvpSituationsChange, event::SpellsChange,
               event::PartyMembersChange, event::RestingArea, event::FlatDamageHealingChange, event::AttackInfoChange,
               event::ConvertedDamageChange, event::ImbuementsChange, event::DefenseInfoChange,
               event::CombatAbsorbValuesChange, event::ForgeBonusesChange>;

}  // namespace qn
