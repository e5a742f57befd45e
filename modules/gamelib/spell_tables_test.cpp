#include "modules/module_test.h"

namespace qn::gamelib {
namespace {

struct SpellTablesTest : ModuleTest {
  SpellTablesTest() { load({}); }
};

TEST_F(SpellTablesTest, ScriptsGetTheRowsThemselves) {
  runScript(R"lua(
    local mend, friend = SpellInfo.Default.Mend, modules.gamelib.SpellInfo.Default["Mend Friend"]
    local row, profile, name = Spells.getSpellByWords("  EXURA ")
    assert(row == mend and profile == "Default" and name == "Mend" and not Spells.getSpellDataByWords("EXURA"))
    assert(select(3, Spells.getSpellByIcon(friend.id)) == "Mend Friend" and Spells.getSpellByClientId(0) == mend)
    local row, parameter = Spells.getSpellDataByParamWords('exura sio "Ann"')
    assert(row == friend and parameter == 'ann"' and Spells.getSpellDataByParamWords("hello") == nil)
    assert(Spells.getSpellProfileByName(" mend") == "Default" and Spells.getSpellByName("mend") == nil)
    assert(#Spells.getSpellList() == #Spells.getSpellIconIds())
    assert(table.contains(Spells.getSpellsByVocationId(VocationsServer.ElderDruid), friend))
    assert(Spells.isRuneSpell(Spells.getRuneSpellByItem(3155).id) and not Spells.isRuneSpell(mend.id))
    assert(SpellGroups[2] == "Healing" and VocationNames[10] == "Exalted Monk" and mend.group[2] == 1000)
    assert(Spells.getImageClip(5) == "160 0 32 32" and Spells.getImageClipCooldown(5, "Default") == "100 0 20 22")

    local two, none = {group = {[3] = 30, [2] = 20}}, {group = {}}
    assert(Spells.getPrimaryGroup(two) == 2 and Spells.getPrimaryGroup(none) == -1)
    assert(Spells.getCooldownByGroup(two, 2) == 20 and Spells.getCooldownByGroup(two, 3) == nil)
    assert(Spells.getCooldownBySecondaryGroup(two, 3) == 30 and Spells.getCooldownBySecondaryGroup(mend, 2) == nil)
    assert(#Spells.filterSpellsByGroups({two, none, mend}, {2}) == 2)
    assert(#Spells.filterSpellsByGroups({two, none, mend}, {2, 3}) == 3)
  )lua");
}

}  // namespace
}  // namespace qn::gamelib
