/*
 * Turns event records with times in seconds into ranges of local calendar days and finds those
 * that touch a given day. The constructor drops ranges that run backwards or miss both years, so
 * eventsOn() has only days to compare.
 */
#include "modules/client_bottommenu/event_calendar.h"

#include <ctime>

#include "engine/base/clock.h"

namespace qn::client_bottommenu {

namespace chrono = std::chrono;

namespace {

constexpr double kLastSecond = 253'402'000'000;  // of the year 9999
constexpr Color kPlainEvent{0x54, 0x49, 0x3a};

Day dayIn(const Value& time) {
  const double seconds = time.isText() ? toNumber(time.text()).value_or(0) : time.number();
  // The clamp comes before the rounding, since a value such as 1e300 fits in no integer. Text that
  // is no number counts as 0.
  return dayOf(roundToWhole(std::clamp(seconds, 0.0, kLastSecond)));
}

Color colorIn(const Value& text) {
  const std::string opaque = text.text() + "ff";
  return Color::isColor(opaque) ? Color::parse(opaque) : kPlainEvent;
}

}  // namespace

Day dayOf(std::int64_t seconds) {
  const CalendarFields date = calendarFields(seconds);
  return dayOf(date.year, date.month, date.day);
}

Day dayOf(int year, int month, int day) {
  // Months and days are added as counts, so both may overrun: month 13 of 2027 is January 2028,
  // and day 0 is the last day of the month before.
  return Day(chrono::year(year) / chrono::January / 1 + chrono::months(month - 1)) + chrono::days(day - 1);
}

// The difference of two weekdays is 0 to 6 and never negative, so a Sunday goes 6 days back.
Day firstOnPage(Day firstOfMonth) { return firstOfMonth - (chrono::weekday(firstOfMonth) - chrono::Monday); }

std::string timestampText(std::int64_t seconds) {
  const std::time_t time = seconds;
  std::tm fields{};
  if (!localtime_r(&time, &fields)) return "";
  return formatLocalTime(seconds, "%Y-%m-%d, %H:%M ").value_or("") + fields.tm_zone;
}

EventCalendar::EventCalendar(int year, const List& events) : first_(dayOf(year, 1, 1)), end_(dayOf(year + 2, 1, 1)) {
  for (const Value& given : events) {
    const Record& event = given.record();
    const Day first = dayIn(event.get("startdate")), last = dayIn(event.get("enddate"));
    // end_ is the first day after the two years. An event that began before them keeps its true
    // first day, so 1 January is not marked as its start.
    if (last < first || last < first_ || first >= end_) continue;
    entries_.push_back({first,
                        last,
                        {event.get("name").text(), event.get("description").text(), colorIn(event.get("colorlight")),
                         colorIn(event.get("colordark")), event.get("isseasonal").isTrue()}});
  }
}

std::vector<CalendarEvent> EventCalendar::eventsOn(Day day, std::size_t most) const {
  std::vector<CalendarEvent> events;
  for (const Entry& entry : entries_) {
    if (events.size() == most) break;
    if (day < entry.first || day > entry.last) continue;
    CalendarEvent& event = events.emplace_back(entry.event);
    event.firstDay = day == entry.first;
    event.lastDay = day == entry.last;
  }
  return events;
}

}  // namespace qn::client_bottommenu
