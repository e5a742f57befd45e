// The options window as scripts know it.

#include "engine/base/log.h"
#include "modules/client_options/options.h"
#include "modules/client_options_window/key_editor.h"
#include "modules/client_options_window/options_window.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using namespace client_options_window;

namespace {

using Text = std::optional<std::string>;

void hintAtPages(OptionsWindow&) {
  info("[client_options] Load a page under getPanel() and register it with addButton(category, title, page).");
}

}  // namespace

Class& OptionsWindow::type() {
  using W = OptionsWindow;
  static Class c =
      Class::of<W>("OptionsWindow", Controller::type())
          .operation("show", &W::show)
          .operation("hide", &W::hide)
          .operation("toggle", &W::toggle)
          .operation("getPanel", [](W& w) { return &w.contentArea(); })
          .operation("getPanels", &W::allPanels)
          .operation("getPanelName", &W::panelName)
          .operation("openOptionsCategory",
                     [](W& w, Text category, Text title) {
                       return w.openOptionsCategory(category.value_or(""), title.value_or(""));
                     })
          .operation("addButton",
                     [](W& w, std::string category, std::string title, Value panel, std::function<void()> opened) {
                       w.addScriptPage({.category = category, .title = title, .opened = opened}, panel);
                     })
          .operation("removeButton",
                     [](W& w, std::string category, std::string title) {
                       if (!title.empty()) w.removePage(category, title);
                     })
          .operation("createCategory",
                     [](W& w, std::string category, Text icon, Value panel, Value below) {
                       w.addScriptPage({.category = category, .icon = icon.value_or("")}, panel);
                       if (below.isNone()) return;
                       for (const Record& entry : fromValue<std::vector<Record>>(below))
                         w.addScriptPage({.category = category,
                                          .title = entry.get("title").asText(),
                                          .opened = fromValue<std::function<void()>>(entry.get("callback"))},
                                         entry.get("panel"));
                     })
          .operation("removeCategory",
                     [](W& w, std::string category, Text title) { w.removePage(category, title.value_or("")); })
          .operation("configureCharacterCategories", &W::showTree)
          .operation("setupOptionsMainButton", &W::addToolbarButton)
          .operation("addTab", &hintAtPages)
          .operation("removeTab", &hintAtPages)
          .operation("updateKeybinds", [](W& w) { w.keyEditor().updateKeybinds(); })
          .operation("listKeybindsComboBox", [](W&, Value name) { setOption("listKeybindsPanel", name, true); })
          .operation("addNewPreset", [](W& w) { w.keyEditor().askAboutPreset(PresetTask::Add); })
          .operation("copyPreset", [](W& w) { w.keyEditor().askAboutPreset(PresetTask::Copy); })
          .operation("renamePreset", [](W& w) { w.keyEditor().askAboutPreset(PresetTask::Rename); })
          .operation("removePreset", [](W& w) { w.keyEditor().askAboutPreset(PresetTask::Remove); })
          .operation("okPresetWindow", [](W& w) { w.keyEditor().answerDialog("ok"); })
          .operation("cancelPresetWindow", [](W& w) { w.keyEditor().answerDialog("cancel"); })
          .operation("editKeybindPrimary",
                     [](W& w, Widget& button) { w.keyEditor().editKey(button, Keybind::Place::Primary); })
          .operation("editKeybindSecondary",
                     [](W& w, Widget& button) { w.keyEditor().editKey(button, Keybind::Place::Secondary); })
          .operation("resetActions", [](W&) { keybind().resetKeys(keybind().presets().current()); })
          .operation("getChatMode", [](W& w) { return static_cast<int>(w.keyEditor().chatMode()); })
          .operation("debug",
                     [](W&) {
                       info("The current configuration is: {}, and the mode is: {}", keybind().presets().current(),
                            keybind().chatMode() == ChatMode::On ? "Chat mode ON" : "Chat mode OFF");
                     })
          .signal(&W::pageOpened);
  return c;
}

std::string OptionsWindow::panelName(const Value& panel) const {
  if (panel.isText() || panel.isNone()) return panel.text();
  const Ref<Widget> widget = fromValue<Ref<Widget>>(panel);
  for (const auto& [name, known] : panels_)
    if (known.get() == widget.get()) return name;
  return fmt::format("panel_{:x}", reinterpret_cast<std::uintptr_t>(widget.get()));
}

void OptionsWindow::addScriptPage(OptionsPage page, const Value& panel) {
  if (!page.title.empty() && !pages_.find(page.category + "/")) return;
  page.panel = panelName(panel);
  if (!panel.isText() && !panel.isNone()) enterPanel(page.panel, *fromValue<Ref<Widget>>(panel));
  addPage(CodeOwnerScope::code() ? CodeOwnerScope::code() : this, std::move(page));
}

Record OptionsWindow::allPanels() {
  Record all;
  for (const OptionsPage& page : pages_.entries())
    if (Widget* widget = panel(page.panel)) all.set(page.panel, toValue(widget));
  if (auto* screen = loaded<GameInterface>()) all.set("gameMapPanel", toValue<Widget*>(&screen->mapPanel()));
  return all;
}

}  // namespace qn
