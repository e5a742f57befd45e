#pragma once

#include "modules/modulelib/controller.h"

namespace qn::game_interface {

/// Asks before the player leaves the game or the program. Each question is open once at most.
class LogoutPrompts {
 public:
  explicit LogoutPrompts(Controller& owner) : owner_(owner) {}

  /// Leaves the game, or the program when there is none.
  void logOut(bool asking);
  /// What the window's close button asks during a game.
  void askToExit();
  /// Ends the program, whatever becomes of the character.
  void forceExit();

 private:
  Controller& owner_;
  Weak<MessageBox> logout_;
};

}  // namespace qn::game_interface
