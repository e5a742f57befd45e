#pragma once

#include "modules/game_taskboard/task_board.h"

namespace qn::game_taskboard {

/// A tab, a further window or the tracker. It lives as long as the board, which answers for what it describes.
class BoardPart : public Object {
 public:
  explicit BoardPart(TaskBoardController& board) : board_(board) {}

  /// The time to hear the server: `connect(board().phase(), Session::heard<...>(), ...)`.
  virtual void onGameStart() {}
  /// The board's window is about to close.
  virtual void onBoardHide() {}
  /// One of the three balances may be another.
  virtual void onBalance(ResourceType, std::uint64_t) {}
  /// After onBoardHide: closes what is still open.
  virtual void onGameEnd() {}
  /// Back to what it was before the first game. It follows onGameEnd.
  virtual void reset() {}

 protected:
  TaskBoardController& board() const { return board_; }
  /// In onGameStart: the module was loaded during the game, and the latest such data lack the kills since.
  template <class Data>
  static bool hasMissedKills() {
    return !session().isCatchingUp() && session().latest<Data>();
  }

 private:
  TaskBoardController& board_;
};

}  // namespace qn::game_taskboard
