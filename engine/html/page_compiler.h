#pragma once

#include <set>

#include "engine/html/controller_names.h"
#include "engine/html/element_style.h"
#include "engine/html/page_part.h"

namespace qn {

/// Compiles templates: finds the CSS rules for each element, gives it a style of the toolkit, and compiles its code.
class PageCompiler {
 public:
  struct Options {
    std::string source;       // the file
    std::string controller;   // the module's name, for reports
    bool isForeign = false;   // untrusted, from a server or another player: nothing in it is run
    bool isInserted = false;  // into an existing page
  };
  /// The rules in their order; they must outlive it.
  PageCompiler(const std::vector<StyleRule>& rules, Options options) : rules_(rules), options_(std::move(options)) {}

  /// The elements around it, outermost first, and the names of the rows around it.
  struct Surroundings {
    std::vector<const ElementFacts*> elements;
    InheritedStyle inherited;
    std::vector<std::string> rowNames;
  };
  std::vector<Ref<const PagePart>> compile(const std::vector<HtmlNode>& nodes, const Surroundings& around);
  /// What the code that was compiled asks of its controller.
  ControllerNames& names() { return names_; }

 private:
  Ref<PagePart> element(const HtmlNode& node, const Surroundings& around);
  Ref<PagePart> repeated(const HtmlNode& node, const std::string& rule, const Surroundings& around);

  /// What is inside an element, as it is gathered.
  struct Content {
    std::vector<Ref<const PagePart>>& parts;
    std::string link = {};   // that all of it belongs to
    bool isLine = true;      // words stand side by side, and lines break between them
    bool isSpaced = false;   // blanks stand before what comes next
    bool ownsColor = false;  // it is not that of the element around it
  };
  void addChildren(const std::vector<HtmlNode>& nodes, const Surroundings& around, Content& to);
  bool mergeInline(const HtmlNode& node, const Surroundings& around, Content& to);
  void addText(const HtmlNode& node, const Surroundings& around, Content& to);
  Ref<PagePart> word(const std::string& text, const Surroundings& around, const Content& in);

  /// All that the rules say about an element, and about its states.
  struct Styled {
    ElementStyle style;
    std::vector<std::pair<std::string, ElementStyle::Attributes>> states;
  };
  Styled styleOf(const HtmlNode& node, const ElementFacts& facts, const Surroundings& around);
  void apply(ElementStyle& style, const Declaration& declaration, const HtmlNode& node);
  Ref<const Style> widgetStyle(const Styled& styled, const HtmlNode& node, PagePart& part);
  std::shared_ptr<const BoxRules> box(const BoxRules& rules);

  /// Gives what the element's own attributes make of its style.
  std::vector<Attribute> readAttributes(const HtmlNode& node, PagePart& part, Class& type, const Surroundings& around);
  BoundValue boundText(const std::string& text, const PagePart& part, const Surroundings& around);
  Ref<Expression> expression(const std::string& text, const std::string& context, const PagePart& part,
                             const Surroundings& around);
  Ref<Callable> statements(const std::string& text, const std::string& context, const TemplatePlace& place,
                           std::initializer_list<const char*> parameters, const std::vector<std::string>& rowNames);
  TemplatePlace placeOf(const HtmlNode& node) const;
  /// A plain box or text, which a page styles and lays out without regard to its behaviour.
  static bool isPlain(const Class& type);
  static bool isTextOnly(const HtmlNode& node);

  const std::vector<StyleRule>& rules_;
  Options options_;
  ControllerNames names_;
  std::unordered_map<std::string, Ref<const Style>> styles_;  // a cache, keyed by all inputs of a style
  std::set<std::string> reported_;                            // one rule may apply to many elements
  std::vector<std::shared_ptr<const BoxRules>> boxes_;        // many elements share few of them
};

/// Blanks as a page shows them: one between two words, none at the ends.
std::string collapseBlanks(std::string_view text);

}  // namespace qn
