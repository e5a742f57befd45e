// Three bounties, of which one is hunted at a time, the tokens that reroll them, and talismans that only have grades.

#include "engine/protocol/messages/hunting.h"
#include "practice/topics/money.h"
#include "practice/topics/progress.h"
#include "practice/topics/task_draws.h"
#include "practice/topics/weekly_tasks.h"

namespace qn::practice {
namespace {

// The order gives the numbers that requests carry, so new actions belong at the end. Request has
// no branch in onAction: it just gets the answer that follows each action.
enum Action { Reroll, Select, ClaimReward, ChangeDifficulty, Request, ClaimDaily };
constexpr std::uint8_t kRewardClaimed = 11;  // a ClientEvent
constexpr std::size_t kOffered = 3;
constexpr int kMostTokens = 10, kLastGrade = 5;
constexpr std::uint32_t kForEachGrade = 25;  // points
constexpr std::pair<ResourceType, int> kSavings[] = {
    {ResourceType::BountyPoints, 2500}, {ResourceType::TaskHunting, 6000}, {ResourceType::Soulseals, 120}};

/// Of a task that is neither silver nor gold, by difficulty.
struct Reward {
  std::uint32_t experience;
  std::uint16_t points;
};
// Indexed by difficulty - 1. The number of rows is also the highest difficulty that
// changeDifficulty accepts, so a new row opens a new difficulty.
constexpr Reward kRewards[] = {{150, 10}, {800, 20}, {4000, 35}, {15'000, 60}};

struct Hunter {
  static constexpr const char* kKeptAs = "bounties";
  std::vector<event::BountyTask> tasks;
  // From 1 to the number of rows in kRewards; draw uses it as an index without a further check.
  std::uint8_t difficulty = 1;
  int tokens = 2;
  // By the clock of WeeklyTasks, which both send and claimToken compare it with.
  std::int64_t nextTokenAt = 0;
  std::array<int, 4> grades = {};
};
DESCRIBE(Hunter, tasks, difficulty, tokens, nextTokenAt, grades)

event::BountyTalisman talismanOf(std::size_t stat, int grade) {
  const int step = stat == 3 ? 100 : 50;
  // The value grows by one step for each grade and starts from five steps. For stat 0 at grade 1
  // that is 50 * 6 = 300 now, 350 next, and 25 * 2 = 50 points for the upgrade.
  const auto valueAt = [step](int at) { return static_cast<std::uint16_t>(step * (5 + at)); };
  // The last grade has no next value and no price: stat 0 ends at 50 * 10 = 500, stat 3 at 1000.
  if (grade >= kLastGrade) return {valueAt(grade)};
  // A talisman without a grade shows 0, not the 250 that the formula would give.
  return {grade == 0 ? std::uint16_t{0} : valueAt(grade), valueAt(grade + 1), kForEachGrade * (grade + 1)};
}

class Bounties : public Topic {
  void start() override {
    for (const auto& [kind, amount] : kSavings) topic<Money>().keep(kind);
    hear(&Bounties::onAction);
    hear(&Bounties::onUpgrade);
    game().killed.add([this](Creature& dead, Creature* by) {
      if (dead.monster && by && by->player()) countKill(*by->player(), *dead.monster);
    });
  }

  void login(Player& player) override {
    if (!hasTaskBoard(player)) return;
    // An empty list means that nothing has been drawn for him yet. Bounties that he already has
    // stay as they are at later logins, and the savings are not handed out again.
    if (player.state<Hunter>().tasks.empty()) {
      draw(player);
      if (player.name() == kSeasonedHunter)
        for (const auto& [kind, amount] : kSavings) topic<Money>().setBalance(player, kind, amount);
    }
    send(player);
  }

  void send(Player& player) const {
    const Hunter& hunter = player.state<Hunter>();
    event::BountyServerData data{{static_cast<std::uint16_t>(hunter.tokens),
                                  topic<WeeklyTasks>().now() >= hunter.nextTokenAt, hunter.difficulty},
                                 hunter.tasks};
    for (std::size_t stat = 0; stat < hunter.grades.size(); ++stat)
      data.talismans.push_back(talismanOf(stat, hunter.grades[stat]));
    player.send(data);
  }

  /// One of each rarity. When he prefers any races, one of them is among the three.
  void draw(Player& player) const {
    Hunter& hunter = player.state<Hunter>();
    const BountyWishes& wishes = player.state<BountyWishes>();
    auto dice = taskDice(player);
    // The preferred races come from all task races, not just from those near the town for his
    // difficulty, so a wish can bring a race that this difficulty would not offer.
    auto races = racesNearTown(game(), topic<Bestiary>(), hunter.difficulty), preferred = taskRaces(topic<Bestiary>());
    std::ranges::shuffle(races, dice);
    std::erase_if(preferred, [&](std::uint16_t race) { return !wishes.prefers(race); });
    if (!preferred.empty()) {
      const std::uint16_t wish = preferred[dice() % preferred.size()];
      // The wish is taken out before it goes to the front, or it could be offered twice. At the
      // front it survives the cut to three.
      std::erase(races, wish);
      races.insert(races.begin(), wish);
    }
    // Unwanted races go before the cut, so that they do not use up one of the three offers. If
    // fewer than three races are left, there are fewer bounties.
    std::erase_if(races, [&](std::uint16_t race) { return wishes.shuns(race); });
    races.resize(std::min(races.size(), kOffered));
    // The second shuffle gives the wish a chance at each rarity; without it the wish would always
    // be the commonest bounty.
    std::ranges::shuffle(races, dice);

    hunter.tasks.clear();
    const Reward& reward = kRewards[hunter.difficulty - 1];
    // Experience and points double with each rarity. At difficulty 3 the rarest bounty asks for 6
    // + 2 kills or one more, and gives 4000 << 2 = 16000 experience, 35 << 2 = 140 points and 2
    // tokens. The index equals the place in the list, which select relies on.
    for (std::uint8_t rarity = 0; rarity < races.size(); ++rarity)
      hunter.tasks.push_back({.taskIndex = rarity,
                              .raceId = races[rarity],
                              .totalKills = static_cast<std::uint16_t>(2 * hunter.difficulty + rarity + dice() % 2),
                              .rarity = rarity,
                              .rewardXp = reward.experience << rarity,
                              .rewardPoints = static_cast<std::uint16_t>(reward.points << rarity),
                              .rewardReroll = static_cast<std::uint8_t>(rarity == 2 ? 2 : 1)});
  }

  // Null when none is chosen. The pointer leads into the player's list and must not be used after
  // draw, which clears that list.
  static event::BountyTask* activeTask(Player& player) {
    auto& tasks = player.state<Hunter>().tasks;
    const auto active = std::ranges::find(tasks, 1, &event::BountyTask::isActive);
    return active == tasks.end() ? nullptr : &*active;
  }

  void countKill(Player& player, const MapMonster& monster) const {
    event::BountyTask* task = activeTask(player);
    // Kills beyond the total are not counted, so the equality below is true for exactly one kill
    // of a bounty.
    if (!task || task->currentKills >= task->totalKills || !isOfRace(topic<Bestiary>(), monster, task->raceId)) return;
    const bool isDone = ++task->currentKills == task->totalKills;
    // The kill has counted by now; a client without a task board is just not told.
    if (hasTaskBoard(player))
      player.send(event::BountyKillUpdate{task->raceId, task->currentKills, task->totalKills, isDone});
  }

  // Requests: each is answered with all of it, also a refused one

  void onAction(Player& player, const request::SendBountyTaskAction& asked) {
    player.attempt([&] {
      if (asked.action == Reroll) reroll(player);
      if (asked.action == Select) select(player, asked.argument);
      if (asked.action == ClaimReward) claimReward(player);
      if (asked.action == ChangeDifficulty) changeDifficulty(player, asked.argument);
      if (asked.action == ClaimDaily) claimToken(player);
    });
    send(player);
  }

  void reroll(Player& player) const {
    Hunter& hunter = player.state<Hunter>();
    // A draw throws the old bounties away, and with them a reward that is earned but not yet
    // claimed. Unfinished ones may be lost, with their kills.
    if (std::ranges::any_of(hunter.tasks, [](const event::BountyTask& task) {
          return task.currentKills >= task.totalKills && task.isCompleted == 0;
        }))
      throw Refusal("Claim the reward of your finished bounty first.");
    if (hunter.tokens == 0) throw Refusal("You have no reroll token.");
    // The token is taken only after both checks, so a refused reroll costs nothing.
    --hunter.tokens;
    draw(player);
  }

  static void select(Player& player, std::size_t index) {
    auto& tasks = player.state<Hunter>().tasks;
    if (index >= tasks.size() || tasks[index].isCompleted == 1) throw Refusal("This task cannot be chosen.");
    // Sets one flag and clears the others, which keeps at most one bounty active. The kills of a
    // bounty that he turns away from stay, and he can come back to it.
    for (event::BountyTask& task : tasks) task.isActive = task.taskIndex == index;
  }

  /// New bounties come when all three are claimed.
  void claimReward(Player& player) const {
    Hunter& hunter = player.state<Hunter>();
    event::BountyTask* task = activeTask(player);
    // Only the active bounty can be claimed. As it stops being active here, a second claim finds
    // nothing until he selects another.
    if (!task || task->currentKills < task->totalKills) throw Refusal("There is no reward to claim.");
    task->isActive = 0;
    task->isCompleted = 1;
    // Tokens above the limit are lost: 9 and a reward of 2 make 10.
    hunter.tokens = std::min(hunter.tokens + task->rewardReroll, kMostTokens);
    topic<Money>().add(player, ResourceType::BountyPoints, task->rewardPoints);
    topic<Progress>().addExperience(player, task->rewardXp);
    player.tell(MessageMode::Game,
                fmt::format("The bounty brings you {} experience and {} points.", task->rewardXp, task->rewardPoints));
    player.send(event::ClientEvent{.category = kRewardClaimed});
    // This has to stay the last step: draw clears the list that task points into, and the lines
    // above still read the rewards from it.
    if (std::ranges::all_of(hunter.tasks, &event::BountyTask::isCompleted)) draw(player);
  }

  static void changeDifficulty(Player& player, std::size_t difficulty) {
    if (difficulty < 1 || difficulty > std::size(kRewards)) throw Refusal("There is no such difficulty.");
    // The bounties on offer keep the kills and rewards that they were drawn with; draw reads the
    // new number the next time.
    player.state<Hunter>().difficulty = static_cast<std::uint8_t>(difficulty);
    player.tell(MessageMode::Game, "This difficulty holds for your next bounties.");
  }

  void claimToken(Player& player) const {
    Hunter& hunter = player.state<Hunter>();
    const std::int64_t now = topic<WeeklyTasks>().now();
    if (now < hunter.nextTokenAt) throw Refusal("You have had today's token.");
    // The day runs from the moment of the claim, so days on which he did not ask are not made up
    // for.
    hunter.nextTokenAt = now + WeeklyTasks::kDay;
    hunter.tokens = std::min(hunter.tokens + 1, kMostTokens);
  }

  void onUpgrade(Player& player, const request::UpgradeBountyTalisman& asked) {
    player.attempt([&] {
      auto& grades = player.state<Hunter>().grades;
      // The stat comes from the request and has to be checked before it is used as an index.
      if (asked.stat >= grades.size() || grades[asked.stat] >= kLastGrade) throw Refusal("It cannot get any better.");
      // The price comes from the same function that fills the window, so he pays what he was
      // shown. The grade rises after the payment, so that a Refusal there leaves it unchanged.
      topic<Money>().spend(player, ResourceType::BountyPoints, talismanOf(asked.stat, grades[asked.stat]).upgradeCost,
                           "You do not have enough bounty points.");
      ++grades[asked.stat];
    });
    send(player);
  }
};

}  // namespace

TOPIC(bounties, Bounties)

}  // namespace qn::practice
