#pragma once

#include <chrono>
#include <vector>

#include "engine/toolkit/library/calendar_cell.h"

namespace qn::client_bottommenu {

/// A day of the local calendar, whether it has 23, 24 or 25 hours.
using Day = std::chrono::local_days;

/// The local date of a time in seconds since 1970.
Day dayOf(std::int64_t seconds);
/// A month beyond the twelfth is one of a later year.
Day dayOf(int year, int month, int day);
/// The Monday with which the page of a month begins.
Day firstOnPage(Day firstOfMonth);
/// "2026-03-14, 09:30 CET", in the local zone.
std::string timestampText(std::int64_t seconds);

/// The events of one year and the next.
class EventCalendar {
 public:
  /// The events are records as the status service sends them. One that touches neither year is left out.
  EventCalendar(int year, const List& events);

  bool covers(Day day) const { return day >= first_ && day < end_; }
  /// In the order of the list, and no more than so many.
  std::vector<CalendarEvent> eventsOn(Day day, std::size_t most = SIZE_MAX) const;

 private:
  struct Entry {
    Day first, last;
    CalendarEvent event;
  };

  Day first_, end_;
  std::vector<Entry> entries_;
};

}  // namespace qn::client_bottommenu
