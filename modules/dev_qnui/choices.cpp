/*
 * Works out what an editor of layouts can offer for a widget: anchor lines, style names, an unused
 * id and a starting place. The functions read the markup tree and change nothing in it; they
 * return labels with the text to insert, or properties. Style names come from the toolkit's own
 * list, the style files and the open document, in that order.
 */
#include "modules/dev_qnui/choices.h"

#include <set>

#include "modules/dev_qnui/layout_files.h"

namespace qn::dev_qnui {

namespace {

// An edge is only ever paired with edges of its own row, so top can go to a bottom but not to a
// left.
constexpr const char* kAxes[][3] = {{"top", "bottom", "verticalCenter"}, {"left", "right", "horizontalCenter"}};
constexpr const char* kBuiltInStyles[] = {"UIWidget",     "UILabel",     "UIButton", "UITextEdit",    "UICheckBox",
                                          "UIScrollArea", "UIScrollBar", "UIWindow", "UIProgressBar", "UIItem"};

// Nodes without an id add an empty text, which does no harm because suggestId() only looks for
// names that end in a number.
void gatherIds(const MarkupNode& node, std::set<std::string>& ids) {
  ids.insert(idOf(node));
  for (const MarkupNode* child : widgetChildren(node)) gatherIds(*child, ids);
}

}  // namespace

// Without a parent there are no siblings to name, and only the three fixed targets remain. Each
// target adds 18 entries, 3 edges by 3 edges on two axes, so those three give 54, and 56 with the
// two shortcuts in front.
std::vector<PickerEntry> anchorEntries(const MarkupNode& node, const MarkupNode* parent) {
  std::vector<std::string> targets{"parent", "prev", "next"};
  for (const MarkupNode* sibling : parent ? widgetChildren(*parent) : Nodes())
    if (sibling != &node && !idOf(*sibling).empty()) targets.push_back(idOf(*sibling));
  std::vector<PickerEntry> entries{
      {"anchors.fill   <-   parent          (fills the parent area)", "anchors.fill: parent"},
      {"anchors.centerIn   <-   parent      (centers in the parent)", "anchors.centerIn: parent"}};
  for (const auto& axis : kAxes)
    for (const char* edge : axis)
      for (const std::string& target : targets)
        for (const char* targetEdge : axis)
          entries.push_back({fmt::format("anchors.{}   <-   {}.{}", edge, target, targetEdge),
                             fmt::format("anchors.{}: {}.{}", edge, target, targetEdge)});
  return entries;
}

std::vector<PickerEntry> collectStyles(const std::string& openPath, const Qnml* open) {
  std::vector<PickerEntry> entries;
  // The first to define a name keeps it: a style file cannot list a built-in style again, and the
  // open document adds only names that no style file has.
  std::set<std::string> seen(std::begin(kBuiltInStyles), std::end(kBuiltInStyles));
  for (const std::string& name : seen) entries.push_back({name + "   (base)", name, "Defined by the toolkit itself"});
  const auto add = [&](const std::string& path, const Qnml& document) {
    for (const MarkupNode* definition : document.styleDefs())
      if (const std::string name = styleNamesOf(*definition).name; !name.empty() && seen.insert(name).second)
        entries.push_back(
            {fmt::format("{}   ({})", name, path), name, fmt::format("{}  line {}", path, definition->line)});
  };
  for (const StyleFile& file : readStyleFiles()) add(file.path, file.document);
  if (open) add(openPath, *open);
  // Sorting comes last, so the order above decides which definition is shown but not where it
  // stands.
  std::ranges::sort(entries, {}, &PickerEntry::label);
  return entries;
}

std::string suggestId(const Qnml& document, std::string_view styleName) {
  std::set<std::string> used;
  if (document.root()) gatherIds(*document.root(), used);
  // "UIButton" gives "button", and the loop below then tries button1, button2 and so on until one
  // is free in the whole document.
  const std::string base = toLower(styleName.substr(styleName.starts_with("UI") ? 2 : 0));
  int number = 1;
  while (used.contains(base + std::to_string(number))) ++number;
  return base + std::to_string(number);
}

Properties defaultPlace(const MarkupNode& parent) {
  // A parent with a layout arranges its children itself, so no anchors are given.
  if (parent.property("layout")) return {};
  // The first child has no previous sibling to hang from and goes to the top left corner; later
  // ones go 4 below the one before.
  if (widgetChildren(parent).empty()) return {{"anchors.top", "parent.top"}, {"anchors.left", "parent.left"}};
  return {{"anchors.top", "prev.bottom"}, {"anchors.left", "parent.left"}, {"margin-top", "4"}};
}

}  // namespace qn::dev_qnui
