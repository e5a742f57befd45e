/*
 * Turns a keyword's id into the clip of its icon, 32 pixels per place in the row.
 */
#include "modules/game_npctrade/keywords.h"

#include <algorithm>

#include "rules/keyword_icons.h"

namespace qn::game_npctrade {
namespace {

using enum KeywordIcon;
// The order gives the offset: Yes has index 7, hence 224. An unknown id gets offset 0, as Sail
// does.
constexpr KeywordIcon kStrip[] = {Sail, GeneralTrade, PotionTrade, EquipmentTrade, Balance, DepositAll, Withdraw,
                                  Yes,  No,           Bye};
constexpr int kIconSize = 32;

}  // namespace

std::string getIconClip(int id) {
  const auto found = std::ranges::find(kStrip, id, [](KeywordIcon icon) { return static_cast<int>(icon); });
  return std::to_string(found == std::end(kStrip) ? 0 : (found - kStrip) * kIconSize) + " 0 32 32";
}

}  // namespace qn::game_npctrade
