#pragma once

#include <string>

#include "engine/html/html_node.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Leaves of a stranger's page what is only there to be looked at: texts, pictures, lists and tables, with the
/// attributes that say how they look. What is inside of any other element stays, as long as it is not code.
void keepOnlyLooks(HtmlNode& page);

/// The one thing that a link in it can do: "self:openContentLink(12)" calls that operation of the page's controller.
void followForeignLink(Widget& clicked, const std::string& link);

bool isWebAddress(std::string_view text);

}  // namespace qn
