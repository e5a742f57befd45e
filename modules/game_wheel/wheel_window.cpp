/*
 * Holds the wheel's state and leads it between the server and the three menus. A request goes out
 * through requests_, the answer arrives in onDestinyWheel as a whole wheel, is merged with what
 * the player has planned meanwhile, and redraw() passes it on to the menus. Plans leave through
 * sendPlan, which notes them in sent_; comparing the state with sent_ tells whether a plan still
 * has to be sent. The window is held weakly, so methods that touch its widgets first check ui_.
 * Dialogs replace the window on the screen: stepAside hides it and comeBack returns it.
 */
#include "modules/game_wheel/wheel_window.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {
/// The ids of the menus, of their tabs, and the names of their layouts.
constexpr std::string_view kPlanner = "wheelMenu", kAtelier = "gemMenu", kWorkshop = "fragmentMenu";
}  // namespace

// The widgets

Ref<Widget> WheelWindow::loadPart(std::string_view layout, Widget& parent) const {
  const CodeOwnerScope own(module_.get());
  return loadLayout(layout, &parent);
}

void WheelWindow::build() {
  // Once the window is destroyed the weak ui_ is empty again, and the next call builds a new one.
  if (ui_) return;
  const CodeOwnerScope own(module_.get());
  // Comes before the layouts are loaded, since their styles make widgets of this class.
  addWidgetClass(SectorView::type());
  const Ref<Widget> window = loadPart("wheel", root());
  ui_ = window.get();
  connect(window.get(), window->destroyed, [this] { planner.forget(); });
  // The handlers may keep the id as a view, because it points to a string literal.
  for (std::string_view id : {kPlanner, kAtelier, kWorkshop})
    onClick(window->find("optionsTabBar").find(id), [this, id] { loadMenu(id); });
  onClick(window->find("reset"), [this] { planner.askToReset(); });
  onClick(window->find("apply"), [this] { planner.apply(false); });
  onClick(window->find("ok"), [this] { planner.apply(true); });
  onClick(window->find("close"), [this] { close(); });
  loadMenu(kPlanner);
}

void WheelWindow::loadMenu(std::string_view menuId) {
  if (!ui_) return;
  const CodeOwnerScope own(module_.get());
  Widget &menus = ui_->find("mainPanel"), &tabs = ui_->find("optionsTabBar");
  // Walks a copy, so that the loop holds even if a menu's children list changes under it. Showing
  // comes before the reset below, as the workshop draws nothing while its menu is hidden.
  for (const Ref<Widget>& menu : std::vector(menus.children())) menu->setVisible(menu->id() == menuId);
  if (menuId != kPlanner && menuId != kAtelier && menuId != kWorkshop) return;
  for (const Ref<Widget>& tab : std::vector(tabs.children())) tab->setChecked(tab->id() == menuId);

  // Each menu is loaded at its first visit. Afterwards this is null, so the build calls below run
  // once for a window while the resets run at every visit.
  const Ref<Widget> made = menus.childById(menuId) ? nullptr : loadPart("styles/" + std::string(menuId), menus);
  if (menuId == kPlanner) {
    if (made) planner.build(*made);
    if (made) presetPage.build(made->find("manage"));
    planner.showPage("informationButton");
    planner.redraw();
  } else if (menuId == kAtelier) {
    if (made) atelier.build(*made);
    atelier.reset();
  } else {
    if (made) workshop.build(*made);
    workshop.reset();
  }
}

void WheelWindow::showBalances() {
  if (!ui_) return;
  const Funds funds = Funds::ofPlayer();
  Widget& footer = ui_->find("footer");
  footer.find("moneyPanel").find("gold").setText(groupThousands(funds.gold));
  footer.find("lesserFragmentPanel").find("gold").setText(groupThousands(funds.lesserFragments));
  footer.find("greaterFragmentPanel").find("gold").setText(groupThousands(funds.greaterFragments));
  // What can be paid for decides which offers are lit, so these two are drawn again with the
  // balances.
  atelier.redraw();
  workshop.redraw();
}

bool WheelWindow::mayApply() const {
  // The second case lets a player apply a plan on an own wheel that may grow but not be
  // rearranged.
  return state.mayChange() || (state.isOwn && state.changeState == ChangeState::OnlyAdding);
}

bool WheelWindow::differsFromPreset() const {
  // Without a current preset an own plan counts as different; another player's wheel does not.
  return state.isOwn && (!presets.current() || !presets.current()->equals(state));
}

bool WheelWindow::isInForce() const {
  // With nothing noted in sent_ there is nothing to compare with, and the plan counts as in force.
  // The test is needed, since an empty optional equals no plan.
  return !state.isOwn || !sent_ || sent_ == std::pair(state.plan, state.vessels());
}

void WheelWindow::checkApplyButton() {
  if (!ui_) return;
  // A plan can match its preset and still be unknown to the server. Then differs is false but
  // canSave is true: "ok" can be pressed, and the last button reads "Cancel".
  const bool differs = differsFromPreset(), canSave = differs || !isInForce();
  // The preset buttons belong to the planner's layout, which build() loads together with the
  // window.
  Widget &footer = ui_->find("footer"), &manage = ui_->find("mainPanel").find("info").find("manage");
  footer.find("reset").setEnabled(state.mayChange());
  showTooltip(footer.find("reset"), state.mayChange() ? "" : whyUnchangeable());
  footer.find("apply").setEnabled(mayApply());
  footer.find("ok").setEnabled(mayApply() && canSave);
  for (const char* id : {"apply", "ok"}) showTooltip(footer.find(id), state.isOwn ? "" : whyNotOwn());
  footer.find("close").setText(canSave ? tr("Cancel") : tr("Close"));
  manage.find("applyPresetChanges").setEnabled(canSave);
  manage.find("renamePreset").setEnabled(!differs);
}

void WheelWindow::allowManaging(bool on) {
  if (!ui_) return;
  // Leaves the page of presets before its tab is disabled.
  if (!on) planner.showPage("informationButton");
  Widget& tab = ui_->find("mainPanel").find("info").find("managePresetsButton");
  tab.setEnabled(on);
  if (!tab.isChecked()) showTooltip(tab, on ? tr("Manage Presets") : whyUnchangeable());
}

// Opening and closing

bool WheelWindow::requestWheel(std::uint32_t playerId) {
  // Forgets earlier requests and what was sent, so that isStillPlanned gives false and the new
  // answer replaces the plan instead of being merged with it.
  requests_ = {};
  sent_.reset();
  return requests_.send(request::RequestWheel{playerId});
}

// Does not show the window itself: that happens in onDestinyWheel when the answer comes. If
// nothing could be sent, window and button stay as they are.
void WheelWindow::open(std::uint32_t playerId) {
  if (!requestWheel(playerId)) return;
  build();  // its pictures are unpacked while the answer is under way
  planner.select({});
  loadMenu(kPlanner);
  if (toolbarButton) toolbarButton->setOn(true);
}

void WheelWindow::close() {
  presetPage.settlePlan([this] { hide(); });
}

void WheelWindow::hide() {
  requests_.windowClosed();
  stepAside();
  if (toolbarButton) toolbarButton->setOn(false);
}

// Unlike hide(), leaves the pending requests and the toolbar button alone, because the window is
// expected back.
void WheelWindow::stepAside() {
  if (ui_) ui_->hide();
}

void WheelWindow::comeBack() {
  if (!ui_ || isOpen()) return;
  showOnTop(*ui_.get());
  if (toolbarButton) toolbarButton->setOn(true);
}

bool WheelWindow::bringUpBox() {
  Widget* waiting = box();
  if (!waiting) return false;
  showOnTop(*waiting);
  return true;
}

Widget* WheelWindow::box() const { return question_ ? question_.get() : presetPage.dialog(); }

void WheelWindow::endGame() {
  // The line may have broken.
  if ((isOpen() || box()) && state.isOwn && !isInForce()) begun_[session().characterName()] = state;
  // Has to follow the saving above: once the window is hidden isOpen() is false, and the state is
  // emptied further down.
  hide();
  presets.endGame();
  presetPage.forget();
  for (const Weak<Widget>& widget : {question_, notice_, ui_})
    if (widget) widget->destroy();
  state = {};
  requests_ = {};
  sent_.reset();
}

// The server

/// Whether the player has planned more than the server knows. Also while further answers are under way: a held button
/// runs ahead of them, and continuing from an older plan would ask the server to take points back.
bool WheelWindow::isStillPlanned(const WheelState& told) const {
  // After a new request sent_ is empty and the server's wheel wins. Otherwise, if two points were
  // sent one by one, the first answer knows of one only; the second request is still waiting, so
  // the plan with both is kept.
  return sent_ && state.isOwn && told.isOwn && state.sendsEachPoint() == told.sendsEachPoint() &&
         (requests_.isWaiting() || sent_ != std::pair(state.plan, state.vessels()));
}

void WheelWindow::onDestinyWheel(const event::DestinyWheel& message) {
  // Comes first, even for a wheel that is then refused, so that isWaiting() below no longer counts
  // this answer.
  const bool isWanted = requests_.answered();
  if (!isWheelVocation(static_cast<Vocation>(message.vocationId))) return tellUnusable();
  const LocalPlayer* player = session().localPlayer();
  const WheelState told = WheelState::of(message, player && player->creatureId() == message.playerId);
  // Asked before the state is replaced, as it compares the old state with the new one.
  const bool isPlanning = isStillPlanned(told);
  const WheelState before = std::exchange(state, told);
  if (isPlanning) {
    // Just the plan and the equipped gems survive; everything else is taken from the server.
    state.plan = before.plan;
    state.equipedGems = before.equipedGems;
  }
  // While answers are outstanding, sent_ already holds something newer than this wheel.
  if (!requests_.isWaiting()) sent_ = std::pair(told.plan, told.vessels());
  if (state.isOwn) {
    if (presets.list().empty()) presets.load();
    presets.learnGems(state.atelierGems);
    if (!isPlanning) {
      presets.chooseFor(state);
      presets.takeOver(state);
    }
    // Taking the entry out means that an interrupted plan is tried once. It returns only if the
    // total of points is unchanged: a plan saved at 300 is dropped when the character now has 301.
    // sent_ keeps the server's plan, so a restored one that differs counts as not in force.
    const auto begun = begun_.extract(session().characterName());
    if (begun && begun.mapped().totalPoints() == state.totalPoints()) {
      state.plan = begun.mapped().plan;
      state.equipedGems = begun.mapped().equipedGems;
    }
  }

  build();
  if (!isOpen() && planner.selection().kind == Selection::Kind::Revelation) planner.select({});
  if (isWanted && !box()) comeBack();
  allowManaging(state.mayChange());
  presetPage.redraw();
  // Needs an earlier wheel of the same player; against any other, gems would seem new that are
  // not.
  if (before.isLoaded() && before.playerId == state.playerId) atelier.showNewGem(before.atelierGems);
  redraw();
}

void WheelWindow::create(const event::DestinyWheel& wheel) {
  if (!isWheelVocation(static_cast<Vocation>(wheel.vocationId))) return;
  const LocalPlayer* player = session().localPlayer();
  // Replaces the current plan without merging and leaves sent_ and the requests as they were.
  state = WheelState::of(wheel, player && player->creatureId() == wheel.playerId);
  redraw();
}

void WheelWindow::redraw() {
  if (!ui_) return;
  const std::string sources = pointsTooltip(state);
  Widget& selection = ui_->find("mainPanel").find("selection");
  for (const char* id : {"points", "pointsDesc"}) selection.find(id).setTooltip(sources);
  planner.redraw();
  showBalances();
}

void WheelWindow::sendPlan() {
  const auto [green, red, aqua, purple] = state.vessels();
  debug("[WheelApply] Sending gems -> GREEN:{}  RED:{}  ACQUA:{}  PURPLE:{}", green, red, aqua, purple);
  // Noted on sending, not on the answer, so that isInForce() holds at once and a repeated check
  // does not offer the same plan again.
  sent_ = std::pair(state.plan, state.vessels());
  requests_.send(request::ApplyWheel{state.plan.points, green, red, aqua, purple});
}

void WheelWindow::sendGemAction(GemAction action, int param, int pos) {
  if (!state.isOwn) return;
  debug("[GemAtelier] Sending action -> type={} param={} pos={}", static_cast<int>(action), param, pos);
  // The casts cut off what does not fit: the action has 8 bits and pos 16.
  const request::SendGemAction request{static_cast<std::uint8_t>(action), param, static_cast<std::uint16_t>(pos)};
  action == GemAction::Lock ? requests_.send(request) : requests_.sendOnce(request);  // a lock costs nothing
}

// Boxes

void WheelWindow::tellUnusable() {
  hide();
  // One notice is enough, however many refused wheels arrive.
  if (notice_) return;
  const BoxAction close = [](MessageBox& box) { box.destroy(); };
  notice_ = displayGeneralBox(tr("Info"),
                              tr("To be able to use the Wheel of Destiny, a character must be at leat level 51, be "
                                 "promoted and have active\nPremium Time."),
                              {{tr("Ok"), close}}, close, close)
                .get();
}

void WheelWindow::ask(const std::string& title, const std::string& text, const std::vector<Choice>& choices,
                      bool withKeys) {
  if (question_) question_->destroy();
  stepAside();
  // Each choice is inserted at the front, so Yes, No, Cancel become Cancel, No, Yes. The back is
  // then the first choice, for Enter, and the front the last, for Escape. With keys there must be
  // at least one choice, as both ends are read.
  std::vector<BoxButton> buttons;  // from the right
  for (const Choice& choice : choices)
    buttons.insert(buttons.begin(), {choice.text, [this, choice](MessageBox& box) {
                                       if (!choice.closes || box.isDestroyed()) return;
                                       box.destroy();
                                       // Before the action, which may ask a further question and
                                       // make the window step aside again. The other way round,
                                       // the window would come up while that question is open.
                                       comeBack();
                                       if (choice.action) choice.action();
                                     }});
  question_ = displayGeneralBox(title, text, buttons, withKeys ? buttons.back().action : BoxAction(),
                                withKeys ? buttons.front().action : BoxAction())
                  .get();
}

}  // namespace qn::game_wheel
