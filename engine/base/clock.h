#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace qn {

/// Milliseconds since some moment before the start, never 0; stands still during a turn of the event loop.
std::int64_t clockMillis();
/// The same clock in microseconds, read anew at each call: for measuring.
std::int64_t freshMicros();
inline std::int64_t freshMillis() { return freshMicros() / 1000; }
/// Called by the event loop as a turn begins.
void advanceClock();
/// Called before the loop sleeps: the next query reads the clock again.
void releaseClock();

/// Seconds since 1970.
std::int64_t unixTime();
/// A local time in a pattern of %Y %m %d %H %M %S %a %b; names in English whatever the system speaks. None for a
/// time that has no form.
std::optional<std::string> formatLocalTime(std::int64_t seconds, const std::string& pattern);

struct CalendarFields {
  int year, month, day, hour = 0, minute = 0, second = 0;  // months and days count from 1
  int weekday = 0;                                         // 0 is Sunday
};
/// In local time, or in that of the game's servers (`utc`).
CalendarFields calendarFields(std::int64_t seconds, bool utc = false);
/// Of a local time, whatever its weekday says; a day beyond the month's end is one of the next month.
std::int64_t secondsOf(const CalendarFields& fields);

}  // namespace qn
