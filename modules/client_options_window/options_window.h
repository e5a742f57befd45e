#pragma once

#include <functional>
#include <map>
#include <string>

#include "modules/modulelib/controller.h"
#include "modules/modulelib/registry.h"

namespace qn {

namespace client_options_window {
class CategoryTree;
class KeyEditor;
}  // namespace client_options_window

/// A page of the options window and its entry in the tree. Titles are English; the tree translates them.
struct OptionsPage {
  std::string category;
  std::string title;  // below the category; empty for the category's own page
  std::string panel;  // the name of its widget among the window's panels
  /// Makes the widget when it is first needed; none for one that is there already.
  std::function<Ref<Widget>(Widget& parent)> make;
  std::function<void()> opened;  // whenever the player chooses it
  std::string icon;              // of a category

  std::string key() const { return category + "/" + title; }
};

/// Where the player changes options and keys: a tree of categories, and beside it one page at a time. Nothing of it is
/// made before it is needed. It also puts the buttons for the options and the sound into the top bar and the toolbar.
///
///     if (auto* window = loaded<OptionsWindow>())
///       window->addPage(this, {"Misc.", "Screenshot", "screenshot", [](Widget& in) { return loadLayout("page", &in);
///       }});
///
/// On every page, a control whose id is the name of an option shows and sets that option. The styles for pages are in
/// styles/option_styles.qnui. Scripts find the operations under `modules.client_options`.
class OptionsWindow : public Controller {
  OBJECT(OptionsWindow)
 public:
  OptionsWindow();
  ~OptionsWindow() override;

  void show();
  void hide();
  void toggle() { isOpen() ? hide() : show(); }
  bool isOpen() const { return window_ && window_->isShown(); }
  /// Shows the window on the page of that title, else on the category's own. False when there is no such category.
  bool openOptionsCategory(const std::string& category, const std::string& title = {});

  /// It ends with its owner, and takes the place of a page of the same titles. `make` runs as the owner's code.
  /// Nothing happens for a title below a category that does not exist.
  void addPage(Object* owner, OptionsPage page);
  /// Without a title, the whole category. A page that is shown stays so until another is chosen.
  void removePage(const std::string& category, const std::string& title = {});

  /// The parent of all pages.
  Widget& contentArea();
  /// A page's widget by its name, such as "interfaceHUD", made now if need be; none for an unknown name.
  Widget* panel(const std::string& name);
  /// For a module that fills a part of another's page: the name and the widget, before the player sees it.
  Signal<"onPageOpen", const std::string&, Widget&> pageOpened;

 protected:
  void onInit() override;
  void onGameStart() override;

 private:
  Widget& window();
  void fitIntoScreen();
  void showTree();
  void choose(const std::string& key);
  void enterPanel(const std::string& name, Widget& widget);
  void lightButtons();
  void addOwnPages();
  void addToolbarButton();
  client_options_window::KeyEditor& keyEditor();

  // For scripts, which name a panel or give its widget.
  std::string panelName(const Value& panel) const;
  void addScriptPage(OptionsPage page, const Value& panel);
  Record allPanels();

  Registry<OptionsPage> pages_;
  std::map<std::string, Weak<Widget>> panels_;
  Weak<Widget> window_, shownPanel_, topButton_, toolbarButton_;
  std::string chosen_;  // a page's key
  Ref<client_options_window::CategoryTree> tree_;
  Ref<client_options_window::KeyEditor> keyEditor_;
};

}  // namespace qn
