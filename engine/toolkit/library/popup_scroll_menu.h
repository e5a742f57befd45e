#pragma once

#include "engine/toolkit/library/popup_menu.h"

namespace qn {

/// A menu of many options, which scroll in a height that whoever makes it sets. A "scrollArea" holds them, beside
/// a "scrollBar". Where there is no room below or to the right of its point, it opens to the
/// other side.
class PopupScrollMenu : public PopupMenu {
  OBJECT(PopupScrollMenu)
 public:
  PopupScrollMenu() { setLayout(nullptr); }
  void setScrollbarStep(int pixels);
  void letScroll(int height) override { setHeight(height); }

 protected:
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void onSetup() override { list(); }
  Widget& list() override;
  std::string separatorStyle() const override { return styleName() + "Separator"; }
  int roomBesideList() override { return find("scrollBar").width(); }
  int leastWidth() const override { return 0; }
};

}  // namespace qn
