/*
 * Keeps one fixed table of damage kinds with their English names and resistance pictures, and
 * hands out either the whole table or the row for one element.
 */
#include "modules/gamelib/combat_elements.h"

#include <algorithm>

#include "engine/base/translation_marker.h"

namespace qn {
namespace {

using enum CombatElement;
// N_ marks a name for translation but leaves it in English, so whoever shows it must translate it.
// The rows have to follow the numbers of CombatElement, as elementLooks promises that order.
constexpr ElementLook kElements[] = {
    {Physical, N_("Physical"), "/game_cyclopedia/images/bestiary/icons/monster-icon-physical-resist"},
    {Fire, N_("Fire"), "/game_cyclopedia/images/bestiary/icons/monster-icon-fire-resist"},
    {Earth, N_("Earth"), "/game_cyclopedia/images/bestiary/icons/monster-icon-earth-resist"},
    {Energy, N_("Energy"), "/game_cyclopedia/images/bestiary/icons/monster-icon-energy-resist"},
    {Ice, N_("Ice"), "/game_cyclopedia/images/bestiary/icons/monster-icon-ice-resist"},
    {Holy, N_("Holy"), "/game_cyclopedia/images/bestiary/icons/monster-icon-holy-resist"},
    {Death, N_("Death"), "/game_cyclopedia/images/bestiary/icons/monster-icon-death-resist"},
    {Healing, N_("Healing"), "/game_cyclopedia/images/bestiary/icons/monster-icon-healing-resist"},
    {Drown, N_("Drown"), "/game_cyclopedia/images/bestiary/icons/monster-icon-drowning-resist"},
    {LifeDrain, N_("Lifedrain"), "/game_cyclopedia/images/bestiary/icons/monster-icon-lifedrain-resist"},
    {ManaDrain, N_("Manadrain"), "/game_cyclopedia/images/bestiary/icons/monster-icon-manadrain-resist"},
};

}  // namespace

std::span<const ElementLook> elementLooks() { return kElements; }

const ElementLook* elementLook(CombatElement element) {
  const auto* found = std::ranges::find(kElements, element, &ElementLook::element);
  // The search compares the element itself, so a gap in the numbers does no harm; callers must
  // expect null.
  return found == std::end(kElements) ? nullptr : found;
}

}  // namespace qn
