/*
 * Checks that events cover whole local days with the right first and last marks, that unusable
 * ones are left out, and that a page starts on the Monday on or before the first.
 */
#include "modules/client_bottommenu/event_calendar.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"

namespace qn::client_bottommenu {
namespace {

Value eventOf(const char* name, const CalendarFields& start, const CalendarFields& end) {
  return Record{{"name", name}, {"startdate", secondsOf(start)}, {"enddate", secondsOf(end)}};
}

TEST(EventCalendar, AnEventIsOnEveryDayThatItTouches) {
  // "winter" starts a minute before midnight and still has all of 20 December. The times of the
  // last record are held to the year 9999 and to 1970, so it runs backwards and is dropped.
  const EventCalendar calendar(
      2027,
      {eventOf("winter", {2027, 12, 20, 23, 59}, {2028, 1, 5}), eventOf("last year's", {2026, 12, 20}, {2027, 1, 5}),
       eventOf("endless", {2028, 12, 20}, {2029, 1, 5}), eventOf("backwards", {2027, 6, 9}, {2027, 6, 1}),
       eventOf("leap", {2028, 2, 29}, {2028, 2, 29}), "no record", Record{{"startdate", 1e300}, {"enddate", -1e300}}});
  const std::pair<Day, const char*> cases[] = {
      {dayOf(2027, 12, 19), ""},      {dayOf(2027, 12, 20), "[winter"},   {dayOf(2028, 1, 1), "winter"},
      {dayOf(2028, 1, 5), "winter]"}, {dayOf(2027, 1, 2), "last year's"}, {dayOf(2028, 12, 25), "endless"},
      {dayOf(2027, 6, 5), ""},        {dayOf(2028, 2, 29), "[leap]"},     {dayOf(2028, 3, 1), ""}};
  for (const auto& [day, expected] : cases) {
    // A bracket marks the first or the last day, so "[leap]" is an event of a single day.
    std::string shown;
    for (const CalendarEvent& event : calendar.eventsOn(day))
      shown += (event.firstDay ? "[" : "") + event.name + (event.lastDay ? "]" : "");
    EXPECT_EQ(shown, expected);
  }
}

TEST(EventCalendar, APageBeginsOnAMonday) {
  EXPECT_TRUE(firstOnPage(dayOf(2027, 2, 1)) == dayOf(2027, 2, 1));
  EXPECT_TRUE(firstOnPage(dayOf(2027, 8, 1)) == dayOf(2027, 7, 26));
  EXPECT_TRUE(firstOnPage(dayOf(2027, 13, 1)) == dayOf(2027, 12, 27));
}

}  // namespace
}  // namespace qn::client_bottommenu
