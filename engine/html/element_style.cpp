/*
 * Turns style declarations, one at a time, into layout rules, inherited values and a list of
 * attributes for the toolkit's widget. apply() fills in variables, then looks the property up in a
 * table of readers; a name without a reader becomes an attribute as it stands. Readers overwrite
 * what earlier ones set, so the declaration that should win has to be applied last. Margins,
 * paddings and borders gather in sides_ and become attributes only in attributes(), which
 * therefore follows the last apply().
 */
#include "engine/html/element_style.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/text.h"
#include "engine/html/style_values.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {

namespace {

// These values index kSides, sides_ and the tables in setSides() and setMargin(), so the order has
// to stay the same in all of them.
enum Side { Top, Right, Bottom, Left };
constexpr const char* kSides[] = {"top", "right", "bottom", "left"};

// N follows from the braced list, while T has to be named by the caller. An unknown value goes to
// refuse(), which must not return, because no result follows it.
template <class T, std::size_t N>
T choice(std::string_view value, const std::pair<std::string_view, T> (&choices)[N]) {
  for (const auto& [name, choice] : choices)
    if (name == value) return choice;
  refuse(value);
}

// Serves align-items, align-self and vertical-align, hence the words of both flexible boxes and
// table cells. Start and FlexStart stay apart because only the latter changes sides when lines are
// wrapped in reverse; the same goes for the two ends.
CrossAlign acrossOf(std::string_view value) {
  return choice<CrossAlign>(value, {{"stretch", CrossAlign::Stretch},
                                    {"normal", CrossAlign::Stretch},
                                    {"flex-start", CrossAlign::FlexStart},
                                    {"start", CrossAlign::Start},
                                    {"top", CrossAlign::Start},
                                    {"center", CrossAlign::Center},
                                    {"middle", CrossAlign::Center},
                                    {"flex-end", CrossAlign::FlexEnd},
                                    {"end", CrossAlign::End},
                                    {"bottom", CrossAlign::End},
                                    {"baseline", CrossAlign::Baseline}});
}

FlexJustify alongOf(std::string_view value) {
  return choice<FlexJustify>(value, {{"flex-start", FlexJustify::FlexStart},
                                     {"start", FlexJustify::Start},
                                     {"left", FlexJustify::Start},
                                     {"center", FlexJustify::Center},
                                     {"flex-end", FlexJustify::FlexEnd},
                                     {"end", FlexJustify::End},
                                     {"right", FlexJustify::End},
                                     {"space-between", FlexJustify::Between},
                                     {"space-around", FlexJustify::Around},
                                     {"space-evenly", FlexJustify::Evenly}});
}

}  // namespace

/// How each property is read. What is not here is a property of the widget itself.
struct PropertyReaders {
  using Reader = void (*)(ElementStyle& style, std::string_view value);
  using Readers = std::unordered_map<std::string, Reader>;
  static const Readers& all();

  static void display(ElementStyle& s, std::string_view value) {
    // "inline-flex" gives isInline and DisplayKind::Flex: how the element stands among its
    // neighbours is kept apart from how its own children are laid out.
    s.rules.isInline = value.starts_with("inline");
    s.rules.display = choice<DisplayKind>(value, {{"block", DisplayKind::Block},
                                                  {"inline", DisplayKind::Inline},
                                                  {"inline-block", DisplayKind::Block},
                                                  {"flex", DisplayKind::Flex},
                                                  {"inline-flex", DisplayKind::Flex},
                                                  {"table", DisplayKind::Table},
                                                  {"table-row-group", DisplayKind::RowGroup},
                                                  {"table-row", DisplayKind::Row},
                                                  {"table-cell", DisplayKind::Cell},
                                                  {"none", DisplayKind::None}});
  }
  static void flex(ElementStyle& s, std::string_view value) {
    BoxRules& rules = s.rules;
    if (value == "none" || value == "initial") {
      rules.grow = 0;
      rules.shrink = value == "initial";
      rules.basis = {};
      return;
    }
    const auto parts = valuesOf(value);
    if (parts.empty() || parts.size() > 3) refuse(value);
    // A factor that is not named counts as 1, and the basis is a zero length rather than an empty
    // one. "flex: 2" thus gives grow 2, shrink 1 and a basis of nothing.
    rules.grow = rules.shrink = 1;
    rules.basis = Length();
    int factors = 0;
    for (std::string_view part : parts) {
      // Only the first two numbers are factors; a third is read as a length. In "1 1 0" the 0 is
      // therefore the basis.
      if (const auto number = toNumber(part); number && factors < 2)
        (factors++ == 0 ? rules.grow : rules.shrink) = *number;
      else
        rules.basis = lengthOf(part);
    }
  }
  // Also reads font-family, and font-weight passes it "bold" or "default". Each replaces the whole
  // font, so the last of them holds.
  static void font(ElementStyle& s, std::string_view value) {
    s.inherited.font = std::string(value);
    s.rules.ownsFont = true;
  }
  static void textAlign(ElementStyle& s, std::string_view value) {
    // Children get the number through `inherited`. The element's own copy in the rules starts out
    // as the parent's value, so both have to change together.
    s.inherited.textAlign = s.rules.textAlign =
        choice<double>(value, {{"left", 0}, {"start", 0}, {"justify", 0}, {"center", 0.5}, {"right", 1}, {"end", 1}});
    s.set("text-align", value == "center" ? "center" : value == "right" ? "rightCenter" : "leftCenter");
  }
  /// A size in pixels is set on the widget, so that code can change it; a percentage is left to the page's layout.
  template <std::optional<Length> BoxRules::*Member>
  static void size(ElementStyle& s, std::string_view value, const char* own, const char* none) {
    // Only the width has this flag, and each width declaration sets it anew. "max-content" turns
    // it on, which keeps a flex item from being stretched; a later "100px" turns it off.
    if (Member == &BoxRules::width) s.rules.fitsContent = value.ends_with("-content");
    const auto length = lengthOf(value);
    s.rules.*Member = length && length->share != 0 ? length : std::nullopt;
    // For a width, "100px" sets `width`, whereas a percentage or a value without a length sets
    // `wished-width` to -1; set() drops the other of the pair each time.
    if (length && length->share == 0)
      s.set(own, std::to_string(length->pixels));
    else if (none)
      s.set(none, "-1");
  }
  // The side is a template argument because a reader is a plain function pointer: a lambda that
  // captured the side could not become one.
  template <int Side>
  static void addSide(Readers& to) {
    const std::string name = kSides[Side];
    to["margin-" + name] = [](ElementStyle& s, std::string_view v) { s.setMargin(Side, v); };
    to["padding-" + name] = [](ElementStyle& s, std::string_view v) { s.sides_[Side].padding = pixelsOf(v); };
    for (const char* part : {"", "-width", "-color", "-style"})
      to["border-" + name + part] = [](ElementStyle& s, std::string_view v) { s.setBorder(Side, v); };
  }
  static Readers withSides(Readers readers) {
    addSide<Top>(readers);
    addSide<Right>(readers);
    addSide<Bottom>(readers);
    addSide<Left>(readers);
    return readers;
  }
  // Here one to four values are spread over the sides: "1px 2px" gives 1 to top and bottom and 2
  // to right and left. The plain `border` instead hands its whole value to each side.
  static void borders(ElementStyle& s, std::string_view value) {
    s.setSides(value, [](ElementStyle& s, int side, std::string_view part) { s.setBorder(side, part); });
  }
  static void listStyle(ElementStyle& s, std::string_view value) {
    for (std::string_view part : valuesOf(value))
      if (part != "inside" && part != "outside")
        s.inherited.marker = choice<ListMarker>(
            part, {{"none", ListMarker::None}, {"disc", ListMarker::Disc}, {"decimal", ListMarker::Decimal}});
  }
  static void overflow(ElementStyle& s, std::string_view value) {
    // Of two values the last alone decides: "hidden auto" scrolls and clips. The reader of
    // overflow-x looks at `scrolls`, so a scrolling element goes on clipping even with
    // "overflow-x: visible" after it.
    const auto parts = valuesOf(value);
    if (parts.empty()) refuse(value);
    s.scrolls = parts.back() == "auto" || parts.back() == "scroll";
    s.rules.keepsBar = parts.back() == "scroll";
    s.set("clipping", parts.back() == "visible" ? "false" : "true");
  }
  static void background(ElementStyle& s, std::string_view value) {
    for (std::string_view part : valuesOf(value)) {
      if (part.starts_with("url("))
        s.set("image-source", addressOf(part));
      else if (part == "repeat")
        s.set("image-repeated", "true");
      else if (part != "no-repeat")
        s.set("background-color", colorOf(part));
    }
  }
};

const PropertyReaders::Readers& PropertyReaders::all() {
  using S = ElementStyle;
  using V = std::string_view;
  // Built once, on the first call, and never freed, so the readers stay usable until the program
  // ends. The lambdas capture nothing, which lets them turn into function pointers.
  static const auto* readers = new Readers(withSides({
      {"appearance", [](S& s, V v) { s.appearance = v; }},
      {"display", &display},
      {"position",
       [](S& s, V v) {
         s.rules.isAbsolute =
             choice<bool>(v, {{"absolute", true}, {"fixed", true}, {"relative", false}, {"static", false}});
         s.rules.isRelative = v == "relative";
       }},
      {"top", [](S& s, V v) { s.rules.top = lengthOf(v); }},
      {"right", [](S& s, V v) { s.rules.right = lengthOf(v); }},
      {"bottom", [](S& s, V v) { s.rules.bottom = lengthOf(v); }},
      {"left", [](S& s, V v) { s.rules.left = lengthOf(v); }},
      {"inset",
       [](S& s, V v) {
         s.setSides(v, [](S& s, int side, V v) {
           (side == Top ? s.rules.top : side == Right ? s.rules.right : side == Bottom ? s.rules.bottom : s.rules.left) =
               lengthOf(v);
         });
       }},
      {"width", [](S& s, V v) { size<&BoxRules::width>(s, v, "width", "wished-width"); }},
      {"height", [](S& s, V v) { size<&BoxRules::height>(s, v, "height", "wished-height"); }},
      {"min-width",
       [](S& s, V v) {
         size<&BoxRules::minimumWidth>(s, v, "min-width", nullptr);
         // Even a minimum of 0 sets this: the flex layout then lets the item shrink below its
         // content, which "auto" allows only if the item clips.
         s.rules.isSoftWidth = v != "auto";
       }},
      {"min-height",
       [](S& s, V v) {
         size<&BoxRules::minimumHeight>(s, v, "min-height", nullptr);
         s.rules.isSoftHeight = v != "auto";
       }},
      {"max-width", [](S& s, V v) { size<&BoxRules::maximumWidth>(s, v, "max-width", nullptr); }},
      {"max-height", [](S& s, V v) { size<&BoxRules::maximumHeight>(s, v, "max-height", nullptr); }},

      {"margin", [](S& s, V v) { s.setSides(v, [](S& s, int side, V v) { s.setMargin(side, v); }); }},
      {"padding", [](S& s, V v) { s.setSides(v, [](S& s, int side, V v) { s.sides_[side].padding = pixelsOf(v); }); }},
      {"border",
       [](S& s, V v) {
         for (int side = 0; side < 4; ++side) s.setBorder(side, v);
       }},
      {"border-width", &borders},
      {"border-color", &borders},
      {"border-style", &borders},
      {"border-collapse",
       [](S& s, V v) {
         s.rules.collapsesBorders = choice<bool>(v, {{"collapse", true}, {"separate", false}});
       }},

      {"flex-direction",
       [](S& s, V v) {
         s.rules.isColumn = v.starts_with("column");
         s.rules.isReversed = v.ends_with("reverse");
       }},
      {"flex-wrap",
       [](S& s, V v) {
         s.rules.wraps = choice<bool>(v, {{"nowrap", false}, {"wrap", true}, {"wrap-reverse", true}});
         s.rules.isWrapReversed = v == "wrap-reverse";
       }},
      {"flex-flow",
       [](S& s, V v) {
         // "nowrap" contains "wrap" too, so "column nowrap" goes to flex-direction and flex-wrap
         // in turn. Asking all() again works because readers run only once the table exists.
         for (V part : valuesOf(v)) all().at(part.find("wrap") != part.npos ? "flex-wrap" : "flex-direction")(s, part);
       }},
      {"flex", &flex},
      {"flex-grow", [](S& s, V v) { s.rules.grow = toNumber(v).value_or(0); }},
      {"flex-shrink", [](S& s, V v) { s.rules.shrink = toNumber(v).value_or(1); }},
      {"flex-basis", [](S& s, V v) { s.rules.basis = lengthOf(v); }},
      {"justify-content", [](S& s, V v) { s.rules.along = v == "normal" ? FlexJustify::FlexStart : alongOf(v); }},
      {"align-content",
       [](S& s, V v) { s.rules.lines = v == "stretch" || v == "normal" ? std::nullopt : std::optional(alongOf(v)); }},
      {"align-items", [](S& s, V v) { s.rules.across = acrossOf(v); }},
      {"align-self", [](S& s, V v) { s.rules.self = v == "auto" ? std::nullopt : std::optional(acrossOf(v)); }},
      {"vertical-align", [](S& s, V v) { s.rules.vertical = acrossOf(v); }},
      {"gap",
       [](S& s, V v) {
         const auto parts = valuesOf(v);
         if (parts.empty()) refuse(v);
         // Row gap first: "4px 8px" gives 4 between rows and 8 between columns, while a single
         // value is both first and last and serves for both.
         s.rules.rowGap = pixelsOf(parts.front());
         s.rules.columnGap = pixelsOf(parts.back());
       }},
      {"row-gap", [](S& s, V v) { s.rules.rowGap = pixelsOf(v); }},
      {"column-gap", [](S& s, V v) { s.rules.columnGap = pixelsOf(v); }},
      {"table-layout", [](S& s, V v) { s.rules.hasEqualColumns = v == "fixed"; }},
      {"border-spacing", [](S& s, V v) { s.rules.rowGap = s.rules.columnGap = pixelsOf(v); }},

      {"color",
       [](S& s, V v) {
         s.inherited.color = colorOf(v);
         s.rules.ownsColor = true;
       }},
      {"font", &font},
      {"font-family", &font},
      {"font-weight", [](S& s, V v) { font(s, v == "bold" || v == "bolder" || v == "700" ? "bold" : "default"); }},
      {"text-align", &textAlign},
      {"line-height",
       [](S& s, V v) {
         // A bare number is a share of the font's size.
         const auto factor = toNumber(v);
         s.inherited.lineHeight = factor ? Length{*factor, 0} : lengthOf(v);
       }},
      {"white-space",
       [](S& s, V v) {
         // The braces without names follow the member order of WhiteSpace: wraps, keepsBlanks,
         // keepsLines. Moving `wraps` there would change what "pre" means here.
         s.inherited.whiteSpace = choice<WhiteSpace>(v, {{"normal", {}},
                                                         {"nowrap", {.wraps = false}},
                                                         {"pre", {false, true, true}},
                                                         {"pre-wrap", {true, true, true}},
                                                         {"pre-line", {.keepsLines = true}}});
       }},
      {"list-style", &listStyle},
      {"list-style-type", &listStyle},
      {"overflow", &overflow},
      {"overflow-y", &overflow},
      {"overflow-x", [](S& s, V v) { s.set("clipping", s.scrolls || v != "visible" ? "true" : "false"); }},
      {"visibility",
       [](S& s, V v) {
         s.set("concealed",
               choice<const char*>(v, {{"visible", "false"}, {"hidden", "true"}, {"collapse", "true"}}));
       }},
      {"pointer-events", [](S& s, V v) { s.set("phantom", v == "none" ? "true" : "false"); }},
      {"background", &background},
      {"background-color", [](S& s, V v) { s.set("background-color", colorOf(v)); }},
      {"background-image", [](S& s, V v) { s.set("image-source", v == "none" ? std::string() : addressOf(v)); }},
      // Accepted and ignored.
      {"cursor", [](S&, V) {}},
      {"box-sizing", [](S&, V) {}},
      {"user-select", [](S&, V) {}},
  }));
  return *readers;
}

// Works from the last "var(" backwards, so an inner call is replaced before the one around it:
// with --b being 4px, "var(--a, var(--b))" first becomes "var(--a, 4px)". Each round replaces one
// call; the limit of 100 ends the loop when a variable leads back to itself, and what is left then
// stays in the text.
std::string ElementStyle::filledIn(std::string value) const {
  for (int count = 0; count < 100; ++count) {
    const std::size_t begin = value.rfind("var(");
    const std::size_t end = begin == value.npos ? begin : value.find(')', begin);
    if (end == value.npos) break;
    // This is a view into `value`, so the name and the fallback are copied out of it before
    // replace() changes the text underneath.
    const std::string_view call = std::string_view(value).substr(begin + 4, end - begin - 4);
    const std::size_t comma = call.find(',');
    const std::string name(trim(call.substr(0, comma)));
    std::optional<std::string> found;
    if (inherited.variables)
      if (auto own = inherited.variables->find(name); own != inherited.variables->end()) found = own->second;
    // The page's variables come first, under their full name; the toolkit is asked without the two
    // dashes, for "--accent" as "accent".
    if (!found && name.starts_with("--")) found = LayoutLoader::the().variable(name.substr(2));
    if (!found && comma != call.npos) found = std::string(trim(call.substr(comma + 1)));
    if (!found) throw std::runtime_error("there is no variable \"" + name + "\"");
    value.replace(begin, end + 1 - begin, *found);
  }
  return value;
}

// A name without a reader is turned down as well, because apply() would pass it on to the widget
// as it stands; variables have no reader either. The value is looked at as written, before
// filledIn(), so any opening bracket in `background` is enough: "background: rgb(1, 2, 3)" is
// refused, while the same colour in background-color is not.
bool ElementStyle::isHarmless(const Declaration& declaration) {
  const std::string& name = declaration.name;
  if (name == "appearance" || name == "position" || name == "pointer-events") return false;
  // These could name a file, also by way of a variable.
  if (name == "background-image" || (name == "background" && declaration.value.find('(') != std::string::npos))
    return false;
  return PropertyReaders::all().contains(name);
}

void ElementStyle::apply(const Declaration& declaration) {
  const std::string& name = declaration.name;
  if (name.starts_with("--")) {
    // The map may be shared with the parent and its other children, so it is copied before it
    // changes.
    auto variables = inherited.variables ? std::make_shared<std::map<std::string, std::string>>(*inherited.variables)
                                         : std::make_shared<std::map<std::string, std::string>>();
    // Filled in right away, against the map as it was: "--a" may build on its own earlier value,
    // and a later change of another variable does not reach this one. If filledIn() throws, the
    // old map stays.
    variables->insert_or_assign(name, filledIn(declaration.value));
    inherited.variables = std::move(variables);
    return;
  }
  const std::string value = filledIn(declaration.value);
  const auto& readers = PropertyReaders::all();
  if (auto reader = readers.find(name); reader != readers.end()) return reader->second(*this, value);
  set(name, value);
}

// Keeps at most one entry for each name, the new one going to the end. The counterpart of a size
// goes as well: "width: 50%" after "width: 100px" removes `width` and leaves only `wished-width`.
void ElementStyle::set(std::string name, std::string value) {
  // Of two sizes, the later one holds.
  const std::string other = name == "width"           ? "wished-width"
                            : name == "wished-width"  ? "width"
                            : name == "height"        ? "wished-height"
                            : name == "wished-height" ? "height"
                                                      : name;
  std::erase_if(attributes_, [&](const auto& known) { return known.first == name || known.first == other; });
  attributes_.emplace_back(std::move(name), std::move(value));
}

void ElementStyle::setSides(std::string_view value, void (*set)(ElementStyle&, int, std::string_view)) {
  const auto parts = valuesOf(value);
  if (parts.empty() || parts.size() > 4) refuse(value);
  const std::size_t count = parts.size();
  // Which value each side takes, in the order top, right, bottom, left. Two values give 0, 1, 0,
  // 1; three give 0, 1, 2, 1, so "1px 2px 3px" puts 2 on the left as well.
  const std::size_t of[4] = {0, count > 1 ? 1u : 0u, count > 2 ? 2u : 0u, count > 3 ? 3u : count > 1 ? 1u : 0u};
  for (int side = 0; side < 4; ++side) set(*this, side, parts[of[side]]);
}

void ElementStyle::setMargin(int side, std::string_view value) {
  bool* const isAuto[] = {&rules.isMarginAutoTop, &rules.isMarginAutoRight, &rules.isMarginAutoBottom,
                          &rules.isMarginAutoLeft};
  *isAuto[side] = value == "auto";
  // "auto" still counts as a margin of 0, so the attribute is written, and the layout adds the
  // free room by way of the flag.
  sides_[side].margin = value == "auto" ? 0 : pixelsOf(value);
}

/// A width, a colour and a kind of line, in any order.
void ElementStyle::setBorder(int side, std::string_view value) {
  Side& border = sides_[side];
  for (std::string_view part : valuesOf(value)) {
    if (part == "none" || part == "hidden" || part == "0") {
      border.border = 0;
    } else if (part[0] >= '0' && part[0] <= '9') {
      border.border = std::max(pixelsOf(part), 0);
      // Stays true once set, even if a later "none" brings the width back to 0; attributes() has
      // to know that.
      border.hasHadBorder |= *border.border > 0;
    } else if (part != "solid" && part != "dashed" && part != "dotted" && part != "double") {
      border.borderColor = colorOf(part);
    }
  }
}

ElementStyle::Attributes ElementStyle::attributes() const {
  Attributes all = attributes_;
  for (int i = 0; i < 4; ++i) {
    const Side& side = sides_[i];
    if (side.margin) all.emplace_back(std::string("margin-") + kSides[i], std::to_string(*side.margin));
    // The border takes room inside the element, as the padding does.
    const int border = side.border.value_or(0);
    // A padding of 4 and a border of 1 give a padding attribute of 5. After a border that was
    // taken away again, the padding is still written, if only as 0.
    if (side.padding || side.hasHadBorder)
      all.emplace_back(std::string("padding-") + kSides[i], std::to_string(side.padding.value_or(0) + border));
    if (side.border) all.emplace_back(std::string("border-width-") + kSides[i], std::to_string(border));
    if (!side.borderColor.empty()) all.emplace_back(std::string("border-color-") + kSides[i], side.borderColor);
  }
  // Sizes include padding and border, so a maximum must not be less than these: with 8 of padding
  // and 1 of border on both sides, a max-width of 10 is raised to 18. The value is a number here
  // because only size() writes these two names.
  for (auto& [name, value] : all) {
    const bool isWidth = name == "max-width";
    if (!isWidth && name != "max-height") continue;
    auto room = [&](int i) { return sides_[i].padding.value_or(0) + sides_[i].border.value_or(0); };
    value = std::to_string(
        std::max(*toNumber(value), 0.0 + (isWidth ? room(Left) + room(Right) : room(Top) + room(Bottom))));
  }
  return all;
}

}  // namespace qn
