#pragma once

#include "modules/game_taskboard/board_part.h"

namespace qn::game_taskboard {

/// The window in which soulseals buy a fight.
class SoulsealFights : public BoardPart {
  OBJECT(SoulsealFights)
 public:
  using BoardPart::BoardPart;
};

}  // namespace qn::game_taskboard
