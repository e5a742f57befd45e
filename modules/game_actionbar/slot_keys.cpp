/*
 * Runs slots by key. bind() maps each free key to its slot and tells the slots which key to show;
 * it runs again whenever the set, the keys, the chat mode or the presets change. Keys on the game
 * screen go through onKey(), and those that reach the root while the screen lacks focus are
 * handled there. Both ways use slotFor() and end in onExecuteAction(), which checks the rate limit
 * before perform() acts by the action's type.
 */
#include "modules/game_actionbar/slot_keys.h"

#include "engine/things/thing_types.h"
#include "engine/toolkit/input_router.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_hotkeys/hotkeys.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/item_uses.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/players.h"

namespace qn::game_actionbar {
namespace {

void use(const WantedItem& item) {
  const ThingType* type = ThingTypes::the().thingType(item.id);
  const bool isContainer = type && type->has(ThingAttribute::Container);
  // For a container the key works as a switch: open ones of this id are closed, and it is used
  // only when there were none to close.
  if (!isContainer || !closeContainersOf(item.id)) item.use();
}

void equip(const Action& action) {
  auto* messages = loaded<TextMessages>();
  if (!WantedItem{action.itemId}.equip(tierInGame(action)) && messages)
    messages->displayFailure(tr("Open the container that holds this object first."));
}

// Collects primary and secondary keys alike. bind() leaves all of these to their present owners.
std::set<std::string> keysOfPreset(ChatMode mode) {
  std::set<std::string> keys;
  const auto add = [&](const KeyPair& pair) { keys.insert({pair.primary, pair.secondary}); };
  for (const Ref<KeyAction>& action : keybind().actions())
    add(keybind().keys(*action, mode, keybind().presets().current()));
  for (const Hotkey& hotkey : keybind().presets().hotkeys(mode)) add(hotkey.keys);
  return keys;
}

/// What goes on or off does so once for each press.
bool repeats(UseType type) { return type != UseType::Equip && type != UseType::Use && type != UseType::SpecialAction; }

}  // namespace

// A subType of 0 or more marks the item as located; a negative one leaves it to be found by its id
// alone.
void perform(const Action& action) {
  // The server does not look for a fluid.
  const WantedItem item{
      .id = action.itemId, .subType = static_cast<std::int16_t>(action.subType), .isLocated = action.subType >= 0};
  switch (action.type) {
    case UseType::UseOnYourself:
      return item.useOnSelf();
    case UseType::UseOnTarget:
      return item.useOnTarget();
    case UseType::SelectUseTarget:
      return item.aim();
    case UseType::UseAtCursorPosition:
      item.useAtPointer();
      return;
    case UseType::Equip:
      return equip(action);
    case UseType::Use:
      return use(item);
    case UseType::ChatText:
      return action.sendAutomatically ? sayByKey(action.text) : offerInChat(action.text);
    case UseType::SpecialAction:
      if (const SpecialAction* special = specialActionNamed(action.special)) special->run();
      return;
    case UseType::None:
    case UseType::PassiveAbility:
      return;
  }
}

void onExecuteAction(SlotButton& slot, bool isRepeat) {
  if (isRepeat && !repeats(slot.action().type)) return;
  // takeTurn() comes last because it starts the next block. A trigger that fails an earlier check
  // thus does not use up the turn.
  if (!loaded<GameInterface>() || !session().isOnline() || !slot.takeTurn(isRepeat)) return;
  perform(Action(slot.action()));  // what it does may change the slot
}

SlotKeys::SlotKeys(Widget& screen, Bars& bars, Store& store) : bars_(&bars), store_(&store) {
  // Being first lets a slot's key win over the game screen's other bindings.
  connect(
      this, screen.keyDown, [this](int key, int modifiers) { return onKey(key, modifiers, {}); }, Order::First);
  connect(
      this, screen.keyPressed, [this](int key, int modifiers, int heldMs) { return onKey(key, modifiers, heldMs); },
      Order::First);
  // A potion is needed under an open window too. What that uses itself does not come here.
  connect(this, root().keyPressed, [this, &screen](int key, int modifiers, int heldMs) {
    // The screen must be out of focus here, because onKey() passes its keys on to the root and the
    // slot would otherwise run twice.
    const Ref<SlotButton> slot = screen.isFocused() ? nullptr : slotFor(keyComboOf(key, modifiers));
    if (slot) onExecuteAction(*slot, heldMs > 0);
  });
  const auto bindAnew = [this] { bind(); };
  connect(this, store.setChanged, bindAnew);
  connect(this, store.keysChanged, bindAnew);
  connect(this, keybind().chatModeChanged, bindAnew);
  connect(this, keybind().presets().changed, bindAnew);
  if (auto* manager = loaded<Hotkeys>()) connect(this, manager->keysChanged, bindAnew);
  bind();
}

// Builds the map from scratch, so keys that were removed or taken over since the last time vanish
// from it.
void SlotKeys::bind() {
  const ChatMode mode = keybind().chatMode();
  const std::set<std::string> taken = keysOfPreset(mode);
  const auto* manager = loaded<Hotkeys>();
  slots_.clear();
  std::map<SlotId, std::string> keys;
  for (const auto& [id, stored] : store_->keysInForce(mode)) {
    // Keys are brought to one form here and again in slotOf(), so that different spellings of a
    // combination match.
    const std::string combo = canonicalKeyCombo(stored);
    // Skipped are slots that do not exist, unset keys, and keys held by the preset or the hotkey
    // manager.
    if (!id.exists() || combo.empty() || taken.contains(combo) || (manager && manager->isHotkeyUsedByManager(combo)))
      continue;
    slots_[combo] = id;
    keys[id] = combo;
  }
  // All slots are visited, not just those with a key, so that one which lost its key gets an empty
  // one and hides its label.
  for (int bar = 1; bar <= kBars; ++bar)
    for (int slot = 1; slot <= kSlots; ++slot) {
      const auto found = keys.find({bar, slot});
      if (SlotButton* button = bars_->slot({bar, slot})) button->setHotkey(found == keys.end() ? "" : found->second);
    }
}

SlotButton* SlotKeys::slotOf(const std::string& combo) const {
  const auto found = slots_.find(canonicalKeyCombo(combo));
  return found == slots_.end() ? nullptr : bars_->slot(found->second);
}

bool SlotKeys::removeHotkeyFromActionBar(const std::string& combo) {
  const SlotButton* slot = slotOf(combo);
  // The order matters: the key is removed from the store only once its slot is known to be on a
  // bar that is shown.
  return slot && isBarShown(slot->place().slot.bar) &&
         store_->removeKey(canonicalKeyCombo(combo), keybind().chatMode());
}

SlotButton* SlotKeys::slotFor(const std::string& combo) const {
  SlotButton* slot = slotOf(combo);
  // An empty slot does not claim its key, which is then left to others.
  return slot && !slot->action().isEmpty() && hotkeyBlocks().canPerformKeyCombo(combo) ? slot : nullptr;
}

// Without heldMs this is the key-down, 0 is the first press, and more is a repeat. A tap thus runs
// the slot once, on the key-down.
bool SlotKeys::onKey(int key, int modifiers, std::optional<int> heldMs) {
  // The reference keeps the slot alive while its action runs, as that may change the bars.
  const Ref<SlotButton> slot = slotFor(keyComboOf(key, modifiers));
  const auto* game = loaded<GameInterface>();
  // With Ctrl or Alt, a slot comes before the chat's line, but not before a search.
  const bool mayBeWritten = !(modifiers & ~ShiftModifier) || (game && game->isFocusHeld());
  // Returning false leaves the key to the other handlers, such as the chat's line when the key
  // would write text.
  if (!slot || (mayBeWritten && InputRouter::the().writesText(key, modifiers))) return false;
  // The first press follows the key-down, which has run the slot.
  if (heldMs != 0) onExecuteAction(*slot, heldMs.has_value());
  // Only the game screen's bindings are overridden. Handlers on the root widget, such as those of scripts, still get
  // the key.
  heldMs ? root().keyPressed(root(), key, modifiers, *heldMs) : root().keyDown(root(), key, modifiers);
  // The key counts as handled even if the rate limit refused the action, so it does not fall
  // through to another binding.
  return true;
}

}  // namespace qn::game_actionbar
