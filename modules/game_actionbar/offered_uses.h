#pragma once

#include <vector>

#include "engine/things/thing_type.h"
#include "modules/game_actionbar/vocabulary.h"

namespace qn::game_actionbar {

/// All uses of an item, the likeliest first. In older versions everything can be worn, also food.
inline constexpr UseType kItemUses[] = {UseType::UseOnYourself,   UseType::UseOnTarget, UseType::UseAtCursorPosition,
                                        UseType::SelectUseTarget, UseType::Use,         UseType::Equip};

/// Those that suit it. The game data of older versions do not say all that can be worn.
std::vector<UseType> offeredUses(const ThingType& item, bool dataSayWhatIsWorn);
/// The stored one where it is offered, else the likeliest; None when nothing is offered.
UseType preselectedUse(const ThingType& item, const std::vector<UseType>& offered, UseType stored);

}  // namespace qn::game_actionbar
