#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// Widens a widget whose line of text does not fit, as in a language with longer words, and adds `spare` pixels of
/// room. The given width holds as long as the text fits; anchors, box layouts and pages that set it have the last word.
void widenForText(Widget& widget, int spare);

}  // namespace qn
