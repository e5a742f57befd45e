/*
 * Keeps one set of state bits and shows it as icons in every registered area. Setters change the
 * bits and hand the earlier set to showChange(), which makes or destroys icons only for the bits
 * that differ, so the others keep their place. Hunger has two sources, the state bit and isUnfed_,
 * which shownStates() joins.
 */
#include "modules/game_statsbars/state_icons.h"

#include <bit>

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"

namespace qn::game_statsbars {

namespace {

constexpr int kCell = 9;
constexpr auto kHungry = static_cast<std::uint64_t>(PlayerState::Hungry);

constexpr const char* kTaintPenalties =
    N_("In the lairs of the five lords you suffer these penalties:\n"
       "- 10%% chance of creature teleportation to you\n"
       "- 0.5%% chance of new creature spawn when hitting another\n"
       "- 15%% increased damage received\n"
       "- 10%% chance of creature full heal instead of dying\n"
       "- Lose 10%% of current HP and mana every 10 seconds");

// For 12, binary 1100, this gives 4. Subtracting it each time walks through the set bits from low
// to high until 0 is left.
std::uint64_t lowestBit(std::uint64_t bits) { return bits & -bits; }

}  // namespace

void StateIcons::addArea(Widget& area, Place place) {
  // Forgets areas whose widget is gone, and this one if it was already known, so that adding an
  // area again in the next game does not list it twice.
  std::erase_if(areas_, [&](const Area& known) { return !known.widget || known.widget.get() == &area; });
  areas_.push_back({&area, place});
  for (std::uint64_t left = shownStates(); left; left -= lowestBit(left))
    if (const Condition* condition = conditionOf(lowestBit(left))) iconIn(areas_.back(), *condition);
}

std::uint64_t StateIcons::shownStates() const { return states_ | (isUnfed_ ? kHungry : 0); }

void StateIcons::setStates(std::uint64_t states) {
  // Taken before the change, as showChange() has to compare the two sets.
  const std::uint64_t before = shownStates();
  states_ = states;
  showChange(before);
}

void StateIcons::setUnfed(bool on) {
  const std::uint64_t before = shownStates();
  isUnfed_ = on;
  showChange(before);
}

void StateIcons::showChange(std::uint64_t before) {
  const std::uint64_t now = shownStates();
  // The exclusive or leaves the bits that changed: from 0110 to 0011 it is 0101, so 0001 gets an
  // icon and 0100 loses its own.
  for (std::uint64_t left = now ^ before; left; left -= lowestBit(left)) {
    const std::uint64_t state = lowestBit(left);
    const Condition* condition = conditionOf(state);
    if (!condition) {
      warning("No icon ID {} ({}) found among the conditions.", state, std::countr_zero(state));
      continue;
    }
    for (const Area& area : areas_) {
      if (!area.widget) continue;
      if (now & state)
        iconIn(area, *condition);
      else if (Widget* icon = area.widget->childById(condition->id))
        icon->destroy();
    }
  }
}

/// Made if it is not there.
Widget& StateIcons::iconIn(const Area& area, const Condition& condition) const {
  // Looking it up by id first keeps an icon from being made twice in one area.
  if (Widget* icon = area.widget->childById(condition.id)) return *icon;
  const Ref<Widget> icon =
      Widget::createNeeded(area.place == Place::Strip ? "StripConditionWidget" : "ConditionWidget", area.widget.get());
  icon->setId(condition.id);
  // An unwanted icon is made all the same, only hidden, so that hideInStrips() can bring it back
  // later.
  icon->setVisible(area.place != Place::Strip || !unwanted_.contains(condition.id));
  // Cells count from 1 in one row of the image: cell 3 starts at x = 18.
  icon->change(&ComputedStyle::imageClip, {(condition.cell - 1) * kCell, 0, kCell, kCell});
  const std::string text = condition.state == kHungry && isUnfed_ ? condition.tooltip : condition.shortText();
  icon->setTooltip(text == kLairTaint ? tr(kTaintPenalties) : tr(text));
  return *icon;
}

void StateIcons::process(const Value& id, const std::function<void(Widget&)>& action, bool createIfMissing) {
  // A number is taken as a state bit and anything else as a widget's id. Only a number with a
  // known condition can create an icon.
  const Condition* condition = id.isNumber() ? conditionOf(fromValue<std::uint64_t>(id)) : nullptr;
  const std::string widgetId = condition ? condition->id : id.asText();
  // Walks a copy, so that an action may add an area without upsetting the loop.
  for (const Area& area : std::vector(areas_)) {
    if (!area.widget) continue;
    Widget* icon = condition && createIfMissing ? &iconIn(area, *condition) : area.widget->childById(widgetId);
    if (icon && action) action(*icon);
  }
}

void StateIcons::hideInStrips(std::set<std::string> ids) {
  unwanted_ = std::move(ids);
  for (const Area& area : areas_)
    if (area.widget && area.place == Place::Strip)
      for (const Ref<Widget>& icon : area.widget->children()) icon->setVisible(!unwanted_.contains(icon->id()));
}

// The areas and the list of unwanted icons stay. All children go, including icons that process()
// made for states that are not set.
void StateIcons::clear() {
  states_ = 0;
  isUnfed_ = false;
  for (const Area& area : areas_)
    if (area.widget) area.widget->destroyChildren();
}

}  // namespace qn::game_statsbars
