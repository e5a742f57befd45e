/*
 * Holds the game's achievements as one constant table and hands it out as a read-only view. The
 * page in achievements.cpp copies the view into a vector, sorts that copy by the chosen order and
 * turns a line of it into a list row. Names and descriptions are stored untranslated inside N_ and
 * go through tr when the page sorts or shows them, so a change of language needs no change here.
 * The table carries no state of a character, so nothing in it says what has been earned.
 */
#include "modules/game_cyclopedia/tab/character/achievement_table.h"

#include "engine/base/translation_marker.h"

namespace qn::game_cyclopedia {
namespace {

// Gives the last field of a row a readable name in place of a bare true. Rows that leave the field
// out fall back to the false that Achievement sets as its default, so an achievement is open
// unless its row ends with kSecret.
constexpr bool kSecret = true;

// Rows stand by ascending id, from 1 to 60 without a gap, and the page relies on both facts. The
// id is the key of a list row, so it must stay unique, and the order by unlock date shows the
// table just as it stands. Grades follow the ids as well: 1 to 28 are of grade 1, 29 to 49 of
// grade 2 and 50 to 60 of grade 3, with the secret ones at the end of their grade. Points rise
// with the grade: 1 to 3, then 4 to 6, then 7 to 10.
constexpr Achievement kAchievements[] = {
    {1, N_("First Steps"), 1, 1, N_("You left the temple, and found the way back.")},
    {2, N_("Rat Catcher"), 1, 1, N_("A hundred rats fewer in the sewers. Nobody has noticed.")},
    {3, N_("Well Shod"), 1, 1, N_("You walked ten thousand steps on the roads of Alderbrook.")},
    {4, N_("Small Talk"), 1, 1, N_("You greeted every citizen of the town by name.")},
    {5, N_("Pack Mule"), 1, 2, N_("You carried so much that not one more feather would fit.")},
    {6, N_("Nest Egg"), 1, 2, N_("Ten thousand gold coins lie in your name at the bank.")},
    {7, N_("Windfall"), 1, 1, N_("You ate fifty pears, and would eat another.")},
    {8, N_("Wet Feet"), 1, 1, N_("You waded through the shallows from one bank to the other.")},
    {9, N_("Lamplighter"), 1, 1, N_("You burnt twenty torches down to the handle.")},
    {10, N_("Good Company"), 1, 2, N_("You shared the experience of a hunt with three friends.")},
    {11, N_("Haggler"), 1, 2, N_("You sold a hundred wares to the town's traders.")},
    {12, N_("Bookworm"), 1, 1, N_("You read every sign, letter and book that you came across.")},
    {13, N_("Rope Trick"), 1, 1, N_("Down is easy. You also came up again, fifty times.")},
    {14, N_("Spadework"), 1, 1, N_("You dug where others only walked.")},
    {15, N_("Patient Angler"), 1, 2, N_("A thousand casts, and some of them caught a fish.")},
    {16, N_("Dressed to Impress"), 1, 1, N_("You changed your outfit ten times in one day.")},
    {17, N_("In the Saddle"), 1, 2, N_("You rode a mount of your own through the town gate.")},
    {18, N_("Wolf at the Door"), 1, 2, N_("You drove the pack from the edge of the forest.")},
    {19, N_("Cobweb Sweeper"), 1, 2, N_("You cleared out the spiders, and then your hair.")},
    {20, N_("Apprentice"), 1, 1, N_("You spoke your first spell, and it did what you meant.")},
    {21, N_("Early Riser"), 1, 1, N_("You watched the sun rise from the highest roof in town.")},
    {22, N_("Tidy Mind"), 1, 1, N_("Every box of your depot holds something, and you know what.")},
    {23, N_("Pen Friend"), 1, 1, N_("Twenty names stand on your list of friends.")},
    {24, N_("Close Shave"), 1, 3, N_("You won a fight with one hit point left."), kSecret},
    {25, N_("Wrong Bottle"), 1, 1, N_("You drank what was never meant to be drunk."), kSecret},
    {26, N_("Talking to Walls"), 1, 1, N_("You said goodbye to somebody who had long left."), kSecret},
    {27, N_("Furniture Mover"), 1, 2, N_("You turned one chair a hundred times. It looked best at first."), kSecret},
    {28, N_("Night Owl"), 1, 2, N_("You stayed outdoors from dusk until dawn without a light."), kSecret},
    {29, N_("Seasoned"), 2, 4, N_("You reached level 50 and still ask for directions.")},
    {30, N_("Shield Wall"), 2, 4, N_("Ten thousand blows ended on your shield.")},
    {31, N_("Keen Edge"), 2, 4, N_("You trained a weapon skill to 80.")},
    {32, N_("Deep Well"), 2, 5, N_("You spent a million points of mana.")},
    {33, N_("Sure Shot"), 2, 4, N_("A thousand arrows in a row found their mark.")},
    {34, N_("Open Hand"), 2, 4, N_("You defeated five hundred foes without a weapon.")},
    {35, N_("Field Surgeon"), 2, 5, N_("You healed others by a hundred thousand hit points.")},
    {36, N_("Bone Collector"), 2, 4, N_("You laid a thousand restless dead back to rest.")},
    {37, N_("Miner's Lung"), 2, 4, N_("You saw every gallery of the old mine.")},
    {38, N_("Market Regular"), 2, 4, N_("A hundred of your offers found a taker.")},
    {39, N_("Householder"), 2, 5, N_("You won a house at auction, and paid its rent on time.")},
    {40, N_("Naturalist"), 2, 5, N_("You know all there is to know about ten kinds of creatures.")},
    {41, N_("Charmed"), 2, 4, N_("You unlocked five charms and found a use for each.")},
    {42, N_("Giant Killer"), 2, 6, N_("You brought down five different bosses.")},
    {43, N_("Mapmaker"), 2, 5, N_("Your map of the country around the town has no dark spot left.")},
    {44, N_("Blessed Thrice"), 2, 4, N_("Three times you fell, and three times a blessing caught you.")},
    {45, N_("Tempered"), 2, 5, N_("You raised a weapon to the third tier.")},
    {46, N_("Ember and Frost"), 2, 4, N_("You wielded a blade of fire and one of ice in the same fight."), kSecret},
    {47, N_("Last One Standing"), 2, 6, N_("Your whole party fell, and you finished the hunt for them."), kSecret},
    {48, N_("Not a Scratch"), 2, 6, N_("You defeated a boss without losing a hit point."), kSecret},
    {49, N_("Empty Pockets"), 2, 4, N_("You spent your very last coin, and it was exactly enough."), kSecret},
    {50, N_("Living Legend"), 3, 8, N_("You reached level 200. Children play at being you.")},
    {51, N_("Master of Arms"), 3, 8, N_("You trained three weapon skills to 100.")},
    {52, N_("Archmage"), 3, 9, N_("You reached magic level 100.")},
    {53, N_("Dragon's Bane"), 3, 8, N_("A thousand dragons have learnt your name, briefly.")},
    {54, N_("Walking Library"), 3, 10, N_("No creature in the bestiary has a secret from you.")},
    {55, N_("Nemesis of Nemeses"), 3, 10, N_("You mastered every boss of the rarest kind.")},
    {56, N_("Merchant Prince"), 3, 7, N_("A hundred million gold coins have passed through your hands.")},
    {57, N_("Full Circle"), 3, 8, N_("You filled every slice of the wheel.")},
    {58, N_("Pillar of the Town"), 3, 7, N_("You finished every task that Alderbrook had for you.")},
    {59, N_("Unbroken"), 3, 10, N_("You reached level 100 without dying once."), kSecret},
    {60, N_("The Long Way Round"), 3, 7, N_("You walked a million steps, and ended where you began."), kSecret},
};

}  // namespace

// The span points into the static array, so it costs no copy and stays valid for as long as the
// program runs. Its length comes from the array type, so a new row needs no count to be changed.
// The elements are const: a caller that wants another order has to copy them first, as sorted does
// in achievements.cpp.
std::span<const Achievement> achievements() { return kAchievements; }

}  // namespace qn::game_cyclopedia
