/*
 * Checks bannerOf with a table of events, each beside its expected banner written as one line:
 * title, description and the end of the icon's name. The cases cover the edges of the lookup
 * tables, the quest's two outcomes and an outfit without an addon suffix.
 */
#include "modules/game_notifications/banner_contents.h"

#include <gtest/gtest.h>

namespace qn::game_notifications {
namespace {

TEST(BannerContents, FollowTheEvent) {
  // An empty text expects no banner: type 9 lies just before the first hint, and category 11 has
  // no case. The name with a percent sign and braces must come through unchanged, as it is an
  // argument and not part of the format.
  const std::pair<event::ClientEvent, std::string> cases[] = {
      {{.category = 1, .type = 9}, ""},
      {{.category = 1, .type = 10}, "Capacity Limit: Remove items before adding new ones. (quests)"},
      {{.category = 2, .name = "100% {sure}"}, "New Achievement: You have earned '100% {sure}' (achievements)"},
      {{.category = 5, .skill = 8, .level = 12}, "Fishing: your skill has advanced to level 12 (fishing)"},
      {{.category = 5, .skill = 9, .level = 12}, "Skill: your skill has advanced to level 12 (fist)"},
      {{.category = 7, .progressLevel = 2}, "Bosstiary Progress: You have reached stage 2. (unlock)"},
      {{.category = 8, .name = "Rats", .completed = false}, "Quest started: you have begun 'Rats' (quests)"},
      {{.category = 8, .name = "Rats", .completed = true}, "Quest completed: you have finished 'Rats' (quests)"},
      {{.category = 9, .skinName = "Pony", .skinType = 3}, "Outfit Unlocked: You have unlocked 'Pony' (unlock)"},
      {{.category = 11}, ""},
  };
  for (const auto& [event, expected] : cases) {
    const auto banner = bannerOf(event);
    // Cuts at the last hyphen, so "skill-fishing" counts as "fishing".
    const std::string icon = banner ? banner->image.substr(banner->image.rfind('-') + 1) : "";
    EXPECT_EQ(banner ? banner->title + ": " + banner->description + " (" + icon + ")" : "", expected);
  }
}

}  // namespace
}  // namespace qn::game_notifications
