/*
 * Decides whether a style can be shown by itself, and makes the sample if so. The checks read
 * definitions from a StyleIndex and ask the layout loader for the class behind a style;
 * styleProblem() starts with classProblem() and goes on to nested definitions and pictures.
 * makeSample() runs classProblem() without an index, so there only the list of unsafe classes can
 * refuse, and other trouble shows as an exception while the widget is created.
 */
#include "modules/dev_qnui/style_checks.h"

#include "engine/system/files.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/mini_window.h"
#include "modules/dev_qnui/names.h"

namespace qn::dev_qnui {

namespace {

constexpr const char* kMenuReason = "a menu only exists while displayed; standalone it loops the layout";
constexpr std::pair<std::string_view, const char*> kUnsafeClasses[] = {
    {"UIStatsBar", "needs its grade children; only works inside a real screen"},
    {"UIPopupScrollMenu", kMenuReason},
    {"UIPopupMenu", kMenuReason},
};

/// The style's definition, then those of its bases, each once.
Nodes lineage(const StyleIndex& index, const std::string& name) {
  Nodes nodes;
  // The count ends the walk when bases form a ring: with A based on B and B on A, the result is A
  // and B.
  for (auto next = index.find(name); next != index.end() && !std::ranges::count(nodes, next->second);
       next = index.find(styleNamesOf(*next->second).base))
    nodes.push_back(next->second);
  return nodes;
}

}  // namespace

bool textureMissing(const std::string& path) {
  if (!path.starts_with('/') || Files::the().exists(path)) return false;
  const std::string_view ending = trailingName(path);
  // A path with an extension was already looked for as it stands. One without, such as
  // "/images/a", may also be present as "/images/a.png".
  const bool hasExtension = !ending.empty() && path[path.size() - ending.size() - 1] == '.';
  return hasExtension || !Files::the().exists(path + ".png");
}

std::vector<std::string> imageSources(const MarkupNode& node) {
  std::vector<std::string> sources;
  for (const MarkupNode& child : node.children) {
    if (child.isProperty && child.tag == "image-source")
      sources.push_back(child.value);
    else
      std::ranges::move(imageSources(child), std::back_inserter(sources));
  }
  return sources;
}

std::optional<std::string> missingTexture(const StyleIndex& index, const std::string& name) {
  for (const MarkupNode* definition : lineage(index, name)) {
    const auto sources = imageSources(*definition);
    if (const auto missing = std::ranges::find_if(sources, textureMissing); missing != sources.end()) return *missing;
    // Pictures named here take the place of those in the bases, so a missing one further down the
    // line does not matter.
    if (!sources.empty()) break;
  }
  return {};
}

const MarkupNode* nestedStyleDef(const MarkupNode& node) {
  for (const MarkupNode& child : node.children) {
    if (!child.isProperty && contains(child.tag, "<")) return &child;
    if (const MarkupNode* deeper = nestedStyleDef(child)) return deeper;
  }
  return nullptr;
}

Refusal classProblem(const StyleIndex& index, const std::string& name) {
  const std::string className = LayoutLoader::the().styleClass(name);
  for (const auto& [unsafe, reason] : kUnsafeClasses)
    if (className == unsafe) return reason;
  // The loader knows no class of a style whose bases lead nowhere: the last of them names it.
  const Nodes bases = lineage(index, name);
  if (!className.empty() || bases.empty()) return {};
  const std::string last = styleNamesOf(*bases.back()).base;
  // With A based on B and B on C, last is C. If the index has C, the walk ended in a ring, and if
  // the loader has a class for it, the chain leads somewhere; neither is refused here.
  if (index.contains(last) || !LayoutLoader::the().styleClass(last).empty()) return {};
  return fmt::format("class {} is not registered", last);
}

Refusal styleProblem(const StyleIndex& index, const std::string& name) {
  if (Refusal problem = classProblem(index, name)) return problem;
  const auto found = index.find(name);
  if (found == index.end()) return {};
  if (const MarkupNode* nested = nestedStyleDef(*found->second))
    return fmt::format("declares a nested style ({}), which QNML does not accept", nested->tag);
  if (const auto path = missingTexture(index, name))
    return fmt::format("image-source {} is not in the data folder", *path);
  return {};
}

Widget* makeSample(const std::string& styleName, Widget& parent, Size fallback) {
  if (classProblem({}, styleName)) return nullptr;
  const std::size_t before = parent.children().size();
  try {
    const Ref<Widget> sample = Widget::createNeeded(styleName, &parent);
    // Its anchors may name siblings that it has only in its real place.
    for (int edge = 1; edge <= static_cast<int>(AnchorEdge::HorizontalCenter); ++edge)
      sample->removeAnchor(static_cast<AnchorEdge>(edge));
    sample->setMargin({});
    // Checked after the anchors are gone, since a size that came from them does not count. A width
    // or height of 1 or less is taken as none.
    if (sample->width() <= 1) sample->setWidth(fallback.width);
    if (sample->height() <= 1) sample->setHeight(fallback.height);
    keepFromSaving(*sample);
    return sample.get();
  } catch (const std::exception&) {
    while (parent.children().size() > before) Ref<Widget>(parent.children().back())->destroy();
    return nullptr;
  }
}

void keepFromSaving(Widget& shown) {
  if (auto* window = dynamic_cast<MiniWindow*>(&shown)) window->setSaved(false);
  for (const Ref<Widget>& child : shown.children()) keepFromSaving(*child);
}

}  // namespace qn::dev_qnui
