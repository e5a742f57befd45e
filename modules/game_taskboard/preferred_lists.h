#pragma once

#include "modules/game_taskboard/board_part.h"

namespace qn::game_taskboard {

/// The window in which creatures are wished for or ruled out as bounties.
class PreferredLists : public BoardPart {
  OBJECT(PreferredLists)
 public:
  using BoardPart::BoardPart;
};

}  // namespace qn::game_taskboard
