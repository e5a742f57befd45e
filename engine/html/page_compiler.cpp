#include "engine/html/page_compiler.h"

#include <algorithm>

#include "engine/html/element_events.h"
#include "engine/html/page_layout.h"
#include "engine/html/scroll_container.h"
#include "engine/script/script_host.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/label.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

/// What HTML calls otherwise than the toolkit.
constexpr std::pair<std::string_view, std::string_view> kRenamed[] = {
    {"src", "image-source"}, {"min", "minimum"}, {"max", "maximum"}, {"maxlength", "max-length"}};

/// Read elsewhere, or of no meaning for a widget.
constexpr std::string_view kNotForWidgets[] = {
    "id",     "class",   "style",   "for",     "type",        "href",        "alt",         "rel",
    "target", "name",    "align",   "valign",  "cellpadding", "cellspacing", "vspace",      "hspace",
    "border", "bgcolor", "colspan", "rowspan", "width",       "height",      "placeholder", "selected"};

/// What old pages say in attributes, as declarations that every rule overrules.
Declarations hintsOf(const HtmlNode& node) {
  Declarations hints;
  auto hint = [&](const char* attribute, std::initializer_list<const char*> properties) {
    if (const std::string* value = node.attribute(attribute))
      for (const char* property : properties) hints.push_back({property, *value});
  };
  hint("width", {"width"});
  hint("height", {"height"});
  hint("bgcolor", {"background-color"});
  hint("align", {"text-align"});
  hint("valign", {"vertical-align"});
  hint("cellspacing", {"border-spacing"});
  hint("cellpadding", {"padding"});
  hint("vspace", {"margin-top", "margin-bottom"});
  hint("hspace", {"margin-left", "margin-right"});
  if (const std::string* border = node.attribute("border"); border && *border != "0")
    hints.push_back({"border", *border + "px solid var(--edge, #888888)"});
  return hints;
}

bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\t' || c == '\r' || c == '\f'; }

bool isTextOnly(const HtmlNode& node) {
  return std::ranges::all_of(node.children, [](const HtmlNode& child) { return child.isText() || child.tag == "br"; });
}

std::string textOf(const HtmlNode& node) {
  std::string text;
  for (const HtmlNode& child : node.children) text += child.isText() ? collapseBlanks(" " + child.text + " ") : "\n";
  return text;
}

bool isPlain(const Class& type) {
  return &type == &Widget::type() || &type == &Label::type() || &type == &ScrollContainer::type();
}

/// As a template means it: "" and the attribute's own name stand for true.
Value plainValue(std::string_view name, const std::string& text) {
  std::string joined = memberName(name);
  joined[0] = toUpper({joined.data(), 1})[0];
  if (text.empty() || text == "true" || text == joined) return true;
  if (text == "false") return false;
  if (const auto number = toNumber(text))
    return *number == static_cast<double>(roundToWhole(*number)) ? Value(roundToWhole(*number)) : Value(*number);
  if (toLower(trim(text)) == "true") return true;
  return text;
}

std::string describe(const ElementStyle::Attributes& attributes) {
  std::string all;
  for (const auto& [name, value] : attributes) all.append(name).append("\1").append(value).append("\2");
  return all;
}

}  // namespace

std::string collapseBlanks(std::string_view text) {
  std::string collapsed;
  bool isDue = false;
  for (char c : text) {
    if (isBlank(c)) {
      isDue = !collapsed.empty();
      continue;
    }
    if (std::exchange(isDue, false)) collapsed += ' ';
    collapsed += c;
  }
  return collapsed;
}

TemplatePlace PageCompiler::placeOf(const HtmlNode& node) const {
  const std::string* id = node.attribute("id");
  return {"Controller: " + options_.controller + " | " + options_.source + ":" + std::to_string(node.line),
          id ? *id : std::string(), node.markup};
}

std::vector<Ref<const PagePart>> PageCompiler::compile(const std::vector<HtmlNode>& nodes, const Surroundings& around) {
  std::vector<Ref<const PagePart>> parts;
  addChildren(nodes, BoxRules(), around, {}, parts);
  return parts;
}

// Styles

void PageCompiler::apply(ElementStyle& style, const Declaration& declaration, const HtmlNode& node) {
  try {
    style.apply(declaration);
  } catch (const std::exception& failure) {
    if (!options_.isForeign) warning("{}:{}: {}: {}", options_.source, node.line, declaration.name, failure.what());
  }
}

PageCompiler::Styled PageCompiler::styleOf(const HtmlNode& node, const ElementFacts& facts,
                                           const Surroundings& around) {
  std::vector<const ElementFacts*> branch{&facts};
  for (std::size_t i = around.elements.size(); i-- > 0;) branch.push_back(around.elements[i]);
  std::vector<const StyleRule*> rules;
  for (const StyleRule& rule : rules_)
    if (rule.selector.matches(branch)) rules.push_back(&rule);
  std::ranges::stable_sort(rules, {}, [](const StyleRule* rule) { return rule->selector.weight(); });

  Styled styled{ElementStyle(around.inherited), {}};
  for (const Declaration& declaration : hintsOf(node)) apply(styled.style, declaration, node);
  for (const StyleRule* rule : rules)
    if (rule->selector.states().empty())
      for (const Declaration& declaration : *rule->declarations) apply(styled.style, declaration, node);
  if (const std::string* own = node.attribute("style"))
    for (const Declaration& declaration : parseDeclarations(*own))
      if (!options_.isForeign || ElementStyle::isHarmless(declaration)) apply(styled.style, declaration, node);
  for (const StyleRule* rule : rules) {
    if (rule->selector.states().empty()) continue;
    ElementStyle state(styled.style.inherited);
    for (const Declaration& declaration : *rule->declarations) apply(state, declaration, node);
    ElementStyle::Attributes attributes = state.attributes();
    if (state.rules.ownsColor) attributes.emplace_back("color", state.inherited.color);
    if (state.rules.ownsFont) attributes.emplace_back("font", state.inherited.font);
    styled.states.emplace_back(rule->selector.states(), std::move(attributes));
  }
  return styled;
}

Ref<const Style> PageCompiler::widgetStyle(const Styled& styled, const HtmlNode& node, PagePart& part) {
  const ElementStyle& style = styled.style;
  const std::string source = options_.source + ":" + std::to_string(node.line);
  std::string appearance = style.appearance;
  // A tag written as styles are, such as "GoldButton", names one.
  if (appearance.empty() && !options_.isForeign && node.name != node.tag &&
      !LayoutLoader::the().styleClass(node.name).empty())
    appearance = node.name;
  if (appearance.empty()) appearance = style.scrolls ? ScrollContainer::type().name().text() : "UIWidget";
  Ref<const Style> base;
  try {
    base = LayoutLoader::the().style(appearance);
  } catch (const std::exception& failure) {
    if (!options_.isForeign) warning("{}: {}", source, failure.what());
    base = Style::ofClass(Widget::type());
  }
  Class& type = base->type();

  ElementStyle::Attributes attributes;
  if (isPlain(type)) {
    attributes = {{"pads-text", "true"}, {"auto-fit", "height"}, {"focusable", "false"}};
    // Points fall through to whoever wants them; a part that scrolls wants the wheel.
    attributes.emplace_back("phantom", type.isA(ScrollArea::type()) ? "false" : "true");
    attributes.emplace_back("text-wrap", style.inherited.wraps ? "true" : "false");
  }
  const InheritedStyle& inherited = style.inherited;
  if (!inherited.color.empty() && (isPlain(type) || style.rules.ownsColor))
    attributes.emplace_back("color", inherited.color);
  if (!inherited.font.empty() && (isPlain(type) || style.rules.ownsFont))
    attributes.emplace_back("font", inherited.font);
  for (auto& attribute : style.attributes()) attributes.push_back(std::move(attribute));
  if (isPlain(type)) {
    // A text alone follows the rules for what is inside its element.
    const BoxRules& rules = style.rules;
    double x = rules.textAlign;
    bool isMiddle = inherited.lineHeight > 0 || rules.vertical == Across::Center;
    if (rules.display == DisplayKind::Flex) {
      const bool isCentered = rules.along == Along::Center || rules.along == Along::Around;
      if (rules.isColumn ? rules.across == Across::Center : isCentered) x = 0.5;
      if (!rules.isColumn && rules.along == Along::End) x = 1;
      isMiddle = rules.isColumn ? isCentered : rules.across == Across::Center;
    }
    const std::string_view side = x == 0 ? "left" : x == 1 ? "right" : "";
    std::erase_if(attributes, [](const auto& attribute) { return attribute.first == "text-align"; });
    attributes.emplace_back("text-align", isMiddle ? side.empty() ? "center" : std::string(side) + "Center"
                                                   : "top" + (side.empty()     ? "Center"
                                                              : side == "left" ? std::string("Left")
                                                                               : "Right"));
    if (inherited.lineHeight > 0 && isTextOnly(node) && !node.children.empty())
      attributes.emplace_back("min-height", std::to_string(inherited.lineHeight));
  }
  if (style.rules.display == DisplayKind::None) attributes.emplace_back("visible", "false");

  std::string key = appearance + "\3" + describe(attributes);
  for (const auto& [states, changes] : styled.states) key += states + "\3" + describe(changes);
  Ref<const Style>& known = styles_[key];
  if (!known) {
    Ref<Style> made = new Style(*base, type, appearance, source);
    auto add = [&](const auto& attribute, auto&& to) {
      try {
        const Member* member = type.find(Name(memberName(attribute.first)));
        if (!attribute.first.starts_with("anchors.") && (!member || !member->isProperty()))
          throw std::runtime_error("there is no such property");
        to(Attribute(attribute.first, Value(attribute.second), type));
      } catch (const std::exception& failure) {
        if (!options_.isForeign) warning("{}: {}: {}", source, attribute.first, failure.what());
      }
    };
    for (const auto& attribute : attributes) add(attribute, [&](const Attribute& a) { made->add(a); });
    bool hears = false, takesFocus = false;
    for (const auto& [states, changes] : styled.states) {
      std::vector<Attribute> state;
      for (const auto& change : changes) add(change, [&](Attribute a) { state.push_back(std::move(a)); });
      made->addState(states, state);
      hears |= states.find("hover") != states.npos || states.find("pressed") != states.npos;
      takesFocus |= states.find("focus") != states.npos;
    }
    if (hears || takesFocus) made->add(Attribute("phantom", false, type));
    if (takesFocus) made->add(Attribute("focusable", true, type));
    made->finish();
    known = made;
  }
  for (const auto& [states, changes] : styled.states)
    part.passesClicks |= isPlain(type) && states.find("hover") != states.npos;
  part.passesClicks |= &type == &ScrollContainer::type();
  return known;
}

std::shared_ptr<const BoxRules> PageCompiler::box(const BoxRules& rules) {
  for (const auto& known : boxes_)
    if (*known == rules) return known;
  return boxes_.emplace_back(std::make_shared<const BoxRules>(rules));
}

// Elements

Ref<PagePart> PageCompiler::element(const HtmlNode& node, const Surroundings& around) {
  if (const std::string* rule = node.attribute("*for"); rule && !options_.isForeign)
    return repeated(node, *rule, around);

  Ref<PagePart> part = new PagePart;
  part->place = placeOf(node);
  auto facts = std::make_shared<ElementFacts>();
  facts->tag = node.tag;
  if (const std::string* id = node.attribute("id")) facts->id = *id;
  if (const std::string* given = node.attribute("class")) {
    const std::string classes = collapseBlanks(*given);
    for (std::string_view name : words(classes)) facts->classes.emplace_back(name);
  }
  facts->attributes = node.attributes;
  part->facts = facts;
  if (node.tag == "script") {
    part->script = node.text;
    part->scriptCode = statements(node.text, {}, part->place, {"self"}, around.rowNames);
    return part;
  }

  Styled styled = styleOf(node, *facts, around);
  const Ref<const Style> shared = widgetStyle(styled, node, *part);
  Class& type = shared->type();
  BoxRules rules = styled.style.rules;
  rules.isBreak = node.tag == "br";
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
  const std::string text = holdsText ? textOf(node) : std::string();
  if (isChoice) {
    for (const HtmlNode& option : node.children) {
      if (option.tag != "option") continue;
      const std::string shown = textOf(option);
      const std::string* value = option.attribute("value");
      part->options.emplace_back(shown, value ? *value : shown);
      if (option.attribute("selected")) part->chosenOption = part->options.back().second;
    }
  } else if (!text.empty()) {
    if (text.find("{{") != text.npos && !options_.isForeign)
      bindText(text, *part, around);
    else
      own.emplace_back("text", Value(text), type);
  }
  const bool hasText =
      holdsText && (!text.empty() || std::ranges::find(part->values, "text", &BoundValue::name) != part->values.end());
  const bool isBox = isPlain(type) || type.isA(WindowWidget::type()) || type.isA(ScrollArea::type());
  if (!isChoice && !hasText && (isBox || !holdsText)) {
    part->isContainer = true;
    Surroundings inner{around.elements, styled.style.inherited, around.rowNames};
    inner.elements.push_back(facts.get());
    addChildren(node.children, rules, inner, part->link, part->children);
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

void PageCompiler::addChildren(const std::vector<HtmlNode>& nodes, const BoxRules& rules, const Surroundings& around,
                               const std::string& link, std::vector<Ref<const PagePart>>& to) {
  const bool isLine = rules.display != DisplayKind::Flex;
  bool isSpaced = false;
  for (const HtmlNode& node : nodes) {
    if (node.isText()) {
      addText(node, isLine && around.inherited.wraps, isSpaced, around, link, to);
      continue;
    }
    if (node.tag == "style" || node.tag == "link" || node.tag == "meta" || node.tag == "title") continue;
    const Ref<PagePart> part = element(node, around);
    if (std::exchange(isSpaced, false) && part->rules) {
      BoxRules spaced = *part->rules;
      spaced.isSpaced = true;
      part->rules = box(spaced);
    }
    to.push_back(part);
  }
}

/// A text between elements: word by word where lines break, so that pictures and links stand among them.
void PageCompiler::addText(const HtmlNode& node, bool splits, bool& isSpaced, const Surroundings& around,
                           const std::string& link, std::vector<Ref<const PagePart>>& to) {
  const std::string text = collapseBlanks(node.text);
  if (text.empty()) {
    isSpaced |= !node.text.empty();
    return;
  }
  isSpaced |= isBlank(node.text.front());
  const bool isBound = text.find("{{") != text.npos && !options_.isForeign;
  if (isBound) {
    const Ref<PagePart> part = word({}, isSpaced, around, link);
    part->place = placeOf(node);
    bindText(text, *part, around);
    to.push_back(part);
  } else if (splits) {
    for (std::string_view piece : words(text))
      to.push_back(word(std::string(piece), std::exchange(isSpaced, true), around, link));
  } else {
    to.push_back(word(text, isSpaced, around, link));
  }
  isSpaced = isBlank(node.text.back());
}

Ref<PagePart> PageCompiler::word(const std::string& text, bool isSpaced, const Surroundings& around,
                                 const std::string& link) {
  static const auto* none = new std::shared_ptr<const ElementFacts>(std::make_shared<ElementFacts>());
  Ref<PagePart> part = new PagePart;
  part->facts = *none;
  HtmlNode nameless;
  nameless.tag = nameless.name = "span";
  Styled styled{ElementStyle(around.inherited), {}};
  if (!link.empty()) styled.style.apply({"pointer-events", "auto"});
  part->style = widgetStyle(styled, nameless, *part);
  part->text = text;
  part->link = link;
  BoxRules rules;
  rules.isInline = true;
  rules.isSpaced = isSpaced;
  part->rules = box(rules);
  return part;
}

// Attributes

std::vector<Attribute> PageCompiler::readAttributes(const HtmlNode& node, PagePart& part, Class& type,
                                                    const Surroundings& around) {
  std::vector<Attribute> own;
  const std::string source = options_.source + ":" + std::to_string(node.line);
  auto add = [&](const std::string& name, const Value& value) {
    try {
      own.emplace_back(name, value, type);
    } catch (const std::exception& failure) {
      if (!options_.isForeign) warning("{}: {}: {}", source, name, failure.what());
    }
  };
  if (!part.facts->id.empty()) add("id", part.facts->id);
  bool isPointedAt = false;
  for (const auto& [given, value] : node.attributes) {
    std::string name = given;
    for (auto [html, own] : kRenamed)
      if (name == html) name = own;
    if (name == "title") name = type.isA(WindowWidget::type()) ? "text" : "tooltip";
    if (options_.isForeign) {
      // What a stranger's page may say about a widget: its picture and its tooltip.
      if (name == "href" && node.tag == "a") part.link = value;
      if (name == "tooltip") add(name, value);
      if (name == "image-source" && node.tag == "img") part.picture = value;
      isPointedAt |= name == "tooltip";
      continue;
    }
    if (name.starts_with("on")) {
      const std::string context = "Event Error[" + name + "]: " + value;
      if (!isKnownEvent(name)) {
        warning("[{}]:{} Event {} does not exist.", options_.source, part.facts->id, name);
        continue;
      }
      part.events.push_back(
          {name, context, statements(value, context, part.place, {"self", "event", "target"}, around.rowNames)});
      isPointedAt = true;
    } else if (name.starts_with('*')) {
      name.erase(0, 1);
      const std::string context = "Attribute Error[" + given + "]: " + value;
      if (name == "checked" || name == "value") {
        const std::string back = "Attribute error[" + given + "]: " + value;
        if (auto code = statements(value + " = value", back, part.place, {"self", "value", "target"}, around.rowNames))
          part.assignments.push_back({given, back, code});
      }
      if (name == "src") name = "image-source";
      if (name == "title") name = type.isA(WindowWidget::type()) ? "text" : "tooltip";
      if (name == "if") name = "condition-if";
      if (auto code = expression(value, context, part, around))
        part.values.push_back(
            {memberName(name), context, {{{}, std::move(code)}}, name == "text" || name == "tooltip"});
      isPointedAt |= name == "tooltip";
    } else if (name == "for") {
      if (node.tag == "label") part.labelFor = value;
      isPointedAt |= node.tag == "label";
    } else if (name == "value" && type.isA(ComboBox::type())) {
      part.chosenOption = value;
    } else if (name == "value" && !type.find("value")) {
      add("text", value);
    } else if (name == "hidden") {
      add("visible", false);
    } else if (name == "readonly") {
      add("editable", false);
    } else if (name == "image-source") {
      if (value.starts_with("http://") || value.starts_with("https://"))
        part.picture = value;
      else
        add(name, value);
    } else if (name == "text" || name == "tooltip") {
      add(name, value);
      isPointedAt |= name == "tooltip";
    } else if (std::ranges::find(kNotForWidgets, name) == std::end(kNotForWidgets)) {
      add(name, plainValue(name, value));
    }
  }
  if (!isPlain(type)) return own;
  if (isPointedAt || !part.link.empty() || node.attribute("draggable")) add("phantom", false);
  const bool isClicked = std::ranges::any_of(part.events, [](const BoundCode& event) {
    return event.name == "onclick" || event.name.starts_with("onmouse") || event.name.starts_with("ondrag");
  });
  part.passesClicks = (part.passesClicks || isPointedAt) && !isClicked && part.labelFor.empty() && part.link.empty();
  return own;
}

void PageCompiler::bindText(const std::string& text, PagePart& part, const Surroundings& around) {
  BoundValue bound{"text", "Attribute Error[text]: " + text, {}, true};
  std::size_t done = 0;
  while (true) {
    const std::size_t open = text.find("{{", done), close = open == text.npos ? open : text.find("}}", open);
    if (open != done) bound.pieces.push_back({text.substr(done, close == text.npos ? text.npos : open - done), {}});
    if (close == text.npos) break;
    if (auto code = expression(text.substr(open + 2, close - open - 2), bound.context, part, around))
      bound.pieces.push_back({{}, std::move(code)});
    done = close + 2;
    if (done >= text.size()) break;
  }
  part.values.push_back(std::move(bound));
}

Ref<Expression> PageCompiler::expression(const std::string& text, const std::string& context, const PagePart& part,
                                         const Surroundings& around) {
  try {
    return new Expression(text, part.place.source, around.rowNames);
  } catch (const std::exception& failure) {
    reportTemplateFault(failure.what(), context, part.place);
    return nullptr;
  }
}

Ref<Callable> PageCompiler::statements(const std::string& text, const std::string& context, const TemplatePlace& place,
                                       std::initializer_list<const char*> parameters,
                                       const std::vector<std::string>& rowNames) {
  auto compiled = ScriptHost::the().compile(text, place.source, templateParameters(parameters, rowNames));
  if (!compiled.function) reportTemplateFault(compiled.error, context, place);
  return compiled.function;
}

}  // namespace qn
