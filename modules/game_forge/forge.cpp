/*
 * Runs the forge window: it takes the server's lists, prices and results, keeps the pages and the
 * state of one attempt, and offers them to the template as properties and operations. Lists are
 * stored on arrival and applied only when no attempt is awaited or on show. An attempt goes from
 * forgeAction to onResult, through the timed steps of the outcome and perhaps a bonus page, to
 * closeResult, which applies the stored lists. Named timers drive the steps, and resetResult is
 * the one place that stops them and clears the flags.
 */
#include "engine/base/translate.h"
#include "engine/html/binding_watch.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_forge/advice.h"
#include "modules/game_forge/helpers.h"
#include "modules/game_forge/outcome.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"
#include "modules/modulelib/server_requests.h"

#include <fmt/format.h>

#include "engine/base/translation_marker.h"

namespace qn::game_forge {
namespace {

// How long a result is awaited, the pause between animation steps, the pause before a failed
// attempt's right item is cleared, and how long the bonus button ignores clicks.
constexpr int kResultTimeoutMs = 5000, kStepMs = 750, kClearItemMs = 1000, kBonusButtonMs = 150;

/// The exaltation forge, where items gain tiers. Its window is a template that binds to what is described here.
class ForgeController : public Controller {
  OBJECT(ForgeController)
 public:
  // Matches the initial value of currentTab_; without it no page would be marked to agree with
  // that name.
  ForgeController() { tabs_.conversion->isCurrent = true; }

 protected:
  ServedGames servedGames() const override { return {.features = {Feature::GameForgeConvergence}}; }

  void onGameStart() override {
    follow<event::ForgeData>([this](const event::ForgeData& data) { tabs_.terms->take(data); });
    connect(phase(), Session::heard<event::OpenForge>(), [this](const event::OpenForge& lists) {
      // Stored even when it cannot be applied now, since closeResult and the timeout fall back on
      // the last lists.
      rawOpenForgeData_ = lists;
      tabs_.terms->dustLimit = lists.dustLevel;  // not with the lists: they may be applied again after it was raised
      // Called outside the condition on purpose: inside it, isBusy() or isOpen() could cut the
      // evaluation short and requests_ would not hear of this answer.
      const bool isWanted = requests_.answered();
      if (!isBusy() && (isOpen() || isWanted)) applyLists();
    });
    connect(phase(), Session::heard<event::ForgeResult>(), [this](const event::ForgeResult& told) { onResult(told); });
    connect(phase(), Session::heard<event::ForgeHistory>(),
            [this](const event::ForgeHistory& page) { tabs_.history->take(page); });
    // The button outlives a game, so a second start must not add another. Without a toolbar there
    // is none, and its users test for that.
    if (auto* toolbar = loaded<Toolbar>(); toolbar && !button_)
      button_ = &toolbar->addToggleButton(this, {"ForgeButton", tr("Open Exaltation Forge"),
                                                 "/images/options/button-exaltation-forge.png", [this] { toggle(); }});
  }

  // The window is closed first, while the old tabs and requests still exist. Assigning fresh tabs
  // replaces all pages together with the terms they share, so switchTo comes last: earlier, it
  // would mark a page that is about to be dropped.
  void onGameEnd() override {
    hide();
    rawOpenForgeData_.reset();
    attempt_.reset();
    requests_ = {};
    tabs_ = {};
    switchTo("conversion");
  }

  Value part(Name name) const override {
    if (name == "Helpers") return helpers();
    if (name == "forgeActions") return Record{{"FUSION", +kFusion}, {"TRANSFER", +kTransfer}};
    // The method is const but hands out a reference through which the controller can be changed,
    // hence the cast. Unknown names give an empty value.
    return name == type().name() ? Value(Ref<Object>(const_cast<ForgeController*>(this))) : Value();
  }

 private:
  // The window

  void show(bool skipRequest) {
    // A game without the feature closes the window instead of opening it, so callers cannot assume
    // that a window exists after show().
    if (!session().hasFeature(Feature::GameForgeConvergence)) return hide();
    resetInfo();
    if (!hasUi()) loadHtml("game_forge.html");
    // Skipped when the window opens because of something the server has sent already, as in
    // applyLists and onResult.
    if (!skipRequest) requests_.send(request::RequestPortableForge{});
    ui().centerIn();
    showOnTop(ui());
    if (button_) button_->setOn(true);
  }

  // Leaves attempt_ alone: a result that arrives after the window was closed can still be matched
  // with what was tried.
  void hide() {
    requests_.windowClosed();
    resetInfo();
    if (button_) button_->setOn(false);
    destroyUi();
  }

  // The page is set before the window opens, so the toolbar's button starts at the conversion. The
  // lists that answer the request find the window open and do not change the page.
  void toggle() {
    switchTo("conversion");
    isOpen() ? hide() : show(false);
  }

  bool isOpen() const { return hasUi() && ui().isShown(); }
  // While this holds, new lists are only stored and no further attempt can start.
  bool isBusy() const { return waitingForResult_ || showResult_ || showBonus_; }

  // Stops the timers of a running result too, through resetResult.
  void resetInfo() {
    tabs_.fusion->reset();
    tabs_.transfer->reset();
    hoverKey_.clear();
    resetResult();
  }

  void switchTo(const std::string& name) {
    currentTab_ = name;
    pressTab(name);
  }

  // Changes the pages' marks but not currentTab_. The operation resetTabsClip uses this with an
  // empty name, which leaves no page marked while the name of the last one is kept.
  void pressTab(std::string_view name) {
    hoverKey_.clear();  // it was about the tab before
    tabs_.fusion->isCurrent = name == "fusion";
    tabs_.transfer->isCurrent = name == "transfer";
    tabs_.conversion->isCurrent = name == "conversion";
    tabs_.history->isCurrent = name == "history";
  }

  void toggleHistoryMenu() {
    switchTo("history");
    // The answer comes later, as a ForgeHistory message that the history page takes.
    session().send(request::RequestForgeHistory{0});
  }

  void applyLists() {
    if (!rawOpenForgeData_) return;
    tabs_.fusion->take(*rawOpenForgeData_);
    tabs_.transfer->take(*rawOpenForgeData_);
    // An open window keeps its page. Only lists that open the window themselves lead to the fusion
    // page, and show(true) then sends no new request.
    if (isOpen()) return;
    switchTo("fusion");
    show(true);
  }

  void handleDescription(const std::string& key) {
    // A key without a text leaves the previous one in place, so the help line does not go blank.
    if (!descriptionOf(tabs_, key).empty()) hoverKey_ = key;
  }

  std::string formattedPrice() const {
    // Looks at the same page as Tabs::price(), so the placeholder and the number cannot refer to
    // different picks.
    return tabs_.itemTab(tabs_.transfer->isCurrent).selected().isPicked() ? groupThousands(tabs_.price()) : "???";
  }

  // An attempt and its result

  void forgeAction(bool isTransfer) {
    const ItemTab& tab = tabs_.itemTab(isTransfer);
    if (isBusy() || payments().isOpen() || !tab.isReady()) return;
    const request::SendForgeAction action = tab.request();
    if (!requests_.send(action)) return;
    payments().open();
    // Noted now, because later lists or picks may change the page before the result comes. Both
    // options are dereferenced, so the page's request must set them for transfers as well.
    attempt_ = {isTransfer, tab.isConvergence(), *action.improveChance || *action.reduceTierLoss, tab.dustNeeded(),
                tab.price()};
    waitingForResult_ = true;
    // If no result comes within 5 seconds, the page is released and the lists held back are
    // applied. attempt_ stays, so a late result is still shown with its details.
    after(kResultTimeoutMs, "timeoutCallback", [this] {
      waitingForResult_ = false;
      applyLists();
    });
  }

  void onResult(const event::ForgeResult& told) {
    if (!isOpen()) show(true);
    // show() hides the window if the game lacks the feature, and then there is nothing to show the
    // result in.
    if (!hasUi()) return;
    // Stops the timeout of this attempt and what is left of an earlier result, before the new one
    // is set.
    resetResult();
    if (attempt_) returnTo(*attempt_);  // he may have closed the window meanwhile
    // Hands the attempt over and empties it in one step, so a second result cannot be described
    // with the first one's costs. It must follow returnTo, which still reads it.
    result_ = Outcome::of(told, std::exchange(attempt_, std::nullopt));
    showResult_ = true;
    after(kStepMs, "startResultAnimation", [this] { resultSystemEvent(); });
  }

  /// The page and the mode of the attempt: after the result, the same clicks must not start one of another kind.
  void returnTo(const Attempt& attempt) {
    switchTo(attempt.isTransfer ? "transfer" : "fusion");
    ItemTab& tab = tabs_.itemTab(attempt.isTransfer);
    // The mode can only be flipped here, so it is left alone when it already agrees.
    if (tab.isConvergence() != attempt.isConvergence) tab.toggleConvergence();
  }

  // Advances the outcome and schedules itself again as long as step() returns true. If it does so
  // three times, the calls come 750, 1500, 2250 and 3000 ms after the result, and a failed attempt
  // loses its right item at 4000 ms.
  void resultSystemEvent() {
    if (!hasUi() || !showResult_) return;
    if (result_.step())
      after(kStepMs, "continueAnimation", [this] { resultSystemEvent(); });
    else if (!result_.success)
      after(kClearItemMs, "clearRightItem", [this] { result_.clearRightItem(); });
  }

  /// The result's button. It ignores clicks just after the bonus page has opened, so that a double click does not close
  /// it.
  void bonusAction() {
    // A result with a bonus leads to the bonus page first; one without is closed at once.
    if (showResult_ && result_.bonus != 0) {
      showResult_ = false;
      showBonus_ = true;
      // The label also serves as the lock: until the timer changes it to Close, the check below
      // turns clicks away. That check compares with the untranslated text, so a translated label
      // must not be stored here.
      result_.buttonLabel = N_("Next");
      after(kBonusButtonMs, "updateBonusButton", [this] { result_.buttonLabel = N_("Close"); });
    } else if (showResult_ || (showBonus_ && result_.buttonLabel == "Close")) {
      closeResult();
    }
  }

  void closeResult() {
    // A result can open the window before any lists have come; then there is no page to return to.
    if (!rawOpenForgeData_) return hide();
    resetResult();
    tabs_.fusion->clear();
    tabs_.transfer->clear();
    // Brings in the lists that arrived while the result was on show.
    applyLists();
  }

  void resetResult() {
    // These names must match those given to after(). A timer missing here would go on running and
    // act on the next result.
    for (const char* timer :
         {"timeoutCallback", "startResultAnimation", "continueAnimation", "clearRightItem", "updateBonusButton"})
      cancelNamed(timer);
    waitingForResult_ = showResult_ = showBonus_ = false;
    result_ = {};
  }

  void after(int ms, const std::string& name, std::function<void()> action) {
    scheduleNamed(name, std::move(action), ms);
  }

  // The outcome's fields plus the action of its button. The callback holds the controller weakly,
  // so a record that the template keeps does not keep the controller alive.
  Value resultRecord() {
    Value record = toValue(result_);
    record.changeRecord().set("bonusAction", toCallable([self = Weak<ForgeController>(this)] { self->bonusAction(); }));
    return record;
  }

  // The pages share one Terms, so data taken once in onGameStart reaches them all.
  Tabs tabs_;
  std::string currentTab_ = "conversion", hoverKey_;
  std::optional<event::OpenForge> rawOpenForgeData_;  // the last lists; they wait while a result is awaited or shown
  std::optional<Attempt> attempt_;                    // until its result comes
  ServerRequests requests_;
  Outcome result_;
  // At most one is true at a time, in this order; resetResult clears all three.
  bool waitingForResult_ = false, showResult_ = false, showBonus_ = false;
  Weak<Widget> button_;
};

// The template passes one of two price tables, and the convergence flag must fit the table, as it
// decides how the value is read. Convergence prices depend on the tier, the others on the item as
// well.
std::string getPrice(ForgeController&, const Value& prices, int itemId, int tier, const Value& isConvergence,
                     const Value& isTransfer) {
  return withCommas(isConvergence.isTrue()
                        ? convergencePrice(fromValue<TierPrices>(prices), tier, isTransfer.isTrue())
                        : classPrice(fromValue<ClassPrices>(prices), itemId, tier, isTransfer.isTrue()));
}

// Builds the description once, on the first call. Its properties are functions that run at each
// read, so balances, prices and texts are current. The property waitingForResult is wider than the
// flag of that name, as it also holds while a payment is open.
Class& ForgeController::type() {
  using Self = ForgeController;
  using Flag = const Value&;
  static Class c =
      Class::of<Self>("ForgeController", Controller::type())
          .property("ForgeButton", [](Self& self) { return self.button_; })
          .property("currentTab", [](Self& self) { return self.currentTab_; })
          .property("fusion", [](Self& self) { return self.tabs_.fusion; })
          .property("transfer", [](Self& self) { return self.tabs_.transfer; })
          .property("conversion", [](Self& self) { return self.tabs_.conversion; })
          .property("history", [](Self& self) { return self.tabs_.history; })
          .property("baseSelected", [](Self&) { return Entry(); })
          .property("rawData", [](Self& self) { return self.tabs_.terms->data; })
          .property("rawOpenForgeData", [](Self& self) { return self.rawOpenForgeData_; })
          .property("currentDust", [](Self&) { return Balances::now().dust; })
          .property("currentSlivers", [](Self&) { return Balances::now().slivers; })
          .property("currentExaltedCores", [](Self&) { return Balances::now().cores; })
          .property("rawCurrentGold", [](Self&) { return Balances::now().gold; })
          .property("currentGold", [](Self&) { return groupThousands(Balances::now().gold); })
          .property(
              "currentDustAndMaxLabel",
              [](Self& self) { return fmt::format("{}/{}", Balances::now().dust, self.tabs_.conversion->dustMax()); })
          .property("rawPrice", [](Self& self) { return self.tabs_.price(); })
          .property("formattedPrice", &Self::formattedPrice)
          .property("description", [](Self& self) { return descriptionOf(self.tabs_, self.hoverKey_); })
          .property("waitingForResult", [](Self& self) { return self.waitingForResult_ || payments().isOpen(); })
          .property("showResult", [](Self& self) { return self.showResult_; })
          .property("showBonus", [](Self& self) { return self.showBonus_; })
          .property("result", &Self::resultRecord)
          .operation("show", [](Self& self, Flag skipRequest) { self.show(skipRequest.isTrue()); })
          .operation("hide", &Self::hide)
          .operation("toggle", &Self::toggle)
          .operation("updateResourceBalances", [](Self&) { BindingWatch::the().update(); })
          .operation("toggleConversionMenu", [](Self& self) { self.switchTo("conversion"); })
          .operation("toggleFusionMenu", [](Self& self) { self.switchTo("fusion"); })
          .operation("toggleTransferMenu", [](Self& self) { self.switchTo("transfer"); })
          .operation("toggleHistoryMenu", &Self::toggleHistoryMenu)
          .operation("resetTabsClip", [](Self& self) { self.pressTab(""); })
          .operation("handleDescription", &Self::handleDescription)
          .operation("getColor",
                     [](Self& self, const std::string& key) { return std::string(colorOf(self.tabs_, key)); })
          .operation("getPrice", &getPrice)
          .operation("handleSelect",
                     [](Self&, ItemTab* tab, const std::optional<Entry>& entry) { needed(tab).handleSelect(entry); })
          .operation("handleSelectTarget",
                     [](Self& self, const std::optional<Entry>& entry, Flag isTransfer) {
                       self.tabs_.itemTab(isTransfer.isTrue()).handleSelectTarget(entry);
                     })
          .operation("toggleConvergence",
                     [](Self& self, Flag isTransfer) { self.tabs_.itemTab(isTransfer.isTrue()).toggleConvergence(); })
          .operation("forgeAction", [](Self& self, Flag isTransfer) { self.forgeAction(isTransfer.isTrue()); })
          .operation("resultSystemEvent", &Self::resultSystemEvent)
          .operation("closeResult", &Self::closeResult);
  return c;
}

}  // namespace

MODULE(game_forge, ForgeController, 1121)

}  // namespace qn::game_forge
