#include "modules/game_wheel/perk_table.h"

namespace qn::game_wheel {

using namespace qn::wheel;

namespace {

// All tables go from the knight to the monk.
template <class T, std::size_t N>
using ByVocation = std::array<std::array<T, N>, kVocations>;

constexpr SpecialPerk kRunicMastery{"Runic Mastery",
                                    "Each rune that you use has a chance of 25% to be cast as if your\n"
                                    "magic level were 10% higher, or 20% higher if your vocation can\nmake that rune."};

// clang-format off
constexpr ByVocation<SpecialPerk, 2> kSpecials{{
    {{{"Battle Instinct", "While 4 or more creatures stand next to you, you gain +5\n"
                          "shielding and +1 weapon skill. Each further creature adds as\nmuch again."},
      {"Battle Healing", "Each creature that you challenge restores some of your hit\n"
                         "points; the better your shielding, the more. The healing is\n"
                         "doubled while you have less than half of your hit points, and\n"
                         "tripled while you have less than a quarter of them."}}},
    {{{"Positional Tatic", "While no monster stands next to you, you gain +3 distance\n"
                           "fighting. Otherwise your holy and healing spells gain +3 magic\nlevel.", "Positional Tactics"},
      {"Ballistic Mastery", "With a crossbow, your critical hits deal 10% more extra damage.\n"
                            "With a bow, your attacks ignore 2% of physical and holy\nresistance."}}},
    {{kRunicMastery,
      {"Focus Mastery", "After a focus spell, your next damage spell within 12 seconds\ndeals 35% more damage."}}},
    {{{"Healing Link", "Whenever you heal another player with Heal Friend or Nature's\n"
                       "Embrace, you are healed as well, by 10% of what your spell\nrestores."},
      kRunicMastery}},
    {{{"Guiding Presence", "Your aura shares half of your\nmantra with the party members around you."},
      {"Sanctuary", "Spending Harmony leaves a field for 5 seconds, increasing\n"
                    "your damage and healing by 2% for each Harmony\nthat you spent."}}},
}};

constexpr ByVocation<SpellAugment, 5> kAugments{{
    {{{"Augmented Front Sweep", "Aug. Front Sweep", {"+5% Life Leech", "+14% Base Damage"}},
      {"Augmented Groundshaker", "Aug. Groundshaker", {"+12% Base Damage", "-2s Cooldown"}},
      {"Aug. Chivalrous Challenge", "Aug. Chivalrous Cha...", {"-20 Mana Cost", "Reaches one more target"}},
      {"Aug. Intense Wound Cleansing", "Aug. Intense Wound C...", {"+100% Base Healing", "-240s Cooldown"}},
      {"Augmented Fierce Berserk", "Aug. Fierce Berserk", {"-30 Mana Cost", "+10% Base Damage"}}}},
    {{{"Augmented Sharpshooter", "Aug. Sharpshooter",
       {"You may cast support spells while it lasts, and its group cools down 8s sooner",
        "Your distance fighting rises by a further 5% while it lasts; -6s Cooldown"}},
      {"Aug. Strong Ethereal Spear", "Aug. Strong Ethereal Spear", {"-2s Cooldown", "+40% Base Damage"}},
      {"Augmented Divine Dazzle", "Aug. Divine Dazzle", {"Reaches one more target", "Lasts 4s longer; -4s Cooldown"}},
      {"Augmented Swift Foot", "Aug. Swift Foot",
       {"You may attack while it lasts, though you deal only half of your damage", "-6s Cooldown"}},
      {"Augmented Divine Caldera", "Aug. Divine Caldera", {"-20 Mana Cost", "+9% Base Damage"}}}},
    {{{"Augmented Focus Spells", "Aug. Focus Spells",
       {"+6% Base Damage", "Focus spells cool down 4s sooner, and so does the group that they share"}},
      {"Augmented Magic Shield", "Aug. Magic Shield", {"Absorbs 25% more", "-6s Cooldown"}},
      {"Augmented Sap Strength", "Aug. Sap Strength", {"Affected area enlarged", "Weakens by a further 10%"}},
      {"Augmented Energy Wave", "Aug. Energy Wave", {"+5% Base Damage", "Affected area enlarged"}},
      {"Augmented Great Fire Wave", "Aug. Great Fire Wave",
       {"Gains a critical hit chance of 10%, and 15% of critical extra damage", "+5% Base Damage"}}}},
    {{{"Augmented Strong Ice Wave", "Aug. Strong Ice Wave", {"+3% Mana Leech", "+10% Base Damage"}},
      {"Augmented Mass Healing", "Aug. Mass Healing", {"+5% Base Healing", "Affected area enlarged"}},
      {"Augmented Nature's Embrace", "Aug. Nature's Embrace", {"+12% Base Healing", "-10s Cooldown"}},
      {"Augmented Terra Wave", "Aug. Terra Wave", {"+6% Base Damage", "+5% Life Leech"}},
      {"Augmented Heal Friend", "Aug. Heal Friend", {"-10 Mana Cost", "+6% Base Healing"}}}},
    {{{"Aug. Chained Penance", "Aug. Chained Penance", {"Reaches one more target", "+14% Base Damage"}},
      {"Augmented Mass Spirit Mend", "Aug. Mass Spirit Mend", {"+8% Base Healing", "Affected area enlarged"}},
      {"Augmented Mystic Repulse", "Aug. Mystic Repulse", {"-4s Cooldown", "+30% Base Damage"}},
      {"Augmented Flurry of Blows", "Aug. Flurry of Blows", {"+5% Life Leech", "+12% Base Damage"}},
      {"Aug. Sweeping Takedown", "Aug. Sweeping Takedown",
       {"+3% Mana Leech", "Gains a critical hit chance of 10%, and 25% of critical extra damage"}}}},
}};

constexpr RevelationPerk kGiftOfLife{
    "Lets you survive a blow that\nwould have killed you.",
    "You survive a fatal blow whose overkill is at most {20%/25%/30%}\nof your maximum hit points, and are healed by "
    "{20%/25%/30%}\nof them.\nCooldown: {30h/20h/10h}", 45};
constexpr RevelationPerk kAvatar{
    "Turns you into an avatar for a\nshort while. You take less\ndamage, and all of your hits\nare critical.",
    "For 15 seconds you take {5%/10%/15%} less damage. All of your hits\nare critical, with {5%/10%/15%} more extra "
    "damage.\nCooldown: {120/90/60} minutes", 74};

constexpr ByVocation<RevelationPerk, kDomains> kRevelations{{
    {{kGiftOfLife,
      {"Your thrown weapon leaps\nfrom foe to foe and finishes\noff the wounded.",
       "Your weapon hits the target and jumps on to {2/3/4} enemies.\nTargets under 30% of their hit points take "
       "{100%/125%/150%}\nextra damage.\nCooldown: {18/14/10} seconds", 60},
      {"Strengthens your shield, or\nthe critical hits of your\ntwo-handed weapon.",
       "The defence of your shield rises by {10/20/30}. With a two-handed\nweapon you deal {4%/8%/12%} more critical "
       "extra damage.", 60},
      kAvatar}},
    {{kGiftOfLife,
      {"Marks a spot that soon bursts\nwith holy light.",
       "Plants a mark at your target's feet. After 3 seconds it bursts,\nand deals holy damage all around.\n"
       "Cooldown: {26/20/14} seconds", 45},
      {"Hallows the ground around\nyou. While you stand on it,\nyou deal more damage.",
       "For 5 seconds, the damage that you deal from within the field\nrises by {8%/10%/12%}.\n"
       "Cooldown: {32/28/24} seconds", 60},
      kAvatar}},
    {{kGiftOfLife,
      {"Grants a beam of death. All\nyour beams grow stronger\nwith each target they hit.",
       "Grants a beam of death with a cooldown of {10/8/6} seconds.\nEach target that one of your beams hits adds "
       "{10%/12%/14%}\nto its damage, up to {30%/36%/42%}.", 60},
      {"You draw life and mana from\nthe creatures that your spells\nhave weakened.",
       "Against creatures that you have weakened, you gain\n{1.00%/2.00%/3.00%} mana leech and {3.00%/4.00%/5.00%} "
       "life leech.", 60},
      kAvatar}},
    {{kGiftOfLife,
      {"Your healing grows stronger\nthe closer its target is to\ndeath.",
       "You heal {6%/9%/12%} more when the target has 30% to 60% of its\nhit points, and {12%/18%/24%} more when it is "
       "under 30%.", 60},
      {"Grants a burst of ice and a\nburst of earth. Both strike\nhardest at foes who are still\nin good health.",
       "Both bursts deal {20%/40%/60%} extra damage to targets over\n60% of their hit points.\n"
       "Cooldown: {22/18/14} seconds", 74},
      kAvatar}},
    {{kGiftOfLife,
      {"Spends your Harmony on a\nstrike that leaps from one\nfoe to the next.",
       "The strike chains to {//7} more enemies. With full Harmony it repeats\nwith {37.5%/50%/62.5%} of its damage.\n"
       "Cooldown: {24/20/16} seconds", 60},
      {"Deepens your Harmony, and\nlends the force of your mantra\nto your blows.",
       "The base bonus of Harmony rises by {1%/2%/3%}. Your autoattacks\ndeal {100%/200%/300%} of your mantra as "
       "further damage.", 60},
      kAvatar}},
}};
// clang-format on

constexpr std::array kSkillBoosts{"Weapon Skill Boost", "Distance Skill Boost", "Magic Skill Boost",
                                  "Magic Skill Boost", "Fist Fighting Skill Boost"};

const auto& rowOf(const auto& table, Vocation vocation) { return table.at(static_cast<int>(vocation) - 1); }

}  // namespace

const SpecialPerk& specialPerk(Vocation vocation, Conviction kind) {
  return rowOf(kSpecials, vocation).at(static_cast<int>(kind));
}

const SpellAugment& spellAugment(Vocation vocation, Conviction kind) {
  return rowOf(kAugments, vocation).at(static_cast<int>(kind) - static_cast<int>(Conviction::Spell1));
}

std::string_view skillBoostName(Vocation vocation) { return rowOf(kSkillBoosts, vocation); }

const RevelationPerk& revelationPerk(Vocation vocation, int domain) { return rowOf(kRevelations, vocation).at(domain); }

}  // namespace qn::game_wheel
