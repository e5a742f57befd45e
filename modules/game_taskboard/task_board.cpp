#include "modules/game_taskboard/task_board.h"

#include "engine/base/ownership.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_taskboard/helpers.h"
#include "modules/game_taskboard/preferred_lists.h"
#include "modules/game_taskboard/soulseal_fights.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_taskboard {

TaskBoardController::TaskBoardController()
    : preferredLists_(make<PreferredLists>(*this)), soulsealFights_(make<SoulsealFights>(*this)) {
  for (BoardPart* part : parts()) endWith(this, *part);
}

TaskBoardController::~TaskBoardController() = default;

std::vector<BoardPart*> TaskBoardController::parts() const { return {preferredLists_.get(), soulsealFights_.get()}; }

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
  ui().show();
  ui().raise();
  ui().focus();
  if (button_) button_->setOn(true);
  selectTab(activeTab_);
}

void TaskBoardController::hide() {
  for (BoardPart* part : parts()) part->onBoardHide();
  destroyUi();
  if (button_) button_->setOn(false);
}

void TaskBoardController::toggle() { isOpen() ? hide() : show(); }

void TaskBoardController::selectTab(int tab) { activeTab_ = tab; }

void TaskBoardController::askOne(const std::string& title, const std::string& text, std::function<void()> yes,
                                 Widget* window, const std::string& no) {
  if (question_) question_->destroy();
  MessageBox& box = ask(title, text, {{tr("Yes"), std::move(yes)}, {no}});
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
  return name == type().name() ? Value(Ref<Object>(const_cast<TaskBoardController*>(this))) : Value();
}

Class& TaskBoardController::type() {
  using Self = TaskBoardController;
  static Class c = Class::of<Self>("TaskBoardController", Controller::type())
                       .answeredBy(PreferredLists::type(),
                                   [](Object& self) -> Object& { return *static_cast<Self&>(self).preferredLists_; })
                       .answeredBy(SoulsealFights::type(),
                                   [](Object& self) -> Object& { return *static_cast<Self&>(self).soulsealFights_; })
                       .property("activeTab", &Self::activeTab)
                       .property("bountyPoints", [](Self& self) { return self.bountyPoints_; })
                       .property("taskShopPoints", [](Self& self) { return self.taskShopPoints_; })
                       .property("soulpitPoints", [](Self& self) { return self.soulpitPoints_; })
                       .operation("show", &Self::show)
                       .operation("hide", &Self::hide)
                       .operation("toggle", &Self::toggle)
                       .operation("selectTab", &Self::selectTab);
  return c;
}

MODULE(game_taskboard, TaskBoardController, 1123)

}  // namespace qn::game_taskboard
