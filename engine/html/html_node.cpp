/*
 * Turns the text of a page into a tree of HtmlNode by way of the Gumbo parser. The text is first
 * rewritten so that self-closed elements get an end tag; then Gumbo's tree is copied node by node,
 * with texts and attribute values converted from UTF-8, and released. Limits on the number of tags
 * and on depth keep huge or deeply nested input from using up memory or the stack.
 */
#include "engine/html/html_node.h"

#include <gumbo.h>

#include <algorithm>

#include "engine/base/ascii.h"
#include "engine/base/text.h"

namespace qn {

namespace {

constexpr int kDeepest = 100;
constexpr std::size_t kMostTags = 20'000;  // the parser's own memory grows with how deep they nest

bool isVoid(std::string_view tag) {
  constexpr std::string_view tags[] = {"area", "br",   "col",   "embed",  "hr",    "img", "input",
                                       "link", "meta", "param", "source", "track", "wbr"};
  return std::ranges::find(tags, toLower(tag)) != std::end(tags);
}

/// Browsers take "<item/>" for an opening tag, which would swallow whatever follows.
std::string closeEmptyTags(const std::string& text) {
  std::string closed;
  std::size_t done = 0;
  for (std::size_t at = text.find('<'); at != text.npos; at = text.find('<', at)) {
    if (text.compare(at, 4, "<!--") == 0) {
      at = text.find("-->", at);
      if (at == text.npos) break;
      continue;
    }
    // End tags, a doctype and a bare "<" as in "1 < 2" are passed over and stay as they are.
    if (at + 1 >= text.size() || !isAsciiLetter(text[at + 1])) {
      ++at;
      continue;
    }
    const std::size_t name = at + 1;
    std::size_t end = name;
    // A ">" inside a quoted value does not end the tag. A quote opens just after "=", so a stray
    // apostrophe elsewhere cannot swallow what follows.
    for (char quote = 0; end < text.size() && (quote || text[end] != '>'); ++end) {
      const char c = text[end];
      if (quote)
        quote = c == quote ? 0 : quote;
      else if ((c == '"' || c == '\'') && text[end - 1] == '=')
        quote = c;
    }
    if (end >= text.size()) break;
    const std::string tag = text.substr(name, text.find_first_of(" \t\r\n/>", name) - name);
    at = end + 1;
    // "<item a="1"/>" becomes "<item a="1"></item>". Void elements are left alone, since "</br>"
    // would be read as a second break.
    if (text[end - 1] == '/' && !isVoid(tag)) {
      closed.append(text, done, end - 1 - done).append("></" + tag + ">");
      done = end + 1;
    } else if (const std::string lower = toLower(tag); lower == "script" || lower == "style") {
      // A "<" in code or rules is no tag, so the search goes on at the next "</". When there is
      // none, npos ends the loop.
      at = text.find("</", at);
    }
  }
  return closed.append(text, done);
}

void addNode(const GumboNode& from, HtmlNode& to, int depth);

void addChildren(const GumboVector& children, HtmlNode& to, int depth) {
  for (unsigned i = 0; i < children.length; ++i) addNode(*static_cast<const GumboNode*>(children.data[i]), to, depth);
}

void addNode(const GumboNode& from, HtmlNode& to, int depth) {
  // What lies deeper than kDeepest is dropped together with its children.
  if (depth > kDeepest || from.type == GUMBO_NODE_COMMENT) return;
  if (from.type != GUMBO_NODE_ELEMENT && from.type != GUMBO_NODE_TEMPLATE) {
    HtmlNode text;
    text.text = fromUtf8(from.v.text.text);
    text.line = static_cast<int>(from.v.text.start_pos.line);
    to.children.push_back(std::move(text));
    return;
  }
  const GumboElement& element = from.v.element;
  // These only frame a page, and the parser adds them by itself.
  if (element.tag == GUMBO_TAG_HTML || element.tag == GUMBO_TAG_HEAD || element.tag == GUMBO_TAG_BODY)
    return addChildren(element.children, to, depth);

  HtmlNode node;
  // The original tag keeps the letters as written, "GoldButton". It is empty for elements that the
  // parser added by itself, such as a "tbody".
  GumboStringPiece name = element.original_tag;
  gumbo_tag_from_original_text(&name);
  node.name = name.length ? std::string(name.data, name.length) : gumbo_normalized_tagname(element.tag);
  node.tag = toLower(node.name);
  node.markup = fromUtf8(std::string_view(element.original_tag.data, element.original_tag.length));
  node.line = static_cast<int>(element.start_pos.line);
  for (unsigned i = 0; i < element.attributes.length; ++i) {
    const auto& attribute = *static_cast<const GumboAttribute*>(element.attributes.data[i]);
    node.attributes.emplace_back(attribute.name, fromUtf8(attribute.value));
  }
  addChildren(element.children, node, depth + 1);
  if (node.tag == "script" || node.tag == "style") {
    for (const HtmlNode& child : node.children) node.text += child.text;
    node.children.clear();
  }
  to.children.push_back(std::move(node));
}

}  // namespace

const std::string* HtmlNode::attribute(std::string_view name) const {
  for (const auto& [known, value] : attributes)
    if (known == name) return &value;
  return nullptr;
}

HtmlNode parseHtml(const std::string& text) {
  HtmlNode page;
  // Each "<" counts, tag or not. With 20,001 of them the whole page becomes a single text,
  // unparsed.
  if (static_cast<std::size_t>(std::ranges::count(text, '<')) > kMostTags) {
    page.children.emplace_back().text = fromUtf8(text);
    return page;
  }
  // Must outlive the output: Gumbo's original tags point into this buffer, and addNode reads them.
  const std::string closed = closeEmptyTags(text);
  GumboOptions options = kGumboDefaultOptions;
  options.max_errors = 0;
  GumboOutput* output = gumbo_parse_with_options(&options, closed.data(), closed.size());
  addNode(*output->root, page, 0);
  gumbo_destroy_output(&options, output);
  return page;
}

}  // namespace qn
