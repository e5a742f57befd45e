/*
 * Keeps a list of tab buttons with their panels and places the panel of the chosen tab in a
 * content widget. addTab() makes such a pair, ties the button's click to selectTab() and chooses
 * the first tab by itself. selectTab() swaps the panels, raises tabChanged and only then records
 * the new tab as current. removeTab() first passes the choice to a neighbour, then destroys the
 * button, which takes its panel along. Handlers may change the bar in the middle of this, so
 * positions are looked up again and a counter tells whether a newer choice was made.
 */
#include "engine/toolkit/library/tab_bar.h"

#include <algorithm>

namespace qn {

namespace {

const Name kIsTab("isTab");  // marks the panels of every tab bar, since several may share a content widget

/// The icon stands before the text.
void setIcon(Widget& button, const std::string& icon) {
  constexpr int kBeforeText = 4;
  button.set("iconSource", icon);
  const Ref<Image>& picture = button.looks().icon;
  // Without a picture, or without text beside it, the padding stays as the style gave it.
  if (!picture || button.text().empty()) return;
  Borders padding = button.padding();
  button.change(&ComputedStyle::iconAlign, AlignLeft | AlignVerticalCenter);
  // The icon takes the old left padding as its offset, so this comes before the padding grows.
  // With a padding of 6 and an icon 16 wide, the icon starts at 6 and the text at 6 + 16 + 4 = 26.
  button.change(&ComputedStyle::iconOffset, {padding.left, 0});
  const int width = button.looks().iconSize.isEmpty() ? picture->size().width : button.looks().iconSize.width;
  padding.left += width + kBeforeText;
  button.setPadding(padding);
  button.set("padsText", true);
}

/// As wide as its text, unless a grid decides.
void fit(Widget& button, const std::string& icon) {
  if (!icon.empty()) setIcon(button, icon);
  const BoxLayout* layout = button.parent() ? button.parent()->layout() : nullptr;
  // The width comes from the text and the padding, so the text must be set before, and setIcon()
  // must have widened the padding.
  if (!layout || layout->kind != BoxLayout::Kind::Grid)
    button.setWidth(button.textSize().width + button.padding().left + button.padding().right);
}

}  // namespace

Class& TabBar::type() {
  static Class c =
      Class::of<TabBar>("UITabBar", Widget::type())
          .property(
              "contentWidget", [](TabBar& bar) { return bar.content_.get(); }, &TabBar::setContentWidget)
          .operation("addTab",
                     [](TabBar& bar, const std::string& text, Ref<Widget> panel, const std::optional<std::string>& icon)
                         -> Widget* { return &bar.addTab(text, panel, icon.value_or("")); })
          .operation("addButton",
                     [](TabBar& bar, const std::string& text, Ref<Callable> clicked,
                        const std::optional<std::string>& icon) -> Widget* {
                       Widget& button = bar.addButton(text, {}, icon.value_or(""));
                       if (clicked) button.clicked.add(decltype(button.clicked)::slotFor(clicked), false);
                       return &button;
                     })
          .operation("removeTab", &TabBar::removeTab)
          .operation("clearTabs", &TabBar::clearTabs)
          .operation("selectTab", &TabBar::selectTab)
          .operation("selectNextTab", &TabBar::selectNextTab)
          .operation("selectPrevTab", &TabBar::selectPrevTab)
          .operation("getTab", [](TabBar& bar,
                                  const std::optional<std::string>& text) { return text ? bar.tab(*text) : nullptr; })
          .property("tabs", &TabBar::tabs)
          .operation("getTabPanel", &TabBar::tabPanel)
          .operation("getTabsPanel",
                     [](TabBar& bar) {
                       std::vector<Widget*> panels;
                       for (const Tab& tab : bar.tabs_) panels.push_back(tab.panel.get());
                       return panels;
                     })
          .property("currentTab", &TabBar::currentTab)
          .property("currentTabPanel", &TabBar::currentTabPanel)
          .signal(&TabBar::tabChanged)
          .signal(&TabBar::tabRightClicked);
  return c;
}

TabBar::TabBar() { setFocusable(false); }

void TabBar::onDestroy() {
  // The list holds counted references, so clearing it lets go of the buttons and panels.
  tabs_.clear();
  current_ = {};
}

// Making and removing

Widget& TabBar::buttonsPanel() {
  Widget* panel = childById("buttonsPanel");
  return panel ? *panel : *this;
}

TabBar::Tab TabBar::makeTab(const std::string& text, Ref<Widget> panel) {
  if (!panel) {
    panel = Widget::createNeeded(styleName() + "Panel");
    panel->setId("tabPanel");
  }
  const Ref<Widget> button = Widget::createNeeded(styleName() + "Button", &buttonsPanel());
  panel->setField(kIsTab, true);
  button->setField("tabPanel", Value(panel.get()));
  button->setField("tabBar", Value(this));
  button->setId("tab");
  button->setText(text);
  // The slot keeps a plain pointer, since a counted one in the button's own signal would make the
  // button hold itself.
  connect(this, button->clicked, [this, tab = button.get()] { selectTab(tab); });
  const CodeOwnerScope nobody(nullptr);  // a script set ends before its tabs do
  // The slot shares ownership of the panel, so one that waits outside the content widget still
  // exists when the button goes, and is destroyed with it.
  connect(nullptr, button->destroyed, [panel] { panel->destroy(); });
  return {button, panel};
}

Widget& TabBar::addTab(const std::string& text, Ref<Widget> panel, const std::string& icon) {
  const Tab tab = makeTab(text, std::move(panel));
  Widget& button = *tab.button;
  fit(button, icon);
  button.mouseReleased.replace();  // the default handler would consume the release
  connect(this, button.mouseReleased, [this, &button](Point point, MouseButton with) {
    // Read before the signal is raised, since a handler may change the state of the button.
    const bool isHeld = button.isPressed();
    if (with == MouseButton::Right && button.containsPoint(point)) tabRightClicked(*this, button);
    return isHeld;
  });
  // The tab must be in the list before it is chosen, because selectTab() ignores buttons that it
  // does not find there.
  tabs_.push_back(tab);
  if (tabs_.size() == 1) selectTab(&button);
  return button;
}

Widget& TabBar::addButton(const std::string& text, std::function<void()> clicked, const std::string& icon) {
  const Ref<Widget> button = Widget::createNeeded(styleName() + "Button", &buttonsPanel());
  button->setText(text);
  fit(*button, icon);
  if (clicked) connect(button.get(), button->clicked, std::move(clicked));
  return *button;
}

void TabBar::removeTab(Widget* tab) {
  const std::size_t at = positionOf(tab);
  if (at == kNone) return;
  if (tab == current_.get()) {
    // The next one, or the one before where that is out of sight.
    const auto isSeen = [&](std::size_t place) { return place < tabs_.size() && tabs_[place].button->isShown(); };
    // For the first tab, at - 1 wraps to a huge number, which isSeen() rejects, so the next one is
    // taken. Of A, B and C, removing B chooses C, unless C is hidden and A is shown; if both are
    // hidden it is C again.
    const bool isNext = at + 1 < tabs_.size() && (isSeen(at + 1) || !isSeen(at - 1));
    if (tabs_.size() == 1)
      current_ = {};
    else
      selectTab(tabs_[isNext ? at + 1 : at - 1].button.get());
  }
  const Ref<Widget> removed(tab);
  // selectTab() may have run handlers that added or removed tabs, so the earlier position no
  // longer counts.
  const std::size_t now = positionOf(tab);
  if (now == kNone) return;  // a handler has removed it
  tabs_.erase(tabs_.begin() + static_cast<std::ptrdiff_t>(now));
  // By now the tab is out of the list, so whatever its destruction sets off finds the bar without
  // it.
  removed->destroy();
  tabRemoved(now);
}

// Works from the back. If the last of three tabs is current, the choice passes to the second and
// then to the first, and tabChanged is raised for each.
void TabBar::clearTabs() {
  while (!tabs_.empty()) removeTab(tabs_.back().button.get());
}

// Finding

std::size_t TabBar::positionOf(const Widget* tab) const {
  const auto found = std::ranges::find(tabs_, tab, [](const Tab& known) { return known.button.get(); });
  return found == tabs_.end() ? kNone : static_cast<std::size_t>(found - tabs_.begin());
}

Widget* TabBar::tabPanel(const Widget* tab) const {
  const std::size_t at = positionOf(tab);
  return at == kNone ? nullptr : tabs_[at].panel.get();
}

Widget* TabBar::tab(std::string_view text) const {
  for (const Tab& tab : tabs_)
    if (equalsIgnoringCase(tab.button->text(), text)) return tab.button.get();
  return nullptr;
}

std::vector<Widget*> TabBar::tabs() const {
  std::vector<Widget*> all;
  for (const Tab& tab : tabs_) all.push_back(tab.button.get());
  return all;
}

// Choosing

void TabBar::setContentWidget(Widget* widget) {
  content_ = Weak<Widget>(widget);
  if (Widget* panel = currentTabPanel()) showPanel(*panel);
}

void TabBar::showPanel(Widget& panel) {
  const Ref<Widget> content = content_.get();
  if (!content) return;
  // Only the last child is taken out, and only if it carries the mark; other children of the
  // content widget stay. It is removed and not destroyed, so it can be shown again. The new panel
  // is added at the end, where the next call looks for it.
  if (!content->children().empty())
    if (const Ref<Widget> shown = content->children().back(); shown->field(kIsTab).isTrue())
      content->removeChild(shown.get());
  content->addChild(&panel);
  panel.fill();
}

void TabBar::selectTab(Widget* tab) {
  const std::size_t at = positionOf(tab);
  if (at == kNone || tab == current_.get()) return;
  // Keeps the button alive while handlers run, so that it can still be asked whether it was
  // destroyed.
  const Ref<Widget> chosen(tab);
  showPanel(*tabs_[at].panel);
  if (Widget* before = current_.get()) before->setChecked(false);
  // If this choice is number 4 and a handler chooses another tab, the counter goes to 5; the outer
  // call then sees the difference and leaves the newer choice alone.
  const int selection = ++selections_;
  tabChanged(*this, *chosen);
  if (selection != selections_ || chosen->isDestroyed()) return;  // a handler has chosen another, or removed it
  current_ = Weak<Widget>(tab);
  chosen->setChecked(true);
  chosen->setOn(false);
  if (Widget* parent = chosen->parent()) parent->focusChild(tab, FocusReason::Mouse);
}

void TabBar::selectNeighbour(int step) {
  const std::size_t at = positionOf(current_.get()), count = tabs_.size();
  // The count is added so that a step back from 0 stays in range: with three tabs, (0 + 3 - 1) % 3
  // is 2. Without a current tab nothing is chosen.
  if (at != kNone) selectTab(tabs_[(at + count + static_cast<std::size_t>(step)) % count].button.get());
}

}  // namespace qn
