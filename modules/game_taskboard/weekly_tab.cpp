/*
 * Keeps the state of the weekly tab and offers it to scripts as properties. onServerData()
 * rebuilds that state from a full update, and onKillUpdate() changes one card between such
 * updates; both also pass the news to the kill tracker's weekly slots. The summary is derived from
 * the header and is refreshed when the header changes. What the player does goes back through
 * send(): choosing a difficulty, delivering an item or asking for fresh data. Delivery cards also
 * get a menu on a right click, which leads to the cyclopedia and the market.
 */
#include "modules/game_taskboard/weekly_tab.h"

#include "engine/html/element.h"
#include "engine/protocol/messages/tasks.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_market/market.h"
#include "modules/game_taskboard/kill_tracker.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_taskboard {
namespace {

// The wait between opening the market and leading it to an item, see showInMarket().
constexpr int kToMarketMs = 100;

// The argument travels in one byte, so difficulty ids and delivery slots have to lie between 0 and
// 255.
void send(WeeklyAction action, std::int64_t argument = 0) {
  session().send(request::SendWeeklyTaskAction{static_cast<std::uint8_t>(action), fromValue<std::uint8_t>(argument)});
}

// The range is checked on the wide number, before the cast could cut it. Ids outside 1 to 65535
// have no type.
ThingType* itemType(std::int64_t itemId) {
  return itemId > 0 && itemId <= UINT16_MAX ? ThingTypes::the().thingType(static_cast<int>(itemId)) : nullptr;
}

// The fallback serves both an item without a type and a type without a name.
std::string itemName(std::int64_t itemId) {
  const ThingType* type = itemType(itemId);
  return type && !type->name().empty() ? type->name() : tr("Unknown Item");
}

// State 1 means finished. Progress is shown just until then, and onKillUpdate() has to keep the
// two flags opposite when it changes a card.
KillCard killCardOf(const Record& task) {
  const int raceId = static_cast<int>(wholeIn(task, "raceId"));
  const RaceLook look = lookOfWeeklyRace(raceId);
  const bool finished = wholeIn(task, "state") == 1;
  return {.raceId = raceId,
          .name = look.name,
          .fullName = look.name,
          .outfit = look.outfit,
          .current = wholeIn(task, "current"),
          .total = wholeIn(task, "total"),
          .finished = finished,
          .showProgress = !finished,
          .anyCreature = raceId == 0};
}

// A delivery is first unfinished, then finished (state 1), then delivered (claimed 1). It can be
// handed over only in the middle stage, but its progress stays shown until the last. The position
// in the list, counted from 0, stands in for a missing slotIndex.
DeliveryCard deliveryCardOf(const Record& task, std::int64_t position) {
  const bool delivered = wholeIn(task, "claimed") == 1, finished = wholeIn(task, "state") == 1;
  const std::string name = itemName(wholeIn(task, "itemId"));
  return {.itemId = wholeIn(task, "itemId"),
          .itemName = name,
          .caption = capitalizeWords(name),
          .current = wholeIn(task, "current"),
          .total = wholeIn(task, "total"),
          .delivered = delivered,
          .finished = finished,
          .slotIndex = wholeIn(task, "slotIndex", position),
          .canDeliver = finished && !delivered,
          .showProgress = !delivered};
}

DifficultyChoice choiceOf(const Difficulty& difficulty, std::int64_t level) {
  // A level equal to the minimum is enough: with a minimum of 50, level 50 can select and level 49
  // gets the tooltip instead.
  DifficultyChoice choice{difficulty.id, tr(difficulty.name), difficulty.minLevel, level >= difficulty.minLevel};
  if (!choice.canSelect) choice.tooltip = tr("The minimum level to start this difficulty is %d", difficulty.minLevel);
  return choice;
}

}  // namespace

// What the server says

void WeeklyTab::onGameStart() {
  // The data is turned into values because onServerData() is also an operation for scripts and
  // takes the same form from both.
  board().follow<event::WeeklyServerData>([this](const event::WeeklyServerData& data) {
    onServerData(toValue(data.state), toValue(data.monsters), toValue(data.items));
  });
  connect(board().phase(), Session::heard<event::WeeklyKillUpdate>(), [this](const event::WeeklyKillUpdate& update) {
    onKillUpdate(update.raceId, update.currentKills, update.totalKills, update.completed);
  });
  // The full data is asked for here, as a kill update tells of a single race and couldn't make up
  // for others.
  if (hasMissedKills<event::WeeklyServerData>()) send(WeeklyAction::RefreshData);
}

bool WeeklyTab::isDifficultyPending() const {
  // Before the first server data the list is empty, which gives false as well.
  return state_.isPending && std::ranges::any_of(state_.difficulties.entries(), &DifficultyChoice::canSelect);
}

void WeeklyTab::onServerData(const Value& header, const Value& monsters, const Value& items) {
  const Value told = header.plain();
  // Any other kind of value is dropped here, before the tracker or the state has been touched.
  if (!told.isRecord() && !(told.isList() && told.list().empty())) return;  // a script's {} is both
  board().tracker().weekly().loadFromServerData(monsters);

  // A fresh State drops the cards, choices and summary of the last data, so the lists below are
  // filled from empty.
  state_ = {.header = WeekHeader::of(told.record())};
  // A choice is due while no difficulty is set, and again once the week's progress is finished.
  state_.isPending = state_.header->difficulty == 0 || state_.header->weeklyProgressFinished;
  for (const Record& task : recordsOf(monsters)) state_.kills.change().push_back(killCardOf(task));
  auto& deliveries = state_.deliveries.change();
  // The size before the push is the new card's position, so the first one gets 0.
  for (const Record& task : recordsOf(items)) deliveries.push_back(deliveryCardOf(task, std::ssize(deliveries)));
  const LocalPlayer* player = session().localPlayer();
  // The level in the header comes first and the local player's is the fallback. With neither it is
  // 0, which allows only difficulties without a minimum level.
  const std::int64_t level = wholeIn(told.record(), "currentPlayerLevel", player ? player->values().level : 0);
  for (const Difficulty& difficulty : kDifficulties)
    state_.difficulties.change().push_back(choiceOf(difficulty, level));
  // Both calls read what was set above, the header and isPending, so they have to come last.
  refreshSummary();
  updateChoice();
}

void WeeklyTab::onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed) {
  board().tracker().weekly().onKillUpdate(raceId, kills, goal, completed);
  auto& cards = state_.kills.change();
  bool hasTurned = false;
  if (const auto card = std::ranges::find(cards, raceId, &KillCard::raceId); card != cards.end()) {
    card->current = kills;
    card->total = goal;
    // The exchange returns the old flag, so hasTurned is set only if the completion has changed.
    // Further updates for a task that is already finished don't ask for the data again.
    hasTurned = std::exchange(card->finished, completed == 1) != (completed == 1);
    card->showProgress = !card->finished;
  }
  // Counted from the cards instead of added up, so a repeated update doesn't count a task twice.
  const auto finished = static_cast<int>(std::ranges::count(cards, true, &KillCard::finished));
  // The summary is rebuilt only when the count differs, and not before a header is known.
  if (state_.header && std::exchange(state_.header->completedKillTasks, finished) != finished) refreshSummary();
  if (hasTurned) send(WeeklyAction::RefreshData);  // for the new points
}

// Scripts can call this before any data has come. The summary is then that of a default header,
// with no completed tasks and 7 days left.
void WeeklyTab::refreshSummary() { state_.summary = WeekSummary::of(state_.header.value_or(WeekHeader())); }

// The difficulty

void WeeklyTab::onSelected() {
  // The answer comes later through onServerData(), so the choice is first set from what is already
  // known.
  send(WeeklyAction::RefreshData);
  updateChoice();
}

void WeeklyTab::updateChoice() {
  // While the board is closed, showsChoice keeps its last value.
  if (board().isOpen()) state_.showsChoice = state_.isPending && board().activeTab() == TaskBoardController::kWeekly;
}

void WeeklyTab::selectDifficulty(const Value& id) {
  // Whatever isn't a whole number becomes 0 and is ignored, as 0 stands for no difficulty.
  const std::int64_t chosen = wholeOf(id).value_or(0);
  if (chosen <= 0) return;
  // The choice closes without waiting for the server. The next full data decides anew whether one
  // is due.
  state_.isPending = state_.showsChoice = false;
  send(WeeklyAction::SelectDifficulty, chosen);
}

// Deliveries

void WeeklyTab::deliverItem(const Value& itemId, const Value& slotIndex) {
  // The item id serves only the question; the server is told the slot. The slot is captured by
  // value, so the answer doesn't depend on the card still showing the same delivery.
  board().askOne(
      tr("Deliver Item"), tr("Do you want to deliver %s?", itemName(wholeOf(itemId).value_or(0))),
      [slot = wholeOf(slotIndex).value_or(0)] { send(WeeklyAction::DeliverItem, slot); }, nullptr, tr("No"));
}

// Has to run after the cards are rendered, since it works on the widgets that exist at that
// moment.
void WeeklyTab::addMenusToDeliveries() {
  const Widget* box = board().findWidget("#deliveryTasksBox");
  if (!box) return;
  for (const Ref<Widget>& card : box->children()) {
    const PageElement* element = PageElement::of(*card);
    // The mark keeps a card that outlives a rendering from being connected twice, which would open
    // two menus at one click.
    if (!element || !element->row || card->field("hasMenu").isTrue()) continue;
    card->setField("hasMenu", true);
    // A card shows another delivery in another week, so its row is read at the click.
    connect(this, card->mouseReleased, [this, row = element->row](Point at, MouseButton button) {
      const Record delivery = row->values.at(0).record();
      const auto itemId = fromValue<std::uint16_t>(wholeIn(delivery, "itemId"));
      // Other buttons, and rows without an item, are left unhandled.
      if (button != MouseButton::Right || itemId == 0) return false;
      showDeliveryMenu(itemId, delivery.get("itemName").text(), at);
      return true;
    });
  }
}

void WeeklyTab::showDeliveryMenu(std::uint16_t itemId, const std::string& itemName, Point at) {
  const Ref<PopupMenu> menu = board().openModal<PopupMenu>("PopupMenu");
  if (!menu) return;
  menu->setGameMenu(true);
  // An item with a known type is opened by its id, any other by its name. The cyclopedia is looked
  // up at the click, as it may not be loaded then.
  menu->addOption(tr("Cyclopedia"), [item = itemType(itemId) ? Value(itemId) : Value(itemName)] {
    if (auto* cyclopedia = loaded<Cyclopedia>()) cyclopedia->openItem(item);
  });
  menu->addOption(tr("Show in Market"), [this, itemId] { showInMarket(itemId); });
  menu->display(at);
}

// Does nothing unless both the market and the item's type are there, so the market isn't opened
// without an item to show.
void WeeklyTab::showInMarket(std::uint16_t itemId) {
  auto* market = loaded<Market>();
  const Ref<ThingType> type = itemType(itemId);
  if (!market || !type) return;
  market->openWith();
  // The type is captured as a Ref to keep it for the delayed call. The market is looked up again,
  // because it may have been unloaded in the meantime.
  const auto redirect = [type] {
    if (auto* open = loaded<Market>()) open->onShowRedirect(*type);
  };
  board().scheduleNamed("showDeliveryItemMarket", redirect, kToMarketMs);
}

Class& WeeklyTab::type() {
  using Self = WeeklyTab;
  // The getters read state_ at each call, so scripts see the current week, and an empty record as
  // weeklyHdr before there is one. onWeeklyTabSelected leads to updateChoice() and not to
  // onSelected(), so a script that calls it sends no request.
  static Class c =
      Class::of<Self>("WeeklyTab", Object::type())
          .property("weeklyHdr", [](Self& self) { return self.state_.header ? toValue(self.state_.header) : Record(); })
          .property("weeklyMonsters", [](Self& self) { return self.state_.kills.asValue(); })
          .property("weeklyItems", [](Self& self) { return self.state_.deliveries.asValue(); })
          .property("weeklyDifficulties", [](Self& self) { return self.state_.difficulties.asValue(); })
          .property("weeklyDifficultyPending", &Self::isDifficultyPending)
          .property("diffModalVisible", [](Self& self) { return self.state_.showsChoice; })
          .property("weeklyRewardTokens", [](Self& self) { return self.state_.summary.points; })
          .property("weeklyRewardSeals", [](Self& self) { return self.state_.summary.seals; })
          .property("weeklyRemainingDays", [](Self& self) { return self.state_.summary.remainingDays; })
          .property("weeklyShowExtraSlotUnlock", [](Self& self) { return self.state_.summary.offersExtraSlot; })
          .property("weeklyProgressPct", [](Self& self) { return self.state_.summary.progressPercent; })
          .property("weeklyXpText", [](Self& self) { return self.state_.summary.experience; })
          .property("weeklyProgressTooltip", [](Self& self) { return self.state_.summary.progressTooltip; })
          .property("weeklyRewardTokensTooltip", [](Self& self) { return self.state_.summary.pointsTooltip; })
          .property("weeklyRewardSealsTooltip", [](Self& self) { return self.state_.summary.sealsTooltip; })
          .property("weeklyDifficultySummaryVisible", [](Self& self) { return self.state_.summary.hasCompletedAny; })
          .property("weeklyDifficultyKillSummary", [](Self& self) { return self.state_.summary.kills; })
          .property("weeklyDifficultyDeliverySummary", [](Self& self) { return self.state_.summary.deliveries; })
          .property("weeklyDifficultyPointsEarned", [](Self& self) { return self.state_.summary.points.asText(); })
          .property("weeklyDifficultySealsEarned", [](Self& self) { return self.state_.summary.seals.asText(); })
          .operation("onWeeklyServerData", &Self::onServerData)
          .operation("onWeeklyKillUpdate", &Self::onKillUpdate)
          .operation("refreshWeeklySummary", &Self::refreshSummary)
          .operation("calcProgressWidth", [](Self&, int completed) { return progressPercent(completed); })
          .operation("onWeeklyTabSelected", &Self::updateChoice)
          .operation("selectDifficulty", &Self::selectDifficulty)
          .operation("deliverItem", &Self::deliverItem)
          .operation("onDeliveryItemsRendered", &Self::addMenusToDeliveries)
          .operation("showDeliveryItemMenu", &Self::showDeliveryMenu);
  return c;
}

}  // namespace qn::game_taskboard
