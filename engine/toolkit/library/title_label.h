#pragma once

#include "engine/toolkit/library/label.h"

namespace qn {

/// A line of text that ends in dots where it is longer than the label. Its tooltip then has the whole.
class TitleLabel : public Label {
  OBJECT(TitleLabel)
 protected:
  std::string shownText() const override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void onHoverChange(bool hovered) override;

 private:
  bool tellsWhole_ = false;
};

}  // namespace qn
