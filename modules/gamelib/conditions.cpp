/*
 * Describes in one constant table what can hold for the character, and finds entries in it. An
 * entry ties a cause, such as a state bit or a skull, to the icon and the English texts that show
 * it. Lists walk the whole table in its order, while whoever has a single state looks up its entry
 * by value. Texts are marked for translation here and translated when an explanation is put
 * together, so the table itself does not depend on the language. Nothing changes the table after
 * it is built, so pointers and spans into it stay good while the program runs.
 */
#include "modules/gamelib/conditions.h"

#include <algorithm>

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/gamelib/capitals.h"

namespace qn {

// The five entries that lairTaint builds all carry this same pointer as their tooltip. The extern
// declaration in the header gives the constant external linkage; without it a const pointer at
// namespace scope would be private to this file, and other files could not link to it. The text is
// marked here, so lairTaint does not mark it again.
const char* const kLairTaint = N_("You bear a taint of the lair");

namespace {

// Takes the value of the enumerator as it is and shifts nothing, so PlayerState must already hold
// the values that are to be compared. Condition::state is a plain number and not a PlayerState
// because kRewardsIcon, which is no enumerator, has to fit into the same field. The explicit cast
// is what lets an enumerator into it.
constexpr std::uint64_t bit(PlayerState state) { return static_cast<std::uint64_t>(state); }

// Builds the entry for one of the five taints, which differ in nothing but id, state and cell.
// Each taint has its own state, so each needs an entry of its own for conditionOf to find:
// LairTaint1 leads to cell 22, and LairTaint5 to cell 26. The id is kept as a bare pointer, so it
// must outlive the table; the string literals passed below do.
Condition lairTaint(const char* id, PlayerState state, int cell) {
  // Name, picture and barTooltip stay null on purpose of their defaults: the icon then comes from
  // the cell, shortText falls back to the tooltip, and explanation leaves out the heading. The HUD
  // never offers these entries, as the list has one entry with the id condition_curse that speaks
  // for all the taints together.
  return {.id = id,
          .state = bit(state),
          .cell = cell,
          .isInHud = false,
          .isInBar = false,
          .isHidden = true,
          .tooltip = kLairTaint};
}

using enum PlayerState;
// The order of the entries is the order of lists, and for entries with the same state it also
// decides which one conditionOf finds, so moving one can change both. Designated initializers must
// follow the order of the fields in Condition, and a field left out takes its default: without
// isInHud the entry is in the HUD. Cell and picture are set independently: cell 1 goes with
// flags-00, but cell 33 with flags-28. Entries without a state, such as the skulls, are told by
// something else and cannot be found through conditionOf. An id also stands in the player's own
// choices, so renaming one loses his choice.
const Condition kConditions[] = {
    {.id = "condition_poisoned",
     .state = bit(Poison),
     .cell = 1,
     .picture = "conditions/player-state-flags-00.png",
     .name = N_("poisoned"),
     .barTooltip = N_("You are poisoned"),
     .tooltip = N_("You lose hit points to earth damage,\nthe work of a spell or a venomous monster.\n"
                   "Cure it with the antidote spell\nor an antidote rune.")},
    {.id = "condition_burning",
     .state = bit(Burn),
     .cell = 2,
     .picture = "conditions/player-state-flags-01.png",
     .name = N_("burning"),
     .barTooltip = N_("You are burning"),
     .tooltip = N_("You are on fire\nand lose hit points to fire damage\nuntil the flames go out.\n"
                   "Druids know a spell\nthat puts them out.")},
    {.id = "condition_electrified",
     .state = bit(Energy),
     .cell = 3,
     .picture = "conditions/player-state-flags-02.png",
     .name = N_("electrified"),
     .barTooltip = N_("You are electrified"),
     .tooltip = N_("Energy runs through your body\nand costs you hit points\nat short intervals.\n"
                   "It ends by itself after a while.\nOnly druids can end it sooner,\nwith a spell of theirs.")},
    {.id = "condition_Bleeding",
     .state = bit(Bleeding),
     .cell = 16,
     .picture = "conditions/player-state-flags-15.png",
     .name = N_("bleeding"),
     .barTooltip = N_("You are bleeding"),
     .tooltip = N_("Your wounds are open\nand you lose hit points over time.\nThey close by themselves,\n"
                   "or at once\nwhen a healing spell closes them.")},
    {.id = "condition_Agony",
     .state = bit(PlayerState::Agony),
     .cell = 28,
     .picture = "conditions/player-state-flags-27.png",
     .name = N_("agony"),
     .barTooltip = N_("You are in agony"),
     .tooltip = N_("You lose hit points over time.\nNothing cures or blocks it,\nand no protection makes it less.")},
    {.id = "condition_powerless",
     .state = bit(Powerless),
     .cell = 33,
     .picture = "conditions/player-state-flags-28.png",
     .name = N_("powerless"),
     .barTooltip = N_("You are Powerless"),
     .tooltip = N_("You cannot cast attack spells\nor use offensive runes.")},
    {.id = "condition_Rooted",
     .state = bit(Rooted),
     .cell = 20,
     .picture = "conditions/player-state-flags-19.png",
     .name = N_("rooted"),
     .barTooltip = N_("You are rooted"),
     .tooltip = N_("You cannot move from the spot.\nNothing frees you sooner,\nbut it lasts only a few seconds.")},
    {.id = "condition_Feared",
     .state = bit(Feared),
     .cell = 21,
     .picture = "conditions/player-state-flags-20.png",
     .name = N_("feared"),
     .barTooltip = N_("You are feared"),
     .tooltip = N_("Fear has taken hold of you.\nYou run from what frightens you\nwithout any control,\n"
                   "cannot cast spells\nand cannot use items.")},
    {.id = "condition_drunk",
     .state = bit(Drunk),
     .cell = 4,
     .picture = "conditions/player-state-flags-03.png",
     .name = N_("drunk"),
     .barTooltip = N_("You are drunk"),
     .tooltip = N_("The beer in the taverns of this world\nis stronger than it tastes.\nYour steps do not always lead\n"
                   "where you want to go.\nIt passes after a while.")},
    {.id = "condition_NewManaShield",
     .state = bit(NewManaShield),
     .cell = 27,
     .picture = "conditions/player-state-flags-26.png",
     .name = N_("magic shield"),
     .barTooltip = N_("You are protected by a magic shield"),
     .tooltip = N_("Damage is taken from your mana\ninstead of your hit points.\nThe shield ends with its time\n"
                   "or when the mana is gone.")},
    {.id = "condition_slowed",
     .state = bit(Paralyze),
     .cell = 6,
     .picture = "conditions/player-state-flags-05.png",
     .name = N_("slowed"),
     .barTooltip = N_("You are paralysed"),
     .tooltip = N_("You move more slowly than usual.\nThe effect ends by itself,\nand a spell of healing or haste\n"
                   "ends it at once.")},
    {.id = "condition_haste",
     .state = bit(Haste),
     .cell = 7,
     .picture = "conditions/player-state-flags-06.png",
     .name = N_("haste"),
     .barTooltip = N_("You are hasted"),
     .tooltip = N_("You move faster than usual.\nYour attacks,\nyour spells\nand everything else\nremain as they are.")},
    {.id = "condition_logout_block",
     .state = bit(Swords),
     .cell = 8,
     .picture = "conditions/player-state-flags-07.png",
     .name = N_("logout block"),
     .isInHud = false,
     .barTooltip = N_("You may not logout during a fight"),
     .tooltip = N_("You were in a fight\nand cannot leave the game safely yet.\nThe block ends 60 seconds\n"
                   "after the last aggressive action,\nand 15 minutes\nafter you have killed another player.")},
    {.id = "condition_drowning",
     .state = bit(Drowning),
     .cell = 9,
     .picture = "conditions/player-state-flags-08.png",
     .name = N_("drowning"),
     .barTooltip = N_("You are drowning"),
     .tooltip =
         N_("There is no air under the waters of this world.\nWhoever walks there\nwithout equipment for diving\n"
            "loses hit points.")},
    {.id = "condition_freezing",
     .state = bit(Freezing),
     .cell = 10,
     .picture = "conditions/player-state-flags-09.png",
     .name = N_("freezing"),
     .barTooltip = N_("You are freezing"),
     .tooltip = N_("The cold costs you hit points\nat short intervals,\nas ice damage.\nPriests in the temples\ncan "
                   "warm you.")},
    {.id = "condition_dazzled",
     .state = bit(Dazzled),
     .cell = 11,
     .picture = "conditions/player-state-flags-10.png",
     .name = N_("dazzled"),
     .barTooltip = N_("You are dazzled"),
     .tooltip = N_("Holy light burns in your eyes.\nYou lose hit points,\nless each time.\nThere is no remedy\nbut to "
                   "wait.")},
    {.id = "condition_cursed",
     .state = bit(Cursed),
     .cell = 12,
     .picture = "conditions/player-state-flags-11.png",
     .name = N_("cursed"),
     .barTooltip = N_("You are cursed"),
     .tooltip = N_("A curse lies upon you.\nYou lose hit points to death damage,\nmore each time,\nuntil the curse is "
                   "spent.\nPaladins know a spell\nthat lifts it.")},
    {.id = "condition_mentored",
     .state = bit(Mentored),
     .cell = 34,
     .picture = "conditions/player-state-flags-29.png",
     .name = N_("mentor other"),
     .isInHud = false,
     .barTooltip = N_("You are empowered by Mentor Other"),
     .tooltip = N_("A monk shares his strength with you.\nIt helps the caster and the other alike\n"
                   "and adapts to the other's vocation.\nOnly one other can have it at a time.")},
    {.id = "condition_strengthened",
     .state = bit(PartyBuff),
     .cell = 13,
     .picture = "conditions/player-state-flags-12.png",
     .name = N_("strengthened"),
     .isInHud = false,
     .barTooltip = N_("You are strengthened"),
     .tooltip = N_("Some of your skills\nare higher than usual\nfor a while.\nThe spells that do this\n"
                   "are mostly cast\nin parties.")},
    {.id = "condition_RedSwords",
     .state = bit(PzBlock),
     .cell = 14,
     .picture = "conditions/player-state-flags-13.png",
     .name = N_("protection zone block"),
     .isInHud = false,
     .barTooltip = N_("You may not logout or enter a protection zone"),
     .tooltip = N_("You have attacked another character first.\nUntil this ends you cannot leave the game\n"
                   "and cannot enter a protection zone.\nAttacks on members of your own party\ndo not count.")},
    {.id = "condition_Pigeon",
     .state = bit(Pz),
     .cell = 15,
     .picture = "conditions/player-state-flags-14.png",
     .name = N_("in protection zone"),
     .isInHud = false,
     .barTooltip = N_("You are within a protection zone"),
     .tooltip = N_("Nobody can attack you here,\nand you cannot attack anybody.\nYou are safe.")},
    {.id = "condition_restingarea",
     .picture = "conditions/player-state-flags-client-00.png",
     .name = N_("resting area"),
     .isInHud = false,
     .barTooltip = "",
     .tooltip = N_("You are in a resting area:\nhouses, temples and depots are such places.\n"
                   "Whoever collects the daily reward\non several days in a row\ngets a resting bonus here,\n"
                   "from the second day on.\nThe longer the streak,\nthe more you regain while you rest:\n"
                   "hit points, mana,\nstamina and soul points.")},
    {.id = "condition_LesserHex",
     .state = bit(LesserHex),
     .cell = 17,
     .picture = "conditions/player-state-flags-16.png",
     .name = N_("lesser hex"),
     .barTooltip = N_("You are sufferring lesser hex"),
     .tooltip = N_("A hex lies upon you.\nWhatever heals you\nheals you less.")},
    {.id = "condition_IntenseHex",
     .state = bit(IntenseHex),
     .cell = 18,
     .picture = "conditions/player-state-flags-17.png",
     .name = N_("intenser hex"),
     .barTooltip = N_("You are sufferring intenser hex"),
     .tooltip = N_("A strong hex lies upon you.\nWhatever heals you heals you less,\nand you deal less damage.")},
    {.id = "condition_GreaterHex",
     .state = bit(GreaterHex),
     .cell = 19,
     .picture = "conditions/player-state-flags-18.png",
     .name = N_("greater hex"),
     .barTooltip = N_("You are sufferring greater hex"),
     .tooltip = N_("The strongest hex lies upon you.\nYou are healed less, you deal less damage,\n"
                   "and you have fewer hit points at the most.")},
    {.id = "condition_curse",
     .picture = "conditions/player-state-flags-25.png",
     .name = N_("lair lord's taint"),
     .isInHud = false,
     .barTooltip = N_("The taint of the lairs:\n- 10%% chance that a creature teleports to you\n"
                      "- 0.5%% chance that a new creature comes when you hit one\n- 15%% more damage received\n"
                      "- 10%% chance that a creature heals itself instead of dying\n"
                      "- loss of 10%% of your hit points and mana every 10 seconds"),
     .tooltip = N_("Each lord of a lair that you defeat\nleaves a taint on you, five in all.\nEach adds a penalty:\n"
                   "- creatures may teleport to you\n- new creatures may come when you hit one\n"
                   "- you receive more damage\n- creatures may heal themselves fully\n"
                   "- you lose hit points and mana\nThey end with the last of the lords.")},
    {.id = "condition_taints",
     .picture = "conditions/player-state-flags-rotten-blood-08.png",
     .name = N_("deep lord's taint"),
     .isInHud = false,
     .barTooltip = "",
     .tooltip = N_("Whoever goes down to the deep lord\ntakes on a taint in each of his halls.\n\n"
                   "Up to four taints make his creatures stronger:\n- they may teleport to you\n"
                   "- new ones may come when you hit one\n- you receive more damage\n"
                   "- they may heal themselves fully\n\nThe fifth comes from the deep lord himself\n"
                   "and doubles what the others do.\n\nIn a party the taints of all count:\n"
                   "the creatures are as strong\nas for the member with the most taints.\n\n"
                   "They end when the deep lord is dead.")},
    {.id = "skullyellow",
     .skull = Skull::Yellow,
     .picture = "conditions/player-state-playerkiller-flags-00.png",
     .name = N_("yellow skull"),
     .barTooltip = N_("You have a yellow skull"),
     .tooltip = N_("You have attacked a marked character,\nor defended somebody against one.\n\n"
                   "Only the character whom you attacked\nsees the yellow skull.\n\nHe may fight back:\n"
                   "to kill you is justified for him\nand for nobody else.\n\nEach further attack on him\n"
                   "makes the skull last longer.")},
    {.id = "skullgreen",
     .skull = Skull::Green,
     .picture = "conditions/player-state-playerkiller-flags-01.png",
     .name = N_("party mode"),
     .barTooltip = N_("You are a member of a party"),
     .tooltip = N_("You cannot harm the others by accident.\nThe party may share its experience,\n"
                   "and some spells help all members\nwho are near.")},
    {.id = "skullwhite",
     .skull = Skull::White,
     .picture = "conditions/player-state-playerkiller-flags-02.png",
     .name = N_("white skull"),
     .barTooltip = N_("You have attacked an unmarked player"),
     .tooltip = N_("You have attacked or killed\na character without a mark\na short while ago.\n"
                   "Everybody may attack you now.\nFurther aggression\nmakes the skull last longer.")},
    {.id = "skullred",
     .skull = Skull::Red,
     .picture = "conditions/player-state-playerkiller-flags-03.png",
     .name = N_("red skull"),
     .barTooltip = N_("You have killed too many unmarked players"),
     .tooltip = N_("You have killed too many characters\nwithout a reason that counts.\nWhen you die,\n"
                   "you drop everything that you carry.\nThe skull lasts 30 days.")},
    {.id = "skullblack",
     .skull = Skull::Black,
     .picture = "conditions/player-state-playerkiller-flags-04.png",
     .name = N_("black skull"),
     .barTooltip = "",
     .tooltip = N_("You went on killing without a reason\nalthough you had the red skull.\n"
                   "Other players deal full damage to you.\nWhen you die, you come back\n"
                   "with 40 hit points and without mana,\nand you drop everything that you carry.\n"
                   "The skull lasts 45 days.")},
    {.id = "skullorange",
     .skull = Skull::Orange,
     .picture = "conditions/player-state-playerkiller-flags-05.png",
     .name = N_("orange skull"),
     .barTooltip = N_("You may suffer revenge from your former victim"),
     .tooltip = N_("You have killed somebody\nwithout a reason that counts.\n\nOnly you and your victim\n"
                   "see this skull, for 7 days.\n\nAs long as it lasts,\nyour victim may take revenge.")},
    {.id = "emblem",
     .picture = "conditions/player-state-guildwar-flag",
     .name = N_("in guild war"),
     .isInHud = false,
     .barTooltip = N_("You are in a guild war"),
     .tooltip =
         N_("Your guild is at war.\nWhoever attacks an enemy of the war\ncannot enter protection zones for a while.\n"
            "Killing the same enemy\ncounts up to five times in 24 hours.")},
    {.id = "condition_hungry",
     .state = bit(Hungry),
     .cell = 32,
     .picture = "conditions/player-state-flags-client-02.png",
     .name = N_("hungry"),
     .isInHud = false,
     .barTooltip = N_("You are hungry"),
     .tooltip = N_("You have not eaten for a long time\nand regain neither hit points nor mana.\n"
                   "Food is found everywhere in this world:\nwith traders, on trees and bushes,\n"
                   "and on many creatures.")},

    // For the status bar alone.
    {.id = "condition_magic_shield",
     .state = bit(ManaShield),
     .cell = 5,
     .isInHud = false,
     .isInBar = false,
     .isHidden = true,
     .tooltip = N_("You are protected by a magic shield")},
    lairTaint("condition_LairTaint1", LairTaint1, 22),
    lairTaint("condition_LairTaint2", LairTaint2, 23),
    lairTaint("condition_LairTaint3", LairTaint3, 24),
    lairTaint("condition_LairTaint4", LairTaint4, 25),
    lairTaint("condition_LairTaint5", LairTaint5, 26),
    {.id = "condition_Rewards",
     .state = kRewardsIcon,
     .cell = 30,
     .isInHud = false,
     .isInBar = false,
     .isHidden = true,
     .tooltip = N_("Rewards")},
};
// Stops the build when an entry is added or dropped without a change to this number, so that
// neither happens by accident. At present 35 entries can be offered in lists and 7 are hidden: the
// magic shield, the five taints of the lairs and the rewards. The check counts entries and says
// nothing about their order or about ids that occur twice.
static_assert(std::size(kConditions) == 42);

}  // namespace

// The name is translated first and capitalized afterwards, because the translation is looked up by
// the English text as it stands in the table, in small letters, and it is the translated word that
// needs the capital. For condition_poisoned the result begins with "Poisoned", a line break and
// then the tooltip. An entry without a name, such as condition_magic_shield, gives its tooltip
// alone, with no empty line above it. The tooltip must not be null; its default is an empty text.
// Unlike shortText, this never looks at barTooltip.
std::string Condition::explanation() const { return (name ? capitalizeFirst(tr(name)) + '\n' : "") + tr(tooltip); }

// The span covers the hidden entries too, so a caller that offers a choice to the player has to
// leave out those with isHidden set. It refers to the table and copies nothing. The table is not
// constexpr and is built with calls to lairTaint, so do not rely on it from the initializer of a
// static object in another file, which may run earlier.
std::span<const Condition> conditions() { return kConditions; }

// Compares whole values and does not test bits, so a caller that has several states in one number
// must take them apart and ask for each by itself. A number made of two states matches neither of
// their entries. The key for the rewards works like a state here: conditionOf(kRewardsIcon) looks
// for 30 and ends at condition_Rewards, the last entry of the table and so the first one tried.
const Condition* conditionOf(std::uint64_t state) {
  // Zero means in the table that something other than a state tells the condition, and several
  // entries have it. Without this line a search for 0 would run backwards past the hidden entries
  // and condition_hungry and stop at "emblem", so that no state at all would show a guild war.
  if (state == 0) return nullptr;
  // Searching from the end is what makes the last of several entries with the same state win, as
  // the header promises. A later entry can thus take over the icon of a state while the earlier
  // one keeps its place in lists. A search from the front would turn this round without any error
  // from the compiler.
  const auto found = std::find_if(std::rbegin(kConditions), std::rend(kConditions),
                                  [&](const Condition& condition) { return condition.state == state; });
  // The iterator runs backwards and is no pointer, so it is dereferenced and the address of the
  // entry is taken; that is allowed once the end is ruled out. The caller gets a pointer into the
  // table, which it must not free, or null for a state that has no entry.
  return found == std::rend(kConditions) ? nullptr : &*found;
}

}  // namespace qn
