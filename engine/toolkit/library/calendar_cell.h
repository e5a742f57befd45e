#pragma once

#include <functional>
#include <string>

#include "engine/toolkit/widget.h"

namespace qn {

/// What happens on a day of the events calendar.
struct CalendarEvent {
  std::string name, description;
  Color active, inactive;  // its background on the days when it runs, and on others
  bool season = false;
  bool firstDay = false, lastDay = false;  // it begins or ends on this day
};
DESCRIBE(CalendarEvent, name, description, active, inactive, season, firstDay, lastDay)

/// One day of the events calendar, with up to four events.
///
/// It holds "week", the weekday's name; "brightColumn"; "dayAndSeason" with "day" and the mark "season"; and "content",
/// where the events stand in the style "CalendarEvent". What the cell does not know by itself, its parent's fields of
/// the same names tell.
class CalendarCell : public Widget {
  OBJECT(CalendarCell)
 public:
  /// The day of the month; none: the cell shows no day.
  const Value& day() const { return day_; }
  void setDay(Value day);
  /// The weekday above the column.
  const Value& weekName() const { return weekName_; }
  void setWeekName(Value name);
  bool isLeftDark() const { return isLeftDark_; }
  void setLeftDark(bool on);

  /// A fifth one is left out.
  void addScheduleEvent(const CalendarEvent& event, bool active, std::function<void()> clicked = {});
  void clearEvents();

 protected:
  void onSetup() override { refresh(); }

 private:
  void refresh();
  void switchSeason(bool on);

  Value day_, weekName_;
  bool isLeftDark_ = false;
};

}  // namespace qn
