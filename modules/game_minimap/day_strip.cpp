/*
 * Cuts a window 31 pixels wide from a picture of 124 that stands for 24 hours.
 */
#include "modules/game_minimap/day_strip.h"

namespace qn::game_minimap {

DayStrip dayStripAt(int minutes) {
  constexpr int kPicture = 124, kWindow = 31, kDay = 24 * 60;
  // At minute 1200 it starts at 103 and reaches 10 beyond: 21 pixels, then 10 from the beginning.
  const int start = kPicture * (minutes % kDay) / kDay, beyond = start + kWindow - kPicture;
  const int wrapped = beyond < 0 ? 0 : beyond;
  return {start, kWindow - wrapped, wrapped};
}

}  // namespace qn::game_minimap
