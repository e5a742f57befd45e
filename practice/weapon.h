#pragma once

#include "practice/place.h"
#include "practice/player.h"

namespace qn::practice {

/// What a player strikes with: what he holds in a hand, or else his fists.
struct Weapon {
  std::optional<Skill> skill = Skill::Fist;  // none for a wand
  int attack = 7;
  int reach = 1;  // squares
  CombatElement element = CombatElement::Physical;
  std::uint16_t missile = 0;  // 0: nothing flies
  bool usesAmmunition = false;
};

/// A fist weapon has no type, only its attack.
bool isWeapon(const Equipment& equipment);
/// What his bow would shoot next: from the quiver in his right hand, else from the slot for it. It may have no item.
Place ammunitionOf(const Player& player);
/// A bow without ammunition is no better than fists.
Weapon weaponOf(const Player& player);
/// He holds a bow or a crossbow, and has nothing to shoot.
bool lacksAmmunition(const Player& player);
/// The defence of the shield that he holds; 0 without one.
int shieldOf(const Player& player);
/// Of all that he wears.
int armorOf(const Player& player);

}  // namespace qn::practice
