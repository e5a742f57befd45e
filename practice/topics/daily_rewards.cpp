// One reward a day, in a cycle of seven; a day of this world is an hour. At the temple's shrine a claim is free,
// elsewhere it takes an Instant Reward Access.

#include "engine/base/clock.h"
#include "engine/protocol/messages/rewards.h"
#include "practice/topics/deliveries.h"
#include "practice/topics/money.h"
#include "practice/topics/store_offers.h"

namespace qn::practice {
namespace {

constexpr std::int64_t kDay = 3600;  // seconds
constexpr std::uint16_t kShrine = 25802;
constexpr ResourceType kAccesses = ResourceType::DailyRewardStreak;
constexpr std::size_t kLongestHistory = 50;

enum Kind : std::uint8_t { Items = 1, Wildcards, Boost };
enum State : std::uint8_t { Collected, NotCollected };

/// So many items to choose, wildcards, or minutes of a boost.
struct Day {
  Kind kind;
  std::uint8_t free, premium;
};
constexpr Day kCycle[7] = {{Items, 5, 10},    {Boost, 10, 30}, {Wildcards, 1, 2}, {Items, 10, 20},
                           {Wildcards, 1, 2}, {Items, 1, 2},   {Boost, 20, 60}};
constexpr std::uint16_t kChoice[] = {266, 268, 236, 237, 3189, 28552, 28555, 28558};

const std::vector<event::StreakBonus> kBonuses = {{"Hit Point Regeneration", 2},   {"Mana Regeneration", 3},
                                                  {"Stamina Regeneration", 4},     {"Double Hit Point Regeneration", 5},
                                                  {"Double Mana Regeneration", 6}, {"Soul Point Regeneration", 7}};

// The level and the position move apart: a streak that ends sets the level to 0, but the cycle
// goes on from where it was.
struct Streak {
  static constexpr const char* kKeptAs = "dailyRewards";
  std::uint8_t position = 0;  // in the cycle, of the next reward
  std::uint16_t level = 0;
  std::uint8_t jokers = 1;
  std::int64_t lastDay = 0;  // that was claimed, or made up for
  std::vector<event::RewardHistoryEntry> history;
};
DESCRIBE(Streak, position, level, jokers, lastDay, history)

struct AtShrine {
  std::optional<Position> shrine;  // at which he has opened the wall
};

// Using the shrine or asking for the wall leads to sendWall(), and a claim to grant() and then to
// sendWall(). These and the history read the streak through streakOf(), which first settles the
// days missed, so code that needs the streak must not take the state directly.
class DailyRewards : public Topic {
  void start() override {
    topic<Money>().keep(kAccesses);
    hear(&DailyRewards::onOpen);
    hear(&DailyRewards::onHistory);
    hear(&DailyRewards::onClaim);
    game().usingItem.add([this](Player& player, const Place& place) {
      if (place.item->id() != kShrine) return false;
      // Remembers the square of the shrine, not the fact of being there: isAtShrine() compares it
      // with his position later, so walking away ends the free claim.
      player.state<AtShrine>().shrine = place.square;
      sendWall(player);
      return true;
    });
    topic<StoreOffers>().add(
        {.category = "Useful Things",
         .name = "Instant Reward Access",
         .picture = StoreProduct::icon("access"),
         .packs = {{5, 1}, {100, 30}},
         .description = "Claims a daily reward wherever you are.\n{character}",
         .deliver =
             [this](const StoreProduct::Order& order) { topic<Money>().add(order.player, kAccesses, order.count); },
         .useful = UsefulOffer::InstantReward});
    // Moves today() forward by whole days and leaves the clock alone, so the time until tomorrow
    // stays right.
    offer("passRewardDays", [this](int days) { skippedDays_ += days; });
  }

  std::int64_t today() const { return unixTime() / kDay + skippedDays_; }

  static bool isAtShrine(Player& player) {
    const auto& shrine = player.state<AtShrine>().shrine;
    const Position& at = player.position();
    return shrine && shrine->z == at.z && std::abs(shrine->x - at.x) <= 1 && std::abs(shrine->y - at.y) <= 1;
  }

  // Puts the newest entry in front and drops the oldest beyond the limit. It records the level as
  // it is now, so callers change the level first.
  static void note(Streak& streak, std::string text) {
    streak.history.insert(streak.history.begin(),
                          {static_cast<std::uint32_t>(unixTime()), 0, std::move(text), streak.level});
    streak.history.resize(std::min(streak.history.size(), kLongestHistory));
  }

  /// Each day that he has missed takes a joker, or else his streak.
  Streak& streakOf(Player& player) const {
    Streak& streak = player.state<Streak>();
    // Yesterday is the last day that can have been missed, since today can still be claimed. If
    // lastDay is 10 and today is 13, days 11 and 12 are missed, which makes 2. A claim made
    // yesterday gives 0, and one made today gives -1.
    const std::int64_t missed = today() - 1 - streak.lastDay;
    if (missed <= 0) return streak;
    // Marks the missed days as settled, so a second call on the same day charges nothing, and
    // today's reward stays open.
    streak.lastDay = today() - 1;
    // Without a streak there is nothing to save, so no joker is used. A new character, whose
    // lastDay is 0, also ends here.
    if (streak.level == 0) return streak;
    // The jokers must cover the whole gap or none is spent: with 1 joker and 2 days missed, the
    // streak ends and the joker remains.
    if (missed <= streak.jokers) {
      streak.jokers -= static_cast<std::uint8_t>(missed);
      note(streak, "A joker has kept the streak.");
    } else {
      streak.level = 0;
      note(streak, "The streak has ended.");
    }
    return streak;
  }

  // The amount goes to a different place for each kind: the minutes of a boost, the number of
  // wildcards, or how many items he may select.
  event::Reward rewardOf(Kind kind, std::uint8_t amount) const {
    if (kind == Boost) return {.bundleItems = {{Boost, amount, 1, "XP Boost"}}};
    if (kind == Wildcards) return {.bundleItems = {{Wildcards, 0, amount, "Prey Wildcard"}}};
    event::Reward reward{.itemsToSelect = amount};
    // Items that the loaded types don't know are left out of the choice.
    for (const std::uint16_t id : kChoice)
      if (const ThingType* type = game().land().types().thingType(id))
        reward.selectableItems.push_back({id, type->name(), game().newItem(id)->weight()});
    return reward;
  }

  void sendWall(Player& player) const {
    event::DailyReward rewards{kBonuses};
    for (std::size_t day = 0; day < std::size(kCycle); ++day) {
      rewards.freeRewards[day] = rewardOf(kCycle[day].kind, kCycle[day].free);
      rewards.premiumRewards[day] = rewardOf(kCycle[day].kind, kCycle[day].premium);
    }
    const Streak& streak = streakOf(player);
    const bool isTaken = streak.lastDay >= today();
    // Shares its day length with today(): 100 seconds into a day, it gives 3500.
    const auto untilTomorrow = static_cast<std::uint32_t>(kDay - unixTime() % kDay);
    player.send(rewards);
    player.send(event::DailyRewardState{isTaken ? Collected : NotCollected});
    topic<Money>().send(player, kAccesses);
    player.send(event::OpenRewardWall{isAtShrine(player), isTaken ? untilTomorrow : 0, streak.position, isTaken, "",
                                      streak.jokers, untilTomorrow, streak.level, isTaken ? 1 : 2});
  }

  void onOpen(Player& player, const request::RequestRewardWall&) { sendWall(player); }
  void onHistory(Player& player, const request::RequestRewardHistory&) {
    player.send(event::RewardHistory{streakOf(player).history});
  }

  // A Refusal is answered here as a ServerError, and the wall is sent anew only after a claim that
  // succeeded.
  void onClaim(Player& player, const request::ClaimDailyReward& claim) {
    try {
      grant(player, claim);
    } catch (const Refusal& refusal) {
      return player.send(event::ServerError{0, refusal.what()});
    }
    sendWall(player);
  }

  // The order matters: the tests come first, then the reward, then the price, and the streak last.
  // giveChoice() can still throw a Refusal, and at that point neither an access nor the day's
  // claim has been used up.
  void grant(Player& player, const request::ClaimDailyReward& claim) {
    Streak& streak = streakOf(player);
    const bool usesAccess = claim.token != 0;
    if (streak.lastDay >= today()) throw Refusal("You have already claimed today's reward.");
    if (!usesAccess && !isAtShrine(player)) throw Refusal("You are not at a reward shrine.");
    if (usesAccess && topic<Money>().balance(player, kAccesses) == 0)
      throw Refusal("You have no Instant Reward Access. At a reward shrine the claim is free.");

    // The remainder keeps the index within the table whatever position was stored.
    const Day& day = kCycle[streak.position % std::size(kCycle)];
    const int amount = game().premiumSecondsOf(player) > 0 ? day.premium : day.free;
    if (day.kind == Items) giveChoice(player, claim, amount);
    if (day.kind == Wildcards) topic<Money>().add(player, ResourceType::PreyWildcards, amount);
    // The table holds minutes and addBoost() takes seconds, so 30 becomes 1800.
    if (day.kind == Boost) topic<Deliveries>().addBoost(player, amount * 60);
    if (usesAccess) topic<Money>().spend(player, kAccesses, 1);

    streak.lastDay = today();
    ++streak.level;
    // Comes after the level has risen, so that the entry shows the new one, and before the
    // position moves on. At position 6 it writes no. 7, and the position then returns to 0.
    note(streak, fmt::format("Claimed reward no. {}.", streak.position + 1));
    streak.position = (streak.position + 1) % std::size(kCycle);
  }

  // Checks the whole choice before anything is delivered. Entries with the same id are added
  // together, so 3 and 2 of one item count as 5 towards the quota. sendToInbox() may still refuse
  // for lack of room.
  void giveChoice(Player& player, const request::ClaimDailyReward& claim, int quota) {
    std::map<std::uint16_t, int> counts;
    std::int64_t pieces = 0, weight = 0;
    for (const auto& [id, count] : claim.choice) {
      if (std::ranges::count(kChoice, id) == 0) throw Refusal("That item is not among today's.");
      counts[id] += count;
      pieces += count;
      // Multiplied in 64 bits, so that a large count from the client doesn't overflow before the
      // quota is tested.
      weight += std::int64_t{count} * game().newItem(id)->weight();
    }
    if (pieces == 0 || pieces > quota) throw Refusal(fmt::format("Choose from 1 to {} items.", quota));
    if (weight > player.freeCapacity()) throw Refusal("You cannot carry that much.");
    topic<Deliveries>().sendToInbox(player, counts);
  }

  int skippedDays_ = 0;
};

}  // namespace

TOPIC(daily_rewards, DailyRewards)

}  // namespace qn::practice
