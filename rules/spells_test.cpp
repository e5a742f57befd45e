/*
 * Checks that the spell tables and the lookups agree, and that typed lines are understood and
 * tidied as expected.
 */
#include "rules/spells.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

// Comparing addresses also reveals duplicates: the index keeps the first of two equal keys, so the
// second spell would get back the other one's pointer.
TEST(Spells, EachIsFoundByAllThatNamesIt) {
  for (const Spell& spell : defaultSpellProfile().spells) {
    SCOPED_TRACE(spell.name);
    EXPECT_EQ(spellByName(spell.name), &spell);
    EXPECT_EQ(spellSaid(spell.words).spell, &spell);
    EXPECT_EQ(spellById(spell.id), &spell);
    EXPECT_EQ(spellByClientId(spell.clientId), &spell);
    EXPECT_LT(spell.clientId, 128) << "the strips have no such icon";
    EXPECT_FALSE(isRuneSpell(spell.id));
  }
}

// Here "none" stands for a null spell or a missing parameter. The normal form may differ from what
// is cast: " exura " casts a spell, yet keeps its blanks.
TEST(Spells, TypedWordsGiveSpellParameterAndNormalForm) {
  const struct {
    const char *typed, *words, *parameter, *normal;
  } cases[] = {
      {"EXURA", "exura", "none", "exura"},
      {"exura sio", "exura sio", "none", "exura sio"},
      {" exura ", "exura", "none", " exura "},
      {"Exura Sio \"Ann Lee", "exura sio", "ann lee", "exura sio \"ann lee\""},
      {"exura sio \"An\"n\"", "exura sio", "an\"n\"", "exura sio \"ann\""},
      {"utevo res ina \"Rat", "utevo res ina", "rat", "utevo res ina \"rat\""},
      {"Exura Sio Ann", "none", "none", "exura sio ann"},
      {"Exura \"Ann", "none", "none", "Exura \"Ann"},
      {"Exura Siox", "none", "none", "Exura Siox"},
      {"", "none", "none", ""},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.typed);
    const SaidSpell said = spellSaid(each.typed);
    EXPECT_EQ(said.spell ? said.spell->words : "none", each.words);
    EXPECT_EQ(said.parameter.value_or("none"), each.parameter);
    EXPECT_EQ(formattedSpellWords(each.typed), each.normal);
  }
}

}  // namespace
}  // namespace qn
