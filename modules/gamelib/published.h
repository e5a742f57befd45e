#pragma once

namespace qn {
class ScriptHost;
}

// What scripts get of this folder.
namespace qn::gamelib {

/// The numbers of the game under the names of engine/protocol/numbers.h: SkullRed, MessageModes.Say, GamePlayerMounts;
/// and the tables that name them.
void publishVocabulary(ScriptHost& host);
/// The table ItemsDatabase; see item_worth.h.
void publishItemWorth(ScriptHost& host);
/// More operations of g_session: the server's key, the versions, the open containers.
void publishSessionQueries(ScriptHost& host);
/// The tables of rules/spells.h: SpellInfo and its kin.
void publishSpells(ScriptHost& host);

}  // namespace qn::gamelib
