#include "mods/game_bot/hunt.h"

#include "engine/protocol/messages/combat.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {
namespace {

using Newcomer = OwnValues::Newcomer;

/// In the set's storage, since several switches end with one death: what he is told at his next login.
constexpr const char* kDeath = "_death";
/// Where older clients have noted by name who was on a hunt.
constexpr const char* kOlderNames = "characters";

}  // namespace

void Hunt::keepSwitch(OwnValues::Place record) const {
  LiveTable stored = set_.storage();
  for (const Value& key : std::span(record).subspan(1)) stored = stored.child(key);
  record.emplace_back("enabled");
  // From now on there is a table of the characters, and who is not in it begins with nothing.
  const LiveTable own = set_.own().ofAll(record);
  if (const Value names = stored.get(kOlderNames); names.isTable())
    for (const auto& [name, isOn] : LiveTable(names).pairs()) own.set(name, isOn);
  stored.set(kOlderNames, {});
  set_.own().keep(record, Newcomer::BeginsWithNothing);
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

  set_.own().keep({"storage", kDeath}, Newcomer::BeginsWithNothing);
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
