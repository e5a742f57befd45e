/*
 * Checks the rules behind a slot: the short key labels, the spell texts, the uses offered for an
 * item, the layout of the tooltip and the choice among sub-actions. The ActionRules tests call
 * plain functions, while the others first load the module environment. The last one also plays a
 * character and feeds it server messages, in an order that matters to what it expects.
 */
#include "engine/base/translate.h"
#include "engine/graphics/text_layout.h"
#include "modules/game_actionbar/offered_uses.h"
#include "modules/game_actionbar/readiness.h"
#include "modules/game_actionbar/slot_tooltip.h"
#include "modules/module_test.h"

namespace qn::game_actionbar {
namespace {

// Modifiers shrink to a letter and long names keep their end behind dots, as with ScrollLock.
// Alt+Q stays whole, while Alt+F1 becomes AF1.
TEST(ActionRules, KeysAreShortenedForTheCorner) {
  for (const auto& [key, label] : {std::pair{"Shift+F12", "SF12"},
                                   {"Ctrl+F4", "CF4"},
                                   {"Ctrl+F", "CF"},
                                   {"Ctrl+Alt+Numpad5", "CAN5"},
                                   {"Shift+PageDown", "SPgDn"},
                                   {"ScrollLock", "...ock"},
                                   {"Alt+Q", "Alt+Q"},
                                   {"Alt+F1", "AF1"},
                                   {"Num+Enter", "NEnter"}})
    EXPECT_EQ(translateDisplayHotkey(key), label);
}

// Quotes already typed are not doubled, and a suggested parameter alone adds nothing to the words.
// With two parameters, as in ina rat, only the second gets quotes here.
TEST(ActionRules, AParameterGetsOnePairOfQuotes) {
  const Spell& levitate = *spellByName("Levitate");
  EXPECT_EQ(spellText(levitate, suggestedParameter(levitate)), "exani selo");
  EXPECT_EQ(spellText(levitate, "\"up\""), "exani selo \"up\"");
  EXPECT_EQ(spellText(*spellByWords("utevo res"), "ina rat"), "utevo res ina \"rat\"");
}

TEST(ActionRules, AnItemIsOfferedTheUsesThatSuitIt) {
  using enum UseType;
  // The default id 200 must not belong to an attack rune, or the expected choice of UseOnYourself
  // below would turn into UseOnTarget.
  const auto item = [](std::vector<ThingAttribute> attributes, std::uint16_t id = 200) {
    return make<ThingType>(ThingCategory::Item, ThingRecord{.id = id, .attributes = std::move(attributes)});
  };
  const auto rune = item({ThingAttribute::MultiUse, ThingAttribute::Usable}), bag = item({ThingAttribute::Container});
  // Usable adds no plain Use here, because MultiUse excludes it.
  EXPECT_EQ(offeredUses(*rune, true), (std::vector{UseOnYourself, UseOnTarget, UseAtCursorPosition, SelectUseTarget}));
  // Without data about what is worn even a rune can be equipped, and Equip comes last in the order
  // of kItemUses.
  EXPECT_EQ(offeredUses(*rune, false).back(), Equip);
  EXPECT_EQ(offeredUses(*bag, false), std::vector{Use});
  EXPECT_EQ(offeredUses(*item({ThingAttribute::Ammunition}), true), std::vector{Equip});
  const auto food = item({ThingAttribute::Usable}), sword = item({});
  // Food is offered Use and Equip; as it is no gear, the first of them wins. The sword has no
  // attributes, so Equip is all it is offered.
  EXPECT_EQ(preselectedUse(*food, offeredUses(*food, false), None), Use);
  EXPECT_EQ(preselectedUse(*sword, offeredUses(*sword, false), None), Equip);
  EXPECT_EQ(preselectedUse(*rune, offeredUses(*rune, true), UseOnTarget), UseOnTarget);
  // The stored Use is not offered for a rune, so the choice falls back to the first one offered.
  EXPECT_EQ(preselectedUse(*rune, offeredUses(*rune, true), Use), UseOnYourself);
  const auto attackRune = item({ThingAttribute::MultiUse}, 3161);
  // For an attack rune UseOnTarget wins, although UseOnYourself stands before it in the list.
  EXPECT_EQ(preselectedUse(*attackRune, offeredUses(*attackRune, true), None), UseOnTarget);
}

using SlotTooltipTest = ModuleTest;

TEST_F(SlotTooltipTest, RowsStandInLineInEveryLanguage) {
  load({});
  Locale polish;
  polish.translation = {{"Cooldown:", "Odnowienie:"}, {"Formula:", "Formula:"}, {"Hotkeys:", "Skroty:"}};
  // The null locale stands for the untranslated texts; the other has labels of different lengths,
  // so the columns must adapt to them.
  for (const auto& locale : {std::shared_ptr<const Locale>(), std::make_shared<const Locale>(polish)}) {
    useLocale(locale);
    const TextLayout tip(slotTooltip({1, 1}, Action::ofText("exura", true), "F1", {}), Font::standard());
    std::vector<int> values;
    // Collects where each value starts: at + 3 skips the colon and the two spaces. The step by one
    // moves past the match, which would otherwise be found again forever.
    for (std::size_t at = 0; (at = tip.text().find(":  ", at)) != std::string::npos; ++at)
      values.push_back(tip.pointOf(at + 3).x);
    // Also shows that the search found the rows at all; minmax below needs at least one value.
    EXPECT_EQ(values.size(), 5u);
    const auto [least, most] = std::ranges::minmax(values);
    // The starts may differ by about the width of one space.
    EXPECT_LE(most - least, Font::standard()->advance(' ') / 64 + 1) << tip.text();
  }
  // The locale outlives this test, so it is reset for the ones that follow.
  useLocale(nullptr);
}

TEST_F(SlotTooltipTest, ALongTextBreaksBetweenItsWords) {
  load({});
  const std::string offer = "Selling a golden helmet and magic plate armor, write me, I stand before the depot";
  const TextLayout tip(slotTooltip({1, 1}, Action::ofText(offer, true), "F1", {}), Font::standard());
  // The second position is the first visible character after the line break that follows the
  // label, which should stand below the start of that label.
  const std::size_t first = tip.text().find("Say:"),
                    second = tip.text().find_first_not_of(" \n", tip.text().find('\n', first));
  EXPECT_NEAR(tip.pointOf(second).x, tip.pointOf(first).x, 3) << tip.text();
  // Joining the words with single spaces undoes the line breaks, so the offer is found again only
  // if no word was split.
  std::istringstream words(tip.text());
  std::string told;
  for (std::string word; words >> word;) told += word + " ";
  EXPECT_TRUE(told.find(offer) != std::string::npos) << told;
}

using MultiActionTest = ModuleTest;

TEST_F(MultiActionTest, ShowsWhatIsReadyElseWhatWillBeSoonest) {
  load({});
  play(1525);
  server(event::VocationChange{Vocation::Sorcerer});
  server(event::LevelChange{30});
  server(event::ManaChange{500, 500});
  const auto say = [](const char* words) { return Action::ofText(words, true); };
  const Action heal = say("exura"), spark = say("exori vis"), haste = say("utani hur"), foreign = say("exori ico"),
               carried = Action::ofItem(UseType::Use, kCoin), missing = Action::ofItem(UseType::Use, kSword);
  Readiness readiness;
  // Two kinds of waiting: the healing spell has its own cooldown of 900 ms, while the spark is
  // held back for 500 ms by its group.
  readiness.spellEnds[heal.spell->id] = clockMillis() + 900;
  readiness.groupEnds[SpellGroup::Attack] = clockMillis() + 500;
  // This must run before the inventory message: until then the sword does not count as used up,
  // and it wins as the first ready action.
  EXPECT_EQ(readiness.findNextAvailableAction({missing, heal, {}})->itemId, kSword) << "nobody tells what he carries";
  // From here on the coin is known to be carried and the sword to be missing.
  server(event::UpdateInventoryItems{{{kCoin, 0, 1}}});
  // The numbers are positions from 1. In the second case both spells cool down and 500 ms beats
  // 900, giving 2; in the third the two sparks tie and the first stays. In the fifth the sword is
  // missing and the foreign spell cannot be cast, so the cooling heal is left, at 3. In the sixth
  // nothing is usable, so the first action that is not empty wins, at 2.
  const std::pair<SubActions, int> cases[] = {
      {{heal, haste, carried}, 2},      {{heal, spark, {}}, 2},        {{spark, spark, heal}, 1},
      {{heal, spark, say("hello")}, 3}, {{missing, foreign, heal}, 3}, {{Action(), foreign, missing}, 2},
      {{missing, carried, haste}, 2},
  };
  // Bound by reference, because the result points into the same array and its distance from the
  // start gives the position.
  for (const auto& [actions, position] : cases)
    EXPECT_EQ(readiness.findNextAvailableAction(actions) - actions.data() + 1, position);
}

}  // namespace
}  // namespace qn::game_actionbar
