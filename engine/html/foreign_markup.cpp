/*
 * Turns HTML from outside into a tree of listed tags and attributes, and carries out the one call
 * that a link may hold. The steps of parseForeignHtml depend on their order: a name in angle
 * brackets can be saved as text only before the parser sees it, and loose lines can be grouped
 * only after sanitize has unwrapped other elements and left their content at the top.
 */
#include "engine/html/foreign_markup.h"

#include <gumbo.h>

#include <algorithm>
#include <set>

#include "engine/base/ascii.h"
#include "engine/html/html_page.h"
#include "engine/system/web_address.h"

namespace qn {

namespace {

constexpr std::string_view kPhrases[] = {"a", "img", "b", "strong", "i", "em", "u", "font", "span"};
constexpr std::string_view kBlocks[] = {"p",     "br",    "ul",  "ol", "li", "table", "tr", "td",     "th",
                                        "tbody", "thead", "div", "h1", "h2", "h3",    "h4", "center", "hr"};
constexpr std::string_view kAttributes[] = {"style", "width",       "height",      "src",     "alt",     "href",
                                            "align", "valign",      "border",      "title",   "vspace",  "hspace",
                                            "color", "cellpadding", "cellspacing", "colspan", "rowspan", "bgcolor"};

constexpr std::string_view kLinkCall = "self:openContentLink(";

template <std::size_t N>
bool isIn(const std::string_view (&list)[N], std::string_view name) {
  return std::ranges::find(list, name) != std::end(list);
}

/// Calls it with the place of each "<" or "</" before a word, and with that word.
template <class F>
void forEachTag(const std::string& text, std::string_view opening, F handler) {
  for (std::size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
    const std::size_t name = at + opening.size();
    // With "<" as the opening, closing tags are passed over, since a slash is no letter. If the
    // name runs to the end of the text, substr stops there.
    if (name < text.size() && isAsciiLetter(text[name]))
      handler(at, toLower(text.substr(name, text.find_first_of(" \t\r\n\f/<>", name) - name)));
  }
}

/// Escapes what looks like a tag, but which no browser knows and nothing closes.
std::string withNamesAsTexts(const std::string& text) {
  std::set<std::string> closed;
  forEachTag(text, "</", [&](std::size_t, std::string name) { closed.insert(std::move(name)); });
  std::string escaped;
  std::size_t done = 0;
  forEachTag(text, "<", [&](std::size_t at, const std::string& name) {
    // The name Mira arrives here as "mira", which is no known tag. Unless a closing tag of that
    // name stands anywhere in the text, its bracket is escaped and the rest is copied unchanged.
    if (gumbo_tag_enum(name.c_str()) != GUMBO_TAG_UNKNOWN || closed.contains(name)) return;
    escaped.append(text, done, at - done).append("&lt;");
    done = at + 1;
  });
  return escaped.append(text, done);
}

// Children are filtered before their parent, so the content of an unwrapped element can move up as
// it is. The whole recursion shares one counter, which makes it a limit per page.
void sanitize(HtmlNode& page, int& roomForPictures) {
  std::vector<HtmlNode> kept;
  for (HtmlNode& node : page.children) {
    if (node.tag == "script" || node.tag == "style" || node.tag == "title") continue;
    sanitize(node, roomForPictures);
    if (!node.isText() && !isIn(kPhrases, node.tag) && !isIn(kBlocks, node.tag)) {
      std::ranges::move(node.children, std::back_inserter(kept));
      continue;
    }
    // Nothing runs on a click; followForeignLink reads the one call that a link may make.
    for (auto& [name, value] : node.attributes)
      if (node.tag == "a" && name == "onclick" && value.starts_with(kLinkCall)) name = "href";
    // The counter falls only for pictures with a web address, because the earlier conditions end
    // the evaluation. From 32, the 33rd such picture is dropped.
    if (const std::string* source = node.attribute("src");
        node.tag == "img" && !(source && isWebAddress(*source) && roomForPictures-- > 0))
      continue;
    // This must follow the renaming above: onclick is not a listed attribute and would be gone
    // before it could become href.
    std::erase_if(node.attributes, [](const auto& attribute) { return !isIn(kAttributes, attribute.first); });
    node.name = node.tag;
    kept.push_back(std::move(node));
  }
  page.children = std::move(kept);
}

/// Whether it stands in a line with its neighbours.
bool isInline(const HtmlNode& node) {
  // A br is listed as a block but belongs to a line here. A span around a table is not inline,
  // because all its content must be.
  return node.isText() || node.tag == "br" ||
         (isIn(kPhrases, node.tag) && std::ranges::all_of(node.children, isInline));
}

/// What a line shows, in reading order: texts, pictures and breaks.
void collectParts(HtmlNode& node, std::vector<HtmlNode*>& parts) {
  if (node.isText() || node.children.empty()) return parts.push_back(&node);
  for (HtmlNode& child : node.children) collectParts(child, parts);
}

/// Where a tag breaks the line, where the line ends, and on both sides of a tag the source may have a line break too
/// many.
void dropDoubledBreaks(std::vector<HtmlNode*> parts) {
  constexpr const char* kBlanks = " \t\r";
  for (const bool fromEnd : {false, true}) {
    const auto near = [&](const std::string& text) {
      return fromEnd ? text.find_last_not_of(kBlanks) : text.find_first_not_of(kBlanks);
    };
    const auto far = [&](const std::string& text) {
      return fromEnd ? text.find_first_not_of(kBlanks) : text.find_last_not_of(kBlanks);
    };
    // Both ends of the line count as broken, so one newline goes at the start and, in the reversed
    // pass, one at the end. If a text ends in a newline and the next begins with one, the forward
    // pass removes the second.
    bool isBroken = true;
    for (HtmlNode* part : parts) {
      std::string& text = part->text;
      if (!part->isText()) {
        isBroken = part->tag == "br";
        continue;
      }
      if (const std::size_t at = near(text); isBroken && at != text.npos && text[at] == '\n')
        fromEnd ? text.erase(at) : text.erase(0, at + 1);
      // A text of blanks only leaves isBroken as it was, so a break still counts beyond it.
      if (const std::size_t at = far(text); at != text.npos) isBroken = text[at] == '\n';
    }
    std::ranges::reverse(parts);
  }
}

/// Texts outside of paragraphs keep their own line breaks.
void keepLineBreaks(HtmlNode& page) {
  std::vector<HtmlNode> nodes = std::exchange(page.children, {}), line;
  const auto endLine = [&] {
    HtmlNode lines;
    lines.tag = lines.name = "div";
    lines.attributes = {{"style", "white-space: pre-line"}};
    lines.children = std::exchange(line, {});
    std::vector<HtmlNode*> parts;
    for (HtmlNode& node : lines.children) collectParts(node, parts);
    dropDoubledBreaks(parts);
    // White space between two paragraphs therefore yields no div, while a line with just a picture
    // or a br does.
    const auto isBlank = [](const HtmlNode* part) { return part->isText() && trim(part->text).empty(); };
    if (!std::ranges::all_of(parts, isBlank)) page.children.push_back(std::move(lines));
  };
  for (HtmlNode& node : nodes) {
    const bool isBlock = !isInline(node);
    if (isBlock) endLine();
    (isBlock ? page.children : line).push_back(std::move(node));
  }
  endLine();
}

}  // namespace

HtmlNode parseForeignHtml(const std::string& text) {
  HtmlNode page = parseHtml(withNamesAsTexts(text));
  int mostPictures = 32;
  sanitize(page, mostPictures);
  keepLineBreaks(page);
  return page;
}

void followForeignLink(Widget& clicked, const std::string& link) {
  const std::string_view text = trim(link);
  if (!text.starts_with(kLinkCall) || !text.ends_with(')')) return;
  // For "self:openContentLink(12)" this takes 24 - 21 - 1 = 2 characters, "12". The checks above
  // guarantee at least 22, so the length cannot fall below zero.
  const auto number = toNumber(text.substr(kLinkCall.size(), text.size() - kLinkCall.size() - 1));
  const Ref<HtmlPage> page = HtmlPage::of(clicked);
  if (!number || !page || !page->controller()) return;
  const Value which(roundToWhole(*number));
  try {
    page->controller()->call("openContentLink", {&which, 1});
  } catch (const std::exception& failure) {
    warning("{}: {}", link, failure.what());
  }
}

}  // namespace qn
