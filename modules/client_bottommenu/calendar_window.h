#pragma once

#include "modules/client_bottommenu/event_calendar.h"

namespace qn::client_bottommenu {

/// Shows the events of a day in a cell, bright or dark.
void showEvents(CalendarCell& cell, const EventCalendar& calendar, Day day, bool isActive,
                const std::function<void()>& clicked = {});

/// The events month by month. The page stays as it is while the window is closed; its widgets are made when they are
/// first needed.
class CalendarWindow : public Object {
 public:
  CalendarWindow();
  void destroy() override;

  /// None until there are events.
  const EventCalendar* calendar() const { return calendar_ ? &*calendar_ : nullptr; }
  void setEvents(const List& events);
  void setUpdateTime(std::int64_t seconds);

  /// Nothing without a calendar.
  void open();
  void close();
  /// By so many months, within the two years.
  void turn(int months);
  void fill();

  int year() const { return year_ + page_ / 12; }
  int month() const { return page_ % 12 + 1; }
  /// The weekday 0 is Sunday. None outside the grid.
  CalendarCell* cell(int weekday, int line);

 private:
  Widget& window();
  bool isOpen() const { return window_ && window_->isShown(); }

  int year_ = 0;                  // the first of the two
  int thisMonth_ = 0, page_ = 0;  // months since its January
  std::optional<EventCalendar> calendar_;
  std::string updateTime_;
  Ref<Widget> window_;
};

}  // namespace qn::client_bottommenu
