#pragma once

#include <functional>

#include "engine/toolkit/widget.h"
#include "modules/game_containers/sort_settings.h"

namespace qn::game_containers {

/// The id of the entry that empties a container.
constexpr const char* kPutAway = "moveToObtainContainers";

/// Opens the containers' menu to the left of a button; `chosen` gets the id of an entry, unless the owner has ended
/// by then. False when there is no menu.
bool showSortMenu(Object* owner, const Widget& button, const SortSettings& settings, bool canPutAway,
                  const std::function<void(const std::string&)>& chosen);

}  // namespace qn::game_containers
