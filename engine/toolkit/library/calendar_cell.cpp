/*
 * Shows one calendar day with a stack of its events. Each setter stores its value and runs
 * refresh, which puts the cell's state, with the parent's fields as a fallback, onto the children
 * it knows by id. Events take another path: addScheduleEvent builds a widget for each one in
 * "content" and may switch the season mark on, and clearEvents undoes both. The cell keeps no list
 * of events of its own, so the children of "content" are what counts against the limit.
 */
#include "engine/toolkit/library/calendar_cell.h"

#include "engine/toolkit/library/tooltips.h"

namespace qn {

namespace {

constexpr std::size_t kMostEvents = 4;

/// The name as far as it has room, with a star on the first and the last day.
std::string shownName(const CalendarEvent& event) {
  // An event of a single day has both flags set and still gets one star.
  const bool isMarked = event.firstDay || event.lastDay;
  const std::string name = (isMarked ? "* " : "") + event.name;
  if (name.size() < (isMarked ? 11u : 10u)) return name;
  return name.substr(0, isMarked ? 14 : 13) + "...";
}

}  // namespace

Class& CalendarCell::type() {
  static Class c = Class::of<CalendarCell>("UICalendar", Widget::type())
                       .property("dayOfTheWeek", &CalendarCell::day, &CalendarCell::setDay)
                       .property("weekName", &CalendarCell::weekName, &CalendarCell::setWeekName)
                       .property("disableLeftBright", &CalendarCell::isLeftDark, &CalendarCell::setLeftDark)
                       .operation("addScheduleEvent", &CalendarCell::addScheduleEvent)
                       .operation("clearEvents", &CalendarCell::clearEvents);
  return c;
}

void CalendarCell::setDay(Value day) {
  day_ = std::move(day);
  refresh();
}

void CalendarCell::setWeekName(Value name) {
  weekName_ = std::move(name);
  refresh();
}

void CalendarCell::setLeftDark(bool on) {
  isLeftDark_ = on;
  refresh();
}

void CalendarCell::refresh() {
  // An own value that is not true gives way to the parent's field, so a false isLeftDark_ cannot
  // overrule a parent that says true.
  auto known = [this](const Value& own, const char* name) {
    return own.isTrue() || !parent() ? own : parent()->get(name);
  };
  setOn(isEnabled());
  for (const Ref<Widget>& child : children()) {
    if (child->id() == "week") {
      // With no name known here or in the parent, the text stays as it was.
      if (const Value name = known(weekName_, "weekName"); !name.isNone()) child->setText(name.asText());
    } else if (child->id() == "brightColumn") {
      child->setOn(!known(isLeftDark_, "disableLeftBright").isTrue());
    } else if (child->id() == "dayAndSeason") {
      Widget* day = child->childById("day");
      if (!day) continue;
      day->setOn(!known(day_, "dayOfTheWeek").isNone());
      // Ten pixels for each byte of the text: "7" gets 10, "31" gets 20.
      if (day->isOn()) day->setWidth(10 * static_cast<int>(day->text().size()));
    } else {
      child->setOn(isEnabled());
    }
  }
}

void CalendarCell::switchSeason(bool on) {
  for (const char* id : {"dayAndSeason", "season"})
    if (Widget* mark = descendantById(id)) mark->setOn(on);
}

void CalendarCell::addScheduleEvent(const CalendarEvent& event, bool active, std::function<void()> clicked) {
  Widget* content = childById("content");
  if (!content || content->children().size() >= kMostEvents) return;
  // Taken before the new widget is created in content, or that one would be the last child and be
  // anchored to itself.
  Widget* before = content->children().empty() ? nullptr : content->children().back().get();
  const Ref<Widget> shown = Widget::create("CalendarEvent", content);
  if (!shown) return;
  // Calling an empty std::function throws, so an empty one is not connected.
  if (clicked) connect(this, shown->clicked, std::move(clicked));
  // One season event is enough: a later ordinary one leaves the mark on until clearEvents.
  if (event.season) switchSeason(true);
  shown->change(&ComputedStyle::background, active ? event.active : event.inactive);
  if (before)
    shown->anchor(AnchorEdge::Top, *before, AnchorEdge::Bottom);
  else
    shown->anchor(AnchorEdge::Top, "parent", AnchorEdge::Top);
  // The tooltip has the full name, as the text below may be cut.
  shown->setSpecialTooltip(toValue(std::vector<TooltipEntry>{{event.name + ":", event.description}}));
  Widget& text = shown->find("text");
  text.setText(shownName(event));
  text.change(&ComputedStyle::opacity, active ? 1 : 0.75);
}

void CalendarCell::clearEvents() {
  Widget* content = childById("content");
  if (!content) return;
  content->destroyChildren();
  switchSeason(false);
}

}  // namespace qn
