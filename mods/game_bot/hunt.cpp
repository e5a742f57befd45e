#include "mods/game_bot/hunt.h"

#include "engine/protocol/messages/combat.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {
namespace {

using Kind = OwnValues::Kind;

/// In the set's storage, since several switches end with one death: what he is told at his next login.
constexpr const char* kDeath = "_death";

}  // namespace

void Hunt::keepSwitch(OwnValues::Place record) const {
  record.emplace_back("enabled");
  set_.own().keep(record, Kind::Hunt);
}

void Hunt::add(Object* owner, Role role, std::function<bool()> isOn, std::function<void()> switchOff) {
  const auto end = [&set = set_, isOn, switchOff = std::move(switchOff)] {
    const CodeOwnerScope code(&set);
    const bool wasOn = isOn();
    if (wasOn) switchOff();
    return wasOn;
  };
  if (role == Role::Leads) {
    if (haveRoutesEnded_) end();  // while the set was loading
    connect(owner, routesEnded_, [end] { end(); });
  }

  set_.own().keep({"storage", kDeath}, Kind::Hunt);
  if (const Value words = set_.storage().get(kDeath); words.isText()) {
    set_.storage().set(kDeath, {});
    if (!isOn()) set_.warn(words.text());
  }
  connect(owner, Session::heard<event::Death>(), [&set = set_, end] {
    if (!end()) return;
    const Position at = character().position();
    const std::string words = fmt::format("The hunt has ended: you died at {}, {}, {}.", at.x, at.y, at.z);
    if (set.storage().get(kDeath) == Value(words)) return;
    set.storage().set(kDeath, words);
    set.warn(words);
  });
}

void Hunt::endRoutes(const std::string& reason) {
  haveRoutesEnded_ = true;
  routesEnded_();
  set_.warn("The hunt has ended: " + reason);
}

}  // namespace qn::game_bot
