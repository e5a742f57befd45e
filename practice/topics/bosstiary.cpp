// The list of bosses, the points that their levels give, and the two slots.

#include "practice/topics/bestiary.h"
#include "practice/topics/money.h"
#include "rules/bosses.h"

namespace qn::practice {
namespace {

constexpr std::uint32_t kRemovalPrice = 5000, kPointsForEachBonus = 50;
constexpr std::uint16_t kFirstBonus = 25, kMastersBonus = 25, kBoostedBonus = 250;  // percent

struct ChosenBosses {
  static constexpr const char* kKeptAs = "bossSlots";
  // Race 0 stands for an empty slot.
  std::uint16_t first = 0, second = 0;  // races
  std::uint32_t grantedPoints = 0;      // besides those of his levels
};
DESCRIBE(ChosenBosses, first, second, grantedPoints)

class Bosstiary : public Topic {
  void start() override {
    hear(&Bosstiary::onInfo);
    hear(&Bosstiary::onSlots);
    hear(&Bosstiary::onAction);
    offer("grantBossPoints", [this](const std::string& name, std::uint32_t points) {
      game().player(name).state<ChosenBosses>().grantedPoints += points;
    });
  }

  const Bestiary& bestiary() const { return topic<Bestiary>(); }

  // The level is the number of kill goals reached, and 0 for a creature that is no boss. The
  // callers rely on that 0: it keeps pointsOf and the list of unlocked bosses from reading a boss
  // category that is not there.
  int levelOf(const Player& player, const Bestiary::Kind& kind) const {
    return kind.lore().boss ? goalsReached(bestiary().kills(player, kind), kind.goals()) : 0;
  }

  // The sum is made anew from the kills at each call and is not stored. A boss at level 2 adds
  // points[0] and points[1], since each level gives its own points on top of those before it.
  std::uint32_t pointsOf(Player& player) const {
    std::uint32_t points = player.state<ChosenBosses>().grantedPoints;
    for (const Bestiary::Kind& kind : bestiary().kinds())
      for (int level = 0; level < levelOf(player, kind); ++level)
        points += bossCategory(*kind.lore().boss)->points[level];
    return points;
  }

  // One level is enough, but a boss that sits in either slot cannot be chosen for the other as
  // well.
  bool canBeSlotted(Player& player, const Bestiary::Kind& kind) const {
    const ChosenBosses& slots = player.state<ChosenBosses>();
    return levelOf(player, kind) > 0 && kind.id != slots.first && kind.id != slots.second;
  }

  void onInfo(Player& player, const request::RequestBosstiaryInfo&) {
    event::BosstiaryInfo info;
    for (const Bestiary::Kind& kind : bestiary().kinds())
      if (kind.lore().boss)
        info.bosses.push_back(
            {kind.id, bestiary().kills(player, kind), *kind.lore().boss, bestiary().isTracked(player, kind)});
    player.send(info);
  }

  event::BossSlot slotOf(Player& player, std::uint16_t raceId, std::uint16_t bonus) const {
    const Bestiary::Kind* boss = bestiary().kind(raceId);
    if (!boss || !boss->lore().boss) return {true, bossCategory(0)->points[0]};  // the fewest that a first level gives
    // The bonus is a copy, so the addition holds for this slot alone. With a current bonus of 27,
    // a boss whose goals are all reached shows 52.
    if (levelOf(player, *boss) == std::ssize(boss->goals())) bonus += kMastersBonus;
    return {true, raceId,
            event::BossDetails{*boss->lore().boss, bestiary().kills(player, *boss), bonus, 1, kRemovalPrice}};
  }

  void onSlots(Player& player, const request::RequestBossSlots&) {
    // Each full 50 points add one percent. With 120 points there are 2 steps: the next bonus comes
    // at 150 points, the current one is 25 + 2 = 27 percent, and the next is 28.
    const std::uint32_t points = pointsOf(player), steps = points / kPointsForEachBonus;
    event::BossSlots info{points, (steps + 1) * kPointsForEachBonus, static_cast<std::uint16_t>(kFirstBonus + steps),
                          static_cast<std::uint16_t>(kFirstBonus + steps + 1)};
    const ChosenBosses& slots = player.state<ChosenBosses>();
    info.slots[0] = slotOf(player, slots.first, info.currentBonus);
    // While the second slot is locked, it carries the points that open it in place of a boss.
    info.slots[1] = points >= kPointsForSecondBossSlot ? slotOf(player, slots.second, info.currentBonus)
                                                       : event::BossSlot{false, kPointsForSecondBossSlot};
    if (const Bestiary::Kind* boosted = bestiary().boostedBoss()) {
      info.boostedRaceId = boosted->id;
      info.boostedDetails = {*boosted->lore().boss, bestiary().kills(player, *boosted), kBoostedBonus,
                             Bestiary::kBoostedKills};
    }
    for (const Bestiary::Kind& kind : bestiary().kinds())
      if (canBeSlotted(player, kind)) info.unlockedBosses.push_back({kind.id, *kind.lore().boss});
    info.hasUnlockedBosses = !info.unlockedBosses.empty();
    player.send(info);
  }

  void change(Player& player, const request::SendBossSlotAction& action) {
    // The first slot is always open. The second is checked against the points here too, as the
    // request may name it while it is still locked.
    if (action.slot != 1 && (action.slot != 2 || pointsOf(player) < kPointsForSecondBossSlot))
      throw Refusal("This slot is locked.");
    std::uint16_t& slot = action.slot == 1 ? player.state<ChosenBosses>().first : player.state<ChosenBosses>().second;
    const Bestiary::Kind* boss = bestiary().kind(action.raceId);
    // Race 0 empties a filled slot for the price of a removal. Any other race needs an empty slot,
    // so a boss cannot be exchanged for another in one request: he has to be removed and paid for
    // first.
    if (action.raceId == 0 && slot != 0)
      topic<Money>().pay(player, kRemovalPrice);
    else if (slot != 0 || !boss || !canBeSlotted(player, *boss))
      throw Refusal("You cannot put this boss there.");
    // The slot is a reference into the player's state and is written last, so a Refusal on the way
    // leaves the old boss in place.
    slot = action.raceId;
  }

  void onAction(Player& player, const request::SendBossSlotAction& action) {
    player.attempt([&] { change(player, action); });
    // The slots are sent after a refused change too, so that the window shows what really holds.
    onSlots(player, {});
  }
};

}  // namespace

TOPIC(bosstiary, Bosstiary)

}  // namespace qn::practice
