#pragma once

#include "modules/game_mainpanel/side_window.h"

namespace qn {

namespace game_battle {
class BattleListManager;
}

/// The battle lists: the creatures around the character, sorted and filtered, to be attacked with a click. This is the
/// main list's window; the player opens further ones from it.
class Battle : public SideWindow {
  OBJECT(Battle)
 public:
  Battle();
  ~Battle() override;

  /// Attacks the creature below the attacked one in the main list, or above it, going round at the ends. When none is
  /// attacked it goes on from the one that it last chose, whom the server may have refused; else it takes the first.
  /// Citizens are left out, and in secure mode players. False when the list shows nobody else.
  bool attackNext(bool previous = false);

  /// Rebuilds every list. False outside a game.
  bool checkCreatures();
  game_battle::BattleListManager& lists() const { return *lists_; }

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  // The lists follow the creatures only while one of them is open.
  bool connecting();
  bool disconnecting();
  void followShownLists();

  template <class F>
  void inEachList(F change);
  void onCharacterMove(bool isOnSameFloor);
  void onMarkChange(Creature* now, Creature* before);

  Ref<game_battle::BattleListManager> lists_;
  Ref<Object> hearing_;  // owns the handlers of the creatures' signals
  Weak<Creature> lastAttacked_;
};

}  // namespace qn
