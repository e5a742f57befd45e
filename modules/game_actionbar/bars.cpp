/*
 * Builds the action bars at the bottom, left and right of the game screen, sizes the panels around
 * them and keeps their slots current. Store signals refill slots, option signals redraw or
 * rearrange them, and from startGame to endGame server messages drive them too. Those messages
 * write cooldown ends, learned spells and the like into one Readiness, shared by the bars and the
 * open multi-action panel; forAll then runs the matching SlotButton method over the slots and
 * sub-slots. Content is shown only while isInGame_ holds, so that flag must be set before filling.
 */
#include "modules/game_actionbar/bars.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/combat.h"
#include "modules/client_options/options.h"

namespace qn::game_actionbar {
namespace {

/// By Side: ids in the game screen.
constexpr struct {
  const char *panel, *lock;
} kHolders[] = {{"gameBottomActionPanel", "bottomLock"},
                {"gameLeftActionPanel", "leftLock"},
                {"gameRightActionPanel", "rightLock"}};
constexpr Side kSides[] = {Side::Bottom, Side::Left, Side::Right};

// A change of one of these alters only how slots look, so onOptionChange redraws them and leaves
// the layout alone.
constexpr std::string_view kDisplayOptions[] = {"graphicalCooldown",   "cooldownSecond",    "actionTooltip",
                                                "showSpellParameters", "showHKObjectsBars", "showAssignedHKButton"};
// ms of debounce: a cast starts several cooldowns, and multi-actions choose only once.
constexpr int kBeforeChoice = 50;

// Numbers start at 1 and run side by side: with three bars to a side, Bottom starts at 1, Left at
// 4 and Right at 7.
int firstBarOf(Side side) { return static_cast<int>(side) * kBarsOfSide + 1; }
const auto& holderOf(Side side) { return kHolders[static_cast<int>(side)]; }

}  // namespace

Bars::Bars(Widget& screen, Store& store) : screen_(&screen), store_(&store) {
  // Pushed in the order of their numbers, because bar() finds number n at index n - 1.
  for (int number = 1; number <= kBars; ++number)
    bars_.push_back(std::make_unique<ActionBar>(number, screen.find(holderOf(sideOf(number)).panel), readiness_));
  // The first bar of a side stands for the whole side: its lock state decides which way the click
  // turns the others.
  for (const Side side : kSides)
    connect(this, screen.find(holderOf(side).lock).clicked,
            [side] { setSideLocked(side, !isBarLocked(firstBarOf(side))); });
  connect(this, optionChanged(), [this](const std::string& name) { onOptionChange(name); });
  // Letters have other widths at another scale.
  connect(this, Window::the().repaintNeeded, [this] { forAll(&SlotButton::updateCaption); });
  connect(this, store.setChanged, [this] { fill(); });
  connect(this, store.slotChanged, [this](SlotId id) { fill(id); });
  arrange();
}

void Bars::destroy() {
  Object::destroy();
  bars_.clear();
  // With bars_ empty no bar counts as shown, so this hides the locks and shrinks the panels to
  // nothing.
  for (const Side side : kSides) arrange(side);
}

// The check is against bars_ as it is now, so loops that run while bar(number) is not null also
// end correctly after destroy() has emptied it.
ActionBar* Bars::bar(int number) const {
  return number >= 1 && number <= std::ssize(bars_) ? bars_[number - 1].get() : nullptr;
}

SlotButton* Bars::slot(SlotId id) const {
  return id.exists() && bar(id.bar) ? bar(id.bar)->slots()[id.slot - 1].get() : nullptr;
}

void Bars::forAll(void (SlotButton::*update)()) {
  for (int number = 1; bar(number); ++number)
    for (const Ref<SlotButton>& slot : bar(number)->slots()) (*slot.*update)();
  // Walks a copy, since an update that closes the panel clears subSlots in the middle of the loop.
  // The weak references skip buttons that are gone.
  for (const Weak<SlotButton>& sub : std::vector(subSlots))
    if (sub) (sub.get()->*update)();
}

// Their places

void Bars::arrange() {
  for (const Side side : kSides) arrange(side);
  updateVisibleWidgets();
}

void Bars::arrange(Side side) {
  int shown = 0;
  for (int number = firstBarOf(side); number < firstBarOf(side) + kBarsOfSide && bar(number); ++number) {
    // Places are counted among the shown bars only: with the second of three hidden, the first
    // gets 0 and the third gets 1, so no gap stays between them.
    bar(number)->place(isBarShown(number) ? std::optional(shown++) : std::nullopt);
    bar(number)->widget().setField("locked", isBarLocked(number));
  }
  Widget *panel = screen_->descendantById(holderOf(side).panel), *lock = screen_->descendantById(holderOf(side).lock);
  if (!panel || !lock) return;
  // With no bar shown room is 0, and the max below keeps the lock from a size of -2. Otherwise the
  // lock ends 2 short of the room, while the panel is 2 larger at the bottom and 1 larger at the
  // sides.
  const int room = shown * ActionBar::kPitch;
  lock->setVisible(shown > 0);
  lock->setOn(isBarLocked(firstBarOf(side)));
  if (side == Side::Bottom) {
    lock->setHeight(std::max(room - 2, 0));
    panel->setHeight(shown > 0 ? room + 2 : 0);
  } else {
    lock->setWidth(std::max(room - 2, 0));
    panel->setWidth(shown > 0 ? room + 1 : 0);
  }
}

void Bars::updateVisibleWidgets() {
  for (int number = 1; bar(number); ++number) bar(number)->updateVisibleWidgets();
}

void Bars::onOptionChange(const std::string& name) {
  if (std::ranges::count(kDisplayOptions, name) > 0) return forAll(&SlotButton::redraw);
  if (!name.starts_with("actionBar") && !name.starts_with("allActionBar")) return;
  // Must come before arrange(): the widgets still show the old state here, and the difference from
  // the options tells which bars the store has to hear about.
  for (int number = 1; bar(number); ++number)
    if (bar(number)->widget().isShown() != isBarShown(number))
      store_->setBarVisibility(visibilityOption(number), isBarShown(number));
  arrange();
}

// Their content

void Bars::startGame(Object* game) {
  // Set before fill(), which would otherwise hand out empty content.
  isInGame_ = true;
  fill();
  hearServer(game);
}

void Bars::endGame() {
  // A choice still scheduled may end with the game; if isChoiceDue_ stayed true, cooldownStarted
  // would never schedule another. Readiness is emptied in place, as bars and panel hold the same
  // object.
  isInGame_ = isChoiceDue_ = false;
  *readiness_ = {};
  fill();
}

void Bars::fill() {
  for (int bar = 1; bar <= kBars; ++bar)
    for (int slot = 1; slot <= kSlots; ++slot) fill({bar, slot});
}

void Bars::fill(SlotId id) {
  if (SlotButton* button = slot(id)) button->setContent(isInGame_ ? store_->content(id) : SlotContent());
}

void Bars::hearServer(Object* game) {
  // The choice goes first, so that updateState works with the sub-action just chosen.
  const auto updateStates = [this] {
    forAll(&SlotButton::chooseSubAction);
    forAll(&SlotButton::updateState);
  };
  // The local player must exist by now, so startGame cannot be called before the session has one.
  LocalPlayer& player = needed(session().localPlayer());
  connect(game, player.manaChanged, updateStates);
  connect(game, player.soulChanged, updateStates);
  connect(game, player.vocationChanged, updateStates);
  connect(game, player.inventoryChanged, updateStates);
  // A signal that leaves the level itself unchanged cannot change what the character may use, so
  // it is passed over.
  connect(game, player.levelChanged, [=](int level, int, int before) {
    if (level != before) updateStates();
  });
  connect(game, Session::heard<event::UpdateInventoryItems>(), updateStates);

  connect(game, Session::heard<event::SpellCooldown>(), [this, game](const event::SpellCooldown& cooldown) {
    // Delays are stored as end times: a delay of 2000 heard at clock 10000 ends at 12000. A later
    // message for the same spell replaces the end.
    readiness_->spellEnds[cooldown.spellId] = clockMillis() + cooldown.delay;
    cooldownStarted(game);
  });
  connect(game, Session::heard<event::SpellGroupCooldown>(), [this, game](const event::SpellGroupCooldown& cooldown) {
    readiness_->groupEnds[static_cast<SpellGroup>(cooldown.groupId)] = clockMillis() + cooldown.delay;
    cooldownStarted(game);
  });
  // No new choice here: findNextAvailableAction looks at spell and group ends, not at multiUseEnd,
  // so only the shown cooldown changes.
  connect(game, Session::heard<event::MultiUseCooldown>(), [this](const event::MultiUseCooldown& cooldown) {
    readiness_->multiUseEnd = clockMillis() + cooldown.delay;
    forAll(&SlotButton::updateCooldown);
  });
}

// The message replaces the whole list. Its client ids are turned into spell ids, which
// playerCanUseSpell looks up; ids without a known spell are dropped.
void Bars::onSpellsChange(const event::SpellsChange& spells) {
  readiness_->learned.clear();
  for (const int clientId : spells.clientIds)
    if (const Spell* spell = spellByClientId(clientId)) readiness_->learned.insert(spell->id);
  forAll(&SlotButton::chooseSubAction);
  forAll(&SlotButton::updateState);
}

void Bars::onHotkeyItems(const event::HotkeyItems& named) {
  // The first description heard for an item stays; try_emplace ignores later ones.
  for (const event::HotkeyItem& each : named.items) readiness_->itemNames.try_emplace(each.item.id, each.description);
}

void Bars::onPassiveData(const event::PassiveData& passive) {
  readiness_->hasPassive = passive.maximum > 0;
  // Seconds become milliseconds, so 90 gives 90000; the cast comes first so that the product is
  // computed in 64 bits.
  readiness_->passiveEnd = clockMillis() + std::int64_t{passive.current} * 1000;
  forAll(&SlotButton::updateState);
  forAll(&SlotButton::updateCooldown);
}

void Bars::cooldownStarted(Object* game) {
  forAll(&SlotButton::updateCooldown);
  // Only the first cooldown of a burst schedules a choice. If a spell's cooldown comes at 0 ms and
  // its group's at 3 ms, both update the display, but one choice runs, at about 50 ms, when both
  // ends are known.
  if (std::exchange(isChoiceDue_, true)) return;
  const auto choose = [this] {
    isChoiceDue_ = false;
    forAll(&SlotButton::chooseSubAction);
  };
  scheduleEvent(game, choose, kBeforeChoice);
}

}  // namespace qn::game_actionbar
