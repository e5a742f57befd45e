/*
 * Keeps a position of 0 to 23 months within two years and draws that month as a grid of six weeks.
 * setEvents() builds the calendar; until then open() and fill() do nothing. Both open() and turn()
 * end in fill(), which writes the cells anew. The page and the time text are stored here and not
 * in the window, which window() makes on first need.
 */
#include "modules/client_bottommenu/calendar_window.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn::client_bottommenu {

namespace chrono = std::chrono;

namespace {
// Six lines are needed when a month of 31 days starts on a Sunday: 6 days before it and 31 of its
// own make 37 cells, more than five weeks.
constexpr int kLines = 6, kPages = 24;
constexpr std::size_t kEventsInCell = 4;
constexpr const char* kMonths[] = {N_("January"),   N_("February"), N_("March"),    N_("April"),
                                   N_("May"),       N_("June"),     N_("July"),     N_("August"),
                                   N_("September"), N_("October"),  N_("November"), N_("December")};
}  // namespace

void showEvents(CalendarCell& cell, const EventCalendar& calendar, Day day, bool isActive,
                const std::function<void()>& clicked) {
  cell.clearEvents();
  for (const CalendarEvent& event : calendar.eventsOn(day, kEventsInCell))
    cell.addScheduleEvent(event, isActive, clicked);
}

CalendarWindow::CalendarWindow() {
  const CalendarFields today = calendarFields(unixTime());
  year_ = today.year;
  page_ = thisMonth_ = today.month - 1;
}

void CalendarWindow::destroy() {
  close();
  if (window_) window_->destroy();
  Object::destroy();
}

Widget& CalendarWindow::window() {
  // A window that was destroyed from elsewhere is built again. The stored time text is written
  // into the new one, because setUpdateTime() may have come earlier.
  if (window_ && !window_->isDestroyed()) return *window_;
  window_ = loadLayout("/modules/client_bottommenu/calendar");
  connect(this, window_->find("calendarPrevButton").clicked, [this] { turn(-1); });
  connect(this, window_->find("calendarNextButton").clicked, [this] { turn(1); });
  connect(this, window_->find("calendarCloseButton").clicked, [this] { close(); });
  keyboard().bindEscape(
      this, [this] { close(); }, *window_);
  window_->find("calendarCurrentDate").setText(updateTime_);
  return *window_;
}

void CalendarWindow::setEvents(const List& events) {
  const CalendarFields today = calendarFields(unixTime());
  // The page counts from the old January, so it is moved before year_ changes. From 2026 to 2027,
  // page 12 becomes 0 and still shows January 2027; page 11 would become -1 and is held at 0.
  page_ = std::clamp(page_ - 12 * (today.year - year_), 0, kPages - 1);
  year_ = today.year;
  thisMonth_ = today.month - 1;
  calendar_.emplace(year_, events);
  if (isOpen()) fill();
}

void CalendarWindow::setUpdateTime(std::int64_t seconds) {
  updateTime_ = timestampText(seconds);
  if (window_) window().find("calendarCurrentDate").setText(updateTime_);
}

void CalendarWindow::open() {
  if (!calendar_) return;
  Widget& shown = window();
  showOnTop(shown);
  shown.centerIn();
  shown.updateLayout();
  shown.removeAnchors();
  fill();
}

void CalendarWindow::close() {
  if (!isOpen()) return;
  window_->hide();
  window_->lower();
}

void CalendarWindow::turn(int months) {
  page_ = std::clamp(page_ + months, 0, kPages - 1);
  fill();
}

CalendarCell* CalendarWindow::cell(int weekday, int line) {
  // A "row" is the column of one weekday here, and its "line" children are the weeks.
  const Widget* column = window().find("calendarDays").childById("row" + std::to_string(weekday));
  return column ? dynamic_cast<CalendarCell*>(column->childById("line" + std::to_string(line))) : nullptr;
}

void CalendarWindow::fill() {
  if (!calendar_) return;
  const Day first = dayOf(year(), month(), 1), end = dayOf(year(), month() + 1, 1), today = dayOf(unixTime());
  for (int place = 0; place < 7 * kLines; ++place) {
    const Day day = firstOnPage(first) + chrono::days(place);
    CalendarCell* shown = cell(static_cast<int>(chrono::weekday(day).c_encoding()), place / 7);
    if (!shown) continue;
    const bool isOfMonth = day >= first && day < end;
    showEvents(*shown, *calendar_, day, isOfMonth);
    shown->find("day").setText(tr(static_cast<unsigned>(chrono::year_month_day(day).day())));
    shown->find("dayAndSeason").setOn(true);
    shown->find("fill").setOn(isOfMonth);
    shown->setChecked(day == today);
  }
  window().find("calendarCurrentMonth").setText(tr(kMonths[month() - 1]) + " " + std::to_string(year()));
  // The pages run from last month to eleven months ahead. In January, last month is not among them, and neither button
  // is ever disabled.
  window().find("calendarPrevButton").setEnabled(page_ != thisMonth_ - 1);
  window().find("calendarNextButton").setEnabled(thisMonth_ == 0 || page_ != thisMonth_ + 11);
}

}  // namespace qn::client_bottommenu
