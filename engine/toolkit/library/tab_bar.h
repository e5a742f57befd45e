#pragma once

#include <functional>

#include "engine/toolkit/widget.h"

namespace qn {

/// A row of tabs. The panel of the one that is chosen fills the content widget; the others wait, with all that is in
/// them, until they are chosen or their tab is removed.
///
/// The first tab is chosen at once. Tabs and panels take their styles from the bar's own: for "TabBar", "TabBarButton"
/// and "TabBarPanel". A child "buttonsPanel" holds the tabs, if there is one.
class TabBar : public Widget {
  OBJECT(TabBar)
 public:
  TabBar();

  void setContentWidget(Widget* widget);

  /// Without a panel, it gets one of the bar's style.
  Widget& addTab(const std::string& text, Ref<Widget> panel = nullptr, const std::string& icon = {});
  /// Looks like a tab and is none.
  Widget& addButton(const std::string& text, std::function<void()> clicked, const std::string& icon = {});
  /// Its panel goes with it. A neighbour is chosen in its place.
  void removeTab(Widget* tab);
  void clearTabs();

  virtual void selectTab(Widget* tab);
  /// From the last one to the first.
  void selectNextTab() { selectNeighbour(1); }
  void selectPrevTab() { selectNeighbour(-1); }

  Widget* currentTab() const { return current_.get(); }
  Widget* currentTabPanel() const { return tabPanel(current_.get()); }
  Widget* tabPanel(const Widget* tab) const;
  /// The first one with this text, in capitals or not.
  Widget* tab(std::string_view text) const;
  std::vector<Widget*> tabs() const;

  /// While it is raised, currentTab() still gives the one before.
  Signal<"onTabChange", TabBar&, Widget&> tabChanged;
  Signal<"onTabLeftClick", TabBar&, Widget&> tabRightClicked;  // the right button came up over it

 protected:
  struct Tab {
    Ref<Widget> button, panel;
  };
  static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

  void onDestroy() override;
  std::size_t positionOf(const Widget* tab) const;
  /// A tab that is not among the others yet.
  Tab makeTab(const std::string& text, Ref<Widget> panel);
  Widget& buttonsPanel();
  virtual void tabRemoved(std::size_t from) { (void)from; }

  std::vector<Tab> tabs_;

 private:
  void selectNeighbour(int step);
  void showPanel(Widget& panel);

  Weak<Widget> current_, content_;
  int selections_ = 0;
};

}  // namespace qn
