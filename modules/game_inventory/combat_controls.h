#pragma once

#include "engine/toolkit/library/radio_group.h"

namespace qn::game_inventory {

/// The buttons for how the character fights, in both views of the inventory. They show the modes in force, whoever
/// has set them, and each character gets his own back at his next login.
class CombatControls {
 public:
  /// The buttons are found by their ids in the panel, which the owner keeps.
  CombatControls(Object* owner, Widget& panel);
  ~CombatControls();

  /// Restores the character's modes, and follows them as long as the game lives.
  void startGame(Object* game);
  void save() const;

  /// "stand" or "follow".
  void selectPosture(std::string_view key, bool onlyShow = false);
  /// "attack", "balanced" or "defense".
  void selectCombat(std::string_view key, bool onlyShow = false);
  /// Ends secure mode, or begins it and ends the attack.
  void allowPvp(bool on);
  void selectPvpMode(const Widget* box);
  /// Shows the four PvP modes, where the server has them.
  void setExpert(bool on);

 private:
  void restore() const;
  void showModes();
  void endChaseOnWalk();
  std::vector<Widget*> inBothViews(std::string_view id) const { return panel_.descendantsById(id); }

  Widget& panel_;
  Ref<RadioGroup> pvpModes_;
  std::string character_;  // who plays, as the settings know him
  std::int64_t attackedAt_ = 0;
};

}  // namespace qn::game_inventory
