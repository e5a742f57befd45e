#pragma once

#include "engine/protocol/message.h"
#include "practice/belongings.h"
#include "practice/talking.h"
#include "practice/walking.h"

namespace qn::practice {

/// Everything that players ask for, and what the others do meanwhile.
class Rules {
 public:
  explicit Rules(Game& game);

  /// Reads and answers the requests of one message. Throws BrokenMessage for what is none.
  void answer(Player& player, InputMessage& message);
  /// To be called every moment while somebody plays.
  void live();

  std::function<void(Player&)> onLogout;
  /// Hears every request with its fields, before it counts: for tests.
  std::function<void(const MessageKind&, const Value& fields)> onRequest;

 private:
  struct Reader;

  Game& game_;
  Inhabitants inhabitants_;
  Walking walking_;
  Belongings belongings_;
  Talking talking_;
  int shownMinute_ = -1;
};

/// Minutes of the day there: one hour of ours is a day and a night.
int worldMinute();

}  // namespace qn::practice
