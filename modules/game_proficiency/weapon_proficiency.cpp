/*
 * Carries the proficiency window through a game, from the state cleared at its start to the window
 * destroyed at its end. Messages about training are stored in training_ first, and then the top
 * bar, the board and the list are redrawn from it. Clicks on perks change only pendingSelections_,
 * which belong to the weapon in selected_ and reach training_ through applyPendingSelections.
 * Closing the window or changing the weapon by way of settleSelections therefore asks about
 * pending choices before they are dropped.
 */
#include "modules/game_proficiency/weapon_proficiency.h"

#include "engine/base/translate.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/things/thing_types.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_proficiency/perk_board.h"
#include "modules/game_proficiency/top_bar.h"
#include "modules/game_statsbars/stats_bars.h"

namespace qn::game_proficiency {
namespace {

constexpr int kButtonIndex = 21, kConfirmationMs = 200;

}  // namespace

MODULE(game_proficiency, WeaponProficiency, 1122)

void WeaponProficiency::onGameStart() {
  reset();
  // The result is not needed: without readable data the module still runs, with no entries. The
  // top bar is drawn from data_ below, so this comes first.
  loadProficiencyJson(true);
  const auto take = [this](const auto& message) {
    // Stored before onTrainingChange, which reads the new values back from training_.
    training_.take(message);
    onTrainingChange(message.itemId);
  };
  connect(phase(), Session::heard<event::WeaponProficiencyInfo>(),
          [take](const event::WeaponProficiencyInfo& info) { take(info); });
  connect(phase(), Session::heard<event::WeaponProficiencyExperience>(),
          [this, take](const event::WeaponProficiencyExperience& gained) {
            take(gained);
            updateProficiencyHighlight();
          });
  if (LocalPlayer* player = session().localPlayer()) {
    // inventoryChanged tells only of later changes, so the weapon already in hand is asked about
    // here.
    if (const Item* weapon = player->inventoryItem(InventorySlot::Left)) training_.askAbout(weapon->id());
    connect(phase(), player->inventoryChanged, [this](InventorySlot slot, Item* now, Item*) {
      if (slot != InventorySlot::Left) return;
      // An emptied hand gives null: there is nothing to ask, but the top bar still has to change.
      if (now) training_.askAbout(now->id());
      updateTopBarProficiency();
    });
  }

  if (auto* toolbar = loaded<Toolbar>())
    button_ =
        &toolbar->addToggleButton(phase(), {"ProficiencyButton", tr("Open Weapon Proficiency"),
                                            "/images/options/button_proficiency", [this] { toggle(); }, kButtonIndex});
  if (auto* screen = loaded<GameInterface>())
    screen->thingMenu().supply(phase(), MenuEntry::WeaponProficiency, {.chosen = [this](const MenuThings& things) {
                                 // Null when the thing is not an item; requestOpenWindow then
                                 // looks to the left hand.
                                 requestOpenWindow(dynamic_cast<Item*>(things.look.get()));
                               }});
  if (auto* bars = loaded<StatsBars>()) connect(phase(), bars->layoutChanged, [this] { initTopBarProficiency(); });
  initTopBarProficiency();
}

void WeaponProficiency::onGameEnd() {
  destroyUi();
  reset();
}

void WeaponProficiency::reset() {
  training_ = {};
  itemList_.reset();
  selected_.reset();
  pendingSelections_.clear();
  firstItemRequested_ = nullptr;
  // A stale flag left true would keep onTrainingChange from queueing a refresh in the next game.
  allProficiencyRequested_ = isListStale_ = false;
}

bool WeaponProficiency::loadProficiencyJson(bool skipItemCache) {
  data_ = {};
  const std::string& path = ThingTypes::the().proficiencyFile();
  const std::optional<std::string> text = path.empty() ? std::nullopt : Files::the().read(path);
  try {
    // A missing file, JSON that cannot be decoded and content that read() refuses all end in
    // false.
    if (!text || !data_.read(jsonDecode(*text))) return false;
  } catch (const std::exception&) {
    return false;
  }
  if (!skipItemCache) createItemCache();
  return true;
}

void WeaponProficiency::onTrainingChange(int itemId) {
  const LocalPlayer* player = session().localPlayer();
  const Item* inHand = player ? player->inventoryItem(InventorySlot::Left) : nullptr;
  // The top bar follows the weapon in hand even while the window is closed; the rest is needed
  // only when it is open.
  if (inHand && inHand->id() == itemId) updateTopBarProficiency();
  if (!isOpen()) return;
  if (selected_ && selected_->originalId == itemId) displayPerks();
  // Coalesced: the answer for all weapons is one message for each.
  if (!std::exchange(isListStale_, true)) addEvent(phase(), [this] { refreshItemList(); });
}

// The two buttons

void WeaponProficiency::initTopBarProficiency() {
  // Destroying the former owner ends its connection, so a repeated call does not leave two
  // handlers that toggle twice on one click.
  if (const Ref<Object> before = std::exchange(topBar_, make<Object>())) before->destroy();
  const Widget* widget = topBarWidget();
  if (Widget* button = widget ? widget->childById("proficiencyButton") : nullptr) {
    button->setTooltip(tr("Open Weapon Proficiency"));
    connect(topBar_.get(), button->clicked, [self = Weak<WeaponProficiency>(this)] {
      if (self) self->toggle();
    });
  }
  updateTopBarProficiency();
}

void WeaponProficiency::updateTopBarProficiency() { updateTopBar(data_, training_); }

void WeaponProficiency::updateProficiencyHighlight() {
  updateTopBarProficiency();
  // show() puts out both glows, and hide() calls this to light them again if a perk is still
  // unused.
  for (const char* id : {"highlight", "brightButton"})
    if (Widget* glow = button_ ? button_->childById(id) : nullptr) glow->setVisible(training_.hasUnusedPerk);
}

// Closing

void WeaponProficiency::toggle() {
  if (isOpen())
    onCloseWindow();
  else
    requestOpenWindow(nullptr);
}

void WeaponProficiency::hide() {
  if (warningWindow_) warningWindow_->destroy();
  // Pending choices are dropped here without a question, so callers that want them kept settle or
  // apply them first.
  selected_.reset();
  pendingSelections_.clear();
  if (hasUi()) ui().hide();
  if (button_) button_->setOn(false);
  updateProficiencyHighlight();
}

bool WeaponProficiency::onCloseWindow() {
  return settleSelections([this] { hide(); });
}

bool WeaponProficiency::settleSelections(const std::function<void()>& then) {
  if (pendingSelections_.empty()) {
    then();
    return true;
  }
  // then is copied into the answers because they run after this call has returned.
  const auto save = [this, then] {
    applyPendingSelections();
    then();
  };
  const auto drop = [this, then] {
    pendingSelections_.clear();
    then();
  };
  // On Cancel then is never run. The list may already mark the weapon that was clicked, and the
  // refresh moves the mark back to the selected one.
  warningWindow_ =
      &ask(tr("Save?"),
           tr("You did not save the changes you have made to your perks.\n\nWould you like to save your perks?"),
           {{tr("Yes"), save}, {tr("No"), drop}, {tr("Cancel"), [this] { refreshItemList(); }}});
  return false;
}

// The selected weapon

void WeaponProficiency::selectItem(MarketItem weapon) {
  if (!hasUi()) return;
  // An open question concerns the former weapon; answered later, its Yes would apply to the new
  // one.
  if (warningWindow_) warningWindow_->destroy();
  selected_ = weapon;
  pendingSelections_.clear();
  buildBoard(ui(), weapon, selectedEntry(),
             [self = Weak<WeaponProficiency>(this)](Widget& icon) { self->onPerkClick(icon); });
  displayPerks();
  // The board shows what is known so far; the answer redraws it through onTrainingChange.
  training_.askAbout(weapon.originalId);
}

void WeaponProficiency::changeTo(const MarketItem& weapon) {
  if (selected_ && selected_->originalId == weapon.originalId) return;
  // The weapon is captured by value, as itemList_ may be rebuilt before the player answers.
  settleSelections([this, weapon] {
    selectItem(weapon);
    refreshItemList();
  });
}

const ProficiencyEntry* WeaponProficiency::selectedEntry() const {
  return selected_ ? data_.getContentById(data_.getProficiencyIdForItem(selected_->facts())) : nullptr;
}

Perks WeaponProficiency::chosenPerks() const {
  Perks perks = pendingSelections_;
  // merge keeps the levels already present: pending 2:3 with saved 1:1 and 2:1 gives 1:1 and 2:3.
  // It takes from its argument, hence the copy.
  if (selected_) perks.merge(Perks(training_.of(selected_->originalId).perks));
  return perks;
}

void WeaponProficiency::displayPerks() {
  if (!hasUi() || !selected_) return;
  const TrainingProgress& saved = training_.of(selected_->originalId);
  // Choosing a saved perk again leaves nothing to apply: with 2:1 saved, a click on 2:3 and then
  // on 2:1 empties the pending choices and disables the button.
  std::erase_if(pendingSelections_, [&](const auto& choice) { return std::ranges::count(saved.perks, choice) > 0; });
  drawBoard(ui(), selectedEntry(), ladderOf(data_, selected_->facts()), {saved.exp, chosenPerks()});
  updateApplyButtonState();
}

void WeaponProficiency::updateApplyButtonState() {
  if (!hasUi()) return;
  ui().find("apply").setEnabled(!pendingSelections_.empty());
  ui().find("reset").setEnabled(selected_ && !training_.of(selected_->originalId).perks.empty());
}

void WeaponProficiency::onPerkClick(Widget& icon) {
  const auto level = static_cast<int>(icon.field("levelIndex").whole()),
             position = static_cast<int>(icon.field("perkIndex").whole());
  // Levels and positions count from 1.
  if (!selected_ || level < 1 || position < 1 || icon.field("blocked").isTrue()) return;
  // A second click on a pending perk withdraws it; another position at the same level replaces it,
  // so a level has one choice at most.
  if (const auto pending = pendingSelections_.find(level);
      pending != pendingSelections_.end() && pending->second == position)
    pendingSelections_.erase(pending);
  else
    pendingSelections_[level] = position;
  displayPerks();
}

void WeaponProficiency::applyPendingSelections() {
  // The full set is taken before the pending choices are cleared, because apply gets the saved
  // perks along with the new ones.
  const Perks perks = chosenPerks();
  if (!selected_ || perks.empty()) return;
  const int itemId = selected_->originalId;
  pendingSelections_.clear();
  training_.apply(itemId, perks);
  training_.hasUnusedPerk = false;
  // Also when the window is closed by then: a refusal has no message of its own.
  scheduleEvent(
      phase(), [this, itemId] { training_.askToConfirm(itemId); }, kConfirmationMs);
  displayPerks();
  updateProficiencyHighlight();
}

void WeaponProficiency::onOkClick() {
  if (!pendingSelections_.empty()) applyPendingSelections();
  hide();
}

void WeaponProficiency::onResetClick() {
  pendingSelections_.clear();
  // applyPendingSelections returns on an empty set, so the empty one is applied directly.
  if (selected_) training_.apply(selected_->originalId, {});
  displayPerks();
}

}  // namespace qn::game_proficiency
