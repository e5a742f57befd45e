/*
 * Runs the prey dialog, its tracker and the requests behind them. Messages from the server are
 * written into game_.slots; refresh then redraws the tracker row and, if the dialog exists, its
 * panel, and signals slotChanged. Clicks in a panel send requests and leave the slot alone, apart
 * from the options, and the server's messages bring the new state. Rerolls and the wildcard
 * buttons go out through pay, after a question from askFirst unless a reroll is free and ends no
 * active prey. The dialog is built at its first showing, and game_ lasts for one game.
 */
#include "modules/game_prey/prey.h"

#include "engine/base/log.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_menu.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_prey/prey_texts.h"
#include "modules/game_store/store.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/capitals.h"
#include "modules/modulelib/payments.h"

namespace qn {

using namespace game_prey;

namespace {

using SlotState = PreySlot::State;

// Pairs a constant with its own name as text, so the name that scripts see cannot differ from the
// one used here.
#define CONSTANT(name) \
  { #name, name }
constexpr std::pair<const char*, int> kConstants[] = {CONSTANT(PREY_BONUS_DAMAGE_BOOST),
                                                      CONSTANT(PREY_BONUS_DAMAGE_REDUCTION),
                                                      CONSTANT(PREY_BONUS_XP_BONUS),
                                                      CONSTANT(PREY_BONUS_IMPROVED_LOOT),
                                                      CONSTANT(PREY_BONUS_NONE),
                                                      CONSTANT(PREY_ACTION_LISTREROLL),
                                                      CONSTANT(PREY_ACTION_BONUSREROLL),
                                                      CONSTANT(PREY_ACTION_MONSTERSELECTION),
                                                      CONSTANT(PREY_ACTION_REQUEST_ALL_MONSTERS),
                                                      CONSTANT(PREY_ACTION_CHANGE_FROM_ALL),
                                                      CONSTANT(PREY_ACTION_OPTION),
                                                      CONSTANT(PREY_OPTION_UNTOGGLE),
                                                      CONSTANT(PREY_OPTION_TOGGLE_AUTOREROLL),
                                                      CONSTANT(PREY_OPTION_TOGGLE_LOCK_PREY)};
#undef CONSTANT

/// For scripts, to which an empty text is true.
Value textOrNone(const std::string& text) { return text.empty() ? Value() : Value(text); }

// Slots count from 0 here and from 1 in the widget ids: slot 0 is slot1.
std::string slotId(int slot) { return fmt::format("slot{}", slot + 1); }

template <class Message>
void takeOffered(PreySlot& slot, const Message& message) {
  slot.candidates = offeredCandidates(message.names, message.outfits);
}

}  // namespace

MODULE(game_prey, Prey, 1340)

Class& Prey::type() {
  static Class c =
      Class::of<Prey>("Prey", Controller::type())
          .operation("show", &Prey::show)
          .operation("hide", &Prey::hide)
          .operation("toggle", &Prey::toggle)
          .operation("toggleTracker", &Prey::toggleTracker)
          .operation("onHover", &Prey::onHover)
          .operation("showMessage", &Prey::showMessage)
          .operation("timeleftTranslation",
                     [](Prey&, std::int64_t s, bool ofPrey) { return timeleftTranslation(s, ofPrey); })
          .operation("capitalFormatStr", [](Prey&, const std::string& text) { return capitalizeWords(text); })
          .operation("getBonusDescription", [](Prey&, int type) { return textOrNone(getBonusDescription(type)); })
          .operation("getTooltipBonusDescription",
                     [](Prey&, int type, int value) { return textOrNone(getTooltipBonusDescription(type, value)); })
          .operation("bonusDescription",
                     [](Prey&, int type, int value, int grade) { return bonusDescription(type, value, grade); })
          .operation("getBigIconPath", [](Prey&, int type) { return textOrNone(getBigIconPath(type)); })
          .operation("getSmallIconPath", [](Prey&, int type) { return textOrNone(getSmallIconPath(type)); })
          .signal(&Prey::slotChanged);
  return c;
}

void Prey::onInit() {
  for (const auto& [name, number] : kConstants) setField(name, number);
}

void Prey::onGameStart() {
  if (!session().hasFeature(Feature::GamePrey)) return;
  if (auto* toolbar = loaded<Toolbar>())
    game_.button = &toolbar->addToggleButton(
        phase(), {"preyButton", tr("Prey Dialog"), "/images/options/button_preydialog", [this] { toggle(); }});
  if (auto* screen = loaded<GameInterface>())
    screen->thingMenu().supply(phase(), MenuEntry::PreyDialog, {.chosen = [this](const MenuThings&) { show(); }});
  // In a game with the task board no tracker is made and game_.tracker stays empty, which is why
  // its users test it first.
  if (!session().hasFeature(Feature::GameTaskboard)) addTracker();
  hearSlots();
  follow<event::PreyRerollPrice>([this](const event::PreyRerollPrice& price) {
    game_.rerollPrice = price.gold;
    refreshPrices();
  });
  // The new balance also goes into each slot, because purse takes the larger of the two numbers.
  // If the balance fell from 5 to 4 while a slot still held 5, the dialog would go on showing 5 as
  // available.
  connect(phase(), session().balanceChanged, [this](std::uint64_t balance, std::uint64_t, ResourceType kind) {
    if (kind == ResourceType::PreyWildcards)
      for (PreySlot& slot : game_.slots) slot.wildcards = balance;
    debug("[Prey] resource balance: {}, {}", static_cast<int>(kind), balance);
    refreshPrices();
  });
  connect(phase(), Session::heard<event::PlayerInfo>(), [this] { refreshPrices(); });
  connect(phase(), payments().changed, [this] {
    refreshPrices();
    for (int slot = 0; slot < kSlots && hasUi(); ++slot) showChoice(panel(slot), game_.slots[slot]);
  });
  // For a tracker that is made in the middle of a game, as after a change of language.
  if (game_.tracker) session().send(request::RequestPreyState());
}

// Along with the slots this forgets the button, the tracker and the info box, which were made for
// the game that has ended.
void Prey::onGameEnd() { game_ = {}; }

// What the server says

template <class Message>
void Prey::hearState(SlotState state, void (*take)(PreySlot&, const Message&)) {
  // The message gives the slot a whole new state. take adds what is particular to it, and is null
  // where the state has nothing beyond the common fields.
  connect(phase(), Session::heard<Message>(), [this, state, take](const Message& message) {
    if (message.slot >= kSlots) return;
    PreySlot& slot = game_.slots[message.slot];
    // Candidates start out empty, and the active prey survives only a change to FullList; for
    // Active, take puts in the prey from the message. The old slot.active can be read here because
    // the new value is complete before it is assigned.
    slot = {state, {}, state == SlotState::FullList ? slot.active : std::nullopt, message.free, message.cards};
    if (take) take(slot, message);
    // The candidates are shown here and not in refresh, since the smaller changes heard through
    // hearChange leave them as they are.
    if (hasUi()) showCandidates(panel(message.slot), slot);
    refresh(message.slot);
  });
}

void Prey::hearSlots() {
  hearState<event::PreyLocked>(SlotState::Locked, nullptr);
  hearState<event::PreyInactive>(SlotState::Inactive, nullptr);
  hearState<event::PreySelection>(SlotState::Selection, takeOffered);
  hearState<event::PreySelectionChangeMonster>(SlotState::Selection, takeOffered);
  hearState<event::PreyListSelection>(SlotState::FullList, [](PreySlot& slot, const event::PreyListSelection& list) {
    slot.candidates = raceCandidates(list.raceIds);
  });
  hearState<event::PreyActive>(SlotState::Active,
                               [](PreySlot& slot, const event::PreyActive& prey) { slot.active = prey; });

  // For messages that alter a single value of a slot, while its state and candidates stay.
  const auto hearChange = [this]<class Message>(void (*take)(PreySlot&, const Message&)) {
    connect(phase(), Session::heard<Message>(), [this, take](const Message& message) {
      if (message.slot >= kSlots) return;
      take(game_.slots[message.slot], message);
      refresh(message.slot);
    });
  };
  // The plus turns the lambda into a plain function pointer; from the lambda itself, Message could
  // not be deduced.
  hearChange(+[](PreySlot& slot, const event::PreyWildcardSelection& selection) { slot.wildcards = selection.cards; });
  hearChange(+[](PreySlot& slot, const event::PreyFreeRerolls& timer) { slot.freeMinutes = timer.minutes; });
  hearChange(+[](PreySlot& slot, const event::PreyTimeLeft& time) {
    // A time for a slot without an active prey is ignored.
    if (slot.active) slot.active->secondsLeft = time.seconds;
  });
}

void Prey::refresh(int slot) {
  const PreySlot shown = game_.slots[slot];
  if (game_.tracker) showTrackerRow(game_.tracker->window().find(slotId(slot)), shown);
  if (hasUi()) {
    showState(panel(slot), shown);
    showPrices(panel(slot), shown, purse(slot));
  }
  slotChanged(slot);
}

// The tracker

void Prey::addTracker() {
  const auto window = loadLayout<MiniWindow>("/game_prey/prey_tracker", nullptr);
  window->find("miniwindowTitle").setText(tr("Prey"));
  window->find("miniwindowIcon").change(&ComputedStyle::image, Image::load("/images/game/prey/icon-prey-widget"));
  game_.tracker = DockedWindow::create(
      phase(), {.buttonId = "preyTrackerButton", .tooltip = tr("Prey Tracker"), .icon = "/images/options/button_prey"},
      *window);
  for (int slot = 0; slot < kSlots; ++slot) refresh(slot);
}

void Prey::toggleTracker() {
  if (game_.tracker) game_.tracker->toggle();
}

// The dialog

void Prey::show() {
  // Called without a game, or in a game without preys, it hides what may still be open.
  if (!session().isOnline() || !session().hasFeature(Feature::GamePrey)) return hide();
  if (!hasUi()) buildDialog();
  showOnTop(ui());
  if (game_.button) game_.button->setOn(true);
  // The dialog opens with the states known so far; what the server answers to this request reaches
  // it through hearSlots.
  session().send(request::RequestPreyState());
}

void Prey::hide() {
  if (hasUi()) ui().hide();
  if (game_.button) game_.button->setOn(false);
  if (game_.infoBox) game_.infoBox->destroy();
}

Widget& Prey::panel(int slot) const { return ui().find(slotId(slot)); }

void Prey::buildDialog() {
  loadUi("/game_prey/prey");
  for (int slot = 0; slot < kSlots; ++slot) {
    connectSlot(slot);
    showCandidates(panel(slot), game_.slots[slot]);
    refresh(slot);
  }
  refreshPrices();
}

void Prey::connectSlot(int slot) {
  Widget& own = panel(slot);
  // An id may occur more than once within a panel, so the action is connected to every widget that
  // bears it.
  const auto onClick = [&](const char* id, std::function<void()> action) {
    for (Widget* button : own.descendantsById(id)) connect(&own, button->clicked, action);
  };
  onClick("choosePreyButton", [this, slot] { choose(slot); });
  onClick("rerollButton", [this, slot] { rerollList(slot); });
  onClick("selectPrey", [this, slot] { spendWildcards(slot, 1, PREY_ACTION_BONUSREROLL); });
  onClick("pickSpecificPrey", [this, slot] { spendWildcards(slot, 5, PREY_ACTION_REQUEST_ALL_MONSTERS); });
  for (const auto& [id, option] :
       {std::pair{"autoRerollCheck", PREY_OPTION_TOGGLE_AUTOREROLL}, {"lockPreyCheck", PREY_OPTION_TOGGLE_LOCK_PREY}})
    onClick(id, [this, slot, option = option, &box = own.find(id)] { setOption(slot, option, box.isChecked()); });
  onClick("shopPermButton", [] {
    if (auto* store = loaded<Store>()) store->showCategory("Extras", "Useful Things", "Permanent Prey Slot");
  });
  onClick("shopTempButton", [] {
    if (auto* store = loaded<Store>()) store->showPremiumBoost();
  });

  for (const char* id : {"list", "entries"})
    connect(&own, own.find<ListView>(id).selectionChanged,
            [this, slot] { showChoice(panel(slot), game_.slots[slot]); });
  Widget& search = own.find("searchEdit");
  connect(&own, search.textChanged, [this, slot] { filterCandidates(panel(slot), game_.slots[slot]); });
  connect(&own, own.find("bonus").hoverChanged, [this, slot](Widget&, bool isHovered) {
    if (isHovered) onHover(slot);
  });
}

// The target is a widget, the id of one as text, or a slot number. A number matches its slot in
// the loop and shows that slot's prey, while the other two are looked up by id. A widget that is
// not visible changes nothing.
void Prey::onHover(const Value& target) {
  const auto* widget = target.isObject() ? dynamic_cast<const Widget*>(target.object()) : nullptr;
  if (!hasUi() || (widget && !widget->isVisible())) return;
  Widget& description = ui().find("description");
  const std::string id = widget ? widget->id() : target.text();
  if (const char* text = hoverDescription(id)) description.setText(tr(text));
  // A general text comes first; if the widget lies in a slot's panel, the loop below replaces it
  // with the text for that slot.
  if (id == "pickSpecificPrey") description.setText(pickSpecificDescription({}));
  for (int slot = 0; slot < kSlots; ++slot) {
    const PreySlot& each = game_.slots[slot];
    // A slot without an active prey clears the description, so the text of another prey does not
    // stay there.
    if (target == Value(slot)) description.setText(each.active ? preyDescription(*each.active) : "");
    if (id == "pickSpecificPrey" && widget && widget->isInside(&panel(slot)))
      description.setText(pickSpecificDescription(each));
  }
}

// Wildcards are known from the slot and from the player's balance, and the larger number counts: a
// slot with 3 and a balance not yet known, taken as 0, give 3. There has to be a local player.
Purse Prey::purse(int slot) const {
  const LocalPlayer& player = needed(session().localPlayer());
  return {game_.rerollPrice, player.totalMoney(),
          std::max(game_.slots[slot].wildcards, player.resourceBalance(ResourceType::PreyWildcards).value_or(0)),
          player.values().premium};
}

void Prey::refreshPrices() {
  if (!hasUi()) return;
  for (int slot = 0; slot < kSlots; ++slot) showPrices(panel(slot), game_.slots[slot], purse(slot));
  const LocalPlayer& player = needed(session().localPlayer());
  ui().find("gold").setText(groupThousands(player.totalMoney()));
  ui().find("wildCards").setText(groupThousands(player.resourceBalance(ResourceType::PreyWildcards).value_or(0)));
}

void Prey::showMessage(const std::string& title, const std::string& text) {
  if (game_.infoBox) game_.infoBox->destroy();
  game_.infoBox = &tell(title, text);
}

// What the player does

void Prey::pay(int slot, Action action) {
  payments().send(request::SendPreyAction{static_cast<std::uint8_t>(slot), action});
}

void Prey::choose(int slot) {
  const Candidate* chosen = chosenCandidate(panel(slot), game_.slots[slot]);
  if (!chosen) return showMessage(tr("Error"), tr("Select monster to proceed."));
  // The chosen number goes out with one of two actions, depending on whether he picked from the
  // list of all monsters or from the offered selection.
  const bool isFromAll = game_.slots[slot].state == SlotState::FullList;
  session().send(request::SendPreyAction{static_cast<std::uint8_t>(slot),
                                         isFromAll ? PREY_ACTION_CHANGE_FROM_ALL : PREY_ACTION_MONSTERSELECTION,
                                         chosen->number});
}

// A free reroll of a slot without an active prey goes out at once, a free one that would end an
// active prey asks about that, and one with a price asks about the gold.
void Prey::rerollList(int slot) {
  const std::uint32_t price = game_.slots[slot].rerollPrice(game_.rerollPrice);
  const auto reroll = [this, slot] { pay(slot, PREY_ACTION_LISTREROLL); };
  if (price == 0 && game_.slots[slot].state != SlotState::Active) return reroll();
  if (price == 0)
    return askFirst(tr("Confirmation of Using List Reroll"),
                    tr("Your active prey ends when you get a new list. Do you want to continue?"), reroll);
  askFirst(tr("Confirmation of Using List Reroll"),
           tr("Do you want to spend %s gold for a List Reroll?\nYou current have %s gold available for the purchase.",
              groupThousands(price), groupThousands(purse(slot).gold)),
           reroll);
}

// count chooses the wording of the question alone; the request carries just the slot and the
// action.
void Prey::spendWildcards(int slot, int count, Action action) {
  const std::string left = std::to_string(purse(slot).wildcards);
  askFirst(tr("Confirmation of Using Prey Wildcards"),
           count == 1 ? tr("Are you sure you want to use 1 of your remaining %s Prey Wildcards?", left)
                      : tr("Are you sure you want to use 5 of your remaining %s Prey Wildcards?", left),
           [this, slot, action] { pay(slot, action); });
}

void Prey::setOption(int slot, Option option, bool on) {
  // This runs at once when an option is turned off, but only after the question when one is turned
  // on. By then the prey may have ended, and nothing is sent.
  const auto change = [this, slot](Option wanted) {
    std::optional<event::PreyActive>& prey = game_.slots[slot].active;
    if (!prey) return;
    const auto choose = [slot](Option option) {
      session().send(request::SendPreyAction{static_cast<std::uint8_t>(slot), PREY_ACTION_OPTION, option});
    };
    // The former option is switched off before the new one goes on: from auto reroll to lock it
    // sends the untoggle and then the lock, from none to lock the lock alone, and from lock to
    // none the untoggle alone.
    if (std::exchange(prey->option, wanted) != PREY_OPTION_UNTOGGLE) choose(PREY_OPTION_UNTOGGLE);
    if (wanted != PREY_OPTION_UNTOGGLE) choose(wanted);
    refresh(slot);
  };
  if (!on) return change(PREY_OPTION_UNTOGGLE);
  refresh(slot);  // the box stays empty until he has said yes
  askFirst(tr("Confirmation of Using Prey Wildcards"),
           tr(hoverDescription(option == PREY_OPTION_TOGGLE_AUTOREROLL ? "automaticBonusReroll" : "preyLock")),
           [change, option] { change(option); });
}

// Hides the dialog while the question is open and brings it back once the question is destroyed,
// whatever the answer. The dialog has to exist.
void Prey::askFirst(const std::string& title, const std::string& text, std::function<void()> yes) {
  Widget& dialog = ui();
  Widget& question = confirm(title, text, std::move(yes));
  dialog.hide();
  connect(&dialog, question.destroyed, [&dialog] {
    // The question may also go away after the game has ended, and then the dialog stays hidden.
    if (!session().isOnline()) return;
    showOnTop(dialog);
  });
}

}  // namespace qn
