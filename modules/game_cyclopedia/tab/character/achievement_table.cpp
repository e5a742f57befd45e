#include "modules/game_cyclopedia/tab/character/achievement_table.h"

namespace qn::game_cyclopedia {
namespace {

constexpr bool kSecret = true;

constexpr Achievement kAchievements[] = {
    {1, "First Steps", 1, 1, "You left the temple, and found the way back."},
    {2, "Rat Catcher", 1, 1, "A hundred rats fewer in the sewers. Nobody has noticed."},
    {3, "Well Shod", 1, 1, "You walked ten thousand steps on the roads of Alderbrook."},
    {4, "Small Talk", 1, 1, "You greeted every citizen of the town by name."},
    {5, "Pack Mule", 1, 2, "You carried so much that not one more feather would fit."},
    {6, "Nest Egg", 1, 2, "Ten thousand gold coins lie in your name at the bank."},
    {7, "Windfall", 1, 1, "You ate fifty pears, and would eat another."},
    {8, "Wet Feet", 1, 1, "You waded through the shallows from one bank to the other."},
    {9, "Lamplighter", 1, 1, "You burnt twenty torches down to the handle."},
    {10, "Good Company", 1, 2, "You shared the experience of a hunt with three friends."},
    {11, "Haggler", 1, 2, "You sold a hundred wares to the town's traders."},
    {12, "Bookworm", 1, 1, "You read every sign, letter and book that you came across."},
    {13, "Rope Trick", 1, 1, "Down is easy. You also came up again, fifty times."},
    {14, "Spadework", 1, 1, "You dug where others only walked."},
    {15, "Patient Angler", 1, 2, "A thousand casts, and some of them caught a fish."},
    {16, "Dressed to Impress", 1, 1, "You changed your outfit ten times in one day."},
    {17, "In the Saddle", 1, 2, "You rode a mount of your own through the town gate."},
    {18, "Wolf at the Door", 1, 2, "You drove the pack from the edge of the forest."},
    {19, "Cobweb Sweeper", 1, 2, "You cleared out the spiders, and then your hair."},
    {20, "Apprentice", 1, 1, "You spoke your first spell, and it did what you meant."},
    {21, "Early Riser", 1, 1, "You watched the sun rise from the highest roof in town."},
    {22, "Tidy Mind", 1, 1, "Every box of your depot holds something, and you know what."},
    {23, "Pen Friend", 1, 1, "Twenty names stand on your list of friends."},
    {24, "Close Shave", 1, 3, "You won a fight with one hit point left.", kSecret},
    {25, "Wrong Bottle", 1, 1, "You drank what was never meant to be drunk.", kSecret},
    {26, "Talking to Walls", 1, 1, "You said goodbye to somebody who had long left.", kSecret},
    {27, "Furniture Mover", 1, 2, "You turned one chair a hundred times. It looked best at first.", kSecret},
    {28, "Night Owl", 1, 2, "You stayed outdoors from dusk until dawn without a light.", kSecret},
    {29, "Seasoned", 2, 4, "You reached level 50 and still ask for directions."},
    {30, "Shield Wall", 2, 4, "Ten thousand blows ended on your shield."},
    {31, "Keen Edge", 2, 4, "You trained a weapon skill to 80."},
    {32, "Deep Well", 2, 5, "You spent a million points of mana."},
    {33, "Sure Shot", 2, 4, "A thousand arrows in a row found their mark."},
    {34, "Open Hand", 2, 4, "You defeated five hundred foes without a weapon."},
    {35, "Field Surgeon", 2, 5, "You healed others by a hundred thousand hit points."},
    {36, "Bone Collector", 2, 4, "You laid a thousand restless dead back to rest."},
    {37, "Miner's Lung", 2, 4, "You saw every gallery of the old mine."},
    {38, "Market Regular", 2, 4, "A hundred of your offers found a taker."},
    {39, "Householder", 2, 5, "You won a house at auction, and paid its rent on time."},
    {40, "Naturalist", 2, 5, "You know all there is to know about ten kinds of creatures."},
    {41, "Charmed", 2, 4, "You unlocked five charms and found a use for each."},
    {42, "Giant Killer", 2, 6, "You brought down five different bosses."},
    {43, "Mapmaker", 2, 5, "Your map of the country around the town has no dark spot left."},
    {44, "Blessed Thrice", 2, 4, "Three times you fell, and three times a blessing caught you."},
    {45, "Tempered", 2, 5, "You raised a weapon to the third tier."},
    {46, "Ember and Frost", 2, 4, "You wielded a blade of fire and one of ice in the same fight.", kSecret},
    {47, "Last One Standing", 2, 6, "Your whole party fell, and you finished the hunt for them.", kSecret},
    {48, "Not a Scratch", 2, 6, "You defeated a boss without losing a hit point.", kSecret},
    {49, "Empty Pockets", 2, 4, "You spent your very last coin, and it was exactly enough.", kSecret},
    {50, "Living Legend", 3, 8, "You reached level 200. Children play at being you."},
    {51, "Master of Arms", 3, 8, "You trained three weapon skills to 100."},
    {52, "Archmage", 3, 9, "You reached magic level 100."},
    {53, "Dragon's Bane", 3, 8, "A thousand dragons have learnt your name, briefly."},
    {54, "Walking Library", 3, 10, "No creature in the bestiary has a secret from you."},
    {55, "Nemesis of Nemeses", 3, 10, "You mastered every boss of the rarest kind."},
    {56, "Merchant Prince", 3, 7, "A hundred million gold coins have passed through your hands."},
    {57, "Full Circle", 3, 8, "You filled every slice of the wheel."},
    {58, "Pillar of the Town", 3, 7, "You finished every task that Alderbrook had for you."},
    {59, "Unbroken", 3, 10, "You reached level 100 without dying once.", kSecret},
    {60, "The Long Way Round", 3, 7, "You walked a million steps, and ended where you began.", kSecret},
};

}  // namespace

std::span<const Achievement> achievements() { return kAchievements; }

}  // namespace qn::game_cyclopedia
