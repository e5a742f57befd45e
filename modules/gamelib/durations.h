#pragma once

#include <cstdint>
#include <string>

// Spans of time as windows write them. What is smaller than a form's last unit is dropped; its first unit takes all
// that is larger, so hours go on after 23. A span below zero has its sign there, and the rest counts forward: "-6:20".

namespace qn {

/// The examples are two hours, five minutes and nine seconds.
enum class DurationForm {
  Clock,           // 02:05
  ShortClock,      // 2:05
  ClockWithUnit,   // 02:05h
  ClockToSeconds,  // 02:05:09
  Minutes,         // 125:09, at least 00:00
  Units,           // 2h 5min
  PaddedUnits,     // 02h 05min
  Days,            // as PaddedUnits, and from a day on: 1d 02h 05min
};
std::string durationText(std::int64_t seconds, DurationForm form = DurationForm::Clock);

struct Duration {
  std::int64_t days = 0, hours = 0, minutes = 0, seconds = 0;
};
enum class TimeUnit { Days, Hours, Minutes };
/// For sentences, and for forms that one window alone has:
///
///     const Duration left = splitDuration(seconds);
///     tr("Next level in %d hours and %d minutes", left.hours, left.minutes);
Duration splitDuration(std::int64_t seconds, TimeUnit largest = TimeUnit::Hours);

}  // namespace qn
