/*
 * Takes a session and a login but keeps neither.
 */
#pragma once

#include "engine/game/session.h"

namespace qn {

class GameConnection : public Object {
 public:
  GameConnection(Session&, const Session::Login&) {}
  void close() {}
};

}  // namespace qn
