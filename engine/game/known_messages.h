#pragma once

#include "engine/game/session.h"

namespace qn {

/// Whether the game's version has this message: `gameKnows<request::InspectObject>()`. What only sends one need not
/// ask: Session::send does, and returns false.
template <class Message>
bool gameKnows() {
  return kindOf<Message>().exists(session().dialect());
}

}  // namespace qn
