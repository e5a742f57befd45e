#include "modules/modulelib/handover.h"

#include <map>

#include "engine/game/session.h"

namespace qn::modulelib {

namespace {

/// Those of the present game, which is known by its player.
std::map<std::type_index, std::any>& waitingStates() {
  static auto* states = new std::map<std::type_index, std::any>;
  static auto* player = new Weak<LocalPlayer>;
  if (!*player || player->get() != session().localPlayer()) states->clear();
  *player = session().localPlayer();
  return *states;
}

}  // namespace

void leaveForSuccessor(std::any state) {
  const std::type_index type = state.type();
  if (session().isOnline()) waitingStates().try_emplace(type, std::move(state));
}

std::any takeFromPredecessor(std::type_index type) {
  auto entry = waitingStates().extract(type);
  return entry ? std::move(entry.mapped()) : std::any();
}

}  // namespace qn::modulelib
