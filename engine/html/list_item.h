#pragma once

#include "engine/html/box_rules.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// An item of a list, with a dot or its number before it.
class ListItem : public Widget {
  OBJECT(ListItem)
 protected:
  void paintContent(Painter& painter) override;

 private:
  int number() const;

  ListMarker marker_ = ListMarker::None;
};

}  // namespace qn
