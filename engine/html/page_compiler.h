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
  PageCompiler(const std::vector<StyleRule>& rules, Options options) : options_(std::move(options)) {
    for (const StyleRule& rule : rules) rules_[rule.selector.key()].push_back(&rule);
  }

  /// The elements around it, outermost first, what the innermost one is, and the names of the rows around it.
  struct Surroundings {
    std::vector<const ElementFacts*> elements;
    DisplayKind display = DisplayKind::Block;
    std::shared_ptr<const InheritedStyle> inherited = std::make_shared<InheritedStyle>();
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
    DisplayKind display;                       // of the element
    std::string link = {};                     // that all of it belongs to
    bool isSpaced = false;                     // blanks stand before what comes next
    bool ownsColor = false;                    // it is not that of the element around it
    std::shared_ptr<Content> added = nullptr;  // of a box that the element itself lacks, such as a row around cells
  };
  void addChildren(const std::vector<HtmlNode>& nodes, const Surroundings& around, Content& to);
  void place(Ref<const PagePart> part, const Surroundings& around, Content& to);
  bool mergeInline(const HtmlNode& node, const Surroundings& around, Content& to);
  void addText(const HtmlNode& node, const Surroundings& around, Content& to);
  Ref<PagePart> word(const std::string& text, const Surroundings& around, const Content& in);

  /// What the rules make of an element.
  struct Styled {
    Ref<const Style> style;                           // of its widget
    std::shared_ptr<const BoxVariants> boxes;         // its place in the page
    std::shared_ptr<const InheritedStyle> inherited;  // by what is inside it
    bool scrolls = false;
    bool passesClicks = false;  // it takes the mouse for hovering or scrolling, but not for clicks
    bool changesColor = false;  // in some of its states
    bool isPhrase = false;      // it differs from the words around it only in what it hands down
  };
  /// The declarations that hold for an element, the strongest last.
  struct Layer {
    Style::Condition condition;
    const Declarations* declarations;
  };
  struct Cascade {
    std::shared_ptr<const InheritedStyle> inherited;
    std::vector<Layer> layers;
    int line;
  };
  using States = std::vector<std::pair<Style::Condition, ElementStyle::Attributes>>;
  std::vector<const StyleRule*> rulesFor(const ElementFacts& facts, const Surroundings& around) const;
  const Styled& styleOf(const HtmlNode& node, const ElementFacts& facts, const Surroundings& around);
  const Styled& styleOfWords(const Surroundings& around, bool isLink, bool ownsColor);
  Styled resolve(const Cascade& cascade, const HtmlNode& node);
  void apply(ElementStyle& style, const Declaration& declaration, int line);
  template <class F>
  ElementStyle apply(const Cascade& cascade, const F& holds);
  std::shared_ptr<const BoxVariants> boxesOf(const Cascade& cascade, const std::vector<Style::Condition>& conditions,
                                             const Class& type, const std::string& tag);
  std::string appearanceOf(const ElementStyle& style, const HtmlNode& node, const std::string& source);
  Ref<const Style> baseStyle(const std::string& appearance, const std::string& source);
  static ElementStyle::Attributes attributesOf(const ElementStyle& style, const Class& type);
  Ref<const Style> widgetStyle(Ref<Style> made, const ElementStyle::Attributes& always, const States& states);

  /// Gives what the element's own attributes make of its style.
  std::vector<Attribute> readAttributes(const HtmlNode& node, PagePart& part, Class& type, const Surroundings& around);
  BoundValue boundText(const std::string& text, const PagePart& part, const Surroundings& around);
  Ref<Expression> expression(const std::string& text, const std::string& context, const PagePart& part,
                             const Surroundings& around);
  Ref<Callable> statements(const std::string& text, const std::string& context, const TemplatePlace& place,
                           std::initializer_list<const char*> parameters, const std::vector<std::string>& rowNames);
  TemplatePlace placeOf(const HtmlNode& node) const;
  static bool isTextOnly(const HtmlNode& node);

  std::unordered_map<std::string, std::vector<const StyleRule*>> rules_;  // by their selectors' keys
  Options options_;
  ControllerNames names_;
  std::unordered_map<std::string, std::unique_ptr<const Styled>> styled_;  // keyed by all that it follows from
  struct Known {
    const HtmlNode* node = nullptr;
    std::shared_ptr<const ElementFacts> facts;
    const Styled* styled = nullptr;
  };
  Known next_;                      // the element that comes next, when its style was looked up already
  std::set<std::string> reported_;  // one rule may apply to many elements
};

/// Blanks as a page shows them: one between two words, none at the ends.
std::string collapseBlanks(std::string_view text);

}  // namespace qn
