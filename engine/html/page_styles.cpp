/*
 * Turns the CSS that applies to an element into a toolkit style, the rules for its box and the
 * values its children inherit. styleOf() gathers the matching rules, old HTML attributes and the
 * element's own style attribute into a cascade of layers, weakest first, and resolve() plays that
 * cascade once without any state and again for each state that a rule depends on. What a state
 * changes is stored as a difference from the stateless style. Results are kept in styled_, under a
 * key made of all that went into them, so that like elements share one.
 */
#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/html/list_item.h"
#include "engine/html/page_compiler.h"
#include "engine/html/scroll_container.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/button.h"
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
  // Any border but "0" gives the same thin line: border="5" is also drawn 1px wide.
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
  // On a table, align moves the table itself by automatic margins: "center" sets both, while
  // "right" sets only the left one, which pushes the table to the right. On other elements it
  // aligns the text.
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
  // The search runs from the back of the list, where the nearest elements are, so a cell in a
  // nested table takes the attributes of the inner table.
  if (table == around.rend()) return hints;
  for (const auto& [name, value] : (*table)->attributes) {
    if (name == "cellpadding") hint(&value, {"padding"});
    if (name == "border") frame(&value);
  }
  return hints;
}

/// How a text alone stands in its element: as what is inside it would.
std::string textAlignOf(const ElementStyle& style) {
  const BoxRules& rules = style.rules;
  // 0 left or top, 0.5 in the middle, 1 right or bottom
  auto along = [&] {
    if (rules.along == FlexJustify::FlexEnd || rules.along == FlexJustify::End) return 1.0;
    return rules.along == FlexJustify::Center || rules.along == FlexJustify::Around ||
                   rules.along == FlexJustify::Evenly
               ? 0.5
               : 0.0;
  };
  auto across = [](CrossAlign align) {
    return align == CrossAlign::Center ? 0.5 : align == CrossAlign::FlexEnd || align == CrossAlign::End ? 1.0 : 0.0;
  };
  // Both are shares from 0 to 1, starting from the text alignment and the vertical one. In a flex
  // box the main axis decides x for a row and y for a column. A row with centred content and
  // FlexEnd across gives x = 0.5 and y = 1, thus "bottomCenter".
  double x = rules.textAlign, y = rules.vertical == CrossAlign::Center ? 0.5 : 0;
  if (rules.display == DisplayKind::Cell) y = across(rules.vertical);
  if (rules.display == DisplayKind::Flex) {
    const double side = rules.isColumn ? across(rules.across) : along();
    // A side of 0 leaves the text alignment in force.
    if (side > 0) x = side;
    y = rules.isColumn ? along() : across(rules.across);
  }
  // Names in the vertical middle are built the other way round, "leftCenter" as against "topLeft",
  // and the very middle is just "center".
  if (y == 0.5) return x == 0 ? "leftCenter" : x == 1 ? "rightCenter" : "center";
  return std::string(y == 0 ? "top" : "bottom") + (x == 0 ? "Left" : x == 1 ? "Right" : "Center");
}

/// What a state changes, of all that the toolkit is told.
ElementStyle::Attributes changes(const ElementStyle::Attributes& always, ElementStyle::Attributes inState) {
  // Drops pairs whose name and value are both the same without the state. This has to come before
  // the renaming below, or a width that stays the same would no longer be recognised.
  std::erase_if(inState, [&](const auto& one) { return std::ranges::find(always, one) != always.end(); });
  // Without the state there may be none of these, and that can be told of a wish only.
  for (auto& [name, value] : inState)
    if (name == "width" || name == "height") name = "wished-" + name;
  return inState;
}

}  // namespace

void PageCompiler::apply(ElementStyle& style, const Declaration& declaration, int line) {
  try {
    style.apply(declaration);
  } catch (const std::exception& failure) {
    // Each pair of property and message is reported once, however many elements it concerns.
    // Foreign markup is not reported at all. In either case the other declarations still apply.
    if (!options_.isForeign && reported_.insert(declaration.name + failure.what()).second)
      warning("{}:{}: {}: {}", options_.source, line, declaration.name, failure.what());
  }
}

/// In the order in which they were written.
std::vector<const StyleRule*> PageCompiler::rulesFor(const ElementFacts& facts, const Surroundings& around) const {
  std::vector<const ElementFacts*> branch{&facts};
  // The element comes first, then its ancestors from the nearest outwards; around.elements has
  // them the other way round.
  branch.insert(branch.end(), around.elements.rbegin(), around.elements.rend());
  std::vector<const StyleRule*> found;
  auto look = [&](const std::string& key) {
    if (const auto known = rules_.find(key); known != rules_.end())
      std::ranges::copy_if(known->second, std::back_inserter(found),
                           [&](const StyleRule* rule) { return rule->selector.matches(branch); });
  };
  // Looks under each key that could lead to this element: the empty one, its tag, its id and its
  // classes. Duplicates are not removed, so a rule filed under two of these keys would be listed
  // twice.
  look({});
  look(facts.tag);
  if (!facts.id.empty()) look("#" + facts.id);
  for (const std::string& name : facts.classes) look("." + name);
  // Sorts by address, which is the written order only as long as the rules lie in memory in that
  // order. The stable sort in styleOf() relies on it for rules of equal weight.
  std::ranges::sort(found);
  return found;
}

// Answers from styled_ when an element with the same spelling, style attribute, hints, inherited
// values and matching rules was resolved before. The returned reference points to an entry owned
// by that map.
const PageCompiler::Styled& PageCompiler::styleOf(const HtmlNode& node, const ElementFacts& facts,
                                                  const Surroundings& around) {
  std::vector<const StyleRule*> rules = rulesFor(facts, around);
  const Declarations hints = hintsOf(node, around.elements);
  const std::string* own = node.attribute("style");

  // Elements for which the same holds share what becomes of it.
  std::string key = node.name + '\1' + (own ? *own : std::string()) + '\1';
  for (const Declaration& hint : hints) key.append(hint.name).append(":").append(hint.value).append("\1");
  auto addAddress = [&](const void* address) { key.append(reinterpret_cast<const char*>(&address), sizeof address); };
  // Inherited values and rules are told apart by address alone, which holds only while those
  // objects stay where they are.
  addAddress(around.inherited.get());
  for (const StyleRule* rule : rules) addAddress(rule);
  std::unique_ptr<const Styled>& known = styled_[key];
  if (known) return *known;

  // Stable, so that of two rules with equal weight the one written later comes later and wins.
  std::ranges::stable_sort(rules, {}, [](const StyleRule* rule) { return rule->selector.weight(); });
  Cascade cascade{around.inherited, {}, node.line};
  auto add = [&](auto begin, auto end) {
    for (auto rule = begin; rule != end; ++rule)
      cascade.layers.push_back({(*rule)->selector.condition(), (*rule)->declarations.get()});
  };
  // Presentational attributes override only the rules that apply to all elements of a tag.
  const auto specific = std::ranges::find_if(rules, [](const auto* rule) { return !rule->selector.isGeneral(); });
  // The layers go from weakest to strongest: general rules, hints, the other rules, the style
  // attribute. So a rule for a class overrides bgcolor, while one for all cells yields to it. The
  // split needs the general rules to be sorted before the others.
  add(rules.begin(), specific);
  cascade.layers.push_back({{}, &hints});
  add(specific, rules.end());
  Declarations ownDeclarations = own ? parseDeclarations(*own) : Declarations();
  // Of a style attribute in foreign markup, only the declarations that isHarmless() accepts are
  // kept.
  if (options_.isForeign) std::erase_if(ownDeclarations, std::not_fn(&ElementStyle::isHarmless));
  // The layers hold bare pointers to hints and ownDeclarations, so the cascade has to be resolved
  // before this method returns.
  cascade.layers.push_back({{}, &ownDeclarations});
  known = std::make_unique<const Styled>(resolve(cascade, node));
  return *known;
}

// Style for words that stand directly in an element, as if they were in a span. It depends only on
// the inherited values and the two flags, which therefore make up the whole key.
const PageCompiler::Styled& PageCompiler::styleOfWords(const Surroundings& around, bool isLink, bool ownsColor) {
  std::string key{isLink ? 'l' : 'w', ownsColor ? 'c' : '-'};
  const void* address = around.inherited.get();
  key.append(reinterpret_cast<const char*>(&address), sizeof address);
  std::unique_ptr<const Styled>& known = styled_[key];
  if (known) return *known;
  HtmlNode nameless;
  // Name and tag are equal, so that appearanceOf() does not look for a toolkit style called
  // "span".
  nameless.tag = nameless.name = "span";
  // Words let the mouse through to what is behind them, unless they are a link.
  Declarations declarations{{"display", "inline"}, {"pointer-events", isLink ? "auto" : "none"}};
  if (ownsColor) declarations.push_back({"color", around.inherited->color});
  known = std::make_unique<const Styled>(resolve({around.inherited, {{{}, &declarations}}, 0}, nameless));
  return *known;
}

/// What the layers say together that hold under the conditions that are chosen.
template <class F>
ElementStyle PageCompiler::apply(const Cascade& cascade, const F& holds) {
  // Starts from the inherited values and lets later layers overwrite earlier ones. The second
  // round repeats only the important declarations: with "color: red !important" in a rule and
  // "color: blue" in the style attribute, the first round ends with blue and the second with red.
  ElementStyle style(*cascade.inherited);
  for (const bool isImportant : {false, true})
    for (const Layer& layer : cascade.layers)
      if (!layer.condition.mask || holds(layer.condition))
        for (const Declaration& declaration : *layer.declarations)
          if (!isImportant || declaration.isImportant) apply(style, declaration, cascade.line);
  return style;
}

// Settles the stateless style first, since it decides the widget's type, on which the attributes
// of all states depend. The states follow as differences from it.
PageCompiler::Styled PageCompiler::resolve(const Cascade& cascade, const HtmlNode& node) {
  std::vector<Style::Condition> conditions;  // of its states, the strongest last
  for (const Layer& layer : cascade.layers) {
    if (!layer.condition.mask) continue;
    // A condition that occurs again moves to the end, so its place is that of its strongest layer:
    // hover, pressed, hover becomes pressed, hover.
    std::erase(conditions, layer.condition);
    conditions.push_back(layer.condition);
  }
  const std::string source = options_.source + ":" + std::to_string(node.line);
  const ElementStyle style = apply(cascade, [](const Style::Condition&) { return false; });
  const std::string appearance = appearanceOf(style, node, source);
  const Ref<const Style> base = baseStyle(appearance, source);
  // A frame that is only looks, such as a panel, can scroll as well.
  const bool isBare = &base->type() == &Widget::type();
  // Only a base style whose type is exactly Widget gives way to another type; a button that
  // scrolls stays a button. Scrolling is asked first, so a list item that scrolls becomes a
  // ScrollContainer.
  Class& type = isBare && style.scrolls      ? ScrollContainer::type()
                : isBare && node.tag == "li" ? ListItem::type()
                                             : base->type();

  Styled styled;
  // When nothing inherited changes, the same object is passed on. Its address is part of the key
  // in styleOf(), so this lets elements at different depths share one result.
  styled.inherited = style.inherited == *cascade.inherited ? cascade.inherited
                                                           : std::make_shared<const InheritedStyle>(style.inherited);
  const ElementStyle::Attributes always = attributesOf(style, type);
  States states;
  for (const Style::Condition& condition : conditions) {
    // Plays the whole cascade again with each layer whose condition is implied by this one, not
    // just the layer that brought the condition in.
    const ElementStyle inState =
        apply(cascade, [&](const Style::Condition& other) { return condition.implies(other); });
    states.emplace_back(condition, changes(always, attributesOf(inState, type)));
    for (const auto& [name, value] : states.back().second) styled.changesColor |= name == "color";
    // A hover state makes widgetStyle() switch off "phantom", so a plain element would start to
    // take the mouse. This notes that clicks are not meant for it.
    styled.passesClicks |= isPlainElement(type) && condition.mask & StateHover;
  }
  styled.style = widgetStyle(new Style(*base, type, appearance, source), always, states);
  styled.boxes = boxesOf(cascade, conditions, type, node.tag);
  styled.scrolls = style.scrolls && type.isA(ScrollContainer::type());
  styled.passesClicks |= &type == &ScrollContainer::type();

  const ElementStyle::Attributes own = style.attributes();
  const BoxRules& rules = styled.boxes->always();
  // The box of a mere run of text. An element counts as a phrase if its box differs from this
  // model in nothing but text alignment and the ownership of colour and font, if it has no states,
  // and if it sets no attribute of its own besides "phantom".
  BoxRules phrase;
  phrase.display = DisplayKind::Inline;
  phrase.isInline = true;
  phrase.textAlign = rules.textAlign;
  phrase.ownsColor = rules.ownsColor;
  phrase.ownsFont = rules.ownsFont;
  styled.isPhrase = rules == phrase && conditions.empty() &&
                    std::ranges::all_of(own, [](const auto& attribute) { return attribute.first == "phantom"; });
  return styled;
}

// Works out the box without states, then one for each combination of the states that change it.
// States that leave the box alone are not listed, which keeps the table small.
std::shared_ptr<const BoxVariants> PageCompiler::boxesOf(const Cascade& cascade,
                                                         const std::vector<Style::Condition>& conditions,
                                                         const Class& type, const std::string& tag) {
  auto boxIn = [&](const auto& holds) {
    BoxRules rules = apply(cascade, holds).rules;
    rules.isBreak = tag == "br";
    rules.isPicture = tag == "img";
    rules.isFirm = !isPlainElement(type);
    if (type.isA(Button::type()) && rules.display == DisplayKind::Block) rules.content = CrossAlign::Center;
    if (rules.display == DisplayKind::Cell &&
        (rules.vertical == CrossAlign::Center || rules.vertical == CrossAlign::End))
      rules.content = rules.vertical;
    return rules;
  };
  auto boxes = std::make_shared<BoxVariants>();
  boxes->rules.push_back(boxIn([](const Style::Condition&) { return false; }));
  for (const Style::Condition& condition : conditions) {
    if (boxIn([&](const Style::Condition& other) { return condition.implies(other); }) == boxes->always()) continue;
    // The table has two to the power of the conditions as its size, so 8 of them already mean 256
    // sets of rules. Conditions beyond that are reported and do not affect the box.
    constexpr std::size_t kMost = 8;  // since each set of them has its own rules
    if (boxes->conditions.size() == kMost) {
      warning("{}: <{}> has another place in too many states", options_.source, tag);
      break;
    }
    boxes->conditions.push_back(condition);
  }
  // The bits of the index are read as in BoxVariants::in(), where bit i stands for conditions[i].
  // With two conditions, index 2 means the second alone and 3 means both. Index 0 was filled
  // above.
  for (std::size_t which = 1; which < std::size_t{1} << boxes->conditions.size(); ++which)
    boxes->rules.push_back(boxIn([&](const Style::Condition& condition) {
      const auto found = std::ranges::find(boxes->conditions, condition);
      return found != boxes->conditions.end() && which >> (found - boxes->conditions.begin()) & 1;
    }));
  return boxes;
}

/// The name of the toolkit's style that an element begins as.
std::string PageCompiler::appearanceOf(const ElementStyle& style, const HtmlNode& node, const std::string& source) {
  // An appearance named in CSS comes first, then the spelling of the tag, then the default. A name
  // that equals the tag, or the tag in capitals, is ordinary HTML and is not looked up.
  if (!style.appearance.empty()) return style.appearance;
  // A tag that is spelled like a style, such as "GoldButton", names that style.
  if (!options_.isForeign && node.name != node.tag && node.name != toUpper(node.tag)) {
    if (!LayoutLoader::the().styleClass(node.name).empty()) return node.name;
    warning("{}: there is no style {}", source, node.name);
  }
  return style.scrolls ? ScrollContainer::type().name().text() : "UIWidget";
}

Ref<const Style> PageCompiler::baseStyle(const std::string& appearance, const std::string& source) {
  try {
    return LayoutLoader::the().style(appearance);
  } catch (const std::exception& failure) {
    if (!options_.isForeign) warning("{}: {}", source, failure.what());
    // An unknown style costs the element its looks, not its place: it goes on as a bare Widget,
    // which resolve() may still turn into a scrolling one or a list item.
    return Style::ofClass(Widget::type());
  }
}

// Lists what the toolkit is told for one state of the element. Plain elements also get defaults
// for text, size and mouse, which other widgets have from their own style.
ElementStyle::Attributes PageCompiler::attributesOf(const ElementStyle& style, const Class& type) {
  const InheritedStyle& inherited = style.inherited;
  const bool isPlain = isPlainElement(type);
  ElementStyle::Attributes attributes;
  if (isPlain) {
    attributes = {{"pads-text", "true"}, {"auto-fit", "height"}, {"focusable", "false"}};
    // Elements let the mouse through; one that scrolls needs the wheel.
    attributes.emplace_back("phantom", type.isA(ScrollArea::type()) ? "false" : "true");
    attributes.emplace_back("text-wrap", inherited.whiteSpace.wraps ? "true" : "false");
    if (inherited.lineHeight) {
      // Without a font of its own, the standard font gives the size. A share of 1.5 at size 11 is
      // 16.5, rounded to 17, and the fixed pixels are added after that.
      const double size = (inherited.font.empty() ? Font::standard() : Font::named(inherited.font))->size();
      const int height =
          static_cast<int>(std::lround(inherited.lineHeight->share * size)) + inherited.lineHeight->pixels;
      attributes.emplace_back("line-height", std::to_string(height));
    }
  }
  if (&type == &ListItem::type()) attributes.emplace_back("marker", std::to_string(static_cast<int>(inherited.marker)));
  // A window hands colour and font down to what is in it. Its own text is the caption, which looks like all captions.
  if (!type.isA(WindowWidget::type())) {
    // Plain elements take the inherited colour and font as they are. Another widget, such as a
    // button, keeps those of its toolkit style unless its own rules set them.
    if (!inherited.color.empty() && (isPlain || style.rules.ownsColor))
      attributes.emplace_back("color", inherited.color);
    if (!inherited.font.empty() && (isPlain || style.rules.ownsFont)) attributes.emplace_back("font", inherited.font);
  }
  for (auto& attribute : style.attributes()) attributes.push_back(std::move(attribute));
  if (isPlain) {
    // The CSS value covers only the horizontal side, so it is replaced by one that also takes
    // vertical and flex alignment into account.
    std::erase_if(attributes, [](const auto& attribute) { return attribute.first == "text-align"; });
    attributes.emplace_back("text-align", textAlignOf(style));
  }
  if (style.rules.display == DisplayKind::None) attributes.emplace_back("visible", "false");
  return attributes;
}

Ref<const Style> PageCompiler::widgetStyle(Ref<Style> made, const ElementStyle::Attributes& always,
                                           const States& states) {
  Class& type = made->type();
  auto add = [&](const auto& attribute, auto&& to) {
    try {
      // An attribute has to name a property of the widget's class, except for those that begin
      // with "anchors.". One that does not, or whose value is refused, is reported and left out,
      // and the rest still apply.
      const Member* member = type.find(Name(memberName(attribute.first)));
      if (!attribute.first.starts_with("anchors.") && (!member || !member->isProperty()))
        throw std::runtime_error("there is no such property");
      to(Attribute(attribute.first, Value(attribute.second), type));
    } catch (const std::exception& failure) {
      if (!options_.isForeign) warning("{}: {}: {}", made->source(), attribute.first, failure.what());
    }
  };
  for (const auto& attribute : always) add(attribute, [&](const Attribute& a) { made->add(a); });
  int known = 0;
  for (const auto& [condition, changes] : states) {
    for (const auto& change : changes) add(change, [&](const Attribute& a) { made->add(condition, a); });
    // Gathers the bits of all conditions, so that the style watches just the states on which
    // something depends.
    known |= condition.mask;
  }
  made->watch(known);
  // It has to hear what changes it.
  if (known & (StateHover | StatePressed | StateFocus)) made->add(Attribute("phantom", false, type));
  // attributesOf() gave plain elements "focusable" as false, and a style that depends on the focus
  // needs a widget that can get it.
  if (known & StateFocus) made->add(Attribute("focusable", true, type));
  made->finish();
  return made;
}

}  // namespace qn
