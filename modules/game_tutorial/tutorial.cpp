// The choice of a vocation, for which the server's tutorial asks.

#include "engine/base/log.h"
#include "engine/html/binding_watch.h"
#include "engine/protocol/messages/hunting.h"
#include "engine/script/script_lists.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_actionbar/action_bars.h"
#include "modules/game_healthcircle/health_circles.h"
#include "modules/game_tutorial/card_view.h"
#include "modules/game_tutorial/vocation_cards.h"
#include "modules/modulelib/handover.h"
#include "rules/spells.h"

namespace qn::game_tutorial {
namespace {

// The one hint that opens the window here. onTutorialHint() logs the others and drops them.
constexpr int kChooseVocation = 2;
/// The hints that servers know. The arrival in town also has 8 to 10.
constexpr std::pair<const char*, int> kSteps[] = {{"alternativeControls", 1},
                                                  {"chooseVocation", kChooseVocation},
                                                  {"combatBasicKnight", 3},
                                                  {"combatBasicPaladin", 4},
                                                  {"combatBasicSorcerer", 5},
                                                  {"combatBasicDruid", 6},
                                                  {"arrivalInTown", 7},
                                                  {"combatBasicMonk", 11},
                                                  {"welcomeToTheMainContinent", 13},
                                                  {"theWorldAwaits", 14}};
constexpr int kArcCheckDelay = 500;  // by then the server has told the new vocation

/// The server asks only once.
struct StillChoosing {
  // Null while no card was picked. It points into the static table behind vocationCards(), so it
  // stays valid after the controller that handed it over is gone.
  const VocationCard* selected;
};

// Converted once, on the first call. The script property and part() then share the same value.
const Value& vocations() {
  static const Value all = toValue(std::vector(vocationCards().begin(), vocationCards().end()));
  return all;
}

// A hint or a script opens the window through show(). No method here calls
// onVocationCardsRendered(): it is reached by its operation, once the cards exist, and builds one
// view for each card that gets an id. selected_ and views_ live and die together in forgetCards().
class TutorialController : public Controller {
  OBJECT(TutorialController)
 protected:
  ServedGames servedGames() const override { return {.minVersion = 1521}; }

  void onGameStart() override {
    connect(phase(), Session::heard<event::TutorialHint>(),
            [this](const event::TutorialHint& told) { onTutorialHint(told.hint); });
    if (const auto before = takeOver<StillChoosing>()) {
      // Before the selection, because show() goes through hide() when no window is open, and that
      // would clear selected_ again.
      show();
      if (before->selected) selectVocation(before->selected->id);
    }
  }
  void onGameEnd() override {
    // Before hide(), which sets selected_ to null. Without an open window there is nothing to
    // carry on.
    if (hasUi()) handOver(StillChoosing{selected_});
    hide();
  }
  void onTerminate() override { hide(); }

  Value part(Name name) const override {
    // Ref<Object> needs a mutable object, hence the cast in this const method. A name that is
    // neither the class nor the table gets an empty value.
    if (name == type().name()) return Ref<Object>(const_cast<TutorialController*>(this));
    return name == Name("TutorialVocations") ? vocations() : Value();
  }

 private:
  void onTutorialHint(int id) {
    if (id != kChooseVocation) return info("[game_tutorial] unexpected tutorial hint: {}", id);
    step_ = id;
    show();
  }

  void show() {
    // A repeated hint only raises the open window, so the cards and the choice made so far stay.
    if (hasUi()) return bringForward();
    // No window is left at this point, but views and a choice of an earlier one may be.
    hide();
    try {
      loadHtml("/game_tutorial/template/html/tutorial.html");
    } catch (const std::exception&) {
      return error("[game_tutorial] failed to load tutorial.html");
    }
    BindingWatch::the().update();
  }

  void bringForward() { showOnTop(ui()); }

  void hide() {
    forgetCards();
    destroyUi();
  }

  void forgetCards() {
    selected_ = nullptr;
    // The exchange empties views_ before the first destroy(), so nothing that a dying view sets
    // off can change the map under the loop.
    for (const auto& [id, view] : std::exchange(views_, {})) view->destroy();
  }

  void onVocationCardsRendered() {
    const std::vector<Widget*> cards = findWidgets(".vocationSelectionCard");
    // With no cards in the document the earlier views and the choice stay as they are.
    if (cards.empty()) return;
    // A new rendering also drops the choice, since selected_ is cleared along with the views.
    forgetCards();
    for (std::size_t i = 0; i < cards.size(); ++i) {
      const Value own = cards[i]->field("vocation");
      // A card names its vocation in its own field; otherwise its position decides, so the second
      // card without a field becomes "sorcerer". Past the end of the table the id is empty and the
      // card gets no view.
      const std::string id = own.isTrue()                 ? fromValue<VocationCard>(own).id
                             : i < vocationCards().size() ? vocationCards()[i].id
                                                          : "";
      if (!id.empty()) views_[id] = make<CardView>(*cards[i]);
    }
    // Walks a copy, so the loop holds even if showAtRest() should lead to another rendering that
    // replaces views_.
    for (const auto& [id, view] : std::map(views_)) view->showAtRest();
    bringForward();
  }

  Ref<CardView> viewOf(const VocationCard* card) const {
    // Null for no card as well as for a card without a view, so callers can pass selected_
    // unchecked.
    const auto found = card ? views_.find(card->id) : views_.end();
    return found == views_.end() ? nullptr : found->second;
  }

  void selectVocation(const std::string& id) {
    const auto card = std::ranges::find(vocationCards(), id, &VocationCard::id);
    // An unknown id leaves the earlier choice in force.
    if (card == vocationCards().end()) return error("[game_tutorial] unknown vocation: {}", id);
    const VocationCard* before = std::exchange(selected_, &*card);
    // Picking the same card again must not put it to rest first, hence the comparison. The choice
    // counts even where there is no view to show it.
    if (const Ref<CardView> view = viewOf(before); view && before != selected_) view->showAtRest();
    if (const Ref<CardView> view = viewOf(selected_)) view->showChosen();
  }

  void confirmVocation() {
    if (!selected_) return;
    // Refers to the table and not to the controller's state, so it would stay valid beyond hide().
    const VocationCard& card = *selected_;
    session().send(request::ChangeTutorialVocation{card.vocationId});
    keybind().presets().select(card.name);
    if (auto* bars = loaded<ActionBars>(); bars && !bars->selectHotkeySet(card.name))
      warning("[game_tutorial] Failed to sync action bar hotkey set '{}'.", card.name);
    // Looks for the circles when the delay is over and not now, because the module may have come
    // or gone by then.
    const auto checkArc = [] {
      if (auto* circles = loaded<HealthCircles>()) circles->checkMonkVocation();
    };
    scheduleEvent(phase(), checkArc, kArcCheckDelay);
    // Clears selected_, so a second confirmation ends at the check above and sends nothing.
    hide();
  }

  // Set by an accepted hint or by setTutorialStep, which changes the number alone and neither
  // opens nor closes the window.
  int step_ = kChooseVocation;
  const VocationCard* selected_ = nullptr;
  std::map<std::string, Ref<CardView>> views_;  // by the cards' ids
};

Class& TutorialController::type() {
  using Self = TutorialController;
  static Class c =
      Class::of<Self>("TutorialController", Controller::type())
          .property("vocations", [](Self&) { return vocations(); })
          .property("selectedVocation", [](Self& self) { return self.selected_ ? toValue(*self.selected_) : Value(); })
          .property("vocationWidgets",
                    [](Self& self) {
                      Record all;
                      for (const auto& [id, view] : self.views_) all.append(id, view->widgets());
                      return all;
                    })
          .property("tutorialStep", [](Self& self) { return self.step_; })
          .property("tutorialSteps",
                    [](Self&) {
                      Record steps;
                      for (const auto& [key, id] : kSteps) steps.append(key, id);
                      return steps;
                    })
          .operation("setTutorialStep", [](Self& self, int step) { self.step_ = step; })
          .operation("onTutorialHint", &Self::onTutorialHint)
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("onVocationCardsRendered", &Self::onVocationCardsRendered)
          .operation("getSpellIconSource", [](Self&) { return defaultSpellProfile().iconFile; })
          .operation("getSpellImageClip",
                     [](Self&, std::uint16_t clientId) {
                       const Rect clip = defaultSpellProfile().imageClip(clientId);
                       // One text of four numbers in this order: x 32, y 64 and a size of 32 by 32
                       // give "32 64 32 32".
                       return fmt::format("{} {} {} {}", clip.x, clip.y, clip.width, clip.height);
                     })
          .operation("selectVocation", &Self::selectVocation)
          .operation("confirmVocation", &Self::confirmVocation);
  return c;
}

}  // namespace

MODULE(game_tutorial, TutorialController, 1350)

}  // namespace qn::game_tutorial
