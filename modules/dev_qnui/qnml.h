#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/system/markup.h"

namespace qn::dev_qnui {

/// Why something was not done; none when it was.
using Refusal = std::optional<std::string>;
using Nodes = std::vector<const MarkupNode*>;
using Properties = std::vector<std::pair<std::string, std::string>>;

/// A layout file as its lines, with the tree of nodes over them. Edits change whole lines and leave all others as they
/// are; the nodes do not follow, so after an edit the next one needs `reparse`.
class Qnml {
 public:
  static Qnml parse(std::string_view text);
  std::string serialize() const;
  Qnml reparse() const { return parse(serialize()); }

  /// The main widget; none in a file that only defines styles.
  const MarkupNode* root() const;
  Nodes styleDefs() const;

  Refusal setProperty(const MarkupNode& node, const std::string& key, const std::string& value);
  Refusal removeProperty(const MarkupNode& node, const std::string& key);
  Refusal addChildWidget(const MarkupNode* parent, const std::string& styleName, const std::string& id,
                         const Properties& properties);
  Refusal removeNode(const MarkupNode* node);

  /// The text of a new screen. The title holds no quotes.
  static std::string skeleton(const std::string& styleName, const std::string& id, const std::string& title);

 private:
  /// A value in \"quotes" may stand for line breaks, which must not get into the lines.
  void keepAsWritten(MarkupNode& parent) const;
  void eraseLines(int first, int last) { lines_.erase(lines_.begin() + first - 1, lines_.begin() + last); }

  std::vector<std::string> lines_;
  std::string eol_ = "\n";
  bool trailingNewline_ = false;
  MarkupNode top_;
};

Nodes widgetChildren(const MarkupNode& node);
Nodes properties(const MarkupNode& node);
/// Empty without one.
std::string idOf(const MarkupNode& node);

/// The two names of "Name < Base"; both are empty for another line.
struct StyleNames {
  std::string name, base;
};
StyleNames styleNamesOf(const MarkupNode& definition);

/// How to find a node again when its file has been read anew.
struct NodeRef {
  std::vector<std::size_t> path;     // from the main widget down, through widgetChildren
  std::optional<std::size_t> style;  // or a position among the styleDefs

  friend bool operator==(const NodeRef&, const NodeRef&) = default;
};
const MarkupNode* resolveRef(const Qnml& document, const NodeRef& ref);
/// Both exist, with the same tag and id.
bool sameNodeIdentity(const MarkupNode* a, const MarkupNode* b);
/// Whether the reference still leads to the node that was known from an earlier reading. Children without an id are
/// told apart by their properties, since a sibling of the same style may have taken the place.
bool stillLeadsTo(const Qnml& document, const NodeRef& ref, const MarkupNode* known);

}  // namespace qn::dev_qnui
