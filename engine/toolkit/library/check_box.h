#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// A mark that every click sets or clears; checkChanged tells.
class CheckBox : public Widget {
  OBJECT(CheckBox)
 public:
  CheckBox();

 protected:
  bool onClick(Point point) override;
};

}  // namespace qn
