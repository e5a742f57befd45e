#include "mods/game_bot/functions/hunt_end.h"

#include "engine/protocol/messages/combat.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/own_values.h"

namespace qn::game_bot {
namespace {

/// In the set's storage, since several hunts end with one death: what he is told at his next login.
constexpr const char* kDeath = "_death";

}  // namespace

void endWithDeath(ScriptSet& set, Object* owner, std::function<bool()> isOn, std::function<void()> switchOff) {
  set.own().keep({"storage", kDeath}, OwnValues::Newcomer::BeginsWithNothing);
  if (const Value words = set.storage().get(kDeath); words.isText()) {
    set.storage().set(kDeath, {});
    if (!isOn()) set.warn(words.text());
  }
  connect(owner, Session::heard<event::Death>(), [&set, isOn = std::move(isOn), switchOff = std::move(switchOff)] {
    if (!isOn()) return;
    const CodeOwnerScope code(&set);
    switchOff();
    const Position at = character().position();
    const std::string words = fmt::format("The hunt has ended: you died at {}, {}, {}.", at.x, at.y, at.z);
    if (set.storage().get(kDeath) == Value(words)) return;
    set.storage().set(kDeath, words);
    set.warn(words);
  });
}

}  // namespace qn::game_bot
