/*
 * Rewrites HTML in three passes, each on the result of the one before. The first cuts out
 * comments, scripts and styles, the second builds every complete opening tag anew from its name
 * and allowed attributes, and the third keeps equal braces from standing side by side. Link
 * addresses leave through the caller's list, and only their numbers stay in the text. The helpers
 * work on views into the text, which therefore has to outlive them.
 */
#include "modules/game_compendium/sanitizer.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/base/ascii.h"
#include "engine/base/text.h"
#include "engine/system/web_address.h"

namespace qn::game_compendium {
namespace {

using std::size_t;
using std::string_view;
constexpr size_t npos = string_view::npos;

constexpr string_view kBlanks = " \t\n\v\f\r";
// An attribute that is not listed here is dropped with its value. Case does not matter in the
// comparison.
constexpr string_view kAllowed[] = {"style",   "width",  "height", "src",         "alt",         "href",
                                    "align",   "valign", "border", "cellpadding", "cellspacing", "colspan",
                                    "rowspan", "vspace", "hspace", "title",       "bgcolor"};

// Near the end of the text the cut is shorter than the word, which then simply does not match. The
// place itself must not lie behind the end.
bool hasAt(string_view text, size_t at, string_view word) {
  return equalsIgnoringCase(text.substr(at, word.size()), word);
}

/// Of a word that begins with "<", in whatever case.
size_t findTag(string_view text, string_view word, size_t from) {
  // Setting this bit makes an ASCII capital small. The "!" of "<!--" has it already, so one test
  // serves both kinds of word, and the full comparison runs only where two characters fit.
  constexpr char kCaseBit = 0x20;
  for (; from + word.size() <= text.size(); ++from)
    if (text[from] == '<' && (text[from + 1] | kCaseBit) == word[1] && hasAt(text, from, word)) return from;
  return npos;
}

/// Behind the next closing tag that begins so.
size_t endOfClosing(string_view text, string_view closing, size_t from) {
  while ((from = findTag(text, closing, from)) != npos) {
    from = text.find_first_not_of(kBlanks, from + closing.size());
    // Blanks may stand before the ">", as in "</style >". With anything else there, as in
    // "</script x>", the search goes on behind it.
    if (from != npos && text[from] == '>') return from + 1;
  }
  return npos;
}

/// Without each stretch from `opening` to the end that `endOf` finds. Once there is no end, no later stretch has one.
template <class EndOf>
std::string without(string_view text, string_view opening, EndOf endOf) {
  std::string rest;
  size_t at = 0;
  for (size_t start; (start = findTag(text, opening, at)) != npos;) {
    const size_t end = endOf(text, start + opening.size());
    // The opening then stays in the text with all that follows: "1 < 2 <!-- <p" comes out
    // unchanged. Going on would search the rest again for each further opening.
    if (end == npos) break;
    rest += text.substr(at, start - at);
    at = end;
  }
  return rest.append(text.substr(at));
}

// Comments go first, so a script inside one disappears with it, and a comment that splits the word
// "<script" is gone before scripts are looked for.
std::string withoutCode(string_view html) {
  std::string text = without(html, "<!--", [](string_view all, size_t from) {
    const size_t end = all.find("-->", from);
    return end == npos ? npos : end + 3;
  });
  text = without(text, "<script", [](string_view all, size_t from) { return endOfClosing(all, "</script", from); });
  return without(text, "<style", [](string_view all, size_t from) { return endOfClosing(all, "</style", from); });
}

// Tags

struct Attribute {
  string_view name;
  // None when no "=" follows the name, as in "border"; this differs from an empty value, and
  // rebuiltTag writes the two differently.
  std::optional<string_view> value;
};

/// Takes the beginning of the text, up to the first of these characters.
string_view takeUntil(string_view& text, string_view ends) {
  const string_view taken = text.substr(0, text.find_first_of(ends));
  text.remove_prefix(taken.size());
  return taken;
}

void skip(string_view& text, string_view characters) {
  // When only such characters are left, the search gives npos, and the minimum turns that into the
  // whole length.
  text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
}

// A quoted value ends at the same kind of quote, so the other kind may stand inside. An unquoted
// one ends at a blank, a quote or an angle bracket.
string_view takeValue(string_view& text) {
  skip(text, kBlanks);
  if (!text.starts_with('"') && !text.starts_with('\'')) return takeUntil(text, " \t\n\v\f\r>\"'`<");
  const string_view quote = text.substr(0, 1);
  text.remove_prefix(1);
  const string_view value = takeUntil(text, quote);
  // The closing quote is taken too, if there is one; without it the value was all the rest.
  text.remove_prefix(text.empty() ? 0 : 1);
  return value;
}

std::vector<Attribute> allowedAttributes(string_view text) {
  std::vector<Attribute> kept;
  for (skip(text, " \t\n\v\f\r/"); !text.empty(); skip(text, " \t\n\v\f\r/")) {
    Attribute attribute{takeUntil(text, " \t\n\v\f\r=/>\"'`<")};
    // The text begins with a character that cannot start a name, such as "=" or a quote. One
    // character has to go, or the loop would stand still.
    if (attribute.name.empty()) {
      text.remove_prefix(1);
      continue;
    }
    skip(text, kBlanks);
    // The assignment gives back the variable itself, so takeValue moves this very text on. The
    // value is taken even for a name that is then dropped; otherwise its words would be read as
    // further attributes.
    if (text.starts_with('=')) attribute.value = takeValue(text = text.substr(1));
    if (std::ranges::any_of(kAllowed, [&](string_view name) { return equalsIgnoringCase(name, attribute.name); }))
      kept.push_back(attribute);
  }
  return kept;
}

// With several of the same name the first counts. A missing attribute and one without a value both
// give an empty text.
string_view firstValue(const std::vector<Attribute>& attributes, string_view name) {
  for (const Attribute& attribute : attributes)
    if (equalsIgnoringCase(attribute.name, name)) return attribute.value.value_or("");
  return {};
}

/// The attribute that makes a link of this address; none for one that is no plain web address.
std::string linkCall(string_view href, std::vector<std::string>* links) {
  const std::string address(trim(replaceAll(href, "&amp;", "&")));
  // A blank, quote or angle bracket inside the address also refuses it. The tag then stays, but
  // leads nowhere.
  if (!links || !isWebAddress(address) || address.find_first_of(" \t\n\v\f\r\"'<>") != npos) return {};
  links->push_back(address);
  // The size after adding is the link's number, counted from 1. An address that occurs twice gets
  // two numbers.
  return " onclick=\"self:openContentLink(" + std::to_string(links->size()) + ")\"";
}

/// From what stands between "<" and ">"; nothing for a picture that is not on the web.
std::string rebuiltTag(string_view name, string_view rest, std::vector<std::string>* links) {
  const std::vector<Attribute> attributes = allowedAttributes(rest);
  if (equalsIgnoringCase(name, "img") && !isWebAddress(firstValue(attributes, "src"))) return {};
  const bool isLink = equalsIgnoringCase(name, "a");
  std::string tag = "<" + std::string(name);
  for (const auto& [attribute, value] : attributes) {
    // The address of a link appears only in the list, never in the rebuilt tag.
    if (isLink && equalsIgnoringCase(attribute, "href")) continue;
    tag.append(" ").append(attribute);
    // Values are put in double quotes whatever they had before, so a double quote inside has to
    // become a reference.
    if (value) tag += "=\"" + replaceAll(*value, "\"", "&quot;") + "\"";
  }
  if (trim(rest).ends_with('/')) tag += " /";
  if (isLink) tag += linkCall(firstValue(attributes, "href"), links);
  return tag + ">";
}

std::string withRebuiltTags(string_view text, std::vector<std::string>* links) {
  std::string out;
  size_t at = 0,
         orderedUntil = 0;  // the end of the ordered list that is being numbered; npos: no further one has an end
  int number = 0;
  for (size_t start = 0; (start = text.find('<', start)) != npos && start + 1 < text.size(); ++start) {
    // "1 < 2" and closing tags such as "</p>" are not rebuilt. As `at` does not move, they are
    // copied with the next piece of text.
    if (!isAsciiLetter(text[start + 1])) continue;
    const size_t end = text.find('>', start);
    if (end == npos) break;
    size_t nameEnd = start + 1;
    while (isAsciiLetter(text[nameEnd]) || isAsciiDigit(text[nameEnd])) ++nameEnd;
    const string_view name = text.substr(start + 1, nameEnd - start - 1);
    out.append(text.substr(at, start - at)).append(rebuiltTag(name, text.substr(nameEnd, end - nameEnd), links));
    // A list that begins inside the numbered one does not start the count again. In
    // "<ol><li>c<li>d</ol>" the end is 19, so the items at 4 and 9 get "1. " and "2. ". After npos
    // no start is large enough to search again, and items get "- ".
    if (equalsIgnoringCase(name, "ol") && start >= orderedUntil)
      orderedUntil = endOfClosing(text, "</ol", end), number = 0;
    if (equalsIgnoringCase(name, "li"))
      out += orderedUntil != npos && start < orderedUntil ? std::to_string(++number) + ". " : "- ";
    at = end + 1;
    start = end;
  }
  return out.append(text.substr(at));
}

// Braces

/// The brace that a numeric reference at the text's beginning stands for, and the reference's length.
std::optional<std::pair<char, size_t>> braceReference(string_view text) {
  if (!text.starts_with("&#")) return {};
  const bool isHexadecimal = hasAt(text, 2, "x");
  unsigned code = 0;
  const char* end = text.data() + text.size();
  // The "x" is stepped over by adding the flag as 1. A number too large for the type is reported
  // as a failure and so is no brace; "&#12a;" is none either, since the digits do not end at the
  // semicolon.
  const auto [behind, failure] = std::from_chars(text.data() + 2 + isHexadecimal, end, code, isHexadecimal ? 16 : 10);
  if (failure != std::errc() || behind == end || *behind != ';' || (code != '{' && code != '}')) return {};
  return std::pair(static_cast<char>(code), static_cast<size_t>(behind - text.data() + 1));
}

/// Up to the first brace or reference.
size_t plainLength(string_view text) {
  return std::ranges::find_if(text, [](char c) { return c == '{' || c == '}' || c == '&'; }) - text.begin();
}

std::string withBracesApart(string_view text) {
  std::string out;
  out.reserve(text.size());
  const auto add = [&](char c) {
    // Three braces "{{{" become "{ { {", so no pair of equal ones is left in the result.
    if ((c == '{' || c == '}') && out.ends_with(c)) out += ' ';
    out += c;
  };
  for (size_t at = 0; at < text.size();)
    if (const size_t plain = plainLength(text.substr(at))) {
      // This stretch holds no brace, so it can be added whole without the check in `add`.
      out += text.substr(at, plain);
      at += plain;
    } else if (const auto brace = braceReference(text.substr(at))) {
      add(brace->first);
      out += ' ';
      at += brace->second;
    } else {
      // Takes a written brace, or an "&" that begins no brace reference. It moves on by one
      // character, which keeps the loop going.
      add(text[at++]);
    }
  return out;
}

}  // namespace

// The braces come last so that those in rebuilt attribute values are parted as well.
std::string sanitizeHtml(string_view html, std::vector<std::string>* links) {
  return withBracesApart(withRebuiltTags(withoutCode(html), links));
}

}  // namespace qn::game_compendium
