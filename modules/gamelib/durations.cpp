/*
 * Splits a number of seconds into larger units by taking out the largest first, and writes the
 * parts in one of several forms.
 */
#include "modules/gamelib/durations.h"

#include <fmt/format.h>

namespace qn {

Duration splitDuration(std::int64_t seconds, TimeUnit largest) {
  const auto take = [&seconds](std::int64_t unit) {
    // Rounds down, so that the rest is never negative: -1 second in minutes gives -1 minute and 59
    // seconds.
    const std::int64_t whole = seconds / unit - (seconds % unit < 0);
    seconds = (seconds % unit + unit) % unit;
    return whole;
  };
  Duration parts;
  if (largest == TimeUnit::Days) parts.days = take(24 * 3600);
  // Without hours the minutes run past 59: 3700 seconds in the Minutes form read "61:40".
  if (largest != TimeUnit::Minutes) parts.hours = take(3600);
  parts.minutes = take(60);
  parts.seconds = seconds;
  return parts;
}

std::string durationText(std::int64_t seconds, DurationForm form) {
  using enum DurationForm;
  // Less than a day reads the same in Days as in PaddedUnits; 90000 seconds in Days give "1d 01h
  // 00min".
  const bool hasDays = form == Days && seconds >= 24 * 3600;
  const Duration span = splitDuration(seconds, hasDays           ? TimeUnit::Days
                                               : form == Minutes ? TimeUnit::Minutes
                                                                 : TimeUnit::Hours);
  switch (form) {
    case Clock:
      return fmt::format("{:02}:{:02}", span.hours, span.minutes);
    case ShortClock:
      return fmt::format("{}:{:02}", span.hours, span.minutes);
    case ClockWithUnit:
      return fmt::format("{:02}:{:02}h", span.hours, span.minutes);
    case ClockToSeconds:
      return fmt::format("{:02}:{:02}:{:02}", span.hours, span.minutes, span.seconds);
    case Minutes:
      return fmt::format("{:02}:{:02}", span.minutes, span.seconds);
    case Units:
      return fmt::format("{}h {}min", span.hours, span.minutes);
    case PaddedUnits:
    case Days:
      break;
  }
  return (hasDays ? fmt::format("{}d ", span.days) : "") + fmt::format("{:02}h {:02}min", span.hours, span.minutes);
}

}  // namespace qn
