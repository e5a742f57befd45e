/*
 * Turns the numbers of a creature's marks into picture paths by looking them up in fixed tables.
 * The overloads of pictureOf differ by the type of the mark, which chooses the table, and share
 * one bounds check. The paths are literals, so the views given out stay valid as long as the
 * program runs.
 */
#include "engine/view/creature_icons.h"

#include <cstddef>
#include <iterator>

namespace qn {
namespace {

// By their numbers.
constexpr std::string_view kSkulls[] = {"",
                                        "/images/game/skulls/skull_yellow",
                                        "/images/game/skulls/skull_green",
                                        "/images/game/skulls/skull_white",
                                        "/images/game/skulls/skull_red",
                                        "/images/game/skulls/skull_black",
                                        "/images/game/skulls/skull_orange"};
// The place in the table is the number, so entries must not be sorted or left out. 7 and 9 share a
// picture, as do 8 and 10: the path does not tell whether a shield blinks, which is why
// isBlinking() asks for the shield itself.
constexpr std::string_view kShields[] = {"",
                                         "/images/game/shields/shield_yellow_white",
                                         "/images/game/shields/shield_blue_white",
                                         "/images/game/shields/shield_blue",
                                         "/images/game/shields/shield_yellow",
                                         "/images/game/shields/shield_blue_shared",
                                         "/images/game/shields/shield_yellow_shared",
                                         "/images/game/shields/shield_blue_not_shared",
                                         "/images/game/shields/shield_yellow_not_shared",
                                         "/images/game/shields/shield_blue_not_shared",
                                         "/images/game/shields/shield_yellow_not_shared",
                                         "/images/game/shields/shield_gray"};
// Six entries, for the numbers 0 to 5; a new emblem goes at the end, at the place of its number.
constexpr std::string_view kEmblems[] = {"",
                                         "/images/game/emblems/emblem_green",
                                         "/images/game/emblems/emblem_red",
                                         "/images/game/emblems/emblem_blue",
                                         "/images/game/emblems/emblem_member",
                                         "/images/game/emblems/emblem_other"};
// The three empty entries keep the summons at 3 and 4.
constexpr std::string_view kTypes[] = {"", "", "", "/images/game/creaturetype/summon_own",
                                       "/images/game/creaturetype/summon_other"};
// 6 has no picture, but needs its empty entry, or 7 would move to its place.
constexpr std::string_view kNpcIcons[] = {"",
                                          "/images/game/npcicons/icon_chat",
                                          "/images/game/npcicons/icon_trade",
                                          "/images/game/npcicons/icon_quest",
                                          "/images/game/npcicons/icon_tradequest",
                                          "/images/game/npcicons/icon_traveler",
                                          "",
                                          "/images/game/npcicons/npc_hireling"};

// The table's length is taken from its type, so a longer table needs no change here. A number past
// the end gives an empty path: of the five creature types 4 has a picture, 5 gives nothing. A
// negative number becomes a huge one by the cast and ends the same way.
template <std::size_t N, class Number>
std::string_view entry(const std::string_view (&table)[N], Number number) {
  const auto at = static_cast<std::size_t>(number);
  return at < N ? table[at] : std::string_view();
}

}  // namespace

// Empty means that there is nothing to draw, be it an empty entry or an unknown number.
std::string_view pictureOf(Skull skull) { return entry(kSkulls, skull); }
std::string_view pictureOf(Shield shield) { return entry(kShields, shield); }
std::string_view pictureOf(Emblem emblem) { return entry(kEmblems, emblem); }
std::string_view pictureOf(CreatureType type) { return entry(kTypes, type); }
std::string_view pictureOf(NpcIcon icon) { return entry(kNpcIcons, icon); }

bool isBlinking(Shield shield) {
  return shield == Shield::BlueNoSharedExpBlink || shield == Shield::YellowNoSharedExpBlink;
}

// Any category but 1 gets the quest strip, unknown ones too.
std::string_view iconStrip(int category) {
  return category == 1 ? "/images/game/creatureicons/modifications" : "/images/game/creatureicons/quests";
}

}  // namespace qn
