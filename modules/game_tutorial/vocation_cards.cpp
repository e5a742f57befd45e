/*
 * Holds the fixed table of vocations from which the tutorial builds its cards and looks up the
 * chosen one by id.
 */
#include "modules/game_tutorial/vocation_cards.h"

#include "engine/base/translation_marker.h"

namespace qn::game_tutorial {

// The table is static, so spans of it and pointers to its cards stay valid. Its order matters: a
// card without a field of its own takes the entry at its position. N_ only marks a text and leaves
// it English.
std::span<const VocationCard> vocationCards() {
  // clang-format off
  static const VocationCard cards[] = {
      {"knight", Vocation::Knight, N_("Knight"), N_("Front-line defender"), N_("Swords, axes, clubs\nand shields"),
       {90, 4}, {34155, 3344, 39157, 3419, 28715, 44621}},
      {"sorcerer", Vocation::Sorcerer, N_("Sorcerer"), N_("Destructive mage"), N_("Fire, energy\nand death magic"),
       {78, 66}, {3071, 39162, 20090, 31582, 8039, 3155}},
      {"druid", Vocation::Druid, N_("Druid"), N_("Healing mage"), N_("Ice and earth magic,\nhealing of others"),
       {6, 80}, {8084, 34091, 39154, 36671, 31578, 3165}},
      {"paladin", Vocation::Paladin, N_("Paladin"), N_("Ranged fighter"), N_("Bows, spears\nand holy magic"),
       {86, 85}, {47371, 8023, 36666, 39149, 32628, 35901}},
      {"monk", Vocation::Monk, N_("Monk"), N_("Martial artist"), N_("Fists, harmony\nand virtues"),
       {96, 20}, {50161, 50170, 50239, 50274, 50260, 50184}},
  };
  // clang-format on
  return cards;
}

}  // namespace qn::game_tutorial
