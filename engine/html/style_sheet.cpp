/*
 * Reads CSS text into rules and decides which elements a selector means. parseStyleSheet() blanks
 * out comments, cuts the text at the braces and hands the two halves to Selector::parseList() and
 * parseDeclarations(). A selector is read from left to right but stored from the element outwards,
 * the order in which matches() walks a branch. States such as ":hover" do not take part in
 * matching: they are gathered in a condition that the caller has to apply.
 */
#include "engine/html/style_sheet.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/ascii.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/html/style_values.h"

namespace qn {

namespace {

// Bytes from 128 up belong to names, which keeps UTF-8 letters whole. The cast matters where char
// is signed and such bytes are negative.
bool isNamePart(char c) {
  return isAsciiLetter(c) || isAsciiDigit(c) || c == '-' || c == '_' || static_cast<unsigned char>(c) >= 128;
}

// Removes the name from the front of rest. Throws if there is none, so a lone "." or "#" is
// refused.
std::string takeName(std::string_view& rest) {
  std::size_t length = 0;
  while (length < rest.size() && isNamePart(rest[length])) ++length;
  if (!length) throw std::runtime_error("a name is missing");
  std::string name(rest.substr(0, length));
  rest.remove_prefix(length);
  return name;
}

/// Comments become blanks, so that lines keep their numbers.
std::string withoutComments(std::string text) {
  for (std::size_t at = text.find("/*"); at != text.npos; at = text.find("/*", at)) {
    const std::size_t end = std::min(text.find("*/", at + 2), text.size() - 2) + 2;
    for (; at < end; ++at)
      if (text[at] != '\n') text[at] = ' ';
  }
  return text;
}

}  // namespace

// One bad selector, even an empty one after a stray comma, throws and so voids the whole list.
std::vector<Selector> Selector::parseList(std::string_view text) {
  std::vector<Selector> selectors;
  for (std::string_view piece : pieces(text, ",")) selectors.push_back(parse(trim(piece)));
  return selectors;
}

// Expects trimmed text. ".card > button.buy:hover" becomes two compounds, "button.buy" with
// isChild set and then ".card"; the weight is 100 + 1 + 100 + 100 = 301.
Selector Selector::parse(std::string_view rest) {
  if (rest.empty()) throw std::runtime_error("an empty selector");
  Selector selector;
  selector.compounds_.emplace_back();
  while (!rest.empty()) {
    const std::string_view next = trim(rest);  // nothing but blanks in front: the text ends without any
    const bool isChild = next[0] == '>';
    if (next.size() < rest.size() || isChild) {
      // There is one condition for the whole selector, so a state on an outer element, as in
      // "li:hover a", cannot be expressed.
      if (selector.condition_.mask) throw std::runtime_error("only the element that changes can have a state");
      rest = isChild ? trim(next.substr(1)) : next;
      if (rest.empty()) throw std::runtime_error("nothing stands behind \">\"");
      selector.compounds_.insert(selector.compounds_.begin(), Compound())->isChild = isChild;
    }
    selector.readPart(rest, selector.compounds_.front());
  }
  return selector;
}

// Takes one part off the front of rest and adds its weight. The steps of 1, 100 and 10'000 keep
// tags, classes and ids apart as long as there are fewer than 100 of a kind.
void Selector::readPart(std::string_view& rest, Compound& compound) {
  const char sign = rest[0];
  if (isNamePart(sign)) {
    compound.tag = toLower(takeName(rest));
    ++weight_;
    return;
  }
  rest.remove_prefix(1);
  if (sign == '*') return;
  if (sign == '#') {
    compound.id = takeName(rest);
    weight_ += 10'000;
  } else if (sign == '.') {
    compound.classes.push_back(takeName(rest));
    weight_ += 100;
  } else if (sign == '[') {
    const std::size_t end = rest.find(']');
    if (end == rest.npos) throw std::runtime_error("a bracket stays open");
    const auto parts = pieces(rest.substr(0, end), "=");
    std::string_view value = parts.size() > 1 ? trim(parts[1]) : std::string_view();
    if (value.size() > 1 && (value[0] == '"' || value[0] == '\'')) value = value.substr(1, value.size() - 2);
    compound.attributes.emplace_back(toLower(trim(parts[0])), std::string(value));
    weight_ += 100;
    rest.remove_prefix(end + 1);
  } else if (sign == ':') {
    const std::string name = takeName(rest);
    std::string_view inside;
    if (rest.starts_with('(')) {
      const std::size_t end = std::min(rest.find(')'), rest.size() - 1);
      inside = trim(rest.substr(1, end - 1));
      rest.remove_prefix(end + 1);
    }
    // Says where the element stands, not which state it has, so outer compounds may use it too.
    if (name == "root") {
      compound.isTop = true;
      return;
    }
    if (name == "not" && inside.starts_with(':'))
      addState(inside.substr(1), true);
    else
      addState(inside.empty() ? name : name + "(" + std::string(inside) + ")", false);
    weight_ += 100;
  } else {
    throw std::runtime_error(std::string("\"") + sign + "\" has no meaning in a selector");
  }
}

// The mask names the states that matter, wanted those of them that must be on. ":enabled" puts
// StateDisabled into the mask only; ":not(:enabled)" also makes it wanted, the same as
// ":disabled".
void Selector::addState(std::string_view pseudoClass, bool isNegated) {
  struct Known {
    std::string_view name;
    State state;
    bool isIn = true;
  };
  constexpr Known states[] = {{"hover", StateHover},
                              {"active", StatePressed},
                              {"focus", StateFocus},
                              {"checked", StateChecked},
                              {"on", StateOn},
                              {"disabled", StateDisabled},
                              {"first-child", StateFirst},
                              {"enabled", StateDisabled, false},
                              {"last-child", StateLast},
                              {"nth-child(even)", StateAlternate},
                              {"nth-child(odd)", StateAlternate, false}};
  if (const auto known = std::ranges::find(states, pseudoClass, &Known::name); known != std::end(states)) {
    condition_.mask |= known->state;
    if (known->isIn != isNegated) condition_.wanted |= known->state;
    return;
  }
  throw std::runtime_error("\":" + std::string(pseudoClass) + "\" is not known");
}

std::string Selector::key() const {
  const Compound& own = compounds_.front();
  return !own.id.empty() ? "#" + own.id : !own.classes.empty() ? "." + own.classes.front() : own.tag;
}

// Comparison is exact, and the parser puts tags and attribute names in lower case, so the facts
// must hold them in lower case too.
bool Selector::Compound::fits(const ElementFacts& element) const {
  if (!tag.empty() && tag != element.tag) return false;
  if (!id.empty() && id != element.id) return false;
  for (const std::string& name : classes)
    if (std::ranges::find(element.classes, name) == element.classes.end()) return false;
  for (const auto& [name, value] : attributes) {
    auto found = std::ranges::find(element.attributes, name, &HtmlNode::Attributes::value_type::first);
    if (found == element.attributes.end() || (!value.empty() && found->second != value)) return false;
  }
  return true;
}

bool Selector::matches(ElementBranch branch) const { return !branch.empty() && matches(0, branch); }

bool Selector::matches(std::size_t compound, ElementBranch branch) const {
  if (!compounds_[compound].fits(*branch[0]) || (compounds_[compound].isTop && branch.size() > 1)) return false;
  if (compound + 1 == compounds_.size()) return true;
  // Whether the next one outwards is the parent was noted with this one.
  const bool isChild = compounds_[compound].isChild;
  // A fit that leads nowhere further out does not end the search. For "section > div a" and an "a"
  // inside two nested divs in a section, the inner div fails because its parent is a div, and the
  // outer one matches.
  for (std::size_t i = 1; i < branch.size(); ++i) {
    if (matches(compound + 1, branch.subspan(i))) return true;
    if (isChild) break;
  }
  return false;
}

// Semicolons in quotes or brackets do not separate, and only the first colon does, so an address
// in "url(...)" stays whole. Pieces without a colon, such as the empty one behind the last
// semicolon, are skipped.
Declarations parseDeclarations(std::string_view text) {
  Declarations declarations;
  for (std::string_view piece : pieces(text, ";")) {
    const std::size_t colon = piece.find(':');
    if (colon == piece.npos) continue;
    std::string_view value = trim(piece.substr(colon + 1));
    const bool isImportant = value.ends_with("!important");
    // 10 is the length of "!important".
    if (isImportant) value = trim(value.substr(0, value.size() - 10));
    declarations.push_back({std::string(trim(piece.substr(0, colon))), std::string(value), isImportant});
  }
  return declarations;
}

std::vector<StyleRule> parseStyleSheet(const std::string& text, const std::string& source, int firstLine) {
  const std::string sheet = withoutComments(text);
  std::vector<StyleRule> rules;
  for (std::size_t at = 0; at < sheet.size();) {
    const std::size_t open = sheet.find('{', at);
    if (open == sheet.npos) break;
    // A rule that holds others, such as "@media", is left out as a whole.
    std::size_t end = open + 1;
    for (int depth = 1; end < sheet.size(); ++end)
      if ((depth += sheet[end] == '{' ? 1 : sheet[end] == '}' ? -1 : 0) == 0) break;
    const std::string_view names = trim(std::string_view(sheet).substr(at, open - at));
    try {
      // Parsed once and shared by all selectors of the rule.
      const auto declarations = std::make_shared<const Declarations>(
          parseDeclarations(std::string_view(sheet).substr(open + 1, end - open - 1)));
      for (Selector& selector : Selector::parseList(names)) rules.push_back({std::move(selector), declarations});
    } catch (const std::exception& failure) {
      const auto line = firstLine + std::ranges::count(std::string_view(sheet).substr(0, open), '\n');
      warning("{}:{}: {}: {}", source, line, names, failure.what());
    }
    at = end + 1;
  }
  return rules;
}

}  // namespace qn
