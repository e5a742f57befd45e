/*
 * Ties the wall, the item choice and one message box to the server's messages. A click on a reward
 * leads through onClickPickReward, and for items through showChoice and onClickBtnOk, to claim,
 * which sets claimPending and sends the request. That flag is cleared by onOpen, by onServerError,
 * by the timer that onClose starts, or with the end of the game. What belongs to one game sits in
 * game_ and is replaced as a whole. Wall requests and their answers are matched in order through
 * pendingWallRequests.
 */
#include "modules/game_rewardwall/reward_wall.h"

#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/store.h"
#include "engine/script/script_host.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_rewardwall/wall_box.h"
#include "modules/game_statsbars/stats_bars.h"
#include "modules/game_store/store.h"
#include "modules/gamelib/conditions.h"

namespace qn {

using namespace game_rewardwall;

namespace {

constexpr int RESTING_AREA_ZONE = 1;
// How long after the close message of a claim an answer may still come before the claim counts as
// ended.
constexpr int kClaimResetMilliseconds = 2000;
constexpr const char* kClaimReset = "claimReset";

constexpr int kNoAccess = 4;
// The id is what managerMessageBoxWindow is called with. The texts are only marked by N_ and are
// translated when the box is made.
struct Warning {
  int id;
  const char *title, *text;
};
constexpr Warning BOX_CONFIGS[] = {
    {1, N_("Warning"), N_("Sorry, you have already taken your daily reward or you are unable to collect it")},
    {kNoAccess, N_("Warning: No Sufficient Instant Reward Access"),
     N_("Remember! you can always collect your daily reward for free by visiting a reward shrine!\nyou do not have an "
        "Instant Reward Access.\nVisit the store to buy more!")},
};

}  // namespace

MODULE(game_rewardwall, RewardWall, 1330)

Class& RewardWall::type() {
  using Self = RewardWall;
  // Scripts reach the wall by these names. The onHover...Change names take a widget and a flag,
  // the onhover... names an event record that holds both; the two ways meet in onHover.
  static Class c = Class::of<Self>("RewardWall", Controller::type())
                       .property("rewardWallController", [](Self& self) { return &self; })
                       .operation("toggle", &Self::toggle)
                       .operation("onClickToggle", &Self::toggle)
                       .operation("show", &Self::show)
                       .operation("hide", &Self::hide)
                       .operation("requestRewardWall", &Self::requestRewardWall)
                       .operation("onClickshowHistory", &Self::onClickshowHistory)
                       .operation("onClickPickReward", &Self::onClickPickReward)
                       .operation("onClickDisplayWindowsPickRewardWindow",
                                  [](Self& self, const Record& event) {
                                    self.onClickPickReward(fromValue<Ref<Widget>>(event.get("target")));
                                  })
                       .operation("onHoverBonusChange", &Self::onHover)
                       .operation("onHoverStatusPlayerChange", &Self::onHover)
                       .operation("onHoverRewardTypeChange", &Self::onHover)
                       .operation("onHoverStatusRewardChange", &Self::onHover)
                       .operation("onhoverBonus", &Self::onHoverEvent)
                       .operation("onhoverStatusPlayer", &Self::onHoverEvent)
                       .operation("onhoverRewardType", &Self::onHoverEvent)
                       .operation("onhoverStatusReward", &Self::onHoverEvent)
                       .operation("displayGeneralBox3",
                                  [](Self& self, const Value& title, const Value& message, const Value& buttons,
                                     const Value& enter, const Value& escape) {
                                    // Goes through the script global, so the arguments can stay
                                    // script values. keepBox takes this box as well, which keeps
                                    // one box at a time for both ways.
                                    const auto display =
                                        fromValue<Ref<Callable>>(ScriptHost::the().global("displayGeneralBox"));
                                    return self.keepBox(fromValue<Ref<MessageBox>>(
                                        needed(display.get()).call(List{title, message, buttons, enter, escape})));
                                  })
                       .operation("onClickBtnOk", &Self::onClickBtnOk)
                       .operation("destroyPickReward", &Self::destroyPickReward)
                       .operation("managerMessageBoxWindow", &Self::managerMessageBoxWindow)
                       .operation("refreshAllPickRewardRows",
                                  [](Self& self) {
                                    if (self.game_.choice) self.game_.choice->refresh();
                                  })
                       .operation("onPickRewardQtyClick",
                                  [](Self& self, const Ref<Widget>& widget, const std::string& action) {
                                    if (const auto choice = self.game_.choice) choice->change(*widget, action);
                                  })
                       .operation("onClickSendStoreRewardWall",
                                  [](Self&) {
                                    if (auto* store = loaded<Store>()) store->showPremiumBoost();
                                  })
                       .operation("onClickSendStoreJoker", [](Self&) {
                         if (auto* store = loaded<Store>()) store->showUsefulThings(UsefulOffer::InstantReward);
                       });
  return c;
}

void RewardWall::onInit() { LayoutLoader::the().importStyle("styles/style"); }

void RewardWall::onGameStart() {
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(
        this, {"rewardWall", tr("Open Reward Wall"), "/images/options/button_reward_wall", [this] { toggle(); }, 21});

  follow<event::RestingArea>([this](const event::RestingArea& area) { onRestingArea(area); });
  connect(phase(), Session::heard<event::OpenRewardWall>(), [this](const event::OpenRewardWall& s) { onOpen(s); });
  connect(phase(), Session::heard<event::CloseRewardWall>(), [this] { onClose(); });
  connect(phase(), Session::heard<event::ServerError>(), [this](const event::ServerError& e) { onServerError(e); });
  // Without a window the message is not lost: view() takes the latest one from the session when it
  // makes the window.
  connect(phase(), Session::heard<event::DailyReward>(), [this](const event::DailyReward& rewards) {
    if (hasUi()) view().showRewards(rewards);
  });
  connect(phase(), Session::heard<event::DailyRewardState>(), [this] {
    if (hasUi()) view().showCollectionState();
  });
  connect(phase(), Session::heard<event::RewardHistory>(), [this](const event::RewardHistory& history) {
    if (hasUi()) view().showHistory(history);
  });
  // A purchase may change what the wall shows, so the wall is asked for again, quietly. During a
  // claim onOpen would drop such an answer anyway.
  connect(phase(), Session::heard<event::ParseStoreGetPurchaseStatus>(), [this] {
    if (isShown() && !game_.claimPending) requestRewardWall(true);
  });
}

// Also runs at termination, so the steps must cope with empty state. Box and choice are destroyed
// explicitly, because their windows are held only weakly and would outlast the reset of game_.
void RewardWall::onGameEnd() {
  closeBox();
  destroyPickReward(false);
  if (button_) button_->setOn(false);
  // Must come before the reset, which clears the zone that this condition reads; otherwise the
  // icon would stay.
  if (game_.zone == RESTING_AREA_ZONE) onRestingArea({});
  game_ = {};
}

// The wall

WallView& RewardWall::view() {
  // The window is made on the first call in a game and then reused. Making one without a game
  // throws, so code that may run offline asks hasUi() first.
  if (hasUi() && game_.view) return *game_.view;
  if (!session().isOnline()) throw std::runtime_error("there is no game");
  game_.view = make<WallView>(loadUi("/game_rewardwall/game_rewardwall"));
  game_.view->onDayOver = [this] { requestRewardWall(false); };
  if (const auto* rewards = session().latest<event::DailyReward>()) game_.view->showRewards(*rewards);
  game_.view->showCollectionState();
  return *game_.view;
}

void RewardWall::toggle() { isShown() ? hide(true) : show(); }

// The window opens at once with what is known, and the answer fills it in later. A wall that is
// already shown is only raised.
void RewardWall::show() {
  if (!session().isOnline()) return;
  if (!isShown()) requestRewardWall(false);
  bringToFront();
}

void RewardWall::bringToFront() {
  view().showPremium();
  game_.hearsErrors = true;
  showOnTop(ui());
  // Raised after the wall, so that an open question stays on top of it.
  if (Widget* box = game_.generalBox.get()) {
    showOnTop(*box);
  }
  if (button_) button_->setOn(true);
}

void RewardWall::hide(bool forGood) {
  // onOpen drops a quiet answer while the wall is hidden, so the waiting flags are turned quiet.
  // Removing them instead would match later answers with the wrong requests.
  if (forGood) {
    game_.hearsErrors = false;
    std::ranges::fill(game_.pendingWallRequests, true);  // their answers must not open it again
  }
  if (button_) button_->setOn(false);
  // Tested before view(), which would otherwise build a window only to hide it, or throw without a
  // game.
  if (!hasUi()) return;
  view().stopCountdowns();
  view().setHistoryShown(false);
  ui().hide();
}

// One flag is queued for each request that was sent, and onOpen takes one off for each message. A
// failed send must queue nothing, or the two would get out of step.
void RewardWall::requestRewardWall(bool quiet) {
  if (session().send(request::RequestRewardWall())) game_.pendingWallRequests.push_back(quiet);
}

void RewardWall::reopen() {
  // The box goes first, or bringToFront would raise it again.
  closeBox();
  requestRewardWall(false);
  bringToFront();
}

void RewardWall::onHover(const Ref<Widget>& widget, bool isHovered) { view().explain(needed(widget.get()), isHovered); }

void RewardWall::onHoverEvent(const Record& event) {
  onHover(fromValue<Ref<Widget>>(event.get("target")), event.get("value").isTrue());
}

void RewardWall::onClickshowHistory() {
  view().setHistoryShown(!view().isHistoryShown());
  session().send(request::RequestRewardHistory());
}

// Messages

void RewardWall::onOpen(const event::OpenRewardWall& state) {
  std::deque<bool>& requests = game_.pendingWallRequests;
  // A message for which no request is waiting comes from the server unasked and counts as not
  // quiet, so it opens the wall.
  const bool isQuiet = !requests.empty() && requests.front();
  if (!requests.empty()) requests.pop_front();
  // The flag has been taken off already, so the queue stays in step although this answer is
  // dropped. A quiet answer may neither end a claim nor bring back a hidden wall.
  if (isQuiet && (game_.claimPending || !isShown())) return;

  // This message settles the claim, so the timer of onClose must not fire later and destroy a
  // choice begun since.
  cancelNamed(kClaimReset);
  if (game_.claimPending) endClaim();
  // A choice that was begun at the shrine is free, and must not turn into one that costs an access.
  if (std::exchange(game_.isAtShrine, state.bonusShrines == 1) && !game_.isAtShrine) destroyPickReward(false);
  view().showState(state);
  isQuiet ? view().showPremium() : bringToFront();
}

void RewardWall::onClose() {
  // While a claim is pending the wall is hidden only for now, so that a refusal is still heard. An
  // error 1500 ms after the close cancels the timer below and leads back to the choice; if nothing
  // comes, the claim ends at 2000 ms.
  hide(!game_.claimPending);
  if (!game_.claimPending) return;
  const auto reset = [this] {
    endClaim();
    if (!isShown()) game_.hearsErrors = false;
  };
  scheduleNamed(kClaimReset, reset, kClaimResetMilliseconds);
}

void RewardWall::onServerError(const event::ServerError& failure) {
  if (!game_.hearsErrors) return;
  cancelNamed(kClaimReset);
  // Cleared here and not through endClaim, which would destroy the choice that the player is to
  // return to.
  game_.claimPending = false;
  // Makes the window if there is none, since its text becomes the title of the box below.
  view();
  // Decided when the box is answered, not when it opens, because the choice may be gone by then.
  const auto goOn = [this] {
    const bool isChoosing = game_.choice && game_.choice->window();
    isChoosing ? showChoice() : reopen();
  };
  displayGeneralBox3(ui().text(), failure.text, {{tr("ok"), goOn}}, goOn, goOn);
}

void RewardWall::onRestingArea(const event::RestingArea& area) {
  auto* bars = loaded<StatsBars>();
  // The new zone is stored even when there are no bars. A message that repeats the zone ends here.
  if (std::exchange(game_.zone, area.zone) == area.zone || !bars) return;
  const auto show = [&](Widget& icon) { icon.setTooltip(area.text); };
  if (area.zone == RESTING_AREA_ZONE)
    bars->processIcon(kRewardsIcon, show, true);
  else
    bars->processIcon("condition_Rewards", [](Widget& icon) { icon.destroy(); });
}

// Claims

void RewardWall::onClickPickReward(const Ref<Widget>& button) {
  const DayReward* reward = view().collectable(needed(button.get()));
  if (!reward || reward->kind == BundleType::None || game_.claimPending) return;
  const auto accesses = needed(session().localPlayer()).resourceBalance(ResourceType::DailyRewardStreak);
  // At a shrine a claim costs nothing, so the balance counts only elsewhere.
  if (!game_.isAtShrine && accesses == 0u) return managerMessageBoxWindow(kNoAccess);
  // Other kinds leave nothing to choose and are claimed with an empty list: at once at a shrine,
  // elsewhere after a question about the cost.
  if (reward->kind != BundleType::Items) {
    if (game_.isAtShrine) return claim({});
    const auto cancel = [this] { closeBox(); };
    const auto accept = [this] { claim({}); };
    displayGeneralBox3(tr("Confirm Daily Reward"),
                       tr("Claiming this reward will use 1 Instant Reward Access. Continue?"),
                       {{tr("Cancel"), cancel}, {tr("OK"), accept}}, accept, cancel);
    return;
  }
  // A choice whose window still lives is used again with its counts. A new one gets the amount for
  // the player's kind of account as its quota.
  if (!game_.choice || !game_.choice->window()) {
    const bool isPremium = needed(session().localPlayer()).values().premium;
    game_.choice = make<RewardChoice>(*openLayoutModal("/game_rewardwall/styles/pickreward"), reward->items,
                                      isPremium ? reward->premium : reward->free);
    needed(game_.choice->window()).find("costNote").setVisible(!game_.isAtShrine);
  }
  showChoice();
}

// Needs a choice with a living window, which both callers ensure. The refresh picks up a free
// capacity that has changed since the window was last drawn.
void RewardWall::showChoice() {
  closeBox();
  hide(false);
  game_.choice->refresh();
  Widget& window = needed(game_.choice->window());
  showOnTop(window);
}

void RewardWall::onClickBtnOk() {
  if (!game_.choice || game_.choice->total() == 0) return;
  // Looks at the choice again because the box can outlive it: onOpen destroys the choice when the
  // shrine is left, but not the box.
  const auto take = [this] {
    if (game_.choice) claim(game_.choice->chosen());
  };
  // A full quota leaves nothing to ask: 5 of 5 is claimed at once, 3 of 5 only after the box.
  if (game_.choice->total() == game_.choice->quota()) return take();
  const auto cancel = [this] { closeBox(); };
  displayGeneralBox3(tr("Confirm Daily Reward"),
                     tr("You have selected %d of %d reward items, and cannot take the others later. Continue?",
                        game_.choice->total(), game_.choice->quota()),
                     {{tr("Cancel"), cancel}, {tr("OK"), take}}, take, cancel);
}

void RewardWall::claim(Ordered<std::uint16_t, std::uint8_t> choice) {
  // The first call sets the flag and further ones return until it is cleared, so a double click
  // sends one request.
  if (std::exchange(game_.claimPending, true)) return;
  hide(false);
  // The first field is true away from the shrine, where the claim spends an access.
  session().send(request::ClaimDailyReward{!game_.isAtShrine, std::move(choice)});
  closeBox();
  if (game_.choice) needed(game_.choice->window()).hide();  // it comes back if the server refuses
}

void RewardWall::endClaim() {
  game_.claimPending = false;
  destroyPickReward(false);
}

void RewardWall::destroyPickReward(bool reopens) {
  // The member is emptied before the object is destroyed, so that code running meanwhile finds no
  // choice.
  if (const Ref<RewardChoice> choice = std::exchange(game_.choice, nullptr)) choice->destroy();
  if (reopens) reopen();
}

// Boxes

void RewardWall::displayGeneralBox3(const std::string& title, const std::string& message,
                                    const std::vector<BoxButton>& buttons, const BoxAction& enter,
                                    const BoxAction& escape) {
  keepBox(displayGeneralBox(title, message, buttons, enter, escape));
}

MessageBox* RewardWall::keepBox(const Ref<MessageBox>& box) {
  // Must run before the new box is stored, or it would destroy that one.
  closeBox();
  makeAdjustable(needed(box.get()));
  game_.generalBox = box;
  return box.get();
}

void RewardWall::closeBox() {
  if (game_.generalBox) game_.generalBox->destroy();
}

void RewardWall::managerMessageBoxWindow(int id) {
  // An id without an entry shows nothing. Otherwise wall and choice go away first, and both
  // buttons, Enter and Escape lead back to the wall through goOn.
  const auto warning = std::ranges::find(BOX_CONFIGS, id, &Warning::id);
  if (warning == std::end(BOX_CONFIGS) || !session().isOnline()) return;
  const auto goOn = [this] { destroyPickReward(true); };
  hide(false);
  destroyPickReward(false);
  displayGeneralBox3(tr(warning->title), tr(warning->text), {{tr("cancel"), goOn}, {tr("ok"), goOn}}, goOn, goOn);
}

}  // namespace qn
