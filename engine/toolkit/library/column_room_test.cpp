/*
 * Checks heightsInColumn with a handful of sample windows, put together in different orders and
 * rooms. Each case lists the heights from the top, with 0 for a window that has to wait.
 */
#include "engine/toolkit/library/column_room.h"

#include <gmock/gmock.h>

namespace qn {
namespace {

TEST(ColumnRoomTest, AsManyWindowsStayAsThereIsRoomFor) {
  using enum ColumnWindow::Claim;
  const ColumnWindow list{.wanted = 190, .lowest = 140}, skills{.wanted = 220, .lowest = 60};
  const ColumnWindow bag{.wanted = 180, .lowest = 70, .claim = NotSaved, .opened = 1};
  // Opened later than the bag, so it is the latest in every case where it appears, and keeps its
  // place there.
  const ColumnWindow friends{.wanted = 120, .lowest = 60, .opened = 2};
  const ColumnWindow friendsResized{.wanted = 120, .lowest = 60, .opened = 2, .resized = 3};
  const ColumnWindow trade{.wanted = 180, .lowest = 110, .claim = Essential};
  const ColumnWindow quests{.wanted = 120, .lowest = 60, .claim = Unasked};
  // In the room of 190, skills is the latest and takes 60; list would need 140 more, which makes
  // 200, so it waits and skills grows to 190. In the room of 490, quests fits because 410 and 60
  // make 470; all three start at their lowest, 260 together, and of the 230 left list takes 50,
  // skills 160 and quests the last 20, which makes it 80.
  const struct {
    const char* what;
    int room;
    std::vector<ColumnWindow> windows;
    std::vector<int> heights;
  } cases[] = {
      {"an empty column", 300, {}, {}},
      {"each has its own height", 410, {list, skills}, {190, 220}},
      {"the upper one keeps its height longer", 300, {list, skills}, {190, 110}},
      {"of two that were there, the lower one stays", 190, {list, skills}, {0, 190}},
      {"none but the last one opened is made lower", 500, {friends, list, skills}, {90, 190, 220}},
      {"unless the player has changed its height", 500, {list, skills, friendsResized}, {190, 190, 120}},
      {"bags have their height before lists have", 500, {friends, list, skills, bag}, {60, 190, 70, 180}},
      {"it stays, whoever gives way", 200, {list, skills, friends}, {140, 0, 60}},
      {"bags give way before others", 280, {bag, list, skills, friends}, {0, 160, 60, 60}},
      {"a lower one stays where a higher one has no room", 140, {skills, list, friends}, {80, 0, 60}},
      {"one that is too high alone fills the column", 139, {skills, list}, {0, 139}},
      {"a trade stays", 180, {list, friends, trade}, {0, 60, 120}},
      {"even where there is no room at all", 100, {friends, trade}, {60, 110}},
      {"what a message has opened waits", 410, {list, skills, quests}, {190, 220, 0}},
      {"and takes only what is left", 490, {quests, list, skills}, {80, 190, 220}},
  };
  for (const auto& [what, room, windows, heights] : cases)
    EXPECT_THAT(heightsInColumn(room, windows), testing::ElementsAreArray(heights)) << what;
}

}  // namespace
}  // namespace qn
