/*
 * Runs a week of kill and delivery tasks for each player, from the choice of a difficulty until
 * seven days have passed. beginWeek and addTasks fill the Week kept in the player's state; kills
 * and changes in what he carries then move its counters, and payForTask rewards each completed
 * task. Payment is the difference between what the week is worth now and what was paid before, so
 * a task must be marked as done before payForTask is called. tick closes the week, and send gives
 * the client the whole board.
 */
#include "practice/topics/weekly_tasks.h"

#include "engine/base/clock.h"
#include "engine/protocol/messages/hunting.h"
#include "practice/topics/money.h"
#include "practice/topics/progress.h"
#include "practice/topics/store_offers.h"
#include "practice/topics/task_draws.h"
#include "practice/topics/workshop.h"

namespace qn::practice {
namespace {

// The values are compared with the action number in the client's request, so their order matters.
enum Action { SelectDifficulty, Deliver };
constexpr std::uint8_t kTaskCompleted = 12;  // a ClientEvent

struct Difficulty {
  int minLevel;
  std::uint32_t killPoints, killExperience, deliveryExperience;
};
// Row 0 is difficulty 1. In each row: lowest level, points for a kill task, experience for a kill
// task, experience for a delivery.
constexpr Difficulty kDifficulties[] = {
    {8, 25, 200, 150}, {30, 50, 1000, 750}, {150, 100, 5000, 3750}, {300, 200, 20'000, 15'000}};
// The same at every difficulty, unlike the points for kills.
constexpr std::uint32_t kDeliveryPoints = 75;
/// For every four completed tasks the week's points count more often.
constexpr std::uint32_t kMultipliers[] = {1, 2, 3, 5, 8};
constexpr std::array<std::uint16_t, 12> kWanted = {3577, 3582, 3607, 3578, 5890, 5891,
                                                   5896, 5897, 3585, 5907, 5909, 5910};

struct Week {
  static constexpr const char* kKeptAs = "taskWeek";
  std::uint8_t difficulty = 0;
  std::int64_t endsAt = 0;
  bool isOver = false;
  std::vector<event::WeeklyKillTask> kills;
  std::vector<event::WeeklyDelivery> deliveries;
  std::uint32_t points = 0;  // paid so far

  // Difficulty 0 means that no week was ever begun. A week that is over keeps its difficulty, so
  // the board can still show its results.
  bool isRunning() const { return difficulty > 0 && !isOver; }
  // The clamp keeps difficulty 0 from reading before the table; it gets the first row.
  const Difficulty& terms() const { return kDifficulties[std::clamp<int>(difficulty, 1, 4) - 1]; }
  std::uint8_t killsDone() const { return std::ranges::count(kills, 1, &event::WeeklyKillTask::state); }
  // A delivery is done when it is claimed; its state says only that he carries enough.
  std::uint8_t deliveriesDone() const { return std::ranges::count(deliveries, 1, &event::WeeklyDelivery::claimed); }
  std::uint32_t worth() const {
    // The multiplier applies to all points of the week, earlier ones included. At difficulty 1,
    // three kill tasks are worth 75; a delivery as the fourth makes it (75 + 75) * 2 = 300. Nine
    // tasks of each kind give 18 / 4 = 4, the last multiplier, so 20 or more tasks would need a
    // longer table.
    return (killsDone() * terms().killPoints + deliveriesDone() * kDeliveryPoints) *
           kMultipliers[(killsDone() + deliveriesDone()) / 4];
  }
};
DESCRIBE(Week, difficulty, endsAt, isOver, kills, deliveries, points)

std::uint8_t slotsOf(Player& player) { return player.state<WeeklyExpansion>().isOwned ? 9 : 6; }

}  // namespace

void WeeklyTasks::start() {
  hear(&WeeklyTasks::onAction);
  game().killed.add([this](Creature& dead, Creature* by) {
    if (dead.monster && by && by->player()) countKill(*by->player(), *dead.monster);
  });
  // The board is sent only when a counter has moved, not at every change of his bags.
  game().carriedChanged.add([this](Player& player) {
    if (countDeliveries(player)) send(player);
  });
  topic<StoreOffers>().add(
      {.category = "Useful Things",
       .name = "Weekly Task Expansion",
       .picture = StoreProduct::icon("tasks"),
       .packs = {{750}},
       .description = "Three more kill tasks and three more deliveries in every week.\n{character}\n{once}",
       .deliver = [this](const StoreProduct::Order& order) { giveExpansion(order.player); },
       .objection =
           [](Player& player) { return player.state<WeeklyExpansion>().isOwned ? "You have it already." : ""; },
       .useful = UsefulOffer::TaskHuntingThirdSlot});
  offer("passTaskDays", [this](int days) { skippedDays_ += days; });
}

// The skipped days shift the clock for all players at once, and with it the end of every running
// week.
std::int64_t WeeklyTasks::now() const { return unixTime() + skippedDays_ * kDay; }

void WeeklyTasks::login(Player& player) {
  if (!hasTaskBoard(player)) return;
  // The seasoned hunter gets a week already in progress if he never had one. beginWeek assigns to
  // this same Week, so the reference stays good.
  if (Week& week = player.state<Week>(); week.difficulty == 0 && player.name() == kSeasonedHunter) {
    beginWeek(player, 2);
    week.endsAt -= 2 * kDay;
    for (std::size_t i = 0; i < week.kills.size(); ++i) {
      auto& task = week.kills[i];
      task.state = i == 1 || i == 2;
      // Unfinished tasks stand at a third: the first, with 15 kills to make at difficulty 2,
      // starts at 5.
      task.current = task.state ? task.total : task.total / 3;
    }
    // Counted as already paid: two kill tasks make 2 * 50 = 100. Otherwise his next completed task
    // would pay for these as well.
    week.points = week.worth();
  }
  send(player);
}

void WeeklyTasks::tick() {
  // Once isOver is set the week no longer runs, so the board goes out once for its end and not at
  // each tick.
  for (const Ref<Player>& player : game().players())
    if (Week& week = player->state<Week>(); week.isRunning() && now() >= week.endsAt) {
      week.isOver = true;
      send(*player);
    }
}

void WeeklyTasks::onAction(Player& player, const request::SendWeeklyTaskAction& asked) {
  player.attempt([&] {
    // An action that is neither of the two changes nothing, yet the board is still sent below.
    if (asked.action == SelectDifficulty) beginWeek(player, asked.argument);
    if (asked.action == Deliver) deliver(player, asked.argument);
  });
  send(player);
}

// The tasks

void WeeklyTasks::beginWeek(Player& player, int difficulty) {
  Week& week = player.state<Week>();
  if (week.isRunning()) throw Refusal("This week has its difficulty already.");
  // The range is tested first, because the level test uses the difficulty as an index.
  if (difficulty < 1 || difficulty > 4 || player.level() < kDifficulties[difficulty - 1].minLevel)
    throw Refusal("Your level is too low for this difficulty.");
  // Replaces the old week whole, so tasks, points and isOver start afresh.
  week = {.difficulty = static_cast<std::uint8_t>(difficulty), .endsAt = now() + 7 * kDay};
  // Race 0 stands for any monster. This task takes one of the kill slots and asks for 10, 15, 20
  // or 25 kills by difficulty.
  week.kills.push_back({.raceId = 0, .total = static_cast<std::uint16_t>(5 + 5 * difficulty)});
  addTasks(player);
}

void WeeklyTasks::giveExpansion(Player& player) {
  player.state<WeeklyExpansion>().isOwned = true;
  // The tasks that he has stay with their progress; only the new slots are filled. Without a
  // running week, the next one starts with nine.
  if (player.state<Week>().isRunning()) addTasks(player);
  send(player);
}

/// Until all slots are filled.
void WeeklyTasks::addTasks(Player& player) const {
  Week& week = player.state<Week>();
  auto dice = taskDice(player);
  // From 1 + difficulty to 3 + difficulty: 2 to 4 at the lowest, 5 to 7 at the highest.
  const auto goal = [&] { return static_cast<std::uint16_t>(1 + week.difficulty + dice() % 3); };
  auto races = racesNearTown(game(), topic<Bestiary>(), week.difficulty);
  std::ranges::shuffle(races, dice);
  // The search for duplicates matters when an expansion adds to a running week, since the races
  // are then shuffled anew. If too few races are found, some slots stay empty.
  for (const std::uint16_t race : races)
    if (week.kills.size() < slotsOf(player) && !std::ranges::count(week.kills, race, &event::WeeklyKillTask::raceId))
      week.kills.push_back({.raceId = race, .total = goal()});
  auto items = kWanted;
  std::ranges::shuffle(items, dice);
  // The twelve wanted items are enough for nine slots. The slot index equals the position in the
  // vector, which deliver relies on.
  for (const std::uint16_t item : items)
    if (const auto slot = static_cast<std::uint8_t>(week.deliveries.size());
        slot < slotsOf(player) && !std::ranges::count(week.deliveries, item, &event::WeeklyDelivery::itemId))
      week.deliveries.push_back({.itemId = item, .total = goal(), .slotIndex = slot});
  // What he already carries counts from the start.
  countDeliveries(player);
}

void WeeklyTasks::countKill(Player& player, const MapMonster& monster) {
  Week& week = player.state<Week>();
  if (!week.isRunning()) return;
  for (event::WeeklyKillTask& task : week.kills) {
    // One kill can advance both the task for any monster and the one for its race. Finished tasks
    // are skipped, so none is paid twice.
    if (task.state == 1 || (task.raceId != 0 && !isOfRace(topic<Bestiary>(), monster, task.raceId))) continue;
    task.state = ++task.current >= task.total;
    if (hasTaskBoard(player)) player.send(event::WeeklyKillUpdate{task.raceId, task.current, task.total, task.state});
    if (task.state == 1) payForTask(player, week.terms().killExperience);
  }
}

bool WeeklyTasks::countDeliveries(Player& player) const {
  Week& week = player.state<Week>();
  bool isChanged = false;
  for (event::WeeklyDelivery& task : week.deliveries) {
    if (task.claimed == 1 || !week.isRunning()) continue;
    // Capped at the goal before the narrowing: 9 carried for a goal of 4 counts as 4.
    const auto carried = static_cast<std::uint16_t>(std::min<int>(Workshop::countOf(player, task.itemId), task.total));
    isChanged |= std::exchange(task.current, carried) != carried;
    // Falls back to 0 if he parts with the items before he delivers them.
    task.state = carried == task.total;
  }
  return isChanged;
}

void WeeklyTasks::deliver(Player& player, std::size_t slot) {
  Week& week = player.state<Week>();
  if (!week.isRunning() || slot >= week.deliveries.size() || week.deliveries[slot].claimed == 1)
    throw Refusal("Nobody waits for this delivery.");
  event::WeeklyDelivery& task = week.deliveries[slot];
  // Counted afresh and not taken from the state, since useUp needs the full number to be there.
  if (Workshop::countOf(player, task.itemId) < task.total) throw Refusal("You do not carry enough of it.");
  // Set before the items go, so that a recount during their removal skips this task, and before
  // payForTask, whose sum includes only claimed deliveries.
  task.claimed = 1;
  topic<Workshop>().useUp(player, task.itemId, task.total);
  payForTask(player, week.terms().deliveryExperience);
}

void WeeklyTasks::payForTask(Player& player, std::uint32_t experience) {
  Week& week = player.state<Week>();
  // In the example of worth(), the fourth task pays 300 - 75 = 225, which includes the raise for
  // the three before it.
  const std::uint32_t points = week.worth() - week.points;
  week.points += points;
  topic<Money>().add(player, ResourceType::TaskHunting, points);
  topic<Money>().add(player, ResourceType::Soulseals, 1);
  topic<Progress>().addExperience(player, experience);
  player.tell(MessageMode::Game, fmt::format("A weekly task is completed: {} points and a soulseal.", points));
  if (hasTaskBoard(player)) player.send(event::ClientEvent{.category = kTaskCompleted});
}

void WeeklyTasks::send(Player& player) const {
  if (!hasTaskBoard(player)) return;
  const Week& week = player.state<Week>();
  // Rounded up, so one second left still shows 1 day. Before the first choice it is 7, and after
  // the end it stays at 0.
  const std::int64_t days =
      week.difficulty == 0 ? 7 : std::max<std::int64_t>((week.endsAt - now() + kDay - 1) / kDay, 0);
  const bool isChosen = week.difficulty > 0;
  event::WeeklyServerData data{{.currentPlayerLevel = player.level(),
                                .difficulty = week.difficulty,
                                .remainingDays = static_cast<std::uint8_t>(days),
                                .totalTaskSlots = slotsOf(player),
                                .maxExperience = isChosen ? week.terms().killExperience : 0,
                                .maxDeliveryExperience = isChosen ? week.terms().deliveryExperience : 0,
                                .completedKillTasks = week.killsDone(),
                                .completedDeliveryTasks = week.deliveriesDone(),
                                .pointsEarned = week.points,
                                .soulsealsEarned = static_cast<std::uint32_t>(week.killsDone() + week.deliveriesDone()),
                                .extraSlot = player.state<WeeklyExpansion>().isOwned,
                                .weeklyProgressFinished = week.isOver}};
  // Outside a running week the task lists stay empty, while the totals above are still sent.
  if (week.isRunning()) {
    data.monsters = week.kills;
    data.items = week.deliveries;
  }
  player.send(data);
}

TOPIC(weekly_tasks, WeeklyTasks)

}  // namespace qn::practice
