#pragma once

#include "engine/html/html_page.h"
#include "engine/html/page_part.h"

namespace qn {

/// Whether "onclick" and its kin can be heard at all.
bool isKnownEvent(std::string_view attribute);

/// Runs the code whenever the widget raises the event, with a record of it: `target`, `name`, and `value`, which is the
/// first thing that the event tells. It never consumes the event.
void connectEvent(Widget& widget, const BoundCode& event, const PagePart& part, HtmlPage& page, Ref<RowValues> row);

/// Carries what the player changes back to the controller: "*checked" and "*value".
void connectAssignment(Widget& widget, const BoundCode& code, const PagePart& part, HtmlPage& page, Ref<RowValues> row);

}  // namespace qn
