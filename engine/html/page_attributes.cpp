/*
 * Sorts the attributes of an element by what they need: fixed values are returned as widget
 * properties, while events, bound expressions, links and web pictures are recorded in the
 * PagePart. A leading star marks an expression, a leading "on" marks statements, and the rest is
 * plain text or a value read from it. Both kinds of code go through expression or statements,
 * which note the names used, compile, and report a fault with its place before returning null.
 * Text with expressions in double braces takes the same path through boundText.
 */
#include <algorithm>

#include "engine/html/element_events.h"
#include "engine/html/page_compiler.h"
#include "engine/script/script_host.h"
#include "engine/system/web_address.h"
#include "engine/toolkit/library/check_box.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/window_widget.h"

// What the attributes of elements mean, and the code in them.

namespace qn {

namespace {

/// Attributes whose HTML name differs from the widget's property.
constexpr std::pair<std::string_view, std::string_view> kRenamed[] = {
    {"src", "image-source"}, {"min", "minimum"}, {"max", "maximum"}, {"maxlength", "max-length"}};

/// Read elsewhere, or of no meaning for a widget.
constexpr std::string_view kNotForWidgets[] = {"id",          "class",  "style",  "for",     "type",    "href",
                                               "alt",         "rel",    "target", "align",   "valign",  "cellpadding",
                                               "cellspacing", "vspace", "hspace", "border",  "bgcolor", "colspan",
                                               "rowspan",     "width",  "height", "selected"};

/// As a template means it: "" and the attribute's own name stand for true.
Value plainValue(std::string_view name, const std::string& text) {
  std::string joined = memberName(name);
  joined[0] = toUpper({joined.data(), 1})[0];
  if (text.empty() || text == "true" || text == joined) return true;
  if (text == "false") return false;
  // A whole number is stored as such and others as a double: "40" becomes 40, "0.5" stays 0.5.
  if (const auto number = toNumber(text))
    return *number == static_cast<double>(roundToWhole(*number)) ? Value(roundToWhole(*number)) : Value(*number);
  if (toLower(trim(text)) == "true") return true;
  return text;
}

}  // namespace

std::vector<Attribute> PageCompiler::readAttributes(const HtmlNode& node, PagePart& part, Class& type,
                                                    const Surroundings& around) {
  std::vector<Attribute> own;
  const std::string source = options_.source + ":" + std::to_string(node.line);
  // A value that the widget's class refuses costs only that attribute: the exception ends here as
  // a warning, or silently for foreign markup, and the other attributes are still read.
  auto add = [&](const std::string& name, const Value& value) {
    try {
      own.emplace_back(name, value, type);
    } catch (const std::exception& failure) {
      if (!options_.isForeign) warning("{}: {}: {}", source, name, failure.what());
    }
  };
  if (!part.facts->id.empty() && !isPlainElement(type)) add("id", part.facts->id);
  bool isPointedAt = false;
  // A value may need the range that stands behind it.
  HtmlNode::Attributes attributes = node.attributes;
  // Names ending in "value", with or without a star, move to the back and the others keep their
  // order: value, min, max is read as min, max, value. The sorting works on a copy, so the node
  // stays as it was.
  std::ranges::stable_partition(attributes, [](const auto& a) { return !a.first.ends_with("value"); });
  for (const auto& [given, value] : attributes) {
    const bool isBound = given.starts_with('*');
    // The star is cut off before the renaming, so a bound "*src" reaches the same property as a
    // plain "src".
    std::string name = given.substr(isBound);
    for (auto [html, own] : kRenamed)
      if (name == html) name = own;
    if (name == "title") name = type.isA(WindowWidget::type()) ? "text" : "tooltip";
    // This branch ends in continue for each attribute, so no event or binding of foreign markup is
    // compiled here. A starred title is taken as literal text, and a picture needs a web address.
    if (options_.isForeign) {
      // Untrusted markup may only set a widget's picture and tooltip.
      if (name == "href" && node.tag == "a") part.link = value;
      if (name == "tooltip") add(name, value);
      if (name == "image-source" && node.tag == "img" && isWebAddress(value)) part.picture = value;
      isPointedAt |= name == "tooltip";
      continue;
    }
    if (!isBound && name.starts_with("on")) {
      const std::string context = "Event Error[" + name + "]: " + value;
      if (!isKnownEvent(name)) {
        warning("[{}]:{} Event {} does not exist.", options_.source, part.facts->id, name);
        continue;
      }
      // The event is recorded even if its code did not compile and the function is null. Its name
      // still counts below, where it is decided whether the element keeps its clicks.
      part.events.push_back(
          {name, context, statements(value, context, part.place, {"self", "event", "target"}, around.rowNames)});
      isPointedAt = true;
    } else if (isBound) {
      const std::string context = "Attribute Error[" + given + "]: " + value;
      if (name == "checked" || name == "value") {
        // An expression that cannot be assigned to, such as "self.tab == 1", binds one way only: a click on the box is
        // taken back unless the controller answers it.
        std::string assignment = value + " = value";
        // Assign only on a real change: the binding also sets the widget, and assigning to a read-only property then
        // would hide it behind a field.
        if (name == "checked") assignment = "if not (" + value + ") ~= not value then " + assignment + " end";
        // For "self.on" the checked code reads "if not (self.on) ~= not value then self.on = value
        // end". Each "not" makes a plain boolean, so a missing field equals an unchecked box and
        // is not written.
        auto back = ScriptHost::the().compile(assignment, part.place.source,
                                              templateParameters({"self", "value", "target"}, around.rowNames));
        // A failure to compile is expected here and not reported. For "checked" the entry is kept
        // without a function, which marks the box as bound one way; for "value" it is left out.
        if (back.function || name == "checked")
          part.assignments.push_back({given, "Attribute error[" + given + "]: " + value, back.function});
      }
      if (name == "if") name = "condition-if";
      // A faulty expression has already been reported and adds no binding, so the property keeps
      // its own value.
      if (auto code = expression(value, context, part, around))
        part.values.push_back({memberName(name), context, {{{}, std::move(code)}}});
      isPointedAt |= name == "tooltip";
    } else if (name == "for") {
      if (node.tag == "label") part.labelFor = value;
      isPointedAt |= node.tag == "label";
    } else if (name == "value" && type.isA(ComboBox::type())) {
      // This must come before the general "value" case below: a combo box's value names one of its
      // options and is kept in the part for that choice.
      part.chosenOption = value;
    } else if (name == "name") {
      const std::string* kind = node.attribute("type");
      // The name only matters for radio buttons, written either as their own tag or as an input of
      // that type.
      if (type.isA(CheckBox::type()) && (node.tag == "radio" || (kind && *kind == "radio"))) part.choice = value;
    } else if (name == "value" && !type.find("value")) {
      // A widget without a property of this name shows the value as its text, as a button does.
      add("text", value);
    } else if (name == "hidden") {
      // The presence of the attribute is what counts, as in HTML: hidden="false" hides too. The
      // same holds for readonly.
      add("visible", false);
    } else if (name == "readonly") {
      add("editable", false);
    } else if (name == "image-source") {
      // A web address is only noted in the part, while any other source is set as a property
      // straight away.
      if (isWebAddress(value))
        part.picture = value;
      else
        add(name, value);
    } else if (name == "text" || name == "tooltip" || name == "placeholder") {
      // These skip plainValue, so that a tooltip of "5" or "true" stays text instead of turning
      // into a number or a boolean.
      add(name, value);
      isPointedAt |= name == "tooltip";
    } else if (std::ranges::find(kNotForWidgets, name) == std::end(kNotForWidgets)) {
      add(name, plainValue(name, value));
    }
  }
  // The mouse flags below concern plain elements only; a widget of another class leaves here.
  if (!isPlainElement(type)) return own;
  if (isPointedAt || !part.link.empty() || node.attribute("draggable")) part.hearsMouse = true;
  const bool isClicked = std::ranges::any_of(part.events, [](const BoundCode& event) {
    return event.name == "onclick" || event.name.starts_with("onmouse") || event.name.starts_with("ondrag");
  });
  // A tooltip alone makes the element hear the mouse but lets clicks through to what lies behind.
  // An onclick, mouse or drag event, a label's target or a link makes it keep them.
  part.passesClicks = (part.passesClicks || isPointedAt) && !isClicked && part.labelFor.empty() && part.link.empty();
  return own;
}

BoundValue PageCompiler::boundText(const std::string& text, const PagePart& part, const Surroundings& around) {
  BoundValue bound{"text", "Attribute Error[text]: " + text, {}};
  std::size_t done = 0;
  while (true) {
    const std::size_t open = text.find("{{", done), close = open == text.npos ? open : text.find("}}", open);
    // "Hi {{name}}!" gives three pieces: "Hi ", the expression name, and "!". If the closing
    // braces are missing, everything from there on, braces included, stays literal text. An
    // expression that fails to compile drops only its own piece.
    const std::size_t end = close == text.npos ? text.size() : open;
    if (end != done) bound.pieces.push_back({text.substr(done, end - done), {}});
    if (close == text.npos) break;
    if (auto code = expression(text.substr(open + 2, close - open - 2), bound.context, part, around))
      bound.pieces.push_back({{}, std::move(code)});
    done = close + 2;
    if (done >= text.size()) break;
  }
  return bound;
}

Ref<Expression> PageCompiler::expression(const std::string& text, const std::string& context, const PagePart& part,
                                         const Surroundings& around) {
  // Names are noted before compiling, so they are recorded even if the text turns out to be
  // faulty.
  names_.noteIn(text, part.place.source);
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
  names_.noteIn(text, place.source);
  auto compiled = ScriptHost::the().compile(text, place.source, templateParameters(parameters, rowNames));
  // The compiler hands back its error as text here instead of throwing. Callers get a null
  // function then and have to allow for it.
  if (!compiled.function) reportTemplateFault(compiled.error, context, place);
  return compiled.function;
}

}  // namespace qn
