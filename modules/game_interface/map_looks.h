#pragma once

#include "engine/view/map_view.h"

namespace qn {

/// From now on the map shows what the player has chosen in the options, until the owner ends.
void followMapOptions(Object* owner, MapView& map);

}  // namespace qn
