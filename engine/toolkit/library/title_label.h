#pragma once

#include "engine/toolkit/library/label.h"

namespace qn {

/// A line of text that ends in dots where it is longer than the label.
class TitleLabel : public Label {
  OBJECT(TitleLabel)
 public:
  bool isCut() const { return shownText() != text(); }

 protected:
  std::string shownText() const override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
};

}  // namespace qn
