#include "modules/dev_qnui/editor.h"

#include "engine/base/scoped_flag.h"
#include "engine/graphics/keys.h"
#include "engine/system/files.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/dev_qnui/layout_files.h"

namespace qn::dev_qnui {

namespace {

constexpr int kWatchMillis = 300;

struct LiveState {
  std::string_view name, box;
  bool (*get)(const Widget&);
  void (*set)(Widget&, bool);
};
constexpr LiveState kStates[] = {
    {"on", "stateOn", [](const Widget& w) { return w.isOn(); }, [](Widget& w, bool on) { w.setOn(on); }},
    {"checked", "stateChecked", [](const Widget& w) { return w.isChecked(); },
     [](Widget& w, bool on) { w.setChecked(on); }},
    {"disabled", "stateDisabled", [](const Widget& w) { return !w.isEnabled(); },
     [](Widget& w, bool on) { w.setEnabled(!on); }},
    {"hidden", "stateHidden", [](const Widget& w) { return !w.isShown(); },
     [](Widget& w, bool on) { w.setVisible(!on); }},
};

void onEnter(Widget& field, std::function<void()> action) {
  connect(&field, field.keyPressed, [action = std::move(action)](Widget&, int key, int, int) {
    if (key != KeyEnter && key != KeyReturn) return false;
    action();
    return true;
  });
}

}  // namespace

Editor::Editor(Controller& module, StatusLine& status)
    : module_(module), status_(status), stage_(status), panel_(status, [this] { applyAll(); }), picker_(status) {}

Widget& Editor::window() {
  if (window_) return *window_.get();
  const CodeOwnerScope own(&module_);
  const Ref<Widget> window = loadLayout("dev_qnui");
  window_ = window;
  status_.showIn(window->find("statusLabel"));
  window->find("pathEdit").setText(settings().value("dev_qnui_lastPath").text());
  onEnter(window->find("pathEdit"), [this] { loadTarget(); });
  onEnter(window->find("newPropEdit"), [this] { addPropertyFromInput(); });
  connect(window.get(), window->find<ListView>("treeList").selectionChanged, [this](ListView& tree, const Value&) {
    if (const auto* item = tree.selected<Stage::TreeItem>()) selectWidget(item->widget.get());
  });
  return *window;
}

void Editor::setVisible(bool on) {
  for (Widget* part : {stage_.widget(), capture_.get(), marks_.layer(), picker_.window(), &window()})
    if (part) part->setVisible(on);
  if (!on) return;
  restackLayers();
  window().focus();
}

void Editor::end() {
  if (watch_) watch_->cancel();
  picker_.close();
  stage_.close();
  for (const Ref<Widget> made : {capture_.get(), marks_.layer(), window_.get()})
    if (made) made->destroy();
}

// Loading

void Editor::settleChanges(std::function<void()> goOn) {
  if (allUnsaved().empty()) return goOn();
  const auto save = [this, goOn] {
    saveFile();
    if (allUnsaved().empty()) goOn();
  };
  module_.ask("Save?", fmt::format("There are changes in {} that are not saved.", stage_.path()),
              {{"Yes", save}, {"No", goOn}, {"Cancel"}});
}

void Editor::loadTarget() {
  const std::string path = normalizePath(window().find("pathEdit").text());
  if (path.empty()) return status_.say("Enter the path of the .qnui file.", true);
  settleChanges([this, path] {
    if (loadInto(path)) settings().set("dev_qnui_lastPath", path);
  });
}

void Editor::reloadTarget() {
  if (stage_.path().empty()) return status_.say("Load a file first.", true);
  settleChanges([this] { loadAgain(); });
}

bool Editor::loadInto(const std::string& path, IndexPath keptPath) {
  if (!Files::the().exists(path)) return status_.fail("File not found: " + path);
  if (path != stage_.path()) {
    // What was about to be done was meant for the other file.
    picker_.close();
    toRemove_ = {};
  }
  clearStage();
  const bool isLoaded = stage_.load(path);
  rebuildTree();
  selectedPath_ = std::move(keptPath);
  if (!selectedPath_.empty()) selectWidget(stage_.widgetFromIndexPath(selectedPath_));
  restackLayers();
  return isLoaded;
}

void Editor::setAutoReload(bool on) {
  if (watch_) watch_->cancel();
  status_.say(on ? fmt::format("Auto-reload on ({}ms).", kWatchMillis) : "Auto-reload off.");
  if (!on) return;
  const auto tick = [this] {
    if (window().isShown() && stage_.hasChangedOutside()) loadAgain();
  };
  watch_ = cycleEvent(&module_, tick, kWatchMillis);
  tick();
}

void Editor::closeStage() {
  settleChanges([this] { clearStage(); });
}

void Editor::clearStage() {
  unsaved_.clear();
  selected_ = {};
  current_ = {};
  drag_.reset();
  stage_.close();
  marks_.showHover(nullptr);
  rebuildTree();
  showSelection();
}

void Editor::rebuildTree() {
  const ScopedFlag own(isSettingControls_);
  auto& tree = window().find<ListView>("treeList");
  tree.select({});
  tree.setItems(stage_.tree(), &Stage::TreeItem::number, [](Widget& row, const Stage::TreeItem& item) {
    row.setText(item.text);
    row.setTooltip(trim(item.text));
  });
}

// The selection

void Editor::selectWidget(Widget* widget) {
  if (!widget || widget->isDestroyed() || isSettingControls_) return;
  const ScopedFlag own(isSettingControls_);
  unsaved_ = allUnsaved();
  selected_ = widget;
  selectedPath_ = stage_.indexPath(*widget);
  current_ = stage_.nodeForWidget(*widget);
  showSelection();
  restoreEdits();
  for (const LiveState& state : kStates) window().find(state.box).setChecked(state.get(*widget));
  const auto items = stage_.tree();
  const auto item = std::ranges::find(items, widget, [](const Stage::TreeItem& item) { return item.widget.get(); });
  window().find<ListView>("treeList").select(item == items.end() ? ListView::Index() : item->number);
}

void Editor::showInfo() {
  std::string info = "No widget selected.";
  if (const Widget* widget = selected_.get()) {
    const Rect rect = widget->rect();
    const std::string place = current_.node ? fmt::format("line {} of the file{}", current_.node->line,
                                                          current_.ref.style ? " (style definition)" : "")
                                            : "not mapped: " + current_.error;
    info = fmt::format("{}\nrect: x={} y={}  w={} h={}\n{}", stage_.describePath(*widget), rect.x, rect.y, rect.width,
                       rect.height, place);
  }
  setTextAndTooltip(window().find("infoLabel"), info);
}

void Editor::showSelection() {
  showInfo();
  panel_.rebuild(window().find("propList"), current_.node);
  refreshSelectionVisuals();
  drawGuides();
}

void Editor::applyState(const std::string& state, bool value) {
  const auto found = std::ranges::find(kStates, state, &LiveState::name);
  if (isSettingControls_ || !selected_ || found == std::end(kStates)) return;
  found->set(*selected_.get(), value);
  refreshSelectionVisuals();
}

// Properties

bool Editor::applyAll() {
  const Ref<Widget> widget = selected_.get();
  if (!widget) return status_.fail("Select a widget first.");
  const Properties values = panel_.applicable();
  if (values.empty()) return status_.fail("No applicable property.");
  for (const auto& [key, value] : values) {
    try {
      const CodeOwnerScope code(stage_.code());
      widget->applyAttributes({{key, parseMarkup(key + ": " + value).children.at(0).value}});
    } catch (const std::exception& failure) {
      const std::string hint =
          fmt::format(" - the values of \"{}\" are script expressions: quote a text, as in 'my text'", key);
      return status_.fail(
          fmt::format("Preview failed at \"{}\": {}{}", key, failure.what(), key.starts_with('!') ? hint : ""));
    }
  }
  refreshSelectionVisuals();
  showInfo();
  status_.say("Preview applied. Use \"Save to file\" to persist it.");
  return true;
}

void Editor::addPropertyFromInput() {
  if (!selected_) return status_.say("Select a widget first.", true);
  Widget& field = window().find("newPropEdit");
  const std::string_view text = trim(field.text());
  const std::size_t colon = text.find(':');
  if (colon == text.npos || colon == 0) return status_.say("Use the format \"property: value\".", true);
  const std::string key(trim(text.substr(0, colon))), value(trim(text.substr(colon + 1)));
  if (!panel_.setPendingProperty(key, value, true)) return;
  field.setText({});
  applyAll();
}

void Editor::removeProperty(const std::string& key) {
  if (!current_.node) return status_.say("Nothing selected.", true);
  panel_.removeProperty(key);
}

std::vector<Editor::Unsaved> Editor::allUnsaved() const {
  std::vector<Unsaved> all = unsaved_;
  if (std::vector<PropertyPanel::Edit> edits = panel_.edits(); current_.node && !edits.empty())
    all.push_back({selected_, current_, std::move(edits)});
  return all;
}

void Editor::restoreEdits() {
  const auto found =
      std::ranges::find_if(unsaved_, [this](const Unsaved& each) { return each.place.ref == current_.ref; });
  if (!current_.node || found == unsaved_.end()) return;
  for (const auto& [key, value] : found->edits)
    value ? void(panel_.setPendingProperty(key, *value)) : panel_.removeProperty(key);
  unsaved_.erase(found);
}

Refusal Editor::edit(Qnml& document, const Unsaved& unsaved) {
  for (const auto& [key, value] : unsaved.edits) {
    const MarkupNode* node = resolveRef(document, unsaved.place.ref);
    if (!node) return "Lost track of the widget in the file.";
    if (const Refusal refusal = value ? document.setProperty(*node, key, *value) : document.removeProperty(*node, key))
      return fmt::format("Failed at \"{}\": {}.", key, *refusal);
    document = document.reparse();
  }
  return {};
}

void Editor::saveFile() {
  const std::vector<Unsaved> all = allUnsaved();
  if (stage_.path().empty()) return status_.say("No file loaded.", true);
  if (all.empty() && !selected_) return status_.say("Select a widget before saving.", true);
  if (all.empty() && !current_.node) return status_.say("Cannot save: " + current_.error, true);
  if (!stage_.readDocument(stage_.path())) return status_.say("Could not re-read the file before saving.", true);
  if (all.empty()) return status_.say("Nothing changed.");
  Qnml edited = *stage_.document();
  if (!std::ranges::all_of(all,
                           [&](const Unsaved& each) { return stillLeadsTo(edited, each.place.ref, each.place.node); }))
    return status_.say(
        "The file changed since it was loaded and the selection no longer matches. Nothing was written - reload and "
        "pick the widget again.",
        true);
  std::size_t count = 0;
  for (const Unsaved& each : all) {
    if (const Refusal refusal = edit(edited, each)) return status_.say(*refusal + " Nothing was written.", true);
    count += each.edits.size();
  }

  const WriteResult written = persistText(stage_.path(), edited.serialize(), stage_.document()->serialize());
  if (written.failure) {
    stage_.readDocument(stage_.path());
    return status_.say(*written.failure, true);
  }
  for (const Unsaved& each : all) stage_.noteOwnWrite(each.widget.get());
  unsaved_.clear();
  if (selected_) current_ = stage_.nodeForWidget(*selected_.get());
  showSelection();
  status_.say(fmt::format("{} change(s) saved to {}", count, written.writePath));
}

}  // namespace qn::dev_qnui
