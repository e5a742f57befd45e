#pragma once

#include "engine/modules/module.h"

namespace qn {

/// The login window, the first that a player sees.
class EnterGame : public Module {
  OBJECT(EnterGame)
 public:
  /// Shows it for the first time after the start, and logs in where the player wants that done at once.
  virtual void firstShow() = 0;
};

}  // namespace qn
