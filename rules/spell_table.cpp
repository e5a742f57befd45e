// The rows of the spell catalogue. Other tables and players' files name spells by id and words: neither may change.

#include "rules/spells.h"

#include "engine/base/translation_marker.h"

namespace qn {
namespace {

using enum SpellGroup;

// A name's place is the group's number less one: Attack is 1 and stands at index 0, Virtue is 8
// and stands at index 7. spellGroupName subtracts that 1, so a name inserted or moved without the
// same change in SpellGroup gives wrong names to other groups.
constexpr std::string_view kGroupNames[] = {N_("Attack"),    N_("Healing"), N_("Support"), N_("Special"),
                                            N_("Hindering"), N_("Stance"),  N_("Storm"),   N_("Virtue")};

// Who casts it, with or without a promotion.
constexpr unsigned bit(ServerVocation vocation) { return 1u << static_cast<int>(vocation); }
// One bit for each unpromoted vocation. Promoted ones need none, since vocationsOf turns them into
// their base before it tests the mask.
constexpr unsigned kSorcerer = bit(ServerVocation::Sorcerer), kDruid = bit(ServerVocation::Druid),
                   kPaladin = bit(ServerVocation::Paladin), kKnight = bit(ServerVocation::Knight),
                   kMonk = bit(ServerVocation::Monk);
constexpr unsigned kMages = kSorcerer | kDruid, kAll = kMages | kPaladin | kKnight | kMonk;

// The source of the rows that write runes. The rows for food and arrows leave it at 0, which means
// that no item is used up.
constexpr int kBlankRune = 3147;
// Rows hold seconds while Castable holds milliseconds, so spellOf and cooldownOf multiply by this.
constexpr int kSecond = 1000;

// One spell as it is written in the tables; spellOf turns it into a Spell. The leading fields go
// by position, and four bare integers follow the casters, so their order matters: 70, 180, 60, 8
// in Second Wind mean level 70, 180 mana, 60 seconds and icon cell 8. What only some spells need
// is named inside "more", where C++ demands that the initialisers keep the order of the
// declaration.
struct Row {
  int id;
  // The words must be in lower case and unlike those of other rows: spellSaid lowers what was
  // typed and then looks for an exact match, and the index keeps only the first of two equal keys.
  const char *name, *words;
  unsigned casters;
  // The seconds are the spell's own cooldown. That of its primary group comes from cooldownOf, so
  // Second Wind blocks itself for 60 seconds but other healing for just 1.
  int level, mana, seconds, clientId;
  const char* description;
  struct {
    // When left out, the seconds are 0, which spellOf takes to mean that there is no further
    // group.
    std::pair<SpellGroup, int> second{};  // a further group, with its seconds
    int range = -1;                       // with one, it needs a target
    int soul = 0, source = 0;
    // Without the parameter flag, spellSaid finds no spell at all when a double quote follows the
    // words.
    bool parameter = false, premium = false, needLearn = false;
  } more{};
};

// The spell within a rune, as opposed to the Row that writes the rune: spell 51 makes a death
// rune, and 202 is what that rune itself does. It has no words and no mana, and it needs neither
// casters nor seconds, because runeSpells fills in all vocations and the cooldown of the group.
struct RuneRow {
  int itemId, id;
  const char* name;
  SpellGroup group;
  int level, maglevel;
};

// clang-format off
constexpr Row kHealing[] = {
    {1, "Mend", "exura", kSorcerer | kDruid | kPaladin | kMonk, 8, 20, 1, 0,
     N_("Closes small wounds.")},
    {2, "Greater Mend", "exura belo", kSorcerer | kDruid | kPaladin | kMonk, 18, 60, 1, 1,
     N_("Closes deep wounds.")},
    {3, "Full Mend", "exura vita", kMages, 30, 150, 1, 2,
     N_("Brings you back from the brink.")},
    {4, "Bind Wounds", "exura fero", kKnight, 8, 30, 1, 3,
     N_("A soldier's way to stop the worst.")},
    {5, "Second Wind", "exura fero dun", kKnight, 70, 180, 60, 8,
     N_("Gives back much of your health at once."), {.premium = true}},
    {6, "Mend Friend", "exura sio", kDruid | kMonk, 18, 110, 1, 4,
     N_("Heals the one whom you name."), {.range = 7, .parameter = true}},
    {7, "Restore Friend", "exura gran sio", kDruid, 55, 200, 30, 5,
     N_("Heals the one whom you name by a great amount."), {.range = 7, .parameter = true, .premium = true}},
    {8, "Rescue Friend", "exura max sio", kDruid, 90, 320, 60, 9,
     N_("Heals the one whom you name almost fully."), {.range = 7, .parameter = true, .premium = true, .needLearn = true}},
    {9, "Circle of Mending", "exura gran mas res", kDruid, 34, 160, 2, 16,
     N_("Heals all who stand around you."), {.premium = true}},
    {10, "Slow Recovery", "utura", kKnight | kPaladin | kMonk, 25, 70, 60, 7,
     N_("Your wounds close by themselves for a minute."), {.premium = true}},
    {11, "Steady Recovery", "utura belo", kKnight | kPaladin, 80, 150, 60, 17,
     N_("Your wounds close quickly for a minute."), {.premium = true}},
    {12, "Dawn Prayer", "exura aurin", kPaladin, 32, 140, 1, 19,
     N_("Heals you with holy light.")},
    {13, "Last Rite", "exura aurin dun", kPaladin, 65, 220, 1, 18,
     N_("The strongest healing that a paladin knows."), {.premium = true, .needLearn = true}},
    {14, "Purge Poison", "exana pox", kAll, 10, 30, 6, 10,
     N_("Ends poisoning.")},
    {15, "Staunch", "exana kor", kDruid | kKnight, 28, 30, 6, 11,
     N_("Ends bleeding.")},
    {16, "Quench", "exana flam", kDruid, 24, 30, 6, 12,
     N_("Ends burning.")},
    {17, "Ground", "exana vis", kDruid, 20, 30, 6, 13,
     N_("Ends electrification.")},
    {18, "Lift Curse", "exana mort", kPaladin, 60, 45, 6, 14,
     N_("Ends a curse."), {.premium = true}},
    {19, "Thaw", "exana frigo", kDruid, 26, 30, 6, 15,
     N_("Ends freezing.")},
    {20, "Still Water", "exura senu", kMonk, 40, 130, 2, 124,
     N_("Heals you with the calm that you have gathered.")},
};

// All of these get Support as their primary group, with 2 seconds. A further group ties together
// spells that must wait for each other longer: Battle Fury, Iron Stand and Hawk Eye share Stance,
// so after one of them the other two wait 10 seconds, although each has an own cooldown of only 2.
// The three virtues are tied in the same way.
constexpr Row kSupport[] = {
    {21, "Glimmer", "utevo lux", kAll, 8, 20, 2, 20,
     N_("A small light follows you.")},
    {22, "Lantern", "utevo belo lux", kAll, 14, 50, 2, 21,
     N_("A bright light follows you.")},
    {23, "Daylight", "utevo dun lux", kMages, 27, 120, 2, 22,
     N_("Lights up all that you can see."), {.premium = true}},
    {24, "Quicken", "utani hur", kAll, 14, 60, 2, 23,
     N_("You walk faster for half a minute.")},
    {25, "Wind Step", "utani belo hur", kSorcerer | kDruid | kMonk, 22, 100, 2, 24,
     N_("You walk much faster for a short while."), {.premium = true}},
    {26, "Rush", "utani fero", kKnight, 26, 90, 2, 25,
     N_("A few seconds of great speed."), {.premium = true}},
    {27, "Mana Ward", "utamo vita", kMages, 14, 50, 14, 26,
     N_("Damage takes your mana before your health.")},
    {28, "Drop Ward", "exana tamo", kMages, 14, 20, 2, 27,
     N_("Ends your mana ward.")},
    {29, "Vanish", "utana vid", kMages, 35, 400, 2, 28,
     N_("Most creatures cannot see you.")},
    {30, "Reveal", "exana vid", kPaladin, 28, 160, 2, 31,
     N_("Shows what is invisible around you."), {.premium = true}},
    {31, "Seek Person", "exiva", kAll, 8, 20, 2, 30,
     N_("Tells in which direction somebody is."), {.parameter = true}},
    {32, "Taunt", "exeta res", kKnight, 20, 30, 2, 32,
     N_("The creatures beside you turn on you."), {.premium = true}},
    {33, "Battle Fury", "utito tempo", kKnight, 55, 260, 2, 34,
     N_("You strike harder and guard less."), {.second = {Stance, 10}, .premium = true}},
    {34, "Iron Stand", "utamo fero", kKnight, 50, 190, 2, 36,
     N_("You guard better and strike less hard."), {.second = {Stance, 10}, .premium = true}},
    {35, "Hawk Eye", "utito aurin", kPaladin, 55, 380, 2, 39,
     N_("Your shots hit harder, but you walk slowly."), {.second = {Stance, 10}, .premium = true}},
    {36, "Call Beast", "utevo res", kMages, 25, 200, 2, 42,
     N_("Calls the creature that you name to your side."), {.parameter = true}},
    {37, "Borrowed Shape", "utevo res ina", kMages, 23, 100, 2, 46,
     N_("You look like the creature that you name."), {.parameter = true}},
    {38, "Levitate", "exani selo", kAll, 12, 50, 2, 47,
     N_("Lifts you \"up\" a ledge, or lets you \"down\"."), {.parameter = true, .premium = true}},
    {39, "Fellowship", "utito mas sio", kAll, 32, 120, 2, 45,
     N_("Strengthens the members of your party."), {.premium = true}},
    {40, "Call Guardian", "utevo dun res", kAll, 100, 900, 900, 43,
     N_("A guardian fights beside you for a while."), {.second = {Special, 4}, .premium = true, .needLearn = true}},
    {41, "Leaden Feet", "exeta lomo", kMages, 45, 140, 12, 127,
     N_("Slows your target."), {.second = {Hindering, 12}, .range = 5, .premium = true}},
    {42, "Sap Courage", "exeta morin", kSorcerer, 75, 220, 12, 94,
     N_("The creatures around you deal less damage."), {.second = {Hindering, 12}, .premium = true, .needLearn = true}},
    {43, "Virtue of Calm", "utori senu", kMonk, 20, 90, 10, 120,
     N_("Your healing is stronger while you keep this virtue."), {.second = {Virtue, 10}}},
    {44, "Virtue of Balance", "utori dova", kMonk, 20, 90, 10, 121,
     N_("You gather harmony faster while you keep this virtue."), {.second = {Virtue, 10}}},
    {45, "Virtue of Resolve", "utori kalo", kMonk, 20, 90, 10, 126,
     N_("Your fists strike harder while you keep this virtue."), {.second = {Virtue, 10}}},
};

// These also belong to the Support group, so making something holds up the support spells for 2
// seconds. They differ from the table above in their type, "Conjure", and in the soul that each
// costs.
constexpr Row kConjure[] = {
    {46, "Make Food", "exevo pan", kDruid, 14, 120, 2, 44,
     N_("Makes something to eat."), {.soul = 1}},
    {47, "Make Arrows", "exevo tiro", kPaladin, 13, 100, 2, 112,
     N_("Makes a bundle of arrows."), {.soul = 1}},
    {48, "Make Burning Arrows", "exevo tiro flam", kPaladin, 25, 240, 2, 56,
     N_("Makes arrows that burst into flame."), {.soul = 3}},
    {49, "Make Frost Arrows", "exevo tiro frigo", kPaladin, 30, 260, 2, 66,
     N_("Makes arrows of ice."), {.soul = 3, .premium = true}},
    {50, "Field Remover Rune", "adeno nul", kSorcerer | kDruid | kPaladin, 17, 120, 2, 29,
     N_("Writes a rune that clears a field away."), {.soul = 2, .source = kBlankRune}},
    {51, "Death Rune", "adeno morin", kSorcerer, 45, 900, 2, 89,
     N_("Writes a rune that strikes one creature with death."), {.soul = 5, .source = kBlankRune}},
    {52, "Growth Rune", "adeno tera", kDruid, 27, 550, 2, 86,
     N_("Writes a rune that lets a thicket grow."), {.soul = 5, .source = kBlankRune, .premium = true}},
    {53, "Healing Rune", "adeno vita", kDruid, 24, 400, 2, 6,
     N_("Writes a rune that heals one creature."), {.soul = 3, .source = kBlankRune}},
    {54, "Blast Rune", "adeno brak", kMages, 30, 520, 2, 55,
     N_("Writes a rune that bursts over several squares."), {.soul = 4, .source = kBlankRune}},
    {55, "Paralyse Rune", "adeno lomo", kDruid, 54, 1200, 2, 91,
     N_("Writes a rune that lames one creature."), {.soul = 3, .source = kBlankRune, .premium = true}},
    {56, "Light Missile Rune", "adeno vis", kMages, 15, 120, 2, 74,
     N_("Writes a rune that throws a spark."), {.soul = 1, .source = kBlankRune}},
    {57, "Magic Wall Rune", "adeno tamo", kSorcerer, 32, 700, 2, 37,
     N_("Writes a rune that raises a wall."), {.soul = 5, .source = kBlankRune, .premium = true}},
    {58, "Fireball Rune", "adeno belo flam", kSorcerer, 27, 450, 2, 49,
     N_("Writes a rune that throws a ball of fire."), {.soul = 3, .source = kBlankRune}},
    {59, "Fire Rune", "adeno flam", kMages, 15, 220, 2, 54,
     N_("Writes a rune that sets a square on fire."), {.soul = 1, .source = kBlankRune}},
    {60, "Lightning Rune", "adeno belo vis", kMages, 28, 430, 2, 69,
     N_("Writes a rune that calls down lightning."), {.soul = 3, .source = kBlankRune}},
};

// The primary group here is Attack, with 2 seconds, whatever a spell's own cooldown is. After
// Thunderbolt, Spark is free again in 2 seconds, Meteor must wait 8 because both are in Special,
// and Thunderbolt itself also waits 8. A row with a range is aimed at a target; one without, such
// as a wave or a storm, needs none.
constexpr Row kAttack[] = {
    {61, "Spark", "exori vis", kMages, 12, 20, 2, 68,
     N_("Strikes your target with energy."), {.range = 3}},
    {62, "Ember", "exori flam", kMages, 13, 20, 2, 48,
     N_("Strikes your target with fire."), {.range = 3}},
    {63, "Frostbite", "exori frigo", kMages, 14, 20, 2, 58,
     N_("Strikes your target with ice."), {.range = 3}},
    {64, "Thorn", "exori tera", kMages, 13, 20, 2, 78,
     N_("Strikes your target with earth."), {.range = 3}},
    {65, "Grave Touch", "exori morin", kSorcerer, 16, 20, 2, 90,
     N_("Strikes your target with death."), {.range = 3, .premium = true}},
    {66, "Thunderbolt", "exori belo vis", kSorcerer, 60, 70, 8, 73,
     N_("A heavy stroke of energy."), {.second = {Special, 8}, .range = 3, .premium = true}},
    {67, "Meteor", "exori belo flam", kSorcerer, 65, 70, 8, 53,
     N_("A heavy stroke of fire."), {.second = {Special, 8}, .range = 3, .premium = true}},
    {68, "Ice Lance", "exori belo frigo", kDruid, 65, 70, 8, 60,
     N_("A heavy stroke of ice."), {.second = {Special, 8}, .range = 3, .premium = true}},
    {69, "Stone Lance", "exori belo tera", kDruid, 60, 70, 8, 80,
     N_("A heavy stroke of earth."), {.second = {Special, 8}, .range = 3, .premium = true}},
    {70, "Short Arc", "exevo vis lux", kSorcerer, 22, 40, 4, 72,
     N_("A short beam of energy.")},
    {71, "Long Arc", "exevo gran vis lux", kSorcerer, 30, 110, 6, 71,
     N_("A long beam of energy.")},
    {72, "Crackling Wave", "exevo vis hur", kSorcerer, 38, 170, 8, 76,
     N_("A wave of energy rolls ahead of you.")},
    {73, "Flame Fan", "exevo flam hur", kSorcerer, 18, 30, 4, 51,
     N_("A fan of fire spreads ahead of you.")},
    {74, "Dragon's Breath", "exevo gran flam hur", kSorcerer, 42, 130, 4, 57,
     N_("A wide wave of fire."), {.premium = true}},
    {75, "Sleet", "exevo frigo hur", kDruid, 18, 30, 4, 65,
     N_("A fan of ice spreads ahead of you.")},
    {76, "Glacier Front", "exevo gran frigo hur", kDruid, 42, 170, 8, 67,
     N_("A short, strong wave of ice."), {.premium = true}},
    {77, "Bramble Wave", "exevo tera hur", kDruid, 36, 170, 4, 79,
     N_("A wave of thorns rolls ahead of you.")},
    {78, "Firestorm", "exevo mas flam", kSorcerer, 60, 1000, 40, 52,
     N_("Fire falls all around you."), {.second = {Storm, 40}, .premium = true, .needLearn = true}},
    {79, "Tempest", "exevo mas vis", kSorcerer, 56, 650, 40, 70,
     N_("Lightning falls far around you."), {.second = {Storm, 40}, .premium = true}},
    {80, "Blizzard", "exevo mas frigo", kDruid, 60, 1000, 40, 64,
     N_("Ice falls all around you."), {.second = {Storm, 40}, .premium = true, .needLearn = true}},
    {81, "Earthquake", "exevo mas tera", kDruid, 56, 650, 40, 82,
     N_("The ground breaks far around you."), {.second = {Storm, 40}, .premium = true}},
    {82, "Wither", "utori morin", kSorcerer, 70, 40, 30, 93,
     N_("Curses your target."), {.range = 3, .premium = true}},
    {83, "Venom", "utori pox", kDruid, 48, 40, 30, 84,
     N_("Poisons your target for a long time."), {.range = 3, .premium = true}},
    {84, "Sun Dart", "exori san", kPaladin, 28, 25, 2, 104,
     N_("Strikes your target with holy light."), {.range = 4}},
    {85, "Sunburst", "exevo mas san", kPaladin, 48, 160, 4, 98,
     N_("Holy light strikes all around you."), {.premium = true}},
    {86, "Phantom Spear", "exori con", kPaladin, 22, 25, 2, 111,
     N_("Throws a spear that is not there."), {.range = 7}},
    {87, "Winged Shot", "exori belo con", kPaladin, 85, 60, 8, 100,
     N_("A shot that pierces armour."), {.range = 7, .premium = true}},
    {88, "Heavy Blow", "exori ico", kKnight, 16, 30, 6, 108,
     N_("One strong blow with your weapon."), {.range = 1}},
    {89, "Flying Blade", "exori hur", kKnight, 20, 40, 6, 122,
     N_("Throws your weapon, which comes back."), {.range = 5}},
    {90, "Round Swing", "exori", kKnight, 20, 60, 4, 109,
     N_("Hits all who stand beside you.")},
    {91, "Great Round Swing", "exori gran", kKnight, 80, 320, 6, 114,
     N_("Hits all who stand beside you, much harder."), {.premium = true}},
    {92, "Stomp", "exori mas", kKnight, 33, 150, 8, 85,
     N_("Shakes the ground around you."), {.premium = true}},
    {93, "Cleave", "exori min", kKnight, 65, 190, 6, 110,
     N_("Hits the three squares ahead of you."), {.premium = true}},
    {94, "Open Wound", "utori kor", kKnight, 40, 30, 30, 113,
     N_("Makes your target bleed."), {.range = 1, .premium = true}},
    {95, "Quick Jab", "exori pako", kMonk, 8, 15, 2, 116,
     N_("A fast punch that builds harmony."), {.range = 1}},
    {96, "Crane Kick", "exori dova", kMonk, 18, 35, 4, 117,
     N_("A kick that builds harmony."), {.range = 1}},
    {97, "Thunder Palm", "exori pako vis", kMonk, 30, 80, 6, 119,
     N_("Spends your harmony in one stroke."), {.range = 1}},
    {98, "Spiral Strike", "exori mas pako", kMonk, 45, 160, 8, 123,
     N_("Hits all who stand beside you."), {.premium = true}},
    {99, "Rising Dragon", "exori dun kalo", kMonk, 90, 380, 30, 125,
     N_("Spends your harmony on all around you."), {.second = {Special, 8}, .premium = true, .needLearn = true}},
};

// The ids start at 201 to stay clear of the spoken spells, which end at 99; isRuneSpell tells the
// two kinds apart by id alone. Only the Healing rune gets a cooldown of 1 second, the others 2.
// Item ids follow no order, and runeSpellByItem searches from the front, so an item listed twice
// would be found by its first row only.
constexpr RuneRow kRunes[] = {
    {3148, 201, "Field Remover", Support, 0, 0},
    {3155, 202, "Death", Attack, 45, 12},
    {3156, 203, "Growth", Support, 27, 7},
    {3160, 204, "Healing", Healing, 24, 3},
    {3161, 205, "Blast", Attack, 30, 5},
    {3165, 206, "Paralyse", Support, 54, 16},
    {3174, 207, "Light Missile", Attack, 15, 0},
    {3180, 208, "Magic Wall", Support, 32, 8},
    {3189, 209, "Fireball", Attack, 27, 4},
    {3190, 210, "Fire", Attack, 15, 1},
    {3202, 211, "Lightning", Attack, 28, 4},
    {3149, 212, "Thunder", Attack, 0, 0},
    {3157, 213, "Bramble", Attack, 0, 0},
    {3158, 214, "Icicle", Attack, 0, 0},
    {3164, 215, "Static", Attack, 0, 0},
    {3172, 216, "Venom", Attack, 0, 0},
    {3175, 217, "Rockfall", Attack, 0, 0},
    {3178, 218, "Dread", Attack, 0, 0},
    {3179, 219, "Stone Spike", Attack, 0, 0},
    {3182, 220, "Sunray", Attack, 0, 0},
    {3188, 221, "Cinder", Attack, 0, 0},
    {3191, 222, "Inferno", Attack, 0, 0},
    {3192, 223, "Firebomb", Attack, 0, 0},
    {3195, 224, "Soulfire", Attack, 0, 0},
    {3198, 225, "Heavy Missile", Attack, 0, 0},
    {3200, 226, "Shatter", Attack, 0, 0},
    {3197, 227, "Disintegrate", Support, 21, 0},
};
// clang-format on

int cooldownOf(SpellGroup group) { return group == Healing ? kSecond : 2 * kSecond; }

// Unfolds a mask of base vocations into the full list that Castable::isFor searches. Each server
// vocation is reduced to its base and tested against the mask, so kKnight yields both Knight and
// EliteKnight. Without the promoted entries, isFor would refuse the players' own Vocation values,
// which translateVocation always turns into promoted ones.
std::vector<ServerVocation> vocationsOf(unsigned casters) {
  std::vector<ServerVocation> vocations;
  // The count starts at 1 and ends with ExaltedMonk, so a vocation with a higher number would be
  // left out of every list until this bound is raised.
  for (int number = 1; number <= static_cast<int>(ServerVocation::ExaltedMonk); ++number)
    if (const auto vocation = static_cast<ServerVocation>(number); casters & bit(baseVocation(vocation)))
      vocations.push_back(vocation);
  return vocations;
}

// Builds the Spell for one row: the type and primary group come from the table that holds the row,
// the rest from the row itself. Battle Fury, for example, becomes a spell with an own cooldown of
// 2000, 2000 for Support and 10000 for Stance. The fields that no row gives, icon, special and
// maglevel, keep their defaults.
Spell spellOf(const Row& row, SpellGroup group, const char* type) {
  // The inner braces fill the Castable base by position, so this line depends on the order of its
  // members: id, name, group, exhaustion, vocations, level.
  Spell spell{
      {row.id, row.name, {{group, cooldownOf(group)}}, row.seconds * kSecond, vocationsOf(row.casters), row.level}};
  // The map sorts by group number, and its first entry counts as the primary group. A further
  // group must therefore have a higher number than the table's own, as Special to Virtue (4 to 8)
  // have beside Attack, Healing and Support (1 to 3). Naming the same group again would overwrite
  // its cooldown.
  if (const auto [second, seconds] = row.more.second; seconds > 0) spell.group[second] = seconds * kSecond;
  spell.words = row.words;
  spell.type = type;
  spell.mana = row.mana;
  spell.soul = row.more.soul;
  // This number also picks the picture: imageClip multiplies it by the icon's width, so cell 20
  // starts at pixel 640 in the strip of 32-pixel icons.
  spell.clientId = row.clientId;
  // Derived, not written in the rows: Heavy Blow with range 1 needs a target, while the default of
  // -1 gives false.
  spell.needTarget = row.more.range > 0;
  spell.parameter = row.more.parameter;
  spell.range = row.more.range;
  spell.premium = row.more.premium;
  spell.needLearn = row.more.needLearn;
  spell.source = row.more.source;
  spell.description = row.description;
  return spell;
}

// Puts the sets of rows together into the one profile there is. The vector grows while this runs,
// which moves its spells about, so no pointer to a spell may be taken before the finished profile
// rests in spellProfiles.
SpellProfile defaultProfile() {
  SpellProfile profile{.name = "Default",
                       .iconFile = "/images/game/spells/spell-icons-32x32",
                       .iconsForGameCooldown = "/images/game/spells/spell-icons-20x20",
                       .iconSize = {32, 32},
                       .iconSizeCooldown = {20, 22},
                       .spellListWidth = 210,
                       .spellWindowWidth = 550};
  // Each call appends one table, whose rows all share the given group and type. Rows become
  // "Instant" unless the call says otherwise.
  const auto add = [&](std::span<const Row> rows, SpellGroup group, const char* type = N_("Instant")) {
    for (const Row& row : rows) profile.spells.push_back(spellOf(row, group, type));
  };
  // The order of these calls is the order of the profile's spells. As the tables stand, it makes
  // the ids run upwards from 1 to 99.
  add(kHealing, Healing);
  add(kSupport, Support);
  add(kConjure, Support, N_("Conjure"));
  add(kAttack, Attack);
  return profile;
}

}  // namespace

// The names live as long as the program, so callers may keep the span and the views in it.
std::span<const std::string_view> spellGroupNames() { return kGroupNames; }

// The profiles are built on the first call and never again, and they stay in place until the
// program ends. The index in spells.cpp and all who get a Spell pointer from it rely on that.
std::span<const SpellProfile> spellProfiles() {
  // defaultSpellProfile takes the first element, so any further profile has to come after this
  // one.
  static const SpellProfile profiles[] = {defaultProfile()};
  return profiles;
}

// Turns the rune rows into RuneSpells on the first call. The lambda completes the vector before
// anyone sees it, so pointers from runeSpellByItem remain valid afterwards.
std::span<const RuneSpell> runeSpells() {
  static const std::vector<RuneSpell> runes = [] {
    std::vector<RuneSpell> all;
    for (const RuneRow& row : kRunes) {
      // One value serves twice, for the group and for the rune's own cooldown: 1000 for Healing,
      // 2000 for the others.
      const int cooldown = cooldownOf(row.group);
      // The inner braces are the Castable base, with the item id after it. The Death row gives id
      // 202, 2000 for Attack, 2000 of its own, every vocation, level 45, magic level 12 and item
      // 3155.
      all.push_back({{row.id, row.name, {{row.group, cooldown}}, cooldown, vocationsOf(kAll), row.level, row.maglevel},
                     row.itemId});
    }
    return all;
  }();
  return runes;
}

}  // namespace qn
