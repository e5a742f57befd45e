#pragma once

#include "modules/game_wheel/page_rows.h"
#include "modules/game_wheel/widgets.h"

namespace qn::game_wheel {

class WheelWindow;

/// The third menu: all mods of the vocation by pages, and the chosen one's grades. The server raises them.
class Workshop {
 public:
  static constexpr int kModsOnPage = 30;

  explicit Workshop(WheelWindow& window) : window_(window) {}
  void build(Widget& menu);
  /// With the filter, the search and the page as they are. The mod that is selected stays so, also when the filter
  /// drops it: the next click on "Enhance" must not raise another. Nothing happens while the menu is hidden.
  void redraw();

  /// Without filter and search, on the page of the last visit.
  void reset();
  /// The same on the page of this mod, which is selected.
  void showMod(const Mod& mod);
  int page() const { return page_; }
  /// From 1; it is kept within the pages when they are drawn.
  void setPage(int page) { page_ = std::clamp(page, 1, 1000); }
  void turnPage(bool forward);
  /// Counts from 0 on the page.
  void selectRow(int position);
  void search(const std::string& text);
  void enhance();

 private:
  struct Row {
    Ref<Widget> panel, amount, socketed;
    ModFrame frame;
  };

  void addRow(Widget& list, int position);
  void clearFilters();
  /// After the player has turned to other mods himself. None: the first one is selected.
  void showNewList(const Mod* selected = nullptr);
  void select(const Mod* mod);
  void drawRows();
  void drawDetails(Widget& panel, const Mod& mod) const;
  void drawCost(Widget& panel, const Mod& mod) const;

  WheelWindow& window_;
  Weak<Widget> menu_;
  std::vector<Row> rows_;
  std::vector<ModFrame> grades_;

  std::string filter_ = "All", search_;
  PageRows<const Mod*> onPage_{nullptr};
  const Mod* selected_ = nullptr;  // none: the first one that is listed
  int page_ = 1;
};

}  // namespace qn::game_wheel
