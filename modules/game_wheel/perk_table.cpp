/*
 * Keeps the wording of the perks in constant tables with one row per vocation, and offers four
 * lookups that each return one entry. A lookup first takes the vocation's row through rowOf; three
 * of them then take a column, by conviction or by domain. Nothing but the position ties an enum
 * value to its perk, so moving a row or a column changes what callers show. Bounds are checked
 * with at, so a wrong index throws std::out_of_range. The texts come back as untranslated keys;
 * running tr and breaking the lines is left to the caller.
 */
#include "modules/game_wheel/perk_table.h"

#include "engine/base/translation_marker.h"

namespace qn::game_wheel {

using namespace qn::wheel;

namespace {

// All tables go from the knight to the monk.
template <class T, std::size_t N>
using ByVocation = std::array<std::array<T, N>, kVocations>;

// Stands apart because two vocations have it, in different places: it is the first special of the
// third row and the second special of the fourth. A change here reaches both.
constexpr SpecialPerk kRunicMastery{"Runic Mastery",
                                    N_("Each rune that you use has a chance of 25% to be cast as if your\n"
                                       "magic level were 10% higher, or 20% higher if your vocation can\n"
                                       "make that rune.")};

// clang-format off
constexpr ByVocation<SpecialPerk, 2> kSpecials{{
    {{{"Battle Instinct", N_("While 4 or more creatures stand next to you, you gain +5\n"
                             "shielding and +1 weapon skill. Each further creature adds as\nmuch again.")},
      {"Battle Healing", N_("Each creature that you challenge restores some of your hit\n"
                            "points; the better your shielding, the more. The healing is\n"
                            "doubled while you have less than half of your hit points, and\n"
                            "tripled while you have less than a quarter of them.")}}},
    {{{"Positional Tatic", N_("While no monster stands next to you, you gain +3 distance\n"
                              "fighting. Otherwise your holy and healing spells gain +3 magic\nlevel."),
       "Positional Tactics"},
      {"Ballistic Mastery", N_("With a crossbow, your critical hits deal 10% more extra damage.\n"
                               "With a bow, your attacks ignore 2% of physical and holy\nresistance.")}}},
    {{kRunicMastery,
      {"Focus Mastery", N_("After a focus spell, your next damage spell within 12 seconds\ndeals 35% more damage.")}}},
    {{{"Healing Link", N_("Whenever you heal another player with Heal Friend or Nature's\n"
                          "Embrace, you are healed as well, by 10% of what your spell\nrestores.")},
      kRunicMastery}},
    {{{"Guiding Presence", N_("Your aura shares half of your\nmantra with the party members around you.")},
      {"Sanctuary", N_("Spending Harmony leaves a field for 5 seconds, increasing\n"
                       "your damage and healing by 2% for each Harmony\nthat you spent.")}}},
}};

// The heading is chosen for each spell, since spellText does not wrap it. "Augmented Chivalrous
// Challenge" would take 30 letters, one more than the 29 that perk_texts.cpp allows a line of the
// panel, so that spell has the short form.
constexpr const char *kLong = N_("Augmented %s"), *kShort = N_("Aug. %s");
// N_ only marks these for translation, as tr cannot run in a constant. effectOf translates them
// later and sets the amount in front: {"+14%", kDamage} becomes "+14% Base Damage".
constexpr const char *kDamage = N_("Base Damage"), *kHealing = N_("Base Healing"), *kCooldown = N_("Cooldown"),
                     *kManaCost = N_("Mana Cost"), *kLifeLeech = N_("Life Leech"), *kManaLeech = N_("Mana Leech");
// With an empty amount the text must be able to stand alone, because effectOf then returns it
// without anything in front.
constexpr AugmentStage kWiderArea{"", N_("Affected area enlarged")}, kOneMoreTarget{"", N_("Reaches one more target")};

// The five entries of a row must follow the order from Conviction::Spell1 to Spell5, because
// spellAugment turns the distance from Spell1 into the column. Within an entry the first stage
// comes first: it lights up with one granted slice of the spell, the second with two. A sentence
// too long for two lines of 27 letters is cut in the panel, and convictionTooltip then tells it in
// full.
constexpr ByVocation<SpellAugment, 5> kAugments{{
    {{{kLong, "Front Sweep", {{"+5%", kLifeLeech}, {"+14%", kDamage}}},
      {kLong, "Groundshaker", {{"+12%", kDamage}, {"-2s", kCooldown}}},
      {kShort, "Chivalrous Challenge", {{"-20", kManaCost}, kOneMoreTarget}},
      {kShort, "Intense Wound Cleansing", {{"+100%", kHealing}, {"-240s", kCooldown}}},
      {kLong, "Fierce Berserk", {{"-30", kManaCost}, {"+10%", kDamage}}}}},
    {{{kLong, "Sharpshooter",
       {{"", N_("You may cast support spells while it lasts, and its group cools down 8s sooner")},
        {"", N_("Your distance fighting rises by a further 5% while it lasts; -6s Cooldown")}}},
      {kShort, "Strong Ethereal Spear", {{"-2s", kCooldown}, {"+40%", kDamage}}},
      {kLong, "Divine Dazzle", {kOneMoreTarget, {"", N_("Lasts 4s longer; -4s Cooldown")}}},
      {kLong, "Swift Foot",
       {{"", N_("You may attack while it lasts, though you deal only half of your damage")}, {"-6s", kCooldown}}},
      {kLong, "Divine Caldera", {{"-20", kManaCost}, {"+9%", kDamage}}}}},
    {{{kLong, "Focus Spells",
       {{"+6%", kDamage}, {"", N_("Focus spells cool down 4s sooner, and so does the group that they share")}}},
      {kLong, "Magic Shield", {{"", N_("Absorbs 25% more")}, {"-6s", kCooldown}}},
      {kLong, "Sap Strength", {kWiderArea, {"", N_("Weakens by a further 10%")}}},
      {kLong, "Energy Wave", {{"+5%", kDamage}, kWiderArea}},
      {kLong, "Great Fire Wave",
       {{"", N_("Gains a critical hit chance of 10%, and 15% of critical extra damage")}, {"+5%", kDamage}}}}},
    {{{kLong, "Strong Ice Wave", {{"+3%", kManaLeech}, {"+10%", kDamage}}},
      {kLong, "Mass Healing", {{"+5%", kHealing}, kWiderArea}},
      {kLong, "Nature's Embrace", {{"+12%", kHealing}, {"-10s", kCooldown}}},
      {kLong, "Terra Wave", {{"+6%", kDamage}, {"+5%", kLifeLeech}}},
      {kLong, "Heal Friend", {{"-10", kManaCost}, {"+6%", kHealing}}}}},
    {{{kShort, "Chained Penance", {kOneMoreTarget, {"+14%", kDamage}}},
      {kLong, "Mass Spirit Mend", {{"+8%", kHealing}, kWiderArea}},
      {kLong, "Mystic Repulse", {{"-4s", kCooldown}, {"+30%", kDamage}}},
      {kLong, "Flurry of Blows", {{"+5%", kLifeLeech}, {"+12%", kDamage}}},
      {kShort, "Sweeping Takedown",
       {{"+3%", kManaLeech}, {"", N_("Gains a critical hit chance of 10%, and 25% of critical extra damage")}}}}},
}};

// The number at the end has to agree with how the summary wraps at 29 letters. This one fills two
// lines, which makes three with the title, and has 45; the perks with three lines of summary have
// 60, and those with four have 74. Rewording a summary so that it takes another line calls for
// another height.
constexpr RevelationPerk kGiftOfLife{
    N_("Lets you survive a blow that would have killed you."),
    N_("You survive a fatal blow whose overkill is at most {20%/25%/30%}\nof your maximum hit points, and are "
       "healed by {20%/25%/30%}\nof them.\nCooldown: {30h/20h/10h}"), 45};
// Shared by all rows like kGiftOfLife, so its details must hold for each vocation. Every group in
// braces has three values, because revelationDetails counts them from stage 1 and whitens the one
// that is reached.
constexpr RevelationPerk kAvatar{
    N_("Turns you into an avatar for a short while. You take less damage, and all of your hits are critical."),
    N_("For 15 seconds you take {5%/10%/15%} less damage. All of your hits\nare critical, with {5%/10%/15%} more "
       "extra damage.\nCooldown: {120/90/60} minutes"), 74};

// The column is the domain: kGiftOfLife is in domain 0 and kAvatar in domain 3 of every row, and
// the two between belong to the vocation. Braces have a meaning in the details, so a translation
// must keep each pair closed and its values in order. A value may be left empty: "{//7}" has
// nothing to show for stages 1 and 2, and revelationDetails then prints just the 7, without
// slashes.
constexpr ByVocation<RevelationPerk, kDomains> kRevelations{{
    {{kGiftOfLife,
      {N_("Your thrown weapon leaps from foe to foe and finishes off the wounded."),
       N_("Your weapon hits the target and jumps on to {2/3/4} enemies.\nTargets under 30% of their hit points "
          "take {100%/125%/150%}\nextra damage.\nCooldown: {18/14/10} seconds"), 60},
      {N_("Strengthens your shield, or the critical hits of your two-handed weapon."),
       N_("The defence of your shield rises by {10/20/30}. With a two-handed\nweapon you deal {4%/8%/12%} more "
          "critical extra damage."), 60},
      kAvatar}},
    {{kGiftOfLife,
      {N_("Marks a spot that soon bursts with holy light."),
       N_("Plants a mark at your target's feet. After 3 seconds it bursts,\nand deals holy damage all around.\n"
          "Cooldown: {26/20/14} seconds"), 45},
      {N_("Hallows the ground around you. While you stand on it, you deal more damage."),
       N_("For 5 seconds, the damage that you deal from within the field\nrises by {8%/10%/12%}.\nCooldown: "
          "{32/28/24} seconds"), 60},
      kAvatar}},
    {{kGiftOfLife,
      {N_("Grants a beam of death. All your beams grow stronger with each target they hit."),
       N_("Grants a beam of death with a cooldown of {10/8/6} seconds.\nEach target that one of your beams hits "
          "adds {10%/12%/14%}\nto its damage, up to {30%/36%/42%}."), 60},
      {N_("You draw life and mana from the creatures that your spells have weakened."),
       N_("Against creatures that you have weakened, you gain\n{1.00%/2.00%/3.00%} mana leech and "
          "{3.00%/4.00%/5.00%} life leech."), 60},
      kAvatar}},
    {{kGiftOfLife,
      {N_("Your healing grows stronger the closer its target is to death."),
       N_("You heal {6%/9%/12%} more when the target has 30% to 60% of its\nhit points, and {12%/18%/24%} more "
          "when it is under 30%."), 60},
      {N_("Grants a burst of ice and a burst of earth. Both strike hardest at foes who are still in good health."),
       N_("Both bursts deal {20%/40%/60%} extra damage to targets over\n60% of their hit points.\nCooldown: "
          "{22/18/14} seconds"), 74},
      kAvatar}},
    {{kGiftOfLife,
      {N_("Spends your Harmony on a strike that leaps from one foe to the next."),
       N_("The strike chains to {//7} more enemies. With full Harmony it repeats\nwith {37.5%/50%/62.5%} of its "
          "damage.\nCooldown: {24/20/16} seconds"), 60},
      {N_("Deepens your Harmony, and lends the force of your mantra to your blows."),
       N_("The base bonus of Harmony rises by {1%/2%/3%}. Your autoattacks\ndeal {100%/200%/300%} of your mantra "
          "as further damage."), 60},
      kAvatar}},
}};
// clang-format on

constexpr std::array kSkillBoosts{N_("Weapon Skill Boost"), N_("Distance Skill Boost"), N_("Magic Skill Boost"),
                                  N_("Magic Skill Boost"), N_("Fist Fighting Skill Boost")};

// Vocations count from 1, the tables from 0. Vocation 0 becomes -1, which turns into a huge
// unsigned index, so at throws for it just as for a number past the last row. The reference points
// into a constant table and stays valid as long as the program runs.
const auto& rowOf(const auto& table, Vocation vocation) { return table.at(static_cast<int>(vocation) - 1); }

}  // namespace

// The value of the conviction is the column itself, so the two specials have to stay the first two
// values of the enum. Other kinds throw; callers ask isSpecial first.
const SpecialPerk& specialPerk(Vocation vocation, Conviction kind) {
  return rowOf(kSpecials, vocation).at(static_cast<int>(kind));
}

// Spell1 gives column 0 and Spell5 column 4. A kind before Spell1 gives a negative number, which
// at rejects as a huge index.
const SpellAugment& spellAugment(Vocation vocation, Conviction kind) {
  return rowOf(kAugments, vocation).at(static_cast<int>(kind) - static_cast<int>(Conviction::Spell1));
}

// Needs no conviction, as each vocation has a single skill boost. The result is a key for tr, and
// the third and fourth vocations share the same one.
std::string_view skillBoostName(Vocation vocation) { return rowOf(kSkillBoosts, vocation); }

// Domains count from 0 here, unlike vocations and stages, so they are used as the column without a
// shift.
const RevelationPerk& revelationPerk(Vocation vocation, int domain) { return rowOf(kRevelations, vocation).at(domain); }

}  // namespace qn::game_wheel
