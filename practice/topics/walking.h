#pragma once

#include "engine/protocol/messages/actions.h"
#include "practice/topic.h"

namespace qn::practice {

/// The steps of players. Each takes its time, whatever a client asks; what comes early waits for its turn.
class Walking : public Topic {
 public:
  /// He goes this way in place of the one that he was on, until something bars it. What he does at its end may be
  /// refused.
  void walkAlong(Player& player, std::span<const Direction> way, std::function<void()> atEnd = {});
  /// When this throws TooFar, he walks there and tries again.
  void reachAnd(Player& player, const std::function<void()>& deed);
  void stop(Player& player);
  bool isWalking(Player& player) const;

 private:
  void start() override;
  void login(Player& player) override;

  void onWalk(Player& player, const request::Walk& walk);
  void onAutoWalk(Player& player, const request::AutoWalk& walk);
  void onStop(Player& player, const request::StopWalk&) { stop(player); }
  void onTurn(Player& player, const request::Turn& turn);

  /// Takes the next step, now or when it is due.
  void walkOn(Player& player);
  bool step(Player& player, Direction direction);
};

}  // namespace qn::practice
