#include "modules/gamelib/combat_elements.h"

#include <algorithm>

namespace qn {
namespace {

using enum CombatElement;
constexpr ElementLook kElements[] = {
    {Physical, "Physical", "/game_cyclopedia/images/bestiary/icons/monster-icon-physical-resist"},
    {Fire, "Fire", "/game_cyclopedia/images/bestiary/icons/monster-icon-fire-resist"},
    {Earth, "Earth", "/game_cyclopedia/images/bestiary/icons/monster-icon-earth-resist"},
    {Energy, "Energy", "/game_cyclopedia/images/bestiary/icons/monster-icon-energy-resist"},
    {Ice, "Ice", "/game_cyclopedia/images/bestiary/icons/monster-icon-ice-resist"},
    {Holy, "Holy", "/game_cyclopedia/images/bestiary/icons/monster-icon-holy-resist"},
    {Death, "Death", "/game_cyclopedia/images/bestiary/icons/monster-icon-death-resist"},
    {Healing, "Healing", "/game_cyclopedia/images/bestiary/icons/monster-icon-healing-resist"},
    {Drown, "Drown", "/game_cyclopedia/images/bestiary/icons/monster-icon-drowning-resist"},
    {LifeDrain, "Lifedrain", "/game_cyclopedia/images/bestiary/icons/monster-icon-lifedrain-resist"},
    {ManaDrain, "Manadrain", "/game_cyclopedia/images/bestiary/icons/monster-icon-manadrain-resist"},
};

}  // namespace

std::span<const ElementLook> elementLooks() { return kElements; }

const ElementLook* elementLook(CombatElement element) {
  const auto* found = std::ranges::find(kElements, element, &ElementLook::element);
  return found == std::end(kElements) ? nullptr : found;
}

}  // namespace qn
