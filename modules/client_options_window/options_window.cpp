/*
 * Keeps the registry of options pages and runs the window that shows them. Pages lie in pages_
 * under their keys, a category's key being its name and a slash. The window is loaded at its first
 * use, and a panel is made when a page that names it is first chosen. choose() is where a
 * selection takes effect: it records the key, refreshes the tree, swaps the visible panel and
 * calls the page's hook. Pages that name the same panel share one widget.
 */
#include "modules/client_options_window/options_window.h"

#include "engine/base/log.h"
#include "engine/base/ownership.h"
#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_options_window/category_tree.h"
#include "modules/client_options_window/key_editor.h"
#include "modules/client_options_window/option_controls.h"
#include "modules/client_options_window/shortcuts.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

using namespace client_options_window;

namespace {

constexpr Size kSize{720, 530};

}  // namespace

MODULE(client_options_window, OptionsWindow, 125)

OptionsWindow::OptionsWindow() = default;
OptionsWindow::~OptionsWindow() = default;

void OptionsWindow::onInit() {
  LayoutLoader::the().importStyle("styles/option_styles");
  addOwnPages();
  connect(this, pages_.changed, [this] { showTree(); });
  connect(this, root().geometryChanged, [this] { fitIntoScreen(); });
  if (auto* menu = loaded<TopMenu>()) {
    topButton_ = &menu->addToggleButton(this, {.id = "optionsButton",
                                               .description = tr("Options"),
                                               .icon = "/images/topbuttons/button_options",
                                               .action = [this] { toggle(); },
                                               .front = true});
    addAudioButton(this, *menu);
  }
  addKeyActions(this);
  followPresetChoices(this);
}

void OptionsWindow::onGameStart() {
  addToolbarButton();
  rememberPreset(phase());
  // Left open since before the game, it gets its keys back, and the pages what only a game has.
  addEvent(phase(), [this] {
    if (isOpen()) show();
  });
  if (auto* toolbar = loaded<Toolbar>())
    connect(phase(), toolbar->configurationRequested, [this] { openOptionsCategory("Interface", "Control Buttons"); });
}

void OptionsWindow::addToolbarButton() {
  auto* toolbar = loaded<Toolbar>();
  // A button that is still there is kept, so a further game start adds no second one.
  if (!toolbar || toolbarButton_) return;
  const CodeOwnerScope own(this);
  toolbarButton_ = &toolbar->addSpecialToggleButton(this, {.id = "optionsMainButton",
                                                           .description = tr("Options"),
                                                           .icon = "/images/options/button_options",
                                                           .action = [this] { toggle(); },
                                                           .front = true});
  // The window may be open already when the button is made, so its state is set at once.
  lightButtons();
}

void OptionsWindow::lightButtons() {
  for (Widget* button : {topButton_.get(), toolbarButton_.get()})
    if (button) button->setOn(isOpen());
}

// The window

Widget& OptionsWindow::window() {
  if (window_) return needed(window_.get());
  const CodeOwnerScope own(this);
  // Not the controller's view, which would end with the game in which it was first opened.
  const Ref<WindowWidget> window = loadLayout<WindowWidget>("options");
  endWith(this, *window);
  window_ = window.get();
  connect(this, window->escapePressed, [this] { hide(); });
  connect(this, window->find("closeButton").clicked, [this] { hide(); });
  connect(this, window->visibilityChanged, [this] { lightButtons(); });
  tree_ = make<CategoryTree>(window->find("optionsTabBar"));
  endWith(window.get(), *tree_);
  connect(this, tree_->chosen, [this](const std::string& key) { choose(key); });
  // A newly loaded window has no chosen page, so show() takes the first one unless a key is set
  // after this.
  chosen_.clear();
  fitIntoScreen();
  return *window;
}

void OptionsWindow::fitIntoScreen() {
  // On a screen 600 wide and 800 high the window becomes 600 by 530.
  if (window_) window_->setSize({std::min(kSize.width, root().width()), std::min(kSize.height, root().height())});
}

Widget& OptionsWindow::contentArea() { return window().find("optionsTabContent"); }

void OptionsWindow::show() {
  Widget& shown = window();
  showOnTop(shown);
  const std::vector<OptionsPage> pages = pages_.entries();
  // If the chosen page has been removed while its panel is still shown, only the tree is
  // refreshed. The first page is taken only when no panel is shown at all.
  if (pages_.find(chosen_))
    choose(chosen_);  // what it shows may be out of date
  else if (!shownPanel_ && !pages.empty())
    choose(pages.front().key());
  else
    showTree();
}

void OptionsWindow::hide() {
  // Settings are saved only when an open window closes, so repeated calls write nothing.
  if (!isOpen()) return;
  window_->hide();
  settings().save();
}

bool OptionsWindow::openOptionsCategory(const std::string& category, const std::string& title) {
  // Called for its effect: loading the window clears chosen_, so it must happen before the key is
  // set below.
  window();
  const std::vector<OptionsPage> pages = pages_.entries();
  const auto find = [&](const std::string& wanted) {
    // Accepts the English name as well as the translated one.
    const auto is = [](const std::string& english, const std::string& text) {
      return text == english || text == tr(english);
    };
    return std::ranges::find_if(
        pages, [&](const OptionsPage& page) { return is(page.category, category) && is(page.title, wanted); });
  };
  // An unknown title falls back to the category's own page, whose title is empty. With an unknown
  // category the window still opens on the former choice, and the result is false.
  const auto page = find(title) != pages.end() ? find(title) : find("");
  if (page != pages.end()) chosen_ = page->key();
  show();
  return page != pages.end();
}

void OptionsWindow::showTree() {
  const CodeOwnerScope own(this);
  // A closed window's tree is left as it is, since show() refreshes it at the next opening.
  if (isOpen()) tree_->show(pages_.entries(), chosen_);
}

void OptionsWindow::choose(const std::string& key) {
  // A copy, so the page stays usable even if a hook called below changes pages_.
  const std::optional<OptionsPage> page = pages_.find(key);
  if (page) chosen_ = key;
  showTree();
  if (!page) return;
  Widget* widget = panel(page->panel);
  // Two pages that share a panel switch without hiding it.
  if (shownPanel_ && shownPanel_.get() != widget) shownPanel_->hide();
  shownPanel_ = widget;
  if (widget) {
    widget->show();
    pageOpened(page->panel, *widget);
  } else {
    error("Error: panelToShow is nil or does not exist in panels");
  }
  // Comes last, so that the hook finds an existing panel already made and visible.
  if (page->opened) page->opened();
}

// Pages

void OptionsWindow::addPage(Object* owner, OptionsPage page) {
  // A page with a title is ignored unless its category was added before: "Control Buttons" in
  // "Interface" needs the key "Interface/".
  if (!page.title.empty() && !pages_.find(page.category + "/")) return;
  // The panel is made later, at its first use. The wrapper therefore restores the code owner of
  // this moment, and lets the widget end with the page's owner.
  if (page.make)
    page.make = [make = std::move(page.make), owner = Weak<Object>(owner),
                 code = Weak<Object>(CodeOwnerScope::code())](Widget& parent) {
      const CodeOwnerScope own(code.get());
      Ref<Widget> widget = make(parent);
      if (widget) endWith(owner.get(), *widget);
      return widget;
    };
  // Taken before the move, since the order in which arguments are evaluated is not fixed and the
  // key could be read from an emptied page.
  const std::string key = page.key();
  pages_.add(owner, key, 0, std::move(page));
}

void OptionsWindow::removePage(const std::string& category, const std::string& title) {
  for (const OptionsPage& page : pages_.entries()) {
    // An empty title matches the whole category, with its own page and all below it.
    if (page.category != category || (!title.empty() && page.title != title)) continue;
    pages_.remove(page.key());
    const std::vector<OptionsPage> others = pages_.entries();
    // The panel is forgotten only when no remaining page names it.
    if (std::ranges::find(others, page.panel, &OptionsPage::panel) == others.end()) panels_.erase(page.panel);
  }
}

Widget* OptionsWindow::panel(const std::string& name) {
  // An entry can outlast its widget, as it holds only a weak reference. The panel is then made
  // anew.
  if (const auto known = panels_.find(name); known != panels_.end() && known->second) return known->second.get();
  for (const OptionsPage& page : pages_.entries()) {
    if (page.panel != name || !page.make) continue;
    const Ref<Widget> made = page.make(contentArea());
    if (made) enterPanel(name, *made);
    return made.get();
  }
  return nullptr;
}

void OptionsWindow::enterPanel(const std::string& name, Widget& widget) {
  Weak<Widget>& entry = panels_[name];
  // Entering the same widget twice would connect its controls to their options a second time.
  if (entry.get() == &widget) return;
  entry = &widget;
  const CodeOwnerScope own(this);
  // Hidden until choose() shows it, so that a new panel does not appear beside the current one.
  widget.hide();
  bindOptionControls(widget);
}

}  // namespace qn
