#pragma once

#include "engine/toolkit/library/popup_menu.h"

namespace qn {

/// A menu of many options, which scroll in a height that whoever makes it sets. Its style gives it the "scrollArea"
/// that holds them and the "scrollBar". Where there is no room below or to the right of its point, it opens to the
/// other side.
class PopupScrollMenu : public PopupMenu {
  OBJECT(PopupScrollMenu)
 public:
  void setScrollbarStep(int pixels);

 protected:
  void onGeometryChange(const Rect& now, const Rect& before) override;
  Widget& list() override { return find("scrollArea"); }
  int roomBesideList() override { return find("scrollBar").width(); }
  int leastWidth() const override { return 0; }
  void letScroll(int height) override { setHeight(height); }
};

}  // namespace qn
