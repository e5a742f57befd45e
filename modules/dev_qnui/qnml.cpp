/*
 * Reads a layout into its lines plus a tree of nodes, and edits it by changing the lines. Nodes
 * carry the numbers of their first and last line, counted from one, which the edits use as
 * positions in lines_: number n is index n - 1, and inserting at begin() + n puts text right below
 * line n. An edit returns a reason when it refuses and nothing when it is done. The free functions
 * walk the tree and find a node again in a later reading of the file.
 */
#include "modules/dev_qnui/qnml.h"

#include "modules/dev_qnui/names.h"

namespace qn::dev_qnui {

namespace {

constexpr int kStep = 2;  // blanks for each level

bool isWidget(const MarkupNode& node) { return !node.isProperty && !contains(node.tag, "<"); }

Nodes childrenWhere(const MarkupNode& node, bool (*isWanted)(const MarkupNode&)) {
  Nodes found;
  for (const MarkupNode& child : node.children)
    if (isWanted(child)) found.push_back(&child);
  return found;
}

std::string propertyLine(int indent, const std::string& key, const std::string& value) {
  return std::string(indent, ' ') + key + ": " + value;
}

}  // namespace

Qnml Qnml::parse(std::string_view text) {
  Qnml document;
  document.top_ = parseMarkup(text);
  // One such line end is enough for all lines to be written that way. The carriage return is cut
  // from each line below, or it would be written twice.
  if (contains(text, "\r\n")) document.eol_ = "\r\n";
  document.trailingNewline_ = text.ends_with('\n');
  // The last newline lives on as a flag, so "A\n" is one line and not "A" followed by an empty
  // one.
  if (document.trailingNewline_) text.remove_suffix(1);
  for (std::string_view line : split(text, '\n'))
    document.lines_.emplace_back(line.substr(0, line.size() - line.ends_with('\r')));
  document.keepAsWritten(document.top_);
  return document;
}

void Qnml::keepAsWritten(MarkupNode& parent) const {
  for (MarkupNode& node : parent.children) {
    const std::string_view line = lines_[node.line - 1];
    // Only the first colon splits the line, so further colons stay in the value.
    if (node.isProperty && !node.isBlock) node.value = trim(line.substr(line.find(':') + 1));
    keepAsWritten(node);
  }
}

std::string Qnml::serialize() const { return join(lines_, eol_) + (trailingNewline_ ? eol_ : ""); }

const MarkupNode* Qnml::root() const {
  const auto found = std::ranges::find_if(top_.children, isWidget);
  return found == top_.children.end() ? nullptr : &*found;
}

Nodes Qnml::styleDefs() const {
  return childrenWhere(top_, [](const MarkupNode& node) { return contains(node.tag, "<"); });
}

Refusal Qnml::setProperty(const MarkupNode& node, const std::string& key, const std::string& value) {
  if (const MarkupNode* property = node.property(key)) {
    if (property->isBlock || !property->children.empty()) return "composite property (block); edit it in the file";
    lines_[property->line - 1] = propertyLine(property->indent, key, value);
    return {};
  }
  // A new line goes below the last line of the last property, so that it cannot split a block;
  // without properties it goes right below the tag.
  const Nodes others = properties(node);
  lines_.insert(lines_.begin() + (others.empty() ? node.line : others.back()->lastLine),
                propertyLine(node.indent + kStep, key, value));
  return {};
}

Refusal Qnml::removeProperty(const MarkupNode& node, const std::string& key) {
  const MarkupNode* property = node.property(key);
  if (!property) return "property not present in the file";
  eraseLines(property->line, property->lastLine);
  return {};
}

Refusal Qnml::addChildWidget(const MarkupNode* parent, const std::string& styleName, const std::string& id,
                             const Properties& properties) {
  if (!parent) return "no parent widget";
  const int level = parent->indent + kStep;
  std::vector<std::string> added;
  // Properties count as children too, so the blank line is left out only below a bare tag.
  if (!parent->children.empty()) added.emplace_back();
  added.push_back(std::string(level, ' ') + styleName);
  if (!id.empty()) added.push_back(propertyLine(level + kStep, "id", id));
  for (const auto& [key, value] : properties) added.push_back(propertyLine(level + kStep, key, value));
  lines_.insert(lines_.begin() + parent->lastLine, added.begin(), added.end());
  return {};
}

Refusal Qnml::removeNode(const MarkupNode* node) {
  if (!node) return "no node given";
  const bool isBelowBlank = node->line > 1 && trim(lines_[node->line - 2]).empty();
  eraseLines(node->line - isBelowBlank, node->lastLine);
  return {};
}

std::string Qnml::skeleton(const std::string& styleName, const std::string& id, const std::string& title) {
  return fmt::format("{}\n  id: {}\n  !text: '{}'\n  size: 300 200\n", styleName, id, title);
}

Nodes widgetChildren(const MarkupNode& node) { return childrenWhere(node, isWidget); }

Nodes properties(const MarkupNode& node) {
  return childrenWhere(node, [](const MarkupNode& child) { return child.isProperty; });
}

std::string idOf(const MarkupNode& node) {
  const MarkupNode* id = node.property("id");
  return id ? id->value : "";
}

StyleNames styleNamesOf(const MarkupNode& definition) {
  const std::string_view tag = definition.tag, name = leadingName(tag), rest = afterBlanks(tag.substr(name.size()));
  if (name.empty() || !rest.starts_with('<')) return {};
  return {std::string(name), std::string(leadingName(afterBlanks(rest.substr(1))))};
}

// A style position wins over the path. The path {1, 0} means the first child of the main widget's
// second child, and an empty one the main widget itself. An index past the end gives null, and the
// rest of the path is then passed over.
const MarkupNode* resolveRef(const Qnml& document, const NodeRef& ref) {
  const auto at = [](const Nodes& nodes, std::size_t index) { return index < nodes.size() ? nodes[index] : nullptr; };
  if (ref.style) return at(document.styleDefs(), *ref.style);
  const MarkupNode* node = document.root();
  for (std::size_t index : ref.path)
    if (node) node = at(widgetChildren(*node), index);
  return node;
}

bool sameNodeIdentity(const MarkupNode* a, const MarkupNode* b) {
  return a && b && a->tag == b->tag && idOf(*a) == idOf(*b);
}

bool stillLeadsTo(const Qnml& document, const NodeRef& ref, const MarkupNode* known) {
  const MarkupNode* node = resolveRef(document, ref);
  if (!sameNodeIdentity(node, known)) return false;
  const auto isSame = [](const MarkupNode* a, const MarkupNode* b) { return a->tag == b->tag && a->value == b->value; };
  // An empty path stands for the main widget or a style, where tag and id suffice. Elsewhere,
  // without an id, one changed or moved property is enough to lose the node.
  return ref.path.empty() || !idOf(*node).empty() || std::ranges::equal(properties(*node), properties(*known), isSame);
}

}  // namespace qn::dev_qnui
