#include "mods/game_bot/functions/hunt_switch.h"

#include "engine/protocol/messages/combat.h"
#include "mods/game_bot/functions/player_actions.h"

namespace qn::game_bot {
namespace {

/// By the characters' names.
constexpr const char* kCharacters = "characters";
/// In the set's storage, since several switches end with one death: by the characters' names, what they are told at
/// their next login.
constexpr const char* kDeaths = "_deaths";

}  // namespace

bool HuntSwitch::wasOn() const {
  const std::string name = session().characterName();
  const LiveTable record = record_(), deaths = set_.storage().child(kDeaths);
  if (const Value words = deaths.get(name); words.isText()) {
    deaths.set(name, {});
    set_.warn(words.text());
  }
  if (!record.get(kCharacters).isTable()) return record.get("enabled").isTrue();  // of an older client
  return record.child(kCharacters).get(name) == Value(true);
}

void HuntSwitch::keep(bool on) const {
  const LiveTable record = record_();
  record.set("enabled", on);
  record.child(kCharacters).set(session().characterName(), on ? Value(true) : Value());
  if (on) set_.storage().child(kDeaths).set(session().characterName(), {});
}

void HuntSwitch::onDeath(Object* owner, std::function<void()> switchOff) const {
  connect(owner, Session::heard<event::Death>(), [*this, switchOff = std::move(switchOff)] {
    if (!record_().get("enabled").isTrue()) return;
    const CodeOwnerScope code(&set_);
    switchOff();
    const LiveTable deaths = set_.storage().child(kDeaths);
    if (deaths.get(session().characterName()).isText()) return;
    const Position at = character().position();
    const std::string words = fmt::format("The hunt has ended: you died at {}, {}, {}.", at.x, at.y, at.z);
    deaths.set(session().characterName(), words);
    set_.warn(words);
  });
}

}  // namespace qn::game_bot
