/*
 * Turns a layout file into live widgets under one stage widget and remembers which node of the
 * file made which widget. load() reads the file, brings in styles it lacks and builds either the
 * main widget or a board of samples; both ways fill origins_, which nodeForWidget() uses to get
 * from a widget back to its node. The document may be read again while the widgets stay as they
 * were built, so an origin keeps the tag and id that its node had then.
 */
#include "modules/dev_qnui/stage.h"

#include "engine/modules/module_loader.h"
#include "engine/system/files.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/dev_qnui/layout_files.h"
#include "modules/dev_qnui/style_checks.h"

namespace qn::dev_qnui {

namespace {

// Depth counts from 0, so thirteen levels are listed: a widget at depth 12 still gets its line,
// its children do not.
constexpr int kDeepestListed = 12;
constexpr Point kBesideEditor{420, 60};

std::string nameOf(const Widget& widget, std::string_view beforeId) {
  const std::string style = widget.styleName().empty() ? "UIWidget" : widget.styleName();
  return widget.id().empty() || widget.id() == style ? style : fmt::format("{}{}{}", style, beforeId, widget.id());
}

void listTree(const Widget& parent, int depth, std::vector<Stage::TreeItem>& items) {
  for (const Ref<Widget>& child : parent.children()) {
    // The size is read before the entry is added, so an item's number is its own index in the
    // list. A parent comes before its children.
    items.push_back({child, std::string(2 * depth, ' ') + nameOf(*child, " #") + (child->isShown() ? "" : "  (hidden)"),
                     items.size()});
    if (depth < kDeepestListed) listTree(*child, depth + 1, items);
  }
}

void placeAt(Widget& widget, Point point) {
  widget.anchor(AnchorEdge::Top, "parent", AnchorEdge::Top);
  widget.anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
  widget.setMargin({.top = point.y, .left = point.x});
}

/// Whether the node, or one inside it, is made of the style or derives from it.
bool usesStyle(const MarkupNode& node, const std::string& name) {
  return node.tag == name || styleNamesOf(node).base == name ||
         std::ranges::any_of(node.children, [&](const MarkupNode& c) { return !c.isProperty && usesStyle(c, name); });
}

/// A module imports its styles only when its window first opens, and a layout may use those of its neighbours.
void importMissingStyles(const Qnml& document, std::vector<StyleFile> neighbours) {
  Nodes users = document.styleDefs();
  if (document.root()) users.push_back(document.root());
  const auto isMissed = [&](const MarkupNode* definition) {
    const std::string name = styleNamesOf(*definition).name;
    return !name.empty() && std::ranges::any_of(users, [&](const MarkupNode* u) { return usesStyle(*u, name); }) &&
           LayoutLoader::the().styleClass(name).empty();
  };
  const auto isNeeded = [&](const StyleFile& file) { return std::ranges::any_of(file.document.styleDefs(), isMissed); };
  const auto found = std::ranges::find_if(neighbours, isNeeded);
  if (found == neighbours.end()) return;
  // The file leaves the list before the recursion, so each call has one neighbour less and two
  // files that use each other's styles cannot recurse forever. It is moved out first because
  // erase() invalidates the iterator.
  const StyleFile file = std::move(*found);
  neighbours.erase(found);
  // The styles that this file itself builds on come first. Afterwards the document is checked
  // again, since it may need more than one neighbour.
  importMissingStyles(file.document, neighbours);
  LayoutLoader::the().importStyle(file.path);
  importMissingStyles(document, std::move(neighbours));
}

}  // namespace

// True means only that the text could be read; load() checks whether it holds a widget or a style.
// After a failure there is no document, but a Mapping handed out earlier keeps its own alive.
bool Stage::readDocument(const std::string& path) {
  const auto text = Files::the().read(path);
  document_ = text ? std::make_shared<const Qnml>(Qnml::parse(*text)) : nullptr;
  return text || status_.fail("Could not read the file: " + path);
}

bool Stage::load(const std::string& path) {
  close();
  const Ref<Widget> stage = Widget::createNeeded("QnuiLayer", &root());
  stage->setId("qnuiStage");
  widget_ = stage;
  path_ = path;
  // Taken before the text is read: a write in between then has a later time than the one noted,
  // and hasChangedOutside() can still report it.
  fileTime_ = Files::the().modificationTime(path);
  if (!readDocument(path)) return false;

  code_ = codeOf(path);
  const CodeOwnerScope code(code_.get());
  if (path.starts_with("/modules/") || path.starts_with("/mods/")) {
    // Cuts at the third slash: in "/modules/game_minimap/minimap.qnui" it is at index 21, which
    // leaves "/modules/game_minimap".
    auto neighbours = readStyleFiles(path.substr(0, path.find('/', path.find('/', 1) + 1)));
    std::erase_if(neighbours, [&](const StyleFile& file) { return file.path == path; });
    importMissingStyles(*document_, std::move(neighbours));
  }
  if (!document_->root()) {
    if (document_->styleDefs().empty())
      return status_.fail(fmt::format("Failed to parse {} - open the terminal (Ctrl+T) to see the error.", path));
    // Samples are created by style name, so the loader has to know the definitions before the
    // showcase is built.
    LayoutLoader::the().importStyle(path);
  }

  const auto preview = LayoutLoader::the().preview(document_->serialize(), *stage, path);
  if (!preview.failure.empty()) return status_.fail("Error while loading: " + preview.failure);
  std::string loaded;
  if (preview.widget) {
    // Has to come before the window is moved below, or that move could be saved as the player's.
    keepFromSaving(*stage);
    // A window that its code places would lie in the corner, under the editor.
    if (preview.widget->position() == Point()) preview.widget->setPosition(kBesideEditor);
    noteOrigins();
    loaded = fmt::format("Loaded: {} ({} widgets)", path, tree().size());
  } else {
    loaded = buildStyleShowcase();
  }
  if (!preview.skipped.empty())
    return status_.fail(
        fmt::format("{} line(s) of {} are wrong:\n{}", preview.skipped.size(), path, join(preview.skipped, "\n")));
  status_.say(loaded);
  return true;
}

void Stage::close() {
  if (const Ref<Widget> stage = widget_.get()) stage->destroy();
  if (const Ref<Object> standIn = std::exchange(standIn_, nullptr)) standIn->destroy();
  // The keys are plain addresses, which a widget of the next load may get again.
  origins_.clear();
  isShowcase_ = false;
}

// "/modules/shop/a.qnui" splits into four parts and has the module's name in the third,
// "/shop/a.qnui" has it in the second. The path must start with a slash.
Object* Stage::codeOf(const std::string& path) {
  const auto parts = split(path, '/');  // the first is empty
  const bool isFull = parts.size() > 3 && (parts[1] == "modules" || parts[1] == "mods");
  if (Module* module = ModuleLoader::the().find(parts[isFull ? 2 : 1])) return module;
  // code_ is only a weak reference, so standIn_ has to own the object until close().
  standIn_ = make<Object>();
  standIn_->setField("folder", isFull ? fmt::format("/{}/{}", parts[1], parts[2]) : path.substr(0, path.rfind('/')));
  return standIn_.get();
}

/// Each widget knows its line. Its position would not do: styles bring children of their own, and bad lines none.
void Stage::noteOrigins() {
  // The key has the form of Widget::source(), path and line. The path in ref grows and shrinks
  // with the recursion: the root has an empty one, the second child of its first child {0, 1}.
  std::unordered_map<std::string, Origin> bySource;
  NodeRef ref;
  const auto noteNode = [&](auto& noteNode, const MarkupNode& node) -> void {
    bySource.emplace(fmt::format("{}:{}", path_, node.line), Origin{{}, ref, node.tag, idOf(node)});
    ref.path.push_back(0);
    for (const MarkupNode* child : widgetChildren(node)) {
      noteNode(noteNode, *child);
      ++ref.path.back();
    }
    ref.path.pop_back();
  };
  noteNode(noteNode, *document_->root());

  const auto noteWidget = [&](auto& noteWidget, Widget& widget) -> void {
    // extract() takes the entry out, so a line goes to the first widget that names it, and a
    // parent is asked before its children.
    if (auto found = bySource.extract(widget.source())) {
      found.mapped().widget = &widget;
      origins_.emplace(&widget, std::move(found.mapped()));
    }
    for (const Ref<Widget>& child : widget.children()) noteWidget(noteWidget, *child);
  };
  noteWidget(noteWidget, needed(widget()));
}

/// Gives the status.
std::string Stage::buildStyleShowcase() {
  constexpr int kPadding = 6, kLeastRow = 18, kSampleLeft = 200, kWheelStep = 60;
  isShowcase_ = true;
  const Ref<Widget> board = Widget::createNeeded("QnuiShowcase", widget());
  placeAt(*board, kBesideEditor);
  const Nodes definitions = document_->styleDefs();
  int top = kPadding, shown = 0, failed = 0;
  // Definitions without a name are skipped but still counted, because the origin needs the index
  // within styleDefs().
  for (std::size_t i = 0; i < definitions.size(); ++i) {
    const std::string name = styleNamesOf(*definitions[i]).name;
    if (name.empty()) continue;
    const Ref<Widget> label = Widget::createNeeded("QnuiShowcaseLabel", board.get());
    label->setText(name);
    placeAt(*label, {kPadding, top});
    if (Widget* sample = makeSample(name, *board, {120, 16})) {
      placeAt(*sample, {kSampleLeft, top});
      origins_.emplace(sample, Origin{sample, {.style = i}, definitions[i]->tag, idOf(*definitions[i])});
      // After a sample 16 high the next row starts 20 lower, after one 10 high the least 18.
      top += std::max(kLeastRow, sample->height() + 4);
      ++shown;
    } else {
      label->setText(name + "   (cannot be instantiated standalone)");
      label->setWidth(board->width() - 2 * kPadding);
      label->change(&ComputedStyle::color, Color::parse("#ff8080"));
      top += kLeastRow;
      ++failed;
    }
  }
  board->setHeight(top + kPadding);
  // Most libraries are higher than the screen.
  connect(nullptr, board->mouseWheeled, [](Widget& self, Point, MouseWheel direction) {
    const int wished = self.margin().top + (direction == MouseWheel::Up ? kWheelStep : -kWheelStep);
    // On a screen 600 high, a board of 1000 scrolls between -400 and 60. For a board of 200 the
    // lower limit is 400, above the upper one; the outer min then gives 60 and the board stays in
    // place. std::clamp does not allow limits in that order.
    self.setMargin(&Borders::top, std::min(std::max(wished, root().height() - self.height()), kBesideEditor.y));
    return true;
  });
  return fmt::format("Style library: {} sample(s){}. Click a sample to edit its definition.", shown,
                     failed ? fmt::format(", {} not instantiable standalone", failed) : "");
}

bool Stage::hasChangedOutside() {
  const std::int64_t time = path_.empty() ? 0 : Files::the().modificationTime(path_);
  if (time <= fileTime_) return false;
  fileTime_ = time;
  return true;
}

void Stage::noteOwnWrite(const Widget* changed) {
  // With the new time noted, hasChangedOutside() does not take the editor's own write for a
  // foreign one.
  fileTime_ = Files::the().modificationTime(path_);
  if (!readDocument(path_)) return;
  // The origin takes over the new id, or nodeForWidget() would find that file and preview
  // disagree. For a null widget there is no origin and nothing to update.
  if (const Origin* origin = originOf(changed))
    if (const MarkupNode* node = resolveRef(*document_, origin->ref)) origins_[origin->widget.get()].id = idOf(*node);
}

/// A part of a sample stands for the sample.
const Stage::Origin* Stage::originOf(const Widget* widget) const {
  // Outside the showcase the loop ends after the widget itself: a child that a style brought must
  // not pass for its parent's node.
  for (; widget; widget = isShowcase_ ? widget->parent() : nullptr)
    if (const auto found = origins_.find(widget); found != origins_.end() && found->second.widget)
      return &found->second;
  return nullptr;
}

Mapping Stage::nodeForWidget(const Widget& widget) const {
  const auto none = [](std::string why) { return Mapping{.error = std::move(why)}; };
  if (!widget_) return none("preview is closed");
  if (!document_) return none("file was not read");
  const Origin* origin = originOf(&widget);
  if (isShowcase_ && !origin) return none("click one of the style samples");
  if (!isShowcase_ && !document_->root()) return none("file has no main widget");
  if (&widget == widget_.get() || !widget.isInside(widget_.get())) return none("widget is outside the preview");
  // The path has at least one entry here, because the check before has turned away the stage
  // itself and widgets outside it.
  if (!origin && indexPath(widget)[0] != 0) return none("the preview has more than one root widget");
  const MarkupNode* node = origin ? resolveRef(*document_, origin->ref) : nullptr;
  if (!node) return none("this widget is not in the file (does it come from a style?)");
  // The ref consists of positions, so after an edit of the file it may lead to a different node.
  // Comparing tag and id catches this where they differ.
  if (node->tag != origin->tag || idOf(*node) != origin->id)
    return none(node == document_->root() ? "file root and preview root disagree"
                                          : fmt::format("file and preview disagree at \"{}\"", node->tag));
  return {document_, node, origin->ref, {}};
}

// The third child of the first widget on the stage gets {0, 2}, the stage itself an empty path.
IndexPath Stage::indexPath(const Widget& widget) const {
  IndexPath path;
  for (const Widget* w = &widget; w != widget_.get() && w->parent(); w = w->parent())
    path.insert(path.begin(), w->parent()->childPosition(w));
  return path;
}

// Reverses indexPath(). A position past the last child, as after a reload with fewer widgets,
// makes the result null.
Widget* Stage::widgetFromIndexPath(const IndexPath& path) const {
  Widget* found = widget();
  for (std::size_t position : path)
    if (found) found = position < found->children().size() ? found->children()[position].get() : nullptr;
  return found;
}

std::string Stage::describePath(const Widget& widget) const {
  std::vector<std::string> names;
  for (const Widget* w = &widget; w && w != widget_.get(); w = w->parent())
    names.insert(names.begin(), nameOf(*w, "#"));
  return join(names, " > ");
}

std::vector<Stage::TreeItem> Stage::tree() const {
  std::vector<TreeItem> items;
  if (widget_) listTree(*widget(), 0, items);
  return items;
}

}  // namespace qn::dev_qnui
