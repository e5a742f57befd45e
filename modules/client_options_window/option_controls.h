#pragma once

#include "engine/toolkit/widget.h"

namespace qn::client_options_window {

/// Every check box, combo box, scroll bar and labelled slider inside the page whose id, or field "option", names an
/// option shows that option from now on, and sets it when the player changes the control.
void bindOptionControls(Widget& page);

}  // namespace qn::client_options_window
