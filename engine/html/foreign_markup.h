#pragma once

#include <string>

#include "engine/html/html_node.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Reads untrusted HTML: keeps texts, pictures, lists and tables with their presentational attributes. Any other
/// element is replaced by its content, unless that is code. A name in angle brackets ("<Mira> asks you") is a text, and
/// texts outside of paragraphs keep their own line breaks.
HtmlNode parseForeignHtml(const std::string& text);

/// The one thing that a link in it can do: "self:openContentLink(12)" calls that operation of the page's controller.
void followForeignLink(Widget& clicked, const std::string& link);

}  // namespace qn
