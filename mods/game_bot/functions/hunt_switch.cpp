#include "mods/game_bot/functions/hunt_switch.h"

#include "engine/protocol/messages/combat.h"
#include "mods/game_bot/functions/player_actions.h"

namespace qn::game_bot {
namespace {

/// By the characters' names: true, or the words about a death.
constexpr const char* kCharacters = "characters";

Value ownOf(const LiveTable& record) { return record.child(kCharacters).get(session().characterName()); }

}  // namespace

bool HuntSwitch::wasOn() const {
  const LiveTable record = record_();
  if (!record.get(kCharacters).isTable()) return record.get("enabled").isTrue();  // of an older client
  const Value own = ownOf(record);
  if (own.isText()) {
    set_.warn(own.text());
    record.child(kCharacters).set(session().characterName(), false);  // he is told once
  }
  return own == Value(true);
}

void HuntSwitch::keep(bool on) const {
  const LiveTable record = record_();
  record.set("enabled", on);
  if (on || !ownOf(record).isText())
    record.child(kCharacters).set(session().characterName(), on ? Value(true) : Value());
}

void HuntSwitch::onDeath(Object* owner, std::function<void()> switchOff) const {
  connect(owner, Session::heard<event::Death>(), [*this, switchOff = std::move(switchOff)] {
    if (!record_().get("enabled").isTrue()) return;
    const CodeOwnerScope code(&set_);
    switchOff();
    const Position at = character().position();
    const std::string words = fmt::format("The hunt has ended: you died at {}, {}, {}.", at.x, at.y, at.z);
    record_().child(kCharacters).set(session().characterName(), words);
    set_.warn(words);
  });
}

}  // namespace qn::game_bot
