#pragma once

#include "engine/toolkit/library/label.h"

namespace qn::game_textmessage {

/// A text over the map, which can be read on any ground.
class MessageLabel : public Label {
  OBJECT(MessageLabel)
 protected:
  void paintText(Painter& painter) override;
};

}  // namespace qn::game_textmessage
