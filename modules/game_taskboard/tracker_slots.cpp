/*
 * Draws the kill tracker's one bounty slot and its numbered weekly slots into whatever widgets the
 * tracker window holds. Both classes turn a task's figures into a SlotLook, which paint() puts on
 * the slot's child widgets, and then set the tooltip themselves. The bounty slot keeps no task
 * data, while the weekly slots remember race, name and outfit in slots_, in the order of the
 * server's list. So loadFromServerData() has to fill that list before onKillUpdate() can find a
 * slot by its race.
 */
#include "modules/game_taskboard/tracker_slots.h"

#include "engine/toolkit/library/progress_bar.h"
#include "engine/view/creature_view.h"
#include "modules/game_taskboard/constants.h"

namespace qn::game_taskboard {
namespace {

constexpr Color kInactive{0x55, 0x55, 0x55}, kActive{0xC2, 0x84, 0x00}, kCompleted{0x00, 0xAA, 0x00};

/// As it stands here, the slot is inactive.
struct SlotLook {
  // paint() makes one of the three visible and hides the other two: the empty mark, the creature
  // or the icon for any creature.
  enum Picture { Empty, Creature, Any } picture = Empty;
  std::string name = tr("Inactive");
  Outfit outfit;
  double percent = 0;
  Color color = kInactive;
};

// The percentage is kills over goal, so 25 of 200 gives 12.5. A goal of zero or less gives 0
// instead of a division by zero, and a completed task has a full bar whatever its figures say.
SlotLook lookOfTask(const std::string& name, const std::optional<Outfit>& outfit, std::int64_t kills, std::int64_t goal,
                    bool isCompleted) {
  const double percent = goal > 0 ? 100.0 * static_cast<double>(kills) / static_cast<double>(goal) : 0;
  return {SlotLook::Creature, name, outfit.value_or(Outfit()), isCompleted ? 100 : percent,
          isCompleted ? kCompleted : kActive};
}

template <class T = Widget>
T* within(Widget* parent, std::string_view id) {
  // Null for a null parent, so callers can pass window.get() without a check of their own. The
  // cast also gives null when the id belongs to a widget of another class.
  return parent ? dynamic_cast<T*>(parent->descendantById(id)) : nullptr;
}

void paint(Widget& slot, const SlotLook& look) {
  if (auto* creature = within<CreatureView>(&slot, "creature")) {
    creature->setOutfit(look.outfit);
    creature->setVisible(look.picture == SlotLook::Creature);
  }
  if (Widget* mark = within(&slot, "noCreature")) mark->setVisible(look.picture == SlotLook::Empty);
  if (Widget* mark = within(&slot, "anyCreatureIcon")) mark->setVisible(look.picture == SlotLook::Any);
  if (Widget* label = within(&slot, "creatureName")) label->setText(look.name);
  if (auto* bar = within<ProgressBar>(&slot, "time")) {
    bar->setPercent(look.percent);
    bar->change(&ComputedStyle::background, look.color);
  }
}

}  // namespace

// The bounty

void BountySlot::setInactive() {
  Widget* slot = within(window.get(), "bslot1");
  if (!slot) return;
  // The empty braces are a default SlotLook, so this also wipes the name, outfit and progress of
  // the last task.
  paint(*slot, {});
  slot->setTooltip(tr("No active Bounty Task.\n\nClick to open the Bounty Task panel."));
}

// The flag is a template parameter so that type() can register the two cases as separate
// operations, setActive and setCompleted.
template <bool kIsCompleted>
void BountySlot::show(const std::string& name, const std::optional<Outfit>& outfit, std::int64_t kills,
                      std::int64_t goal) {
  Widget* slot = within(window.get(), "bslot1");
  if (!slot) return;
  paint(*slot, lookOfTask(name, outfit, kills, goal, kIsCompleted));
  slot->setTooltip(
      kIsCompleted
          ? tr("Bounty Task: %s\nProgress: %d/%d kills\nCompleted! Click to claim your reward.", name, kills, goal)
          : tr("Bounty Task: %s\nProgress: %d/%d kills\n\nClick to open the Bounty Task panel.", name, kills, goal));
}

// The race is looked up on every update, as nothing about the task is stored here.
void BountySlot::onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed) {
  const auto [name, outfit] = lookOfRace(raceId);
  // An absent flag compares unequal to 1, so such an update shows the task as still active.
  completed == 1 ? show<true>(name, outfit, kills, goal) : show<false>(name, outfit, kills, goal);
}

Class& BountySlot::type() {
  static Class c = Class::of<BountySlot>("BountySlot", Object::type())
                       .nameSpace()
                       .operation("setInactive", &BountySlot::setInactive)
                       .operation("setActive", &BountySlot::show<false>)
                       .operation("setCompleted", &BountySlot::show<true>)
                       .operation("onKillUpdate", &BountySlot::onKillUpdate);
  return c;
}

// The week

Widget* WeeklySlots::slotAt(int index) const { return within(window.get(), "wslot" + std::to_string(index)); }

// Covers only the heading and the separator. The slots are shown and hidden one by one.
void WeeklySlots::setSectionVisible(bool on) {
  for (const char* id : {"weeklyTasksLabel", "weeklyTasksSeparator"})
    if (Widget* part = within(window.get(), id)) part->setVisible(on);
}

// Unlike the bounty slot, which stays as a clickable placeholder, an inactive weekly slot
// disappears.
void WeeklySlots::setInactive(int index) {
  Widget* slot = slotAt(index);
  if (!slot) return;
  paint(*slot, {});
  slot->hide();
}

template <bool kIsCompleted>
void WeeklySlots::show(int index, int raceId, const std::string& name, const std::optional<Outfit>& outfit,
                       std::int64_t kills, std::int64_t goal) {
  Widget* slot = slotAt(index);
  if (!slot) return;
  SlotLook look = lookOfTask(name, outfit, kills, goal, kIsCompleted);
  // Race 0 stands for any creature. Only picture and caption are replaced; bar, colour and tooltip
  // still follow the arguments.
  if (raceId == 0) {
    look.picture = SlotLook::Any;
    look.name = tr("Any Creature");
  }
  paint(*slot, look);
  slot->setTooltip(kIsCompleted ? tr("Weekly Task: %s\nProgress: %d/%d kills\nCompleted!", name, kills, goal)
                                : tr("Weekly Task: %s\nProgress: %d/%d kills", name, kills, goal));
  // Needed because setInactive() or a shorter list may have hidden the slot before.
  slot->show();
}

// With the races forgotten, a later kill update finds no slot and can't bring a hidden one back.
void WeeklySlots::clearAll() {
  slots_.clear();
  for (int index = 1; index <= kWeeklyTrackerSlots; ++index) setInactive(index);
  setSectionVisible(false);
}

// Replaces the whole week. Slot n shows the nth task: with two tasks, slots 1 and 2 are filled and
// those after them are hidden. Tasks beyond kWeeklyTrackerSlots are neither shown nor stored.
void WeeklySlots::loadFromServerData(const Value& monsters) {
  const std::vector<Record> tasks = recordsOf(monsters);
  if (tasks.empty()) return clearAll();
  slots_.clear();
  setSectionVisible(true);
  for (int index = 1; index <= kWeeklyTrackerSlots; ++index) {
    if (index > std::ssize(tasks)) {
      if (Widget* slot = slotAt(index)) slot->hide();
      continue;
    }
    const Record& task = tasks[index - 1];
    const int raceId = static_cast<int>(wholeIn(task, "raceId"));
    const auto [name, outfit] = lookOfWeeklyRace(raceId);
    // The entry for slot n has to sit at n - 1, as onKillUpdate() works the slot number out from
    // the position. It is stored even if the slot's widget is missing, so the numbering holds.
    slots_.push_back({raceId, name, outfit.value_or(Outfit())});
    const std::int64_t kills = wholeIn(task, "current"), goal = wholeIn(task, "total");
    wholeIn(task, "state") == 1 ? show<true>(index, raceId, name, outfit, kills, goal)
                                : show<false>(index, raceId, name, outfit, kills, goal);
  }
}

void WeeklySlots::onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed) {
  // The first entry of that race is taken, and a race that isn't in the list is ignored. An entry
  // at position 2 belongs to slot 3.
  const auto found = std::ranges::find(slots_, raceId, &TrackedRace::raceId);
  if (found == slots_.end()) return;
  const int index = static_cast<int>(found - slots_.begin()) + 1;
  const TrackedRace race = *found;
  // The stored name and outfit spare another lookup of the race. Only the figures and the
  // completion come from the update.
  completed == 1 ? show<true>(index, raceId, race.name, race.outfit, kills, goal)
                 : show<false>(index, raceId, race.name, race.outfit, kills, goal);
}

Class& WeeklySlots::type() {
  static Class c = Class::of<WeeklySlots>("WeeklySlots", Object::type())
                       .nameSpace()
                       .property("slots", [](WeeklySlots& self) { return self.slots_; })
                       .operation("setSectionVisible", &WeeklySlots::setSectionVisible)
                       .operation("setSlotInactive", &WeeklySlots::setInactive)
                       .operation("setSlotActive", &WeeklySlots::show<false>)
                       .operation("setSlotCompleted", &WeeklySlots::show<true>)
                       .operation("clearAll", &WeeklySlots::clearAll)
                       .operation("loadFromServerData", &WeeklySlots::loadFromServerData)
                       .operation("onKillUpdate", &WeeklySlots::onKillUpdate);
  return c;
}

}  // namespace qn::game_taskboard
