/*
 * Checks the geometry of the wheel, the perk texts, the rows of the lists and the offers for gems
 * against small wheels built by hand. stateWith makes a state from the slices that are full and
 * the gems in their vessels; tests then change single fields to step over a limit. textOf and
 * piecesIn flatten rows and coloured lists into one string with a bar after each piece, so a whole
 * panel is compared at once. Expected texts are the English ones, spaces and line breaks included.
 */
#include <gtest/gtest.h>

#include "modules/game_wheel/gem_offers.h"
#include "modules/game_wheel/geometry.h"
#include "modules/game_wheel/mod_texts.h"
#include "modules/game_wheel/perk_lists.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/game_wheel/test_wheels.h"

namespace qn::game_wheel {
namespace {

// Numbers of basic mods, which fill the first two places of a gem here. Those on the next line are
// supreme mods for the third place; their upgrades are kept in a separate list, so the two sets
// must not be mixed.
constexpr std::int16_t kPhysical = 0, kFire = 3, kFireForIce = 16, kIceForFire = 21, kMitigation = 30, kLife = 31;
constexpr std::int16_t kGiftOfLife = 5, kTaunt = 9, kFierceBerserk = 12;

// An equipped gem has to go into both lists: whole into atelierGems, and by its id into
// equipedGems.
WheelState stateWith(const std::vector<int>& full, const std::vector<Gem>& equipped = {}) {
  event::DestinyWheel wheel = wheelWith(full);
  wheel.atelierGems = equipped;
  for (const Gem& gem : equipped) wheel.equipedGems.push_back(gem.gemID);
  return WheelState::of(wheel, true);
}

// A row without a value gets no space after its name. An empty row leaves a lone bar, so "||" in
// an expected text means a gap between two groups.
std::string textOf(const PerkRows& rows) {
  std::string text;
  for (const PerkRow& row : rows) text += row.perk + (row.value.empty() ? "" : " " + row.value) + "|";
  return text;
}

/// The pieces of a coloured list that have this colour.
std::string piecesIn(const Value& colored, std::string_view color) {
  std::string text;
  for (std::size_t i = 0; i + 1 < colored.list().size(); i += 2)
    if (colored.list()[i + 1].text() == color) text += colored.list()[i].text() + "|";
  return text;
}

TEST(WheelGeometry, APointHitsTheSliceThatIsDrawnThere) {
  for (const Slice& each : slices()) EXPECT_EQ(sliceAt(sectorOf(each.id).middle()), each.id);
  // Pairs of neighbouring points pin down the edges: 53 to the left of the centre is still slice
  // 15 and 54 is slice 14, while 261 above it is slice 1 and 262 is outside. 0 stands for no
  // slice, as in the very centre.
  const std::pair<Point, int> cases[] = {{{0, 0}, 0},    {{-53, 0}, 15},   {{-54, 0}, 14}, {{0, -261}, 1},
                                         {{0, -262}, 0}, {{-240, 0}, 1},   {{240, 0}, 0},  {{0, 240}, 31},
                                         {{60, 60}, 28}, {{-130, -130}, 2}};
  for (const auto& [point, id] : cases) EXPECT_EQ(sliceAt(point), id) << point.text();
  // The step rises between 9 and 10 points, and even 255 points do not lead past step 8.
  for (const auto& [points, step] : {std::pair(0, 0), {9, 1}, {10, 2}, {74, 8}, {75, 8}, {255, 8}})
    EXPECT_EQ(fillStep(9, points), step) << points;
}

TEST(WheelPerks, TheStagesOfASpellFollowBothOfItsSlices) {
  const WheelState one = stateWith({21});
  EXPECT_EQ(piecesIn(convictionBonus(one, 21, false), "#C0C0C0"), "Augmented Front Sweep\n|: +5% Life Leech\n|");
  // Slices 6 and 21 share the spell. With only 21 full, slice 6 shows the first stage lit as well,
  // but its own heading stays dim.
  EXPECT_EQ(piecesIn(convictionBonus(one, 6, false), "#C0C0C0"), ": +5% Life Leech\n|");
  EXPECT_EQ(piecesIn(convictionBonus(stateWith(slicesOf({1, 2})), 6, false), "#707070"), "");
}

TEST(WheelPerks, NoShortTextOutgrowsTheSelectionPanel) {
  WheelState state = stateWith({});
  for (int vocation = 1; vocation <= kVocations; ++vocation) {
    state.vocation = static_cast<Vocation>(vocation);
    for (const Slice& each : slices()) {
      const Value bonus = convictionBonus(state, each.id, false);
      // No slice is full, so a spell's heading and stages are all dim, and collecting that colour
      // gives its whole text apart from the markers.
      const std::string text = bonus.isList() ? piecesIn(bonus, "#707070") : bonus.text();
      // Four breaks make five lines: the heading and up to four lines of text.
      EXPECT_LE(std::ranges::count(text, '\n'), 4) << text;
      const bool isCut = text.find("...") != text.npos;
      EXPECT_TRUE(!isCut || convictionTooltip(state, each.id) != Value("")) << "nothing tells the rest of " << text;
    }
  }
}

TEST(WheelPerks, OnlyTheValuesOfTheReachedStageAreWhite) {
  WheelState state = stateWith({15, 14, 9});
  state.vocation = Vocation::Monk;
  EXPECT_EQ(piecesIn(revelationDetails(state, 0), "#ffffff"), "");
  // The three full slices alone reach no stage. These 50 points lift domain 0 to stage 1, which
  // whitens the first value of each group.
  state.plan.set(8, 50);
  EXPECT_EQ(piecesIn(revelationDetails(state, 0), "#ffffff"), "20%|20%|30h|");
  state.plan = stateWith(slicesOf({1})).plan;
  // The monk's perk in domain 1 has the group "{//7}", whose empty values must add no pieces. At
  // stage 3 the 7 is white like the last value of the other groups.
  EXPECT_EQ(piecesIn(revelationDetails(state, 1), "#ffffff"), "7|62.5%|16|");
}

TEST(WheelPerks, TheNumberOfFullVesselSlicesDecidesWhichModsAct) {
  WheelState state = stateWith(slicesOf({1}), {gemWith(0, 1, {kPhysical, kFire, kFierceBerserk})});
  const auto carried = [&] {
    std::map<int, int> mods;
    for (const auto& [slice, mod] : state.equipedGemBonuses()) mods[slice] = mod.bonusID;
    return mods;
  };
  EXPECT_EQ(carried(), (std::map<int, int>{{10, kPhysical}, {18, kFire}, {5, kFierceBerserk}}));
  EXPECT_EQ(state.damageAndHealing(), 2);
  // One point short of full, slice 10 carries nothing. The mods move up instead of leaving a gap:
  // slice 18 now carries the first and slice 5 the second, and the third no longer acts.
  state.plan.set(10, 74);
  EXPECT_EQ(carried(), (std::map<int, int>{{18, kPhysical}, {5, kFire}}));
  EXPECT_EQ(state.damageAndHealing(), 0);
  EXPECT_EQ(state.modCounts(false).at(kPhysical), 1);
}

TEST(WheelPerks, ModsAddUpInTheVesselPanelAndTheSummary) {
  WheelState state = stateWith(slicesOf({0, 1, 2}), {gemWith(1, 0, {kFireForIce, kLife, kFierceBerserk}),
                                                     gemWith(2, 1, {kIceForFire, kLife, kFierceBerserk}),
                                                     gemWith(3, 2, {kMitigation, kPhysical, kGiftOfLife})});
  // Takes slice 1 below its maximum, so domain 0 stops at 1000 points and stage 2 while the other
  // two reach stage 3.
  state.plan.set(1, 100);
  EXPECT_EQ(textOf(vesselRows(state)),
            "Damage and Healing +6|Hit Points +480|Fierce Berserk +10%|Mitigation Mult. +5%|RM Gift of Life +100|"
            "Resistances:|  Ice +1%|  Fire +1%|  Physical +1%|");
  EXPECT_EQ(state.revelationPoints(0), 1000);
  EXPECT_EQ(textOf(summaryRows(state)),
            "Damage and Healing +55||Hit Points +4,230|Mana +1,000|Capacity +2,500|Mitigation Mult. 19.50%|"
            "Life Leech +2.25%|Mana Leech +0.75%||Weapon Skill Boost +3||Aug. Front Sweep II|Aug. Groundshaker I|"
            "Aug. Chivalrous Challenge II|Aug. Intense Wound Cleansing I|Aug. Fierce Berserk II|Fierce Berserk 10||"
            "Avatar of Steel Locked|Executioner's Throw Stage 3|Gift of Life Stage 2|Combat Mastery Stage 3|"
            "RM Gift of Life 100||Resistances:|  Ice +1%|  Fire +1%|  Physical +1%||"
            "VR Top Left III|VR Top Right III|VR Bottom Left III||");
  // An empty wheel keeps the dedications, as zeros, and the four revelations. The other groups
  // vanish together with the gaps around them.
  EXPECT_EQ(textOf(summaryRows(stateWith({}))),
            "Hit Points 0|Mana 0|Capacity 0|Mitigation Mult. 0.00%||Avatar of Steel Locked|Executioner's Throw Locked|"
            "Gift of Life Locked|Combat Mastery Locked||");
}

TEST(WheelPerks, AModActsNoHigherThanThoseBeforeIt) {
  const Gem gem = gemWith(0, 0, {kFire, kLife, kTaunt});
  WheelState state = stateWith({}, {gem});
  state.supremeModsUpgrade = {{kTaunt, 3}};
  EXPECT_EQ(gemModText(state, gem, 2), "Augmented Taunt\n-1s Cooldown (I)");
  state.basicModsUpgrade = {{kFire, 1}, {kLife, 3}};
  // The first mod has grade 1, which holds the second one down to II despite its own grade 3.
  EXPECT_EQ(gemModText(state, gem, 1), "+264 Hit Points (II)");
  EXPECT_EQ(shortModText(gemModText(state, gem, 2)), "Augmented Taunt\n-1s Cooldown...");
  // The last 2 points come from the two mods at the highest grade, kLife and kTaunt; a mod held
  // down by those before it counts all the same.
  EXPECT_EQ(state.totalPoints(), 4002);
}

TEST(WheelOffers, ADarkButtonTellsEveryReason) {
  Gem gem = gemWith(0, 0, {kFire});
  gem.locked = 1;
  WheelState state = stateWith({}, {gem});
  // This gem is the only one of its domain, locked and equipped, so all three reasons must appear,
  // each on its own line.
  EXPECT_EQ(destroyOffer(state, gem).tooltip,
            "You cannot destroy the last gem of the domain.\nBefore you can destroy the gem, you must unlock it.\n"
            "The gem must be removed from its vessel before it can be destroyed.");

  const Gem loose = gemWith(1, 0, {kFire});
  state.atelierGems.resize(kMostGems - 1, loose);
  // The gold is exactly enough for the switch, as the last check shows by taking one coin away.
  // Both of the first two qualities have a gem to reveal, so it is not the count that keeps the
  // second button dark.
  Funds funds{.gold = 125'000, .unrevealed = {1, 1, 0}};
  EXPECT_TRUE(switchOffer(state, funds, loose).isLit);
  EXPECT_TRUE(revealOffer(state, funds, 0).isLit);
  EXPECT_FALSE(revealOffer(state, funds, 1).isLit);
  EXPECT_EQ(std::ranges::count(enhanceOffer(state, funds, *state.mod(kFire, false)).tooltip, '\n'), 1);
  state.atelierGems.push_back(loose);
  EXPECT_FALSE(revealOffer(state, funds, 0).isLit);
  --funds.gold;
  EXPECT_FALSE(switchOffer(state, funds, loose).isLit);
}

}  // namespace
}  // namespace qn::game_wheel
