/*
 * Gives scripts their operations on the wheel and ties its window to the life of the module and of
 * each game. The operations hold no state of their own: they pass their arguments to the window,
 * its planner or its WheelState, and fill in what a script left out. The window is made in onInit
 * and destroyed in onTerminate. In between, each game start connects it to the server's messages
 * and each game end resets it through endGame.
 */
#include "modules/game_wheel/wheel.h"

#include "engine/base/log.h"
#include "engine/script/results.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/game_wheel/published.h"
#include "modules/game_wheel/wheel_window.h"
#include "modules/modulelib/payments.h"

namespace qn {

using namespace game_wheel;

MODULE(game_wheel, Wheel, 1200)

Class& Wheel::type() {
  using Index = std::optional<int>;
  // Built on the first call and shared by all later ones.
  static Class c =
      Class::of<Wheel>("Wheel", Controller::type())
          .operation("showWheelOf", &Wheel::showWheelOf)
          .operation("toggle", &Wheel::toggle)
          .operation("hide", &Wheel::hide)
          .operation("show",
                     [](Wheel& m) {
                       // Asks for the character's own wheel at once, without the checks for an
                       // open dialog or unsettled changes that showWheelOf makes. Without a
                       // character nothing happens.
                       if (const LocalPlayer* player = session().localPlayer())
                         m.window().requestWheel(player->creatureId());
                     })
          .operation("loadMenu", [](Wheel& m, const std::string& id) { m.window().loadMenu(id); })
          .operation("toggleSummary", [](Wheel& m) { m.window().planner.toggleSummary(); })
          .operation("toggleTabBarButtons", [](Wheel& m, const std::string& id) { m.window().planner.showPage(id); })
          .operation("onResourceBalance", [](Wheel& m) { m.window().showBalances(); })
          .operation("onWheelClick",
                     [](Wheel& m, Point at) { m.window().planner.click(m.window().planner.sliceAt(at)); })

          // Points and gems
          .operation("onAddMax", [](Wheel& m, Index slice) { m.window().planner.addPoints(slice); })
          .operation("onAddOne", [](Wheel& m, Index slice) { m.window().planner.addPoints(slice, 1); })
          .operation("onAddCustom",
                     [](Wheel& m, Index slice, int count) { m.window().planner.addPoints(slice, count); })
          .operation("onRmvMax", [](Wheel& m, Index slice) { m.window().planner.removePoints(slice); })
          .operation("onRmvOne", [](Wheel& m, Index slice) { m.window().planner.removePoints(slice, 1); })
          .operation("resetWheel", [](Wheel& m, bool ignoreProtocol) { m.window().planner.reset(!ignoreProtocol); })
          .operation(
              "onWheelOfDestinyApply",
              [](Wheel& m, bool close, bool ignoreProtocol) { m.window().planner.apply(close, !ignoreProtocol); })
          .operation("canReachRootNodeFromNode",
                     [](Wheel& m, int slice, Index ignored) {
                       // Slices count from 1, so 0 ignores none of them.
                       return m.window().state.plan.canReachRoot(slice, ignored.value_or(0));
                     })
          .operation("sendgemAction",
                     [](Wheel& m, GemAction action, Index param, Index pos) {
                       // Actions that need no parameter or position may be called without them;
                       // both then go out as 0.
                       m.window().sendGemAction(action, param.value_or(0), pos.value_or(0));
                     })

          // Texts and sums. Domains count from 1.
          .operation("getDedicationBonus",
                     [](Wheel& m, int slice) {
                       // Before a wheel with a vocation has arrived, the script gets an empty
                       // value instead of a bonus.
                       return m.window().state.isLoaded() ? Value(dedicationBonus(m.window().state, slice)) : Value();
                     })
          .operation("getDedicationTooltip",
                     [](Wheel& m, int slice) { return dedicationTooltip(m.window().state, slice); })
          .operation("getConvictionBonus",
                     [](Wheel& m, int slice, bool full) { return convictionBonus(m.window().state, slice, full); })
          .operation("getConvictionBonusTooltip",
                     [](Wheel& m, int slice) { return convictionTooltip(m.window().state, slice); })
          .operation("firstSpellIsUnlocked",
                     [](Wheel& m, std::array<int, 2> pair) {
                       // Two slices share one spell in two stages. One slice that grants its perk
                       // is enough for the first stage; the second, below, needs both.
                       return grantsPerk(m.window().state.plan, pair[0]) || grantsPerk(m.window().state.plan, pair[1]);
                     })
          .operation("secondSpellIsUnlocked",
                     [](Wheel& m, std::array<int, 2> pair) {
                       return grantsPerk(m.window().state.plan, pair[0]) && grantsPerk(m.window().state.plan, pair[1]);
                     })
          .operation("getConvictionPerks", [](Wheel& m) { return convictionPerks(m.window().state); })
          .operation("getVesselBonus", [](Wheel& m) { return vesselBonuses(m.window().state); })
          .operation("getPassiveInfo",
                     [](Wheel& m, std::uint8_t domain) {
                       // A script's domain 1 is domain 0 here. The script gets two results, the
                       // summary and then the details.
                       return several(revelationSummary(m.window().state, domain - 1),
                                      revelationDetails(m.window().state, domain - 1));
                     })
          .operation("getBonusValueUpgrade",
                     [](Wheel& m, int mod, int gem, bool supreme, bool first) {
                       // The script gives the gem before the supreme flag, but VesselMod has them
                       // the other way round. Swapping them in the braces would mix up the id and
                       // the flag.
                       return m.window().state.valueOf({mod, supreme, gem}, first);
                     })
          .operation("getValueByVocation", [](Wheel& m, const std::string& type, double steps) {
            // Any other word counts as Special, so a misspelt type raises no error here.
            const BonusType kind = type == "life"       ? BonusType::Life
                                   : type == "mana"     ? BonusType::Mana
                                   : type == "capacity" ? BonusType::Capacity
                                                        : BonusType::Special;
            return stepsWorth(kind, m.window().state.vocation, steps);
          });
  return c;
}

// Both are defined here because the header only declares WheelWindow, and its full definition is
// included above.
Wheel::Wheel() = default;
Wheel::~Wheel() = default;

// There is a window only from onInit until onTerminate, so every use in this class goes through
// this check.
WheelWindow& Wheel::window() const { return needed(window_.get()); }

void Wheel::onInit() {
  // The window must exist first, since publishParts takes a reference to it.
  window_ = make<WheelWindow>(*this);
  publishParts(*this, *window_);
}

void Wheel::onGameStart() {
  // The toolbar is optional. Without it there is no button, but scripts can still open the window.
  if (auto* toolbar = loaded<Toolbar>())
    window().toolbarButton = &toolbar->addToggleButton(
        phase(),
        {"wheelButton", tr("Wheel of Destiny"), "/images/options/button_skillwheeldialog", [this] { toggle(); }, 10});
  // A preset file that cannot be read costs only a warning; the wheel works on without it.
  if (!window().presets.load()) warning("[wheel] Error loading wheel presets");
  // This and the connections below are made anew for each game and bound to phase(), as is the
  // button. onGameEnd therefore undoes none of them by hand.
  connect(phase(), Session::heard<event::DestinyWheel>(),
          [this](const event::DestinyWheel& message) { window().onDestinyWheel(message); });
  // Balances come from two sources, the session and the payments, and either one refreshes the
  // same display.
  connect(phase(), session().balanceChanged, [this] { window().showBalances(); });
  connect(phase(), payments().changed, [this] { window().showBalances(); });
}

void Wheel::onGameEnd() { window().endGame(); }

void Wheel::onTerminate() {
  // Also runs when the game has already ended, so endGame must bear a second call.
  window().endGame();
  // window_ is emptied before the window is destroyed, so nothing can reach a half-destroyed
  // window through it.
  std::exchange(window_, nullptr)->destroy();
}

void Wheel::showWheelOf(std::uint32_t playerId) {
  // A dialog that is already up comes to the front, and the request for a wheel is dropped.
  if (window().bringUpBox()) return;
  // Takes the id by value, so that it can still run after this method has returned.
  const auto open = [this, playerId] { window().open(playerId); };
  // An open window may hold changes to a preset. These are settled first, and the new wheel is
  // asked for from there; a closed window asks at once.
  window().isOpen() ? window().presetPage.settleChanges(open) : open();
}

void Wheel::toggle() {
  if (window().isOpen()) return window().close();
  // Opening goes through showWheelOf, so an open dialog takes precedence here too.
  if (const LocalPlayer* player = session().localPlayer()) showWheelOf(player->creatureId());
}

void Wheel::hide() { window().hide(); }

}  // namespace qn
