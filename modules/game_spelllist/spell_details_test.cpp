/*
 * Checks the texts of one spell that has doubled vocations, an unknown one and two groups.
 */
#include "modules/game_spelllist/spell_details.h"

#include <gtest/gtest.h>

namespace qn::game_spelllist {
namespace {

TEST(SpellDetails, NameEachVocationOnceAndEveryCooldown) {
  using enum ServerVocation;
  Spell spell;
  // Elder Druid and Exalted Monk fall to their bases; Master Sorcerer stays, as Sorcerer is
  // missing.
  spell.vocations = {Druid, MasterSorcerer, ElderDruid, Monk, ExaltedMonk, ServerVocation{42}};
  spell.exhaustion = 1500;
  // Given in reverse: the texts follow the order of the groups.
  spell.group = {{SpellGroup::Special, 8000}, {SpellGroup::Attack, 2000}};
  const SpellDetails details = detailsOf(spell);
  EXPECT_EQ(details.vocation, "Druid, Master Sorcerer, Monk, ?");
  EXPECT_EQ(details.group, "Attack (noun) / Special");
  EXPECT_EQ(details.cooldown, "1.5s / 2s / 8s");
  EXPECT_EQ(details.description, "-");
}

}  // namespace
}  // namespace qn::game_spelllist
