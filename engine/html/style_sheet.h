#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/html/html_node.h"
#include "engine/toolkit/style.h"

namespace qn {

/// What selectors can match in an element.
struct ElementFacts {
  std::string tag, id;
  std::vector<std::string> classes;
  HtmlNode::Attributes attributes;
};
/// An element, its parent, and so on outwards.
using ElementBranch = std::span<const ElementFacts* const>;

/// Which elements are meant: ".card > button.buy:hover". What follows the colons are states of the element itself.
class Selector {
 public:
  /// Those of a list, separated by commas. Throws for one that makes no sense.
  static std::vector<Selector> parseList(std::string_view text);

  bool matches(ElementBranch branch) const;
  /// The states in which the element is meant; none: always.
  const Style::Condition& condition() const { return condition_; }
  /// The specificity: of two rules for one element, the higher one wins.
  int weight() const { return weight_; }
  /// What an element has in any case that it means: "#id", ".class" or its tag; empty: nothing.
  std::string key() const;
  /// It consists only of tag names.
  bool isGeneral() const { return weight_ < 100; }

 private:
  struct Compound {
    std::string tag, id;
    std::vector<std::string> classes;
    std::vector<std::pair<std::string, std::string>> attributes;  // without a value: any
    bool isTop = false;                                           // nothing is around it
    bool isChild = false;                                         // the child combinator ">", not just a descendant
    bool fits(const ElementFacts& element) const;
  };
  static Selector parse(std::string_view text);
  void readPart(std::string_view& rest, Compound& compound);
  void addState(std::string_view pseudoClass, bool isNegated);
  bool matches(std::size_t compound, ElementBranch branch) const;

  std::vector<Compound> compounds_;  // the element's own first, then outwards
  Style::Condition condition_;
  int weight_ = 0;
};

/// One line of a rule: "color: red".
struct Declaration {
  std::string name, value;
  bool isImportant = false;
};
using Declarations = std::vector<Declaration>;
/// Also reads the text of a "style" attribute.
Declarations parseDeclarations(std::string_view text);

struct StyleRule {
  Selector selector;
  std::shared_ptr<const Declarations> declarations;
};

/// The rules of a style sheet in their order. What makes no sense is reported with its place and left out.
std::vector<StyleRule> parseStyleSheet(const std::string& text, const std::string& source, int firstLine = 1);

}  // namespace qn
