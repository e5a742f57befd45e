#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// What the character has learnt with each weapon.
class Proficiency : public Controller {
  OBJECT(Proficiency)
 public:
  /// Shows in the stats bar how far the weapon in the left hand is from its next level.
  virtual void updateTopBarProficiency() = 0;
  /// Opens its window on this weapon.
  virtual void requestOpenWindow(Item* weapon) = 0;
};

}  // namespace qn
