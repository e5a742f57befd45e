#include "engine/base/translation_marker.h"
#include "engine/system/files.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/dev_qnui/gallery.h"
#include "modules/dev_qnui/inspector.h"
#include "modules/dev_qnui/self_check.h"

namespace qn::dev_qnui {

/// The tools of those who write layouts: editor, style gallery and inspector. Nothing is read or built until one of
/// them is used.
class LayoutTools : public Controller {
  OBJECT(LayoutTools)
 protected:
  void onInit() override {
    if (auto* menu = loaded<TopMenu>())
      button_ = &menu->addToggleButton(
          this, {"qnuiEditorButton", tr("QNUI Editor"), "/images/topbuttons/buttons", [this] { toggle(); }});
    keybind().add(this, {N_("Debug"), N_("Toggle QNUI Editor"), "Ctrl+Alt+U"}, [this] { toggle(); });
    inspector_.setToggleAction(keybind().add(this, {N_("Debug"), N_("Toggle QNUI Inspector"), "Ctrl+Alt+I"},
                                             [this] { return toggleInspectMode(); }));
  }

  void onTerminate() override {
    inspector_.setOn(false);
    gallery_.close();
    editor_.end();
    if (hasOutlines_) Interface::the().setDebugOutlines(false);
  }

 private:
  void importStyles() {
    if (std::exchange(hasStyles_, true)) return;
    const CodeOwnerScope own(this);
    LayoutLoader::the().importStyle("dev_qnui_styles");
  }
  Editor& editor() { return importStyles(), editor_; }
  Inspector& inspector() { return importStyles(), inspector_; }

  void toggle() {
    const bool isOpening = !editor().window().isShown();
    editor_.setVisible(isOpening);
    if (button_) button_->setOn(isOpening);
  }

  bool toggleInspectMode() {
    inspector().setOn(!inspector_.isOn());
    return true;
  }

  bool selfTest() {
    importStyles();
    const std::vector<std::string> failed = runSelfCheck(status_);
    if (failed.empty()) {
      info("[dev_qnui] selfTest: OK (all checks passed)");
      status_.say("selfTest: OK");
      return true;
    }
    info("[dev_qnui] selfTest FAILED:");
    for (const std::string& message : failed) info("  - {}", message);
    return status_.fail(fmt::format("selfTest failed on {} check(s) - see the terminal", failed.size()));
  }

  template <auto Operation, class... A>
  static auto ofEditor(LayoutTools& tools, A... arguments) {
    return (tools.editor().*Operation)(arguments...);
  }
  template <auto Operation, class... A>
  static auto ofInspector(LayoutTools& tools, A... arguments) {
    return (tools.inspector().*Operation)(arguments...);
  }
  static Class withEditor(Class&& c);
  static Class withInspector(Class&& c);

  StatusLine status_;
  Editor editor_{*this, status_};
  Inspector inspector_{editor_, status_};
  Gallery gallery_{status_};
  Weak<Widget> button_;
  bool hasStyles_ = false, hasOutlines_ = false;
};

Class LayoutTools::withEditor(Class&& c) {
  using Text = std::string;
  return std::move(c)
      .operation("loadTarget", &ofEditor<&Editor::loadTarget>)
      .operation("reloadTarget", &ofEditor<&Editor::reloadTarget>)
      .operation("saveFile", &ofEditor<&Editor::saveFile>)
      .operation("applyAll", &ofEditor<&Editor::applyAll>)
      .operation("addPropertyFromInput", &ofEditor<&Editor::addPropertyFromInput>)
      .operation("removeProperty", &ofEditor<&Editor::removeProperty, Text>)
      .operation("applyState", &ofEditor<&Editor::applyState, Text, bool>)
      .operation("setAutoReload", &ofEditor<&Editor::setAutoReload, bool>)
      .operation("selectWidget", &ofEditor<&Editor::selectWidget, Widget*>)
      .operation("closeStage", &ofEditor<&Editor::closeStage>)
      .operation("setPickMode", &ofEditor<&Editor::setPickMode, bool>)
      .operation("setGuides", &ofEditor<&Editor::setGuides, bool>)
      .operation("setDebugBoxes",
                 [](LayoutTools& t, bool on) { Interface::the().setDebugOutlines(t.hasOutlines_ = on); })
      .operation("editAnchors", &ofEditor<&Editor::editAnchors>)
      .operation("browseFiles", &ofEditor<&Editor::browseFiles>)
      .operation("addElement", &ofEditor<&Editor::addElement>)
      .operation("removeElement", &ofEditor<&Editor::removeElement>)
      .operation("confirmRemoveElement", &ofEditor<&Editor::confirmRemoveElement>)
      .operation("newScreen", &ofEditor<&Editor::newScreen>)
      .operation("filterPicker", [](LayoutTools& t) { t.editor_.picker().filter(); })
      .operation("acceptPicker", [](LayoutTools& t) { t.editor_.picker().accept(); })
      .operation("closePicker", [](LayoutTools& t) { t.editor_.picker().close(); })
      .operation("previewPickerItem", [](LayoutTools& t, std::optional<Text> style, std::optional<Text> origin) {
        t.editor_.picker().preview(style.value_or(""), origin.value_or(""));
      });
}

Class LayoutTools::withInspector(Class&& c) {
  using Text = std::string;
  return std::move(c)
      .operation("toggleInspectMode", &LayoutTools::toggleInspectMode)
      .operation("setInspectMode", [](LayoutTools& t, Value on) { t.inspector().setOn(on == Value(true)); })
      .operation("inspectWidgetAt",
                 [](LayoutTools& t, std::optional<Point> point) {
                   return t.inspector_.inspectWidgetAt(point.value_or(InputRouter::the().pointer()));
                 })
      .operation("positionInspectorPanel",
                 [](LayoutTools& t, Point point, std::optional<Rect> avoided) {
                   return t.inspector_.positionPanel(point, avoided.value_or(Rect()));
                 })
      .operation("globalInspectorData", &ofInspector<&Inspector::facts, Widget*>)
      .operation("buildGlobalInspectorSummary",
                 [](LayoutTools& t, Widget* widget) { return summaryText(t.inspector_.facts(widget)); })
      .operation("buildGlobalInspectorDetails", &ofInspector<&Inspector::details, Widget*>)
      .operation("copyInspectorSummary", &ofInspector<&Inspector::copySummary, Widget*>)
      .operation("copyInspectorDetails", &ofInspector<&Inspector::copyDetails, Widget*>)
      .operation("discoverScriptReferences",
                 [](LayoutTools& t, Widget* widget) {
                   const auto facts = t.inspector_.facts(widget);
                   return facts ? discoverScriptReferences(*facts) : References();
                 })
      .operation("getScriptReferences", &ofInspector<&Inspector::references, Widget*>)
      .operation("scanScriptReferenceFile",
                 [](LayoutTools&, Text file, Text id, Text style) {
                   return scanSource(file, Files::the().read(file).value_or(""), id, style);
                 })
      .operation("scriptReferenceQnuiSources",
                 [](LayoutTools&, std::optional<Text> style, std::optional<Text> id, std::optional<Text> folder) {
                   return scriptReferenceQnuiSources(style.value_or(""), id.value_or(""), folder.value_or(""));
                 })
      .operation("scriptReferencesSection", &ofInspector<&Inspector::referencesSection, Widget*>)
      .operation("openScriptReferences", &ofInspector<&Inspector::openReferences>)
      .operation("closeScriptReferences", &ofInspector<&Inspector::closeReferences>)
      .operation("copyScriptReferences", &ofInspector<&Inspector::copyReferences>)
      .operation("isScriptReferencesPoint", &ofInspector<&Inspector::isReferencesPoint, Point>);
}

Class& LayoutTools::type() {
  static Class c = withEditor(withInspector(Class::of<LayoutTools>("LayoutTools", Controller::type())))
                       .operation("toggle", &LayoutTools::toggle)
                       .operation("selfTest", &LayoutTools::selfTest)
                       .operation("openGallery", [](LayoutTools& t) { t.importStyles(), t.gallery_.open(); })
                       .operation("closeGallery", [](LayoutTools& t) { t.gallery_.close(); });
  return c;
}

MODULE(dev_qnui, LayoutTools, 900)

}  // namespace qn::dev_qnui
