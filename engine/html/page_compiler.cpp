#include "engine/html/page_compiler.h"

#include <algorithm>

#include "engine/html/scroll_container.h"
#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/label.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\t' || c == '\r' || c == '\f'; }

ElementFacts factsOf(const HtmlNode& node) {
  ElementFacts facts{node.tag, {}, {}, node.attributes};
  if (const std::string* id = node.attribute("id")) facts.id = *id;
  if (const std::string* given = node.attribute("class")) {
    const std::string classes = collapseBlanks(*given);
    for (std::string_view name : words(classes)) facts.classes.emplace_back(name);
  }
  return facts;
}

std::string textOf(const HtmlNode& node) {
  std::string text;
  for (const HtmlNode& child : node.children) text += child.isText() ? collapseBlanks(" " + child.text + " ") : "\n";
  return text;
}

bool isOneRepeat(const std::vector<Ref<const PagePart>>& parts) {
  return parts.size() == 1 && parts[0]->repeat && !parts[0]->repeat->filter && parts[0]->repeat->row->style;
}

}  // namespace

bool PageCompiler::isPlain(const Class& type) {
  return &type == &Widget::type() || &type == &Label::type() || &type == &ScrollContainer::type();
}

bool PageCompiler::isTextOnly(const HtmlNode& node) {
  return std::ranges::all_of(node.children, [](const HtmlNode& child) { return child.isText() || child.tag == "br"; });
}

std::string collapseBlanks(std::string_view text) {
  std::string collapsed;
  for (std::string_view word : words(text)) collapsed.append(collapsed.empty() ? "" : " ").append(word);
  return collapsed;
}

TemplatePlace PageCompiler::placeOf(const HtmlNode& node) const {
  const std::string* id = node.attribute("id");
  return {"Controller: " + options_.controller + " | " + options_.source + ":" + std::to_string(node.line),
          id ? *id : std::string(), node.markup};
}

std::vector<Ref<const PagePart>> PageCompiler::compile(const std::vector<HtmlNode>& nodes, const Surroundings& around) {
  std::vector<Ref<const PagePart>> parts;
  Content content{parts};
  addChildren(nodes, around, content);
  return parts;
}

// Elements

Ref<PagePart> PageCompiler::element(const HtmlNode& node, const Surroundings& around) {
  if (const std::string* rule = node.attribute("*for"); rule && !options_.isForeign)
    return repeated(node, *rule, around);

  Ref<PagePart> part = new PagePart;
  part->place = placeOf(node);
  if (!options_.isInserted) part->line = node.line;
  const auto facts = std::make_shared<const ElementFacts>(factsOf(node));
  part->facts = facts;
  if (node.tag == "script") {
    part->script = statements(node.text, {}, part->place, {"self"}, around.rowNames);
    return part;
  }

  Styled styled = styleOf(node, *facts, around);
  const Ref<const Style> shared = widgetStyle(styled, node, *part);
  Class& type = shared->type();
  BoxRules rules = styled.style.rules;
  rules.isBreak = node.tag == "br";
  rules.isFirm = !isPlain(type);
  if (type.isA(Button::type()) && rules.display == DisplayKind::Block) rules.content = CrossAlign::Center;
  if (rules.display == DisplayKind::Cell && (rules.vertical == CrossAlign::Center || rules.vertical == CrossAlign::End))
    rules.content = rules.vertical;
  auto number = [&](const char* name) {
    const std::string* text = node.attribute(name);
    return text ? static_cast<int>(std::clamp(toNumber(*text).value_or(1), 1.0, 100.0)) : 1;
  };
  rules.columns = number("colspan");
  rules.rows = number("rowspan");
  part->scrolls = styled.style.scrolls && type.isA(ScrollContainer::type());

  std::vector<Attribute> own = readAttributes(node, *part, type, around);
  const bool isChoice = type.isA(ComboBox::type());
  const bool holdsText = !type.isA(WindowWidget::type()) && isTextOnly(node);
  const std::string text = !holdsText                                             ? std::string()
                           : type.isA(TextEdit::type()) && !node.children.empty() ? node.children[0].text
                                                                                  : textOf(node);
  if (isChoice) {
    for (const HtmlNode& option : node.children) {
      if (option.tag != "option") continue;
      const std::string shown = textOf(option);
      const std::string* value = option.attribute("value");
      part->options.emplace_back(boundText(shown, *part, around), value ? *value : shown);
      if (option.attribute("selected")) part->chosenOption = part->options.back().second;
    }
  } else if (!text.empty()) {
    if (text.find("{{") != text.npos && !options_.isForeign)
      part->values.push_back(boundText(text, *part, around));
    else
      own.emplace_back("text", Value(text), type);
  }
  const bool hasText =
      holdsText && (!text.empty() || std::ranges::find(part->values, "text", &BoundValue::name) != part->values.end());
  const bool isBox = isPlain(type) || type.isA(WindowWidget::type()) || type.isA(ScrollArea::type());
  if (!isChoice && !hasText && (isBox || !holdsText)) {
    const bool isList = type.isA(ListView::type());  // it places its rows itself
    part->isContainer = !isList;
    Surroundings inner{around.elements, styled.style.inherited, around.rowNames};
    inner.elements.push_back(facts.get());
    Content content{part->children, part->link, rules.display != DisplayKind::Flex};
    addChildren(node.children, inner, content);
    if (isList && !isOneRepeat(part->children)) {
      warning("{}: a list holds one element, with \"*for\" and without \"if:\".", part->place.source);
      part->children.clear();
    }
    const bool changesColor = std::ranges::any_of(styled.states, [](const auto& state) {
      return std::ranges::find(state.second, "color", &std::pair<std::string, std::string>::first) !=
             state.second.end();
    });
    part->propagatesColor = changesColor || type.isA(Button::type());
  }
  part->rules = box(rules);
  part->style = shared;
  if (own.empty()) return part;
  const Ref<Style> style = new Style(*shared, type, shared->name(), options_.source + ":" + std::to_string(node.line));
  for (const Attribute& attribute : own) style->add(attribute);
  style->finish();
  part->style = style;
  return part;
}

void PageCompiler::addChildren(const std::vector<HtmlNode>& nodes, const Surroundings& around, Content& to) {
  for (const HtmlNode& node : nodes) {
    if (node.isText()) {
      addText(node, around, to);
      continue;
    }
    if (node.tag == "style" || node.tag == "link" || node.tag == "meta" || node.tag == "title") continue;
    if (to.isLine && mergeInline(node, around, to)) continue;
    const Ref<PagePart> part = element(node, around);
    if (std::exchange(to.isSpaced, false) && part->rules) {
      BoxRules spaced = *part->rules;
      spaced.isSpaced = true;
      part->rules = box(spaced);
    }
    to.parts.push_back(part);
  }
}

/// Merges the words of an inline element such as "<b>" into the surrounding text, so that lines can break inside it.
/// One with attributes stays an element of its own.
bool PageCompiler::mergeInline(const HtmlNode& node, const Surroundings& around, Content& to) {
  const bool isNamed = options_.isForeign ? node.attribute("title") != nullptr : !node.attributes.empty();
  if (isNamed || node.children.empty() || node.tag == "script") return false;
  const ElementFacts facts = factsOf(node);
  const Styled styled = styleOf(node, facts, around);
  if (styled.style.rules.display != DisplayKind::Inline || !styled.states.empty()) return false;
  for (const auto& [name, value] : styled.style.attributes())
    if (name != "phantom") return false;

  Surroundings inner{around.elements, styled.style.inherited, around.rowNames};
  inner.elements.push_back(&facts);
  const std::string* address = node.attribute("href");
  const std::string link = std::exchange(to.link, address ? *address : to.link);
  const bool ownsColor = std::exchange(to.ownsColor, to.ownsColor || styled.style.rules.ownsColor);
  addChildren(node.children, inner, to);
  to.link = link;
  to.ownsColor = ownsColor;
  return true;
}

/// A text between elements: word by word where lines break, so that pictures and links stand among them.
void PageCompiler::addText(const HtmlNode& node, const Surroundings& around, Content& to) {
  const std::string text = collapseBlanks(node.text);
  if (text.empty()) {
    to.isSpaced |= !node.text.empty();
    return;
  }
  to.isSpaced |= isBlank(node.text.front());
  const bool isBound = text.find("{{") != text.npos && !options_.isForeign;
  if (isBound) {
    const Ref<PagePart> part = word({}, around, to);
    part->place = placeOf(node);
    part->values.push_back(boundText(text, *part, around));
    to.parts.push_back(part);
  } else if (to.isLine && around.inherited.wraps) {
    for (std::string_view piece : words(text)) {
      to.parts.push_back(word(std::string(piece), around, to));
      to.isSpaced = true;
    }
  } else {
    to.parts.push_back(word(text, around, to));
  }
  to.isSpaced = isBlank(node.text.back());
}

Ref<PagePart> PageCompiler::word(const std::string& text, const Surroundings& around, const Content& in) {
  static const auto* none = new std::shared_ptr<const ElementFacts>(std::make_shared<ElementFacts>());
  Ref<PagePart> part = new PagePart;
  part->facts = *none;
  HtmlNode nameless;
  nameless.tag = nameless.name = "span";
  Styled styled{ElementStyle(around.inherited), {}};
  if (!in.link.empty()) styled.style.apply({"pointer-events", "auto"});
  part->style = widgetStyle(styled, nameless, *part);
  part->text = text;
  part->link = in.link;
  BoxRules rules;
  rules.isInline = true;
  rules.isSpaced = in.isSpaced;
  rules.ownsColor = in.ownsColor;
  part->rules = box(rules);
  return part;
}

}  // namespace qn
