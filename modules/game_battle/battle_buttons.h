#pragma once

#include "modules/gamelib/creature_button.h"

namespace qn::game_battle {

/// The buttons of all battle lists: where they come from, what the mouse does on them, and the frame on the map that
/// has their colour.
class BattleButtons : public Object {
 public:
  void destroy() override;

  /// A button for this creature, without a parent. It comes from a pool when one is free.
  Ref<CreatureButton> get(Creature& creature);
  void giveBack(CreatureButton& button);

  /// Whether its creature is attacked or followed.
  static void showMarks(CreatureButton& button);
  /// An attacked or followed creature has its frame whether a list shows it or not.
  void showFrame(Creature& creature) const;

 private:
  Ref<CreatureButton> create();
  void onHoverChange(CreatureButton& button, bool isHovered);
  bool onMouseRelease(CreatureButton& button, Point point, MouseButton released);

  std::vector<Ref<CreatureButton>> waiting_;
  Weak<CreatureButton> hovered_;
  Weak<Creature> pressed_;          // by the latest press
  bool cancelNextRelease_ = false;  // the second button's release after a look with both buttons
};

}  // namespace qn::game_battle
