#pragma once

namespace qn {
class ScriptHost;
}

namespace qn::gamelib {

/// Gives scripts the numbers of the game under the names of engine/protocol/numbers.h: SkullRed, MessageModes.Say,
/// GamePlayerMounts.
void publishVocabulary(ScriptHost& host);

}  // namespace qn::gamelib
