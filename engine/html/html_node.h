#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace qn {

/// An element of a page, or a text between elements, as it was written.
struct HtmlNode {
  using Attributes = std::vector<std::pair<std::string, std::string>>;

  std::string tag;   // in small letters; empty for a text
  std::string name;  // the tag as it was written: "GoldButton"
  std::string text;  // of a text, a script or a style sheet
  Attributes attributes;
  std::vector<HtmlNode> children;
  int line = 0;
  std::string markup;  // its opening tag, for reports

  bool isText() const { return tag.empty(); }
  /// Null when it has no such attribute.
  const std::string* attribute(std::string_view name) const;
};

/// Reads a page, or a part of one, as a browser would: whatever the text is, something comes out. An element may also
/// end in its own tag ("<item/>"). The result is a nameless node that holds the top-level ones.
///
/// The text is UTF-8; the nodes hold Windows-1252, as all texts of the program.
HtmlNode parseHtml(const std::string& text);

}  // namespace qn
