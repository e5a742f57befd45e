#pragma once

#include "engine/toolkit/library/label.h"

namespace qn {

/// A text over the map or a bar, which can be read on any ground.
class OutlinedLabel : public Label {
  OBJECT(OutlinedLabel)
 protected:
  void paintText(Painter& painter) override;
};

}  // namespace qn
