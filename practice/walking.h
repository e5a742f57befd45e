#pragma once

#include "engine/protocol/messages/actions.h"
#include "practice/game.h"

namespace qn::practice {

/// The steps of players. Each takes its time, whatever a client asks; what comes early waits for its turn.
class Walking {
 public:
  explicit Walking(Game& game) : game_(game) {}

  void on(Player& player, const request::Walk& walk);
  void on(Player& player, const request::AutoWalk& walk);
  void on(Player& player, const request::StopWalk&);
  void on(Player& player, const request::Turn& turn);

 private:
  /// Takes the next step, now or when it is due.
  void walkOn(Player& player);
  bool step(Player& player, Direction direction);

  Game& game_;
};

}  // namespace qn::practice
