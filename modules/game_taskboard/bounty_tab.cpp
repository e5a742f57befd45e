/*
 * Turns the server's bounty data into the cards that the board shows, and the player's choices
 * into requests. Full data rebuilds the whole state, while a kill update changes only the counts
 * of one card; both also feed the tracker. onBalance() then decides which talismans can be paid
 * for, so it has to follow each rebuild. The player's actions never change the state themselves:
 * the new numbers arrive with the server's next data. type() makes the state and the operations
 * available by name.
 */
#include "modules/game_taskboard/bounty_tab.h"

#include "engine/protocol/messages/tasks.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/game_taskboard/constants.h"
#include "modules/game_taskboard/kill_tracker.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_taskboard {
namespace {

request::SendBountyTaskAction requestFor(BountyAction action, std::int64_t argument = 0) {
  // The enumerator's position is the number that is sent: Reroll is 0, Select is 1 and ClaimDaily
  // is 5. Reordering BountyAction would therefore change the protocol.
  return {static_cast<std::uint8_t>(action), fromValue<std::uint16_t>(argument)};
}

BountyCard cardOf(const Record& task) {
  BountyCard card{.taskIndex = wholeIn(task, "taskIndex"),
                  .raceId = wholeIn(task, "raceId"),
                  .rarity = wholeIn(task, "rarity"),
                  .xp = groupThousands(wholeIn(task, "rewardXp")),
                  .points = std::to_string(wholeIn(task, "rewardPoints")),
                  .reroll = std::to_string(wholeIn(task, "rewardReroll")),
                  .isActive = wholeIn(task, "isActive") == 1,
                  .isCompleted = wholeIn(task, "isCompleted") == 1};
  const RaceLook look = lookOfRace(static_cast<int>(card.raceId));
  card.name = look.name;
  card.outfit = look.outfit;
  card.backdrop = rarityBackdrop(card.rarity);
  // This needs isActive and isCompleted, which the initializer above has set, to work out
  // canClaim.
  card.setKills(wholeIn(task, "currentKills"), wholeIn(task, "totalKills"));
  return card;
}

/// 250 gives "2.5", 275 gives "2.75".
std::string percentText(std::int64_t hundredths) {
  // A last digit of 0 drops the second decimal but never the first, so 500 gives "5.0".
  return groupThousands(fmt::format("{:.{}f}", static_cast<double>(hundredths) / 100, hundredths % 10 == 0 ? 1 : 2));
}

TalismanCard talismanOf(const Record& talisman, int statType) {
  // statType is used as an index without a check; onServerData() passes only positions within
  // kTalismans.
  const TalismanKind& kind = kTalismans[statType];
  std::int64_t current = wholeIn(talisman, "currentValue"), next = wholeIn(talisman, "nextValue");
  const std::int64_t cost = wholeIn(talisman, "upgradeCost");
  // Only both zeros together mean that no upgrade is left.
  const bool isMaxed = next == 0 && cost == 0;
  // Before the first upgrade the table supplies the current value. For Life Leech that is 250; a
  // next value of 250 is not above it and becomes 250 + 50 = 300, so the card offers 2.5% and then
  // 3.0%. A next value of 350 would stay.
  if (current == 0 && next > 0) {
    current = kind.firstValue;
    if (next <= current) next = current + kind.firstStep;
  }
  return {.icon = picturePath(kind.icon),
          .title = tr(kind.title),
          .current = tr("Current: %s%%", percentText(current)),
          .buttonText = isMaxed ? tr("MAX") : tr("Upgrade to %s%%", percentText(next)),
          .cost = isMaxed ? "-" : std::to_string(cost),
          .statType = statType,
          .isMaxed = isMaxed,
          .showSeparator = statType > 0,
          .price = cost};
}

}  // namespace

void BountyCard::setKills(std::int64_t kills, std::int64_t goal) {
  current = kills;
  total = goal;
  // canClaim is worked out only here, so new counts have to come through this method. An active,
  // uncompleted task with 10 of 10 kills can be claimed, and one with 9 cannot.
  canClaim = isActive && !isCompleted && kills >= goal;
}

// What the server says

void BountyTab::onGameStart() {
  board().follow<event::BountyServerData>([this](const event::BountyServerData& data) {
    onServerData(toValue(data.state), toValue(data.monsters), toValue(data.talismans));
  });
  connect(board().phase(), Session::heard<event::BountyKillUpdate>(), [this](const event::BountyKillUpdate& update) {
    onKillUpdate(update.raceId, update.currentKills, update.totalKills, update.completed);
  });
  if (hasMissedKills<event::BountyServerData>()) session().send(requestFor(BountyAction::Request));
}

void BountyTab::onServerData(const Value& header, const Value& monsters, const Value& talismans) {
  const Record told = header.plain().record();
  // Assigning the whole state empties both lists; without that, the push_back calls below would
  // add to the cards of earlier data.
  state_ = {.difficulty = wholeIn(told, "difficulty", 1),
            .tokens = wholeIn(told, "rerollPoints"),
            .isDailyOffered = wholeIn(told, "claimDaily") == 1};
  for (const Record& task : recordsOf(monsters)) state_.tasks.change().push_back(cardOf(task));
  // A script's table with gaps is a record of numbers.
  const Value given = talismans.plain();
  // A list is read by position from 0 and a record by number from 1, so the third talisman is
  // list()[2] or the entry "3". An entry that is not a record is skipped, and later cards still
  // keep their own statType.
  for (std::size_t i = 0; i < std::size(kTalismans); ++i) {
    const Value talisman =
        (i < given.list().size() ? given.list()[i] : given.record().get(std::to_string(i + 1))).plain();
    if (talisman.isRecord()) state_.talismans.change().push_back(talismanOf(talisman.record(), static_cast<int>(i)));
  }
  // The new talisman cards do not yet know whether they can be paid for, so this must come after
  // the loop.
  onBalance(ResourceType::BountyPoints, balanceOf(ResourceType::BountyPoints));
  syncDifficultySelect();
  updateTracker(monsters);
}

void BountyTab::onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed) {
  // The tracker hears of each update, even when no card has this race. completed goes to the
  // tracker alone: a card's isCompleted changes only with full data.
  board().tracker().bounty().onKillUpdate(raceId, kills, goal, completed);
  auto& tasks = state_.tasks.change();
  if (const auto task = std::ranges::find(tasks, raceId, &BountyCard::raceId); task != tasks.end())
    task->setKills(kills, goal);
}

void BountyTab::updateTracker(const Value& monsters) {
  BountySlot& slot = board().tracker().bounty();
  for (const Record& task : recordsOf(monsters)) {
    if (wholeIn(task, "isActive") != 1) continue;
    const std::int64_t kills = wholeIn(task, "currentKills"), goal = wholeIn(task, "totalKills");
    // The first active task wins and ends the method, so setInactive() is reached only when no
    // task is active.
    return slot.onKillUpdate(static_cast<int>(wholeIn(task, "raceId")), kills, goal, kills >= goal);
  }
  slot.setInactive();
}

void BountyTab::onBalance(ResourceType kind, std::uint64_t balance) {
  if (kind != ResourceType::BountyPoints) return;
  for (TalismanCard& card : state_.talismans.change()) {
    // A negative price counts as 0, because the cast would turn -1 into a number that practically
    // no balance covers. A maxed talisman has the price 0, so it gets no objection, yet it is not
    // upgradeable.
    const bool isCovered = balance >= static_cast<std::uint64_t>(std::max<std::int64_t>(card.price, 0));
    card.upgradeable = !card.isMaxed && isCovered;
    card.objection = isCovered ? "" : tr("This costs more than you have.");
  }
}

// What the player does

void BountyTab::onSelected() {
  session().send(requestFor(BountyAction::Request));
  syncDifficultySelect();
}

void BountyTab::syncDifficultySelect() {
  // If the widget is absent or is not a combo box, the cast gives null and nothing happens.
  if (auto* box = dynamic_cast<ComboBox*>(board().findWidget("#dailyDifficultySelect")))
    box->setCurrentOptionByData(std::to_string(state_.difficulty), true);
}

void BountyTab::changeDifficulty(const Value& event) {
  const Record told = event.plain().record();
  // "data" comes first, and "value" is read only if that holds no whole number. With neither, no
  // request is sent.
  auto id = wholeOf(told.get("data"));
  if (!id) id = wholeOf(told.get("value"));
  if (id) session().send(requestFor(BountyAction::ChangeDifficulty, *id));
}

void BountyTab::rerollMonsters() {
  // Without a token the question is not asked. The count is not lowered here, but comes anew from
  // the server.
  if (state_.tokens <= 0) return;
  board().askOne(tr("Reroll Tasks"), tr("Do you want to reroll your bounty tasks? This will consume 1 reroll token."),
                 [] { payments().send(requestFor(BountyAction::Reroll)); });
}

void BountyTab::claimReward() {
  board().askOne(tr("Claim Reward"), tr("Claim reward for completing the bounty task?"),
                 [] { session().send(requestFor(BountyAction::ClaimReward)); });
}

void BountyTab::claimDaily() {
  const auto claim = [] { session().send(requestFor(BountyAction::ClaimDaily)); };
  // With 9 tokens the claim is sent at once; from 10 on the player has to agree first.
  if (!hasMostTokens()) return claim();
  board().askOne(tr("Reroll Token Cap"),
                 tr("You already have 10 reroll tokens. Claiming another will discard the oldest. Continue?"), claim);
}

bool BountyTab::hasMostTokens() const { return state_.tokens >= kRerollTokenCap; }

Class& BountyTab::type() {
  using Self = BountyTab;
  // The class is built at the first call and shared afterwards. The strings are the names by which
  // members are looked up, so a method can be renamed more freely than its string. With 10 tokens
  // and a daily offer, claimDailyServerAvailable and claimDailyWarning are true, while
  // claimDailyAvailable is false.
  static Class c =
      Class::of<Self>("BountyTab", Object::type())
          .property("bountyTasks", [](Self& self) { return self.state_.tasks.asValue(); })
          .property("talismans", [](Self& self) { return self.state_.talismans.asValue(); })
          .property("bountyDifficulty", [](Self& self) { return self.state_.difficulty; })
          .property("rerollPoints", [](Self& self) { return self.state_.tokens; })
          .property("claimDailyServerAvailable", [](Self& self) { return self.state_.isDailyOffered; })
          .property("claimDailyAvailable",
                    [](Self& self) { return self.state_.isDailyOffered && !self.hasMostTokens(); })
          .property("claimDailyWarning", &Self::hasMostTokens)
          .operation("onBountyServerData", &Self::onServerData)
          .operation("onBountyKillUpdate", &Self::onKillUpdate)
          .operation("updateBountyTracker", &Self::updateTracker)
          .operation("onBountyTrackerKillUpdate",
                     [](Self& self, int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed) {
                       // This feeds the tracker alone, whereas onBountyKillUpdate also changes the
                       // card.
                       self.board().tracker().bounty().onKillUpdate(raceId, kills, goal, completed);
                     })
          .operation("syncBountyDifficultySelect", &Self::syncDifficultySelect)
          .operation("changeDifficulty", &Self::changeDifficulty)
          .operation("rerollMonsters", &Self::rerollMonsters)
          .operation("claimReward", &Self::claimReward)
          .operation("claimDaily", &Self::claimDaily)
          .operation("selectTask",
                     [](Self&, const Value& taskIndex) {
                       session().send(requestFor(BountyAction::Select, wholeOf(taskIndex).value_or(0)));
                     })
          .operation("upgradeTalisman",
                     [](Self&, std::uint8_t statType) { payments().send(request::UpgradeBountyTalisman{statType}); });
  return c;
}

}  // namespace qn::game_taskboard
