#include "modules/modulelib/handover.h"

#include <map>

#include "engine/game/session.h"

namespace qn::modulelib {

namespace {

/// Those of the present game, which is known by its player.
std::map<const char*, std::any>& waitingStates() {
  static auto* states = new std::map<const char*, std::any>;
  static auto* player = new Weak<LocalPlayer>;
  if (!*player || player->get() != session().localPlayer()) states->clear();
  *player = session().localPlayer();
  return *states;
}

}  // namespace

void leaveForSuccessor(const char* key, std::any state) {
  if (session().isOnline()) waitingStates().try_emplace(key, std::move(state));
}

std::any takeFromPredecessor(const char* key) {
  auto entry = waitingStates().extract(key);
  return entry ? std::move(entry.mapped()) : std::any();
}

}  // namespace qn::modulelib
