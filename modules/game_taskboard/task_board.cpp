#include "modules/game_taskboard/task_board.h"

#include "engine/base/ownership.h"
#include "engine/html/binding_watch.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_store/store.h"
#include "modules/game_taskboard/bounty_tab.h"
#include "modules/game_taskboard/constants.h"
#include "modules/game_taskboard/helpers.h"
#include "modules/game_taskboard/kill_tracker.h"
#include "modules/game_taskboard/preferred_lists.h"
#include "modules/game_taskboard/shop_tab.h"
#include "modules/game_taskboard/soulseal_fights.h"
#include "modules/game_taskboard/weekly_tab.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_taskboard {

TaskBoardController::TaskBoardController()
    : tracker_(make<KillTracker>(*this)),
      bounty_(make<BountyTab>(*this)),
      weekly_(make<WeeklyTab>(*this)),
      shop_(make<ShopTab>(*this)),
      preferredLists_(make<PreferredLists>(*this)),
      soulsealFights_(make<SoulsealFights>(*this)) {
  for (BoardPart* part : parts()) endWith(this, *part);
}

TaskBoardController::~TaskBoardController() = default;

std::vector<BoardPart*> TaskBoardController::parts() const {
  return {tracker_.get(), bounty_.get(), weekly_.get(), shop_.get(), preferredLists_.get(), soulsealFights_.get()};
}

// The game

void TaskBoardController::onGameStart() {
  connect(phase(), session().balanceChanged,
          [this](std::uint64_t balance, std::uint64_t, ResourceType kind) { onResourceBalance(balance, kind); });
  if (auto* toolbar = loaded<Toolbar>(); toolbar && !button_)
    button_ = &toolbar->addToggleButton(
        this, {"taskHuntButton", tr("Task Hunt"), "/images/options/button_taskboard", [this] { toggle(); }, 1006});
  for (BoardPart* part : parts()) part->onGameStart();
  syncResourceBalances();
}

void TaskBoardController::onGameEnd() {
  hide();
  for (BoardPart* part : parts()) part->onGameEnd();
  resetSessionState();
}

void TaskBoardController::resetSessionState() {
  activeTab_ = kBounty;
  bountyPoints_ = taskShopPoints_ = soulpitPoints_ = 0;
  for (BoardPart* part : parts()) part->reset();
}

// The window

void TaskBoardController::show() {
  if (!session().isOnline()) return;
  syncResourceBalances();
  if (!hasUi()) loadHtml("template/html/main_taskboard.html");
  showOnTop(ui());
  if (button_) button_->setOn(true);
  selectTab(weekly_->isDifficultyPending() ? kWeekly : activeTab_);
  bounty_->syncDifficultySelect();
}

void TaskBoardController::hide() {
  for (BoardPart* part : parts()) part->onBoardHide();
  destroyUi();
  if (button_) button_->setOn(false);
}

void TaskBoardController::toggle() { isOpen() ? hide() : show(); }

void TaskBoardController::selectTab(int tab) {
  if (tab < kBounty || tab > kShop || (weekly_->isDifficultyPending() && tab != kWeekly)) return;
  activeTab_ = tab;
  for (int each = kBounty; const char* control : {"#tabDaily", "#tabWeekly", "#tabShop"}) {
    if (Widget* found = findWidget(control)) found->setChecked(each == tab);
    ++each;
  }
  if (tab == kBounty) bounty_->onSelected();
  if (tab == kWeekly) weekly_->onSelected();
  if (tab == kShop) shop_->onSelected();
  BindingWatch::the().update();
}

void TaskBoardController::askOne(const std::string& title, const std::string& text, std::function<void()> yes,
                                 Widget* window, const std::string& no, const std::string& yesText) {
  if (question_) question_->destroy();
  MessageBox& box = ask(title, text, {{yesText, std::move(yes)}, {no}});
  question_ = &box;
  endWith(window ? window : hasUi() ? &ui() : nullptr, box);
}

// Balances

void TaskBoardController::syncResourceBalances() {
  if (!session().localPlayer()) return;
  for (const ResourceType kind : {ResourceType::TaskHunting, ResourceType::Soulseals, ResourceType::BountyPoints})
    onResourceBalance(balanceOf(kind), kind);
}

void TaskBoardController::onResourceBalance(std::uint64_t balance, ResourceType kind) {
  Value* shown = kind == ResourceType::TaskHunting    ? &taskShopPoints_
                 : kind == ResourceType::Soulseals    ? &soulpitPoints_
                 : kind == ResourceType::BountyPoints ? &bountyPoints_
                                                      : nullptr;
  if (!shown) return;
  *shown = groupThousands(balance);
  for (BoardPart* part : parts()) part->onBalance(kind, balance);
}

// For templates and scripts

Value TaskBoardController::part(Name name) const {
  static const Name kTracker("Tracker");
  if (name == type().name()) return Ref<Object>(const_cast<TaskBoardController*>(this));
  return name == kTracker ? tracker_->forScripts() : constantNamed(name);
}

Class& TaskBoardController::type() {
  using Self = TaskBoardController;
  static Class c =
      Class::of<Self>("TaskBoardController", Controller::type())
          .answeredBy(KillTracker::type(), &partOf<&Self::tracker_>)
          .answeredBy(BountyTab::type(), &partOf<&Self::bounty_>)
          .answeredBy(WeeklyTab::type(), &partOf<&Self::weekly_>)
          .answeredBy(ShopTab::type(), &partOf<&Self::shop_>)
          .answeredBy(PreferredLists::type(), &partOf<&Self::preferredLists_>)
          .answeredBy(SoulsealFights::type(), &partOf<&Self::soulsealFights_>)
          .property("TaskBoardButton", [](Self& self) { return self.button_; })
          .property("activeTab", &Self::activeTab)
          .property("bountyPoints", [](Self& self) { return self.bountyPoints_; })
          .property("taskShopPoints", [](Self& self) { return self.taskShopPoints_; })
          .property("soulpitPoints", [](Self& self) { return self.soulpitPoints_; })
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("toggle", &Self::toggle)
          .operation("selectTab", &Self::selectTab)
          .operation("openTaskStore",
                     [](Self&) {
                       if (auto* store = loaded<Store>()) store->showUsefulThings(UsefulOffer::TaskHuntingThirdSlot);
                     })
          .operation("syncResourceBalances", &Self::syncResourceBalances)
          .operation("onResourceBalance",
                     [](Self& self, const Value& balance, const Value&, std::optional<ResourceType> kind) {
                       if (kind) self.onResourceBalance(std::max<std::int64_t>(wholeOf(balance).value_or(0), 0), *kind);
                     })
          .operation("resetSessionState", &Self::resetSessionState);
  return c;
}

MODULE(game_taskboard, TaskBoardController, 1123)

}  // namespace qn::game_taskboard
