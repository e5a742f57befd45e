#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/html/box_rules.h"
#include "engine/html/expression.h"
#include "engine/toolkit/style.h"

namespace qn {

/// Where template code stands, for reports.
struct TemplatePlace {
  std::string source;  // "Controller: game_forge | game_forge.html:12"
  std::string id, markup;
};

/// Logs what is wrong with template code: what the compiler or the interpreter says, the code, and where it stands.
/// Without a context line, the code is a whole script.
void reportTemplateFault(const std::string& failure, const std::string& context, const TemplatePlace& place);
/// The same for code that failed while it ran.
void reportRuntimeFault(const std::exception& failure, const std::string& context, const TemplatePlace& place);

/// A value of an element that follows an expression, or a text in which several stand: "Kills: {{item.kills}}".
struct BoundValue {
  struct Piece {
    std::string text;
    Ref<Expression> code;  // or this
  };
  std::string name;     // as the widget knows it: "imageClip"
  std::string context;  // for reports
  std::vector<Piece> pieces;
};

/// Statements of an element: for an event, or to carry a change of the widget back to the controller.
struct BoundCode {
  std::string name;  // "onclick", "*checked"
  std::string context;
  Ref<Callable> code;  // none when it could not be compiled
};

struct PagePart;

/// A repeated element: "let task in self.tasks; trackBy: task.id; if: task.isOpen; let i = index".
struct RepeatRule {
  /// Positions of what each item's own values are, behind those of the rows around it. Only the first two and the
  /// aliases are seen inside the row.
  enum Own { Item, Index, First, Last, Even, Odd, Count };

  Ref<Expression> list, key, filter;  // the last two may be none
  std::vector<int> aliases;           // for each, the position of its source among the item's values; -1: nothing
  std::shared_ptr<const std::vector<std::string>> names;  // that code in a row sees
  Ref<Callable> finished;
  Ref<const PagePart> row;

  /// Appends an item's own values to the first `outer` values, which belong to the enclosing rows. Key and filter see
  /// the result.
  void name(std::vector<Value>& all, std::size_t outer, const Value& item, std::size_t position,
            std::size_t count) const;
  /// What code in the item's row sees.
  std::vector<Value> rowValues(std::vector<Value> outer, const Value& item, std::size_t position,
                               std::size_t count) const;
};

/// An element's place in the page, which may differ in some of its states.
struct BoxVariants {
  std::vector<Style::Condition> conditions;
  std::vector<BoxRules> rules;  // for each set of conditions that hold, as the bits of its index

  const BoxRules& always() const { return rules[0]; }
  const BoxRules& in(std::uint16_t states) const {
    std::size_t which = 0;
    for (std::size_t i = 0; i < conditions.size(); ++i) which |= std::size_t{conditions[i].holdsIn(states)} << i;
    return rules[which];
  }
};

/// One compiled element of a template, from which any number of widgets can be created.
struct PagePart : RefCounted {
  Ref<const Style> style;
  std::shared_ptr<const ElementFacts> facts;
  std::shared_ptr<const BoxVariants> boxes;
  bool isSpaced = false;     // blanks stand before it
  bool isContainer = false;  // its children are placed as those of a page
  std::string text;          // of a plain element; others have it in their style
  std::string picture;       // an address in the web
  std::string link;          // what a click on a foreign text means
  std::string labelFor;
  Ref<Callable> script;
  std::vector<std::pair<BoundValue, std::string>> options;  // text and value
  std::string chosenOption;
  std::string choice;  // the radio group's name
  bool scrolls = false;
  bool propagatesColor = false;  // that of its present state, to what is inside it
  bool hearsMouse = false;       // which a plain element lets through
  bool passesClicks = false;     // it takes the mouse for hovering or scrolling, but not for clicks

  std::vector<BoundValue> values;
  std::vector<BoundCode> events, assignments;
  std::unique_ptr<const RepeatRule> repeat;  // then all else here is empty
  std::vector<Ref<const PagePart>> children;
  TemplatePlace place;
  int line = 0;  // in the template; 0 for words, and for markup that came later
};

}  // namespace qn
