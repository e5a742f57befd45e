#pragma once

#include "client/client.h"

namespace qn {

/// Starts the client off screen until its login window is drawn, prints how long that took and how much memory it needs
/// beside what we allow ourselves, and ends. The result is 1 when it is too much. What the graphics driver takes to open
/// is left out: where there is no graphics card, that is a whole compiler.
int measureStart(Launch launch);

}  // namespace qn
