#include "engine/system/files.h"
#include "engine/system/settings.h"
#include "modules/dev_qnui/choices.h"
#include "modules/dev_qnui/editor.h"
#include "modules/dev_qnui/layout_files.h"

namespace qn::dev_qnui {

void Editor::browseFiles() {
  std::vector<PickerEntry> entries;
  for (const std::string& path : collectQnuiFiles()) entries.push_back({path, path});
  if (entries.empty()) return status_.say("Found no .qnui files.", true);
  picker_.open("Open .qnui", "Double-click, or select and press \"Use\"", std::move(entries),
               [this](const std::string& path) {
                 window().find("pathEdit").setText(path);
                 loadTarget();
               });
}

void Editor::newScreen() {
  const std::string path = normalizePath(window().find("pathEdit").text()), id = screenIdFromPath(path);
  if (path.empty()) return status_.say("Type the path of the new file in the field above.", true);
  if (Files::the().exists(path))
    return status_.say(fmt::format("Already exists: {}. Pick another name so nothing is overwritten.", path), true);
  settleChanges([this, path, id] {
    const WriteResult written = persistText(path, Qnml::skeleton("MainWindow", id, id), std::nullopt);
    if (written.failure) return status_.say(*written.failure, true);
    settings().set("dev_qnui_lastPath", path);
    if (loadInto(path))
      status_.say(fmt::format("Screen created at {}. Use \"+ Element\" to populate it.", written.writePath));
  });
}

void Editor::editAnchors() {
  if (!selected_ || !current_.node) return status_.say("Select a widget first.", true);
  const MarkupNode* parent = nullptr;
  if (NodeRef above = current_.ref; !above.path.empty()) {
    above.path.pop_back();
    parent = resolveRef(*current_.document, above);
  }
  picker_.open("Anchor", "Type an edge to filter, e.g. \"top\". Siblings with an id are listed as targets.",
               anchorEntries(*current_.node, parent), [this](const std::string& line) {
                 if (!selected_) return status_.say("Select a widget first.", true);
                 const std::size_t colon = line.find(':');
                 panel_.setPendingProperty(line.substr(0, colon), line.substr(colon + 2), true);
                 const bool isApplied = applyAll();
                 drawGuides();
                 if (isApplied)
                   status_.say(fmt::format("Anchor set: {}. Still a preview - use \"Save to file\" to persist.", line));
               });
}

std::optional<std::string> Editor::write(const Qnml& edited) {
  const WriteResult written = persistText(stage_.path(), edited.serialize(), stage_.document()->serialize());
  if (!written.failure) return written.writePath;
  stage_.readDocument(stage_.path());
  status_.fail(*written.failure);
  return std::nullopt;
}

// Adding

void Editor::addElement() {
  if (stage_.path().empty()) return status_.say("Load a file first.", true);
  settleChanges([this] {
    if (selected_ && !current_.node)
      return status_.say("The selected widget is not mapped in the file: " + current_.error, true);
    const Mapping parent = selected_ ? current_ : Mapping();
    const IndexPath keptPath = parent.node && !parent.ref.style ? selectedPath_ : IndexPath();
    picker_.open(
        "Add element", "Goes in as a child of: " + (parent.node ? parent.node->tag + " (selected)" : "screen root"),
        collectStyles(stage_.path(), stage_.document()),
        [this, parent, keptPath](const std::string& styleName) { insertElement(styleName, parent, keptPath); }, true);
  });
}

void Editor::insertElement(const std::string& styleName, const Mapping& parent, const IndexPath& keptPath) {
  if (!stage_.readDocument(stage_.path())) return status_.say("Could not re-read the file.", true);
  Qnml edited = *stage_.document();
  const MarkupNode* node = resolveRef(edited, parent.ref);
  if (parent.node && !stillLeadsTo(edited, parent.ref, parent.node))
    return status_.say(
        "The selected widget is no longer at the same place in the file. Nothing was written - reload and pick it "
        "again.",
        true);
  if (!node) return status_.say("Could not find the parent widget in the file.", true);

  const Properties place = defaultPlace(*node);
  const std::string id = suggestId(edited, styleName);
  if (const Refusal refusal = edited.addChildWidget(node, styleName, id, place))
    return status_.say("Could not insert: " + *refusal, true);
  if (write(edited) && loadInto(std::string(stage_.path()), keptPath))
    status_.say(fmt::format(
        "{} #{} added to {}{}", styleName, id, node->tag,
        place.empty() ? " (the parent has a layout, so it places the child)" : " anchored to " + place[0].second));
}

// Removing

void Editor::removeElement() {
  settleChanges([this] {
    if (!selected_ || !current_.node) return status_.say("Select a widget first.", true);
    if (current_.ref.style)
      return status_.say("Removing a style definition is not supported here; edit the file.", true);
    toRemove_ = current_;
    const MarkupNode& node = *current_.node;
    std::string question =
        fmt::format("Remove {}{} from the file?", node.tag, node.property("id") ? " #" + idOf(node) : "");
    if (const std::size_t count = widgetChildren(node).size())
      question += fmt::format("\n{} child widget(s) are removed with it.", count);
    module_.ask("Remove element", question,
                {{"Yes", [this] { deleteNode(std::exchange(toRemove_, {})); }}, {"No", [this] { toRemove_ = {}; }}});
  });
}

void Editor::confirmRemoveElement() { deleteNode(toRemove_.node ? std::exchange(toRemove_, {}) : current_); }

void Editor::deleteNode(Mapping named) {
  if (stage_.path().empty()) return status_.say("Load a file first.", true);
  if (!named.node || named.ref.style) return status_.say("Select a widget of the tree first.", true);
  if (!stage_.readDocument(stage_.path())) return status_.say("Could not re-read the file.", true);
  Qnml edited = *stage_.document();
  const MarkupNode* node = resolveRef(edited, named.ref);
  if (!stillLeadsTo(edited, named.ref, named.node))
    return status_.say("Could not find the widget in the file. Nothing was removed.", true);
  if (node == edited.root()) return status_.say("Cannot remove the main widget: the file would have no screen.", true);
  if (const Refusal refusal = edited.removeNode(node)) return status_.say("Could not remove: " + *refusal, true);
  if (const auto writePath = write(edited); writePath && loadInto(std::string(stage_.path())))
    status_.say(fmt::format("Widget removed. The previous file is at {}.bak", *writePath));
}

}  // namespace qn::dev_qnui
