#pragma once

#include "engine/view/map_view.h"

namespace qn::client_options {

/// The map looks as the player has chosen, now and after each change.
void followMapOptions(MapView& map);

}  // namespace qn::client_options
