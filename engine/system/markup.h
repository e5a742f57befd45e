#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace qn {

/// One line of a file in the program's markup, with what is nested under it. Layouts, styles, fonts, cursors,
/// particles and settings are all written in it:
///
///     Button < UIButton          a child line: a style, or a widget by its style name
///       size: 80 20              a property, split at its first colon
///       $hover:                  a property with properties of its own
///         color: white
///       @onClick: |              a value of several lines: what is indented deeper, as it stands
///         close()
///
/// Only leading spaces count; any deeper line nests; blank lines and lines that begin with "//" or "#" say nothing.
/// A value of several lines ends without a line break, after "|+" with all that it has.
struct MarkupNode {
  std::string tag;    // the text before the colon, or the whole line of a child
  std::string value;  // of a property
  bool isProperty = false;
  int line = 0;
  std::vector<MarkupNode> children;
  int indent = 0;
  int lastLine = 0;      // of all that is nested under it, a value of several lines included
  bool isBlock = false;  // its value begins with "|"

  /// The first property of this name, or none.
  const MarkupNode* property(std::string_view name) const;
};

/// Takes any text: what makes no sense becomes a node that nobody asks for. The result is a nameless node that holds
/// the top-level lines.
MarkupNode parseMarkup(std::string_view text);

/// Writes nodes so that parseMarkup reads the same again, whatever their texts hold. A tag or value that the markup
/// would misread is written as \"text", with \n, \r, \\, \x3a (a colon) and \x00 inside.
std::string writeMarkup(const MarkupNode& root);

}  // namespace qn
