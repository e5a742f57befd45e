#pragma once

#include "engine/toolkit/widget.h"

// The page on which the player hides, shows and orders the toolbar's buttons.
namespace qn::client_options_window {

void setUpControlButtons(Widget& page);
/// Whenever the page is opened: the toolbar may have other buttons by now.
void refreshControlButtons(Widget& page);

}  // namespace qn::client_options_window
