#include <algorithm>

#include "engine/html/page_compiler.h"
#include "engine/html/scroll_container.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"

// Applies a page's CSS rules to its elements.

namespace qn {

namespace {

/// Presentational attributes of old HTML, as CSS declarations.
Declarations hintsOf(const HtmlNode& node, const std::vector<const ElementFacts*>& around) {
  Declarations hints;
  auto hint = [&](const std::string* value, std::initializer_list<const char*> properties) {
    if (value)
      for (const char* property : properties) hints.push_back({property, *value});
  };
  auto frame = [&](const std::string* border) {
    if (border && *border != "0") hints.push_back({"border", "1px solid var(--edge, #888888)"});
  };
  hint(node.attribute("width"), {"width"});
  hint(node.attribute("height"), {"height"});
  hint(node.attribute("bgcolor"), {"background-color"});
  hint(node.attribute("valign"), {"vertical-align"});
  hint(node.attribute("vspace"), {"margin-top", "margin-bottom"});
  hint(node.attribute("hspace"), {"margin-left", "margin-right"});
  if (node.tag == "font") hint(node.attribute("color"), {"color"});
  if (node.tag == "table" || node.tag == "img") frame(node.attribute("border"));
  if (const std::string* align = node.attribute("align"); align && node.tag == "table") {
    if (*align != "left") hints.push_back({"margin-left", "auto"});
    if (*align == "center") hints.push_back({"margin-right", "auto"});
  } else {
    hint(align, {"text-align"});
  }
  if (node.tag == "table") hint(node.attribute("cellspacing"), {"border-spacing"});
  if (node.tag != "td" && node.tag != "th") return hints;
  // A table's attributes also apply to its cells.
  const auto table = std::ranges::find(around.rbegin(), around.rend(), "table", &ElementFacts::tag);
  if (table == around.rend()) return hints;
  for (const auto& [name, value] : (*table)->attributes) {
    if (name == "cellpadding") hint(&value, {"padding"});
    if (name == "border") frame(&value);
  }
  return hints;
}

std::string describe(const ElementStyle::Attributes& attributes) {
  std::string all;
  for (const auto& [name, value] : attributes) all.append(name).append("\1").append(value).append("\2");
  return all;
}

}  // namespace

void PageCompiler::apply(ElementStyle& style, const Declaration& declaration, const HtmlNode& node) {
  try {
    style.apply(declaration);
  } catch (const std::exception& failure) {
    if (!options_.isForeign && reported_.insert(declaration.name + failure.what()).second)
      warning("{}:{}: {}: {}", options_.source, node.line, declaration.name, failure.what());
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
  // Presentational attributes override only the rules that apply to all elements of a tag.
  Declarations hints = hintsOf(node, around.elements);
  auto applyHints = [&] {
    for (const Declaration& declaration : std::exchange(hints, {})) apply(styled.style, declaration, node);
  };
  for (const StyleRule* rule : rules) {
    if (!rule->selector.isGeneral()) applyHints();
    if (rule->selector.states().empty())
      for (const Declaration& declaration : *rule->declarations) apply(styled.style, declaration, node);
  }
  applyHints();
  if (const std::string* own = node.attribute("style"))
    for (const Declaration& declaration : parseDeclarations(*own))
      if (!options_.isForeign || ElementStyle::isHarmless(declaration)) apply(styled.style, declaration, node);
  for (const StyleRule* rule : rules)
    for (const Declaration& declaration : *rule->declarations)
      if (declaration.isImportant && rule->selector.states().empty()) apply(styled.style, declaration, node);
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
  // A tag that is spelled like a style, such as "GoldButton", names that style.
  if (appearance.empty() && !options_.isForeign && node.name != node.tag && node.name != toUpper(node.tag)) {
    if (LayoutLoader::the().styleClass(node.name).empty())
      warning("{}: there is no style {}", source, node.name);
    else
      appearance = node.name;
  }
  if (appearance.empty()) appearance = style.scrolls ? ScrollContainer::type().name().text() : "UIWidget";
  Ref<const Style> base;
  try {
    base = LayoutLoader::the().style(appearance);
  } catch (const std::exception& failure) {
    if (!options_.isForeign) warning("{}: {}", source, failure.what());
    base = Style::ofClass(Widget::type());
  }
  // A frame that is only looks, such as a panel, can scroll as well.
  Class& type = style.scrolls && &base->type() == &Widget::type() ? ScrollContainer::type() : base->type();

  ElementStyle::Attributes attributes;
  if (isPlain(type)) {
    attributes = {{"pads-text", "true"}, {"auto-fit", "height"}, {"focusable", "false"}};
    // Elements let the mouse through; one that scrolls needs the wheel.
    attributes.emplace_back("phantom", type.isA(ScrollArea::type()) ? "false" : "true");
    attributes.emplace_back("text-wrap", style.inherited.wraps ? "true" : "false");
  }
  const InheritedStyle& inherited = style.inherited;
  // A window hands colour and font down to what is in it. Its own text is the caption, which looks like all captions.
  if (!type.isA(WindowWidget::type())) {
    if (!inherited.color.empty() && (isPlain(type) || style.rules.ownsColor))
      attributes.emplace_back("color", inherited.color);
    if (!inherited.font.empty() && (isPlain(type) || style.rules.ownsFont))
      attributes.emplace_back("font", inherited.font);
  }
  for (auto& attribute : style.attributes()) attributes.push_back(std::move(attribute));
  if (isPlain(type)) {
    // A text alone follows the rules for what is inside its element.
    const BoxRules& rules = style.rules;
    double x = rules.textAlign;
    bool isMiddle = inherited.lineHeight > 0 || rules.vertical == CrossAlign::Center;
    if (rules.display == DisplayKind::Flex) {
      const bool isCentered = rules.along == FlexJustify::Center || rules.along == FlexJustify::Around;
      if (rules.isColumn ? rules.across == CrossAlign::Center : isCentered) x = 0.5;
      if (!rules.isColumn && rules.along == FlexJustify::End) x = 1;
      isMiddle = rules.isColumn ? isCentered : rules.across == CrossAlign::Center;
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

  std::string key = appearance + (style.scrolls ? "\4" : "\3") + describe(attributes);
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
      for (const auto& change : changes) add(change, [&](const Attribute& a) { made->addState(states, {a}); });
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

}  // namespace qn
