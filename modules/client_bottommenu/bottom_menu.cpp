/*
 * Fills the bar from what scripts pass in. onInit() loads the layout and makes the calendar
 * object, which hide() and many script operations rely on, so it must run first. An event list is
 * kept in events_; reloadCalendar() turns it into a calendar and fills the cells for today and
 * tomorrow from it. Boosted creatures go another way, from a race id through ThingTypes to an
 * outfit that walks in place.
 */
#include "modules/client_bottommenu/bottom_menu.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/data.h"
#include "engine/things/thing_types.h"
#include "engine/view/creature_view.h"
#include "modules/game_things/game_things.h"

namespace qn {

using namespace client_bottommenu;
namespace chrono = std::chrono;

namespace {

// N_() only marks a text for translation; showHint() translates the chosen one with tr(), so it
// follows the language in use at that moment.
constexpr const char* kHints[] = {
    N_("A right click on a thing or a creature shows all that you can do with it."),
    N_("Ctrl+N steps through names and bars."),
    N_("All keys can be changed in the options, under Controls."),
    N_("Drag an item onto the action bar to use it with a key."),
};

constexpr const char* kBoostedCreature = N_(
    "Today's boosted creature: %s\n\n\tBoosted creatures yield more experience\n points, carry more loot than usual\n "
    "and respawn at a faster rate.");
constexpr const char* kBoostedBoss =
    N_("Today's boosted boss: %s\n\n\tBoosted boss contain more loot and\n count more kills for your bosstiary.");
constexpr int kStepMs = 1000;

// For scripts

int weekdayOf(const CalendarWindow& page, int day, std::optional<int> month, std::optional<int> year) {
  // chrono::year ends at 32767 in both directions, and scripts may pass any number. With these
  // limits the extreme stays inside: year 30000 plus 30000 months is about 32500, and 30000 days
  // add some 82 years.
  const auto limited = [](int number) { return std::clamp(number, -30'000, 30'000); };
  const Day date = dayOf(limited(year.value_or(page.year())), limited(month.value_or(page.month())), limited(day));
  return static_cast<int>(chrono::weekday(date).c_encoding());
}

/// Twelve months of days without events.
List emptyYear(int year) {
  List months;
  // A month is as long as the distance to the first of the next. December uses month 13, which
  // dayOf() takes as January of the following year.
  for (int month = 1; month <= 12; ++month)
    months.push_back(List((dayOf(year, month + 1, 1) - dayOf(year, month, 1)).count(), List()));
  return months;
}

List eventsByDay(const EventCalendar* calendar, std::int64_t start, std::int64_t end) {
  List days;
  const Day first = dayOf(start), last = dayOf(end);
  // Both ends belong to the range and must lie within the calendar's two years, or the list is
  // empty. This also bounds the loop to 731 days.
  if (!calendar || !calendar->covers(first) || !calendar->covers(last)) return days;
  for (Day day = first; day <= last; day += chrono::days(1)) days.push_back(toValue(calendar->eventsOn(day)));
  return days;
}

}  // namespace

Class& BottomMenu::type() {
  using Self = BottomMenu;
  using Given = std::optional<int>;
  static Class c =
      Class::of<Self>("BottomMenu", Controller::type())
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("setEventsSchedulerTimestamp", &Self::setEventsSchedulerTimestamp)
          .operation("setEventsSchedulerCalender", &Self::setEventsSchedulerCalender)
          .operation("setBoostedCreatureAndBoss", &Self::setBoostedCreatureAndBoss)
          .operation("reloadEventsSchedulerCalender", &Self::reloadCalendar)
          .operation("reloadEventsSchedulerCurrentPage", [](Self& self) { self.calendar_->fill(); })
          .operation("onClickOnCalendar", [](Self& self) { self.calendar_->open(); })
          .operation("onClickCloseCalendar", [](Self& self) { self.calendar_->close(); })
          .operation("onClickOnPreviousCalendar", [](Self& self) { self.calendar_->turn(-1); })
          .operation("onClickOnNextCalendar", [](Self& self) { self.calendar_->turn(1); })
          .operation("createCalendar", [](Self&, int year) { return emptyYear(year); })
          .operation("getCalendarDays",
                     [](Self& self, std::int64_t start, std::int64_t end) {
                       return eventsByDay(self.calendar_->calendar(), start, end);
                     })
          .operation("getDayOfWeek", [](Self& self, int day, Given month,
                                        Given year) { return weekdayOf(*self.calendar_, day, month, year); })
          .operation("getCalendarEventWidgetByDay",
                     [](Self& self, int day, Given month, Given year, Given weekOffset, Given line) -> Widget* {
                       CalendarWindow& page = *self.calendar_;
                       // Counts the days from Monday to the first of the shown month; for a
                       // Sunday, (0 + 6) % 7 gives 6. In August 2027, which starts on a Sunday,
                       // day 2 is then on line (6 + 2 - 1) / 7 = 1, the second.
                       const int offset = weekOffset.value_or((weekdayOf(page, 1, {}, {}) + 6) % 7);
                       return page.cell(weekdayOf(page, day, month, year),
                                        line.value_or((offset + day - 1) / 7));
                     });
  return c;
}

MODULE(client_bottommenu, BottomMenu, 135)

void BottomMenu::onInit() {
  loadUi("bottommenu");
  calendar_ = make<CalendarWindow>();
  ui().find("upcomingScheduleEvent").find("fill").setOn(false);
  connect(this, ui().find("calendarButton").clicked, [this] { calendar_->open(); });
  // Hands the focus back to the widget that had it before the bar. This sets off no loop, because
  // the next change has that widget as its target and fails the test.
  connect(this, root().childFocusChanged, [this](Widget* now, Widget* before, FocusReason) {
    if (hasUi() && now == &ui() && before && before->isVisible()) root().focusChild(before, FocusReason::Other);
  });
  showHint();
  // Comes after calendar_ is made, because hide() also closes the calendar.
  if (session().isOnline()) hide();
  connect(this, session().gameStarted, [this] { hide(); });
  connect(this, session().gameEnded, [this] { show(); });
}

void BottomMenu::onTerminate() {
  if (calendar_) calendar_->destroy();
}

void BottomMenu::show() {
  if (hasUi()) ui().show();
}

void BottomMenu::hide() {
  if (hasUi()) ui().hide();
  calendar_->close();
}

void BottomMenu::showHint() {
  const Ref<Widget> entry = Widget::createNeeded("ShowOffWidget", &ui().find("contentsPanel"));
  Widget &image = entry->find("image"), &description = entry->find("description");
  description.setText(tr(kHints[randomNumber(0, std::size(kHints) - 1)]));
  entry->setHeight(std::max(image.height(), description.height()));
}

void BottomMenu::setEventsSchedulerTimestamp(const Value& time) {
  calendar_->setUpdateTime(roundToWhole(toNumber(time.asText()).value_or(static_cast<double>(unixTime()))));
}

void BottomMenu::setEventsSchedulerCalender(const Value& events) {
  // Kept so that reloadCalendar() can run again without new data, for example after midnight, when
  // today and tomorrow have moved on.
  events_ = events.plain().list();
  reloadCalendar();
}

void BottomMenu::reloadCalendar() {
  // Must come first, as it creates the calendar that is dereferenced below. An empty list creates
  // one too, so the button works, while the two cells stay untouched. Tomorrow is covered even on
  // 31 December, because the calendar includes the next year.
  calendar_->setEvents(events_);
  ui().find("calendarButton").show();
  if (events_.empty()) return;
  const Day today = dayOf(unixTime());
  const auto open = [this] { calendar_->open(); };
  showEvents(ui().find<CalendarCell>("activeScheduleEvent"), *calendar_->calendar(), today, true, open);
  showEvents(ui().find<CalendarCell>("upcomingScheduleEvent"), *calendar_->calendar(), today + chrono::days(1), false,
             open);
}

void BottomMenu::setBoostedCreatureAndBoss(const Value& data) {
  // Stops only if the module is there and its data are not; without the module the races are still
  // looked up.
  if (const auto* things = loaded<GameThings>(); things && !things->isLoaded()) return;
  const Record races = data.plain().record();
  const Value& creature = races.get("creatureraceid");
  showBoosted(creature.isTrue() ? creature : races.get("raceid"), "creature", "monsterImage", kBoostedCreature);
  showBoosted(races.get("bossraceid"), "boss", "bossImage", kBoostedBoss);
}

void BottomMenu::showBoosted(const Value& raceId, const char* view, const char* image, const char* tooltip) {
  if (!raceId.isTrue()) return;
  // Text that is no number becomes 0, and the clamp keeps a huge number within what an int can
  // hold. The view and the picture change only after the race was found.
  const double id = std::clamp(toNumber(raceId.asText()).value_or(0), 0.0, 65536.0);
  const std::optional<Race> race = ThingTypes::the().race(static_cast<int>(id));
  if (!race) return warning("[{}] Creature with race id {} was not found.", name(), raceId.asText());
  auto& creature = ui().find<CreatureView>(view);
  creature.setOutfit(race->outfit.value_or(Outfit()));
  creature.walkInPlace(kStepMs);
  creature.setTooltip(tr(tooltip, race->name.empty() ? "Unknown" : race->name));
  creature.show();
  ui().find(image).hide();
}

}  // namespace qn
