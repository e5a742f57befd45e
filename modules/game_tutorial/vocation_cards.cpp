#include "modules/game_tutorial/vocation_cards.h"

namespace qn::game_tutorial {

std::span<const VocationCard> vocationCards() {
  // clang-format off
  static const VocationCard cards[] = {
      {"knight", Vocation::Knight, "Knight", "Front-line defender", "Swords, axes, clubs\nand shields",
       {90, 4}, {34155, 3344, 39157, 3419, 28715, 44621}},
      {"sorcerer", Vocation::Sorcerer, "Sorcerer", "Destructive mage", "Fire, energy\nand death magic",
       {78, 66}, {3071, 39162, 20090, 31582, 8039, 3155}},
      {"druid", Vocation::Druid, "Druid", "Healing mage", "Ice and earth magic,\nhealing of others",
       {6, 80}, {8084, 34091, 39154, 36671, 31578, 3165}},
      {"paladin", Vocation::Paladin, "Paladin", "Ranged fighter", "Bows, spears\nand holy magic",
       {86, 85}, {47371, 8023, 36666, 39149, 32628, 35901}},
      {"monk", Vocation::Monk, "Monk", "Martial artist", "Fists, harmony\nand virtues",
       {96, 20}, {50161, 50170, 50239, 50274, 50260, 50184}},
  };
  // clang-format on
  return cards;
}

}  // namespace qn::game_tutorial
