/*
 * Keeps the registered actions and ties each to the keyboard with the keys it has in the current
 * preset and chat mode. Keys are looked up in the presets first and fall back to the action's
 * defaults; a change of preset or mode leads to bindAll(), which replaces the bindings. Questions
 * about who uses a combination are answered from the actions, the stored hotkeys and the
 * registered holders. Actions whose owner has ended are swept out when actions are added, listed
 * or rebound.
 */
#include "modules/corelib/keybind/keybind.h"

#include <algorithm>
#include <array>

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/keyboard.h"

namespace qn {

namespace {

constexpr ChatMode kChatModes[] = {ChatMode::On, ChatMode::Off};

/// They move the character in every preset.
bool isReserved(std::string_view combo) {
  constexpr std::string_view kReserved[] = {"Up", "Down", "Left", "Right"};
  return std::ranges::find(kReserved, combo) != std::end(kReserved);
}

}  // namespace

// Defaults are kept in canonical form, so they can be compared as text. Without a widget the root
// is taken, so an empty widget_ later means that the widget has ended.
KeyAction::KeyAction(const Description& description)
    : category_(description.category),
      name_(description.name),
      isAlone_(description.alone),
      defaults_{{canonicalKeyCombo(description.primary.chatOn), canonicalKeyCombo(description.secondary.chatOn)},
                {canonicalKeyCombo(description.primary.chatOff), canonicalKeyCombo(description.secondary.chatOff)}},
      widget_(description.widget ? description.widget : &root()) {}

void KeyAction::bind(const KeyPair& keys) {
  for (const Ref<Slot>& slot : bound_) slot->disconnect();
  bound_.clear();
  Widget* widget = widget_.get();
  if (!widget) return;
  // The binding must not be owned by the code that changes the keys, which may end before the action does.
  const CodeOwnerScope nobody(nullptr);
  // A secondary key equal to the primary becomes empty and is skipped; otherwise one press would
  // fire the action twice.
  for (const std::string& combo : {keys.primary, keys.secondary == keys.primary ? "" : keys.secondary}) {
    if (combo.empty()) continue;
    bound_.push_back(keyboard().bindKeyDown(
        this, combo, [this] { return pressed(*this); }, *widget, isAlone_));
    bound_.push_back(keyboard().bindKeyUp(
        this, combo, [this] { return released(*this); }, *widget, isAlone_));
    bound_.push_back(keyboard().bindKeyPress(
        this, combo, [this](int, int ticks) { return repeated(*this, ticks); }, *widget));
  }
}

Keybind& keybind() {
  static Keybind keybind;
  return keybind;
}

Keybind::Keybind() {
  // The instance is created by the first call of keybind(), whichever code makes it, so these
  // connections are given no code as owner.
  const CodeOwnerScope nobody(nullptr);
  connect(nullptr, presets_.changed, [this] { bindAll(); });
  InputRouter::the().usedModifiers = [this](int key, int modifiers) { return usedModifiers(key, modifiers); };
}

void Keybind::dropEnded() {
  std::erase_if(actions_, [](const Ref<KeyAction>& action) {
    if (action->owner_) return false;
    action->destroy();
    return true;
  });
}

void Keybind::bindAll() {
  dropEnded();
  for (const Ref<KeyAction>& action : std::vector(actions_)) action->bind(keys(*action, chatMode_, presets_.current()));
}

// Looks at defaults only: what the player chose for himself cannot keep a new action from being
// added.
const KeyAction* Keybind::owner(const std::string& combo, ChatMode mode) const {
  for (const Ref<KeyAction>& action : actions_)
    if (action->defaults().in(mode).has(combo)) return action.get();
  return nullptr;
}

bool Keybind::isAllowed(const KeyAction& action) const {
  for (const Ref<KeyAction>& other : actions_) {
    // Compared by index, because the presets store keys under it: two actions with one index would
    // share their keys.
    if (other->index() != action.index()) continue;
    warning("Keybind for [{}: {}] is already in use", action.category(), action.name());
    return false;
  }
  for (std::string KeyPair::*place : {&KeyPair::primary, &KeyPair::secondary}) {
    // Modes are checked apart, so two actions may share a default key if one has it with chat on
    // and the other with chat off.
    for (ChatMode mode : kChatModes) {
      const KeyAction* other = owner(action.defaults().in(mode).*place, mode);
      if (!other) continue;
      error("Default {} key (Chat Mode {}) assigned to [{}: {}] is already in use by [{}: {}]",
            place == &KeyPair::primary ? "primary" : "secondary", mode == ChatMode::On ? "On" : "Off",
            action.category(), action.name(), other->category(), other->name());
      return false;
    }
  }
  return true;
}

Ref<KeyAction> Keybind::add(Object* owner, const KeyAction::Description& description) {
  dropEnded();
  Ref<KeyAction> action = make<KeyAction>(description);
  action->owner_ = owner;
  // Checked before the action joins the list, or it would clash with itself. A refused one is
  // returned unbound, so the caller can connect to it without a null check.
  if (isAllowed(*action)) {
    actions_.push_back(action);
    action->bind(keys(*action, chatMode_, presets_.current()));
  }
  return action;
}

std::vector<Ref<KeyAction>> Keybind::actions() {
  dropEnded();
  std::vector<Ref<KeyAction>> sorted = actions_;
  std::ranges::sort(sorted, {},
                    [](const Ref<KeyAction>& action) { return std::tie(action->category(), action->name()); });
  return sorted;
}

void Keybind::setChatMode(ChatMode mode) {
  if (mode == chatMode_) return;
  chatMode_ = mode;
  // Keys are bound before the signal, so listeners already find the new ones in place.
  bindAll();
  chatModeChanged();
}

KeyPair Keybind::keys(const KeyAction& action, ChatMode mode, const std::string& preset) {
  // The set of keys is a temporary here; the pair is copied out of it before it goes.
  return presets_.keys(preset, action.index()).value_or(action.defaults()).in(mode);
}

bool Keybind::setKey(const KeyAction& action, Place place, std::string_view combo, ChatMode mode,
                     const std::string& preset) {
  // Starts from all keys of the action, so the other place and the other mode keep theirs when the
  // set is stored.
  ActionKeys keys = presets_.keys(preset, action.index()).value_or(action.defaults());
  KeyPair& pair = keys.in(mode);
  std::string& set = place == Place::Primary ? pair.primary : pair.secondary;
  std::string& other = place == Place::Primary ? pair.secondary : pair.primary;
  set = canonicalKeyCombo(combo);
  // With F1 as primary and F2 as secondary, giving F2 to the primary place leaves F2 there,
  // empties the secondary and returns true. Emptying both places is no clash.
  const bool isTaken = !set.empty() && set == other;
  if (isTaken) other.clear();
  presets_.setKeys(preset, action.index(), keys);
  return isTaken;
}

void Keybind::resetKeys(const std::string& preset) {
  std::vector<std::string> indices;
  // Only registered actions are named, so stored keys of others stay.
  for (const Ref<KeyAction>& action : actions()) indices.push_back(action->index());
  presets_.resetKeys(preset, indices);
}

bool Keybind::isTaken(const std::string& combo, ChatMode mode) {
  if (isReserved(combo)) return true;
  const auto hotkeys = presets_.hotkeys(mode);
  return std::ranges::any_of(actions(), [&](const auto& a) { return keys(*a, mode, presets_.current()).has(combo); }) ||
         std::ranges::any_of(hotkeys, [&](const Hotkey& hotkey) { return hotkey.keys.has(combo); });
}

bool Keybind::isChosen(const std::string& combo, ChatMode mode) {
  return std::ranges::any_of(actions(), [&](const Ref<KeyAction>& action) {
    return keys(*action, mode, presets_.current()).has(combo) && !action->defaults().in(mode).has(combo);
  });
}

std::string Keybind::warningOf(const std::string& combo, ChatMode mode) const {
  for (const KeyHolder& holder : holders.entries())
    if (holder.has(combo, mode)) return holder.warning;
  return {};
}

std::string Keybind::userOf(const std::string& combo, ChatMode mode) {
  for (const Ref<KeyAction>& action : actions())
    if (keys(*action, mode, presets_.current()).has(combo)) return tr(action->name());
  for (const KeyHolder& holder : holders.entries())
    if (holder.has(combo, mode)) return holder.name;
  return {};
}

bool Keybind::isHeldBy(const char* holder, const std::string& combo) const {
  const auto found = holders.find(holder);
  return found && found->has(combo, chatMode_);
}

bool Keybind::isHotkey(const std::string& combo) {
  return isHeldBy("hotkeys", combo) ||
         std::ranges::any_of(presets_.hotkeys(chatMode_), [&](const Hotkey& hotkey) { return hotkey.keys.has(combo); });
}

int Keybind::usedModifiers(int key, int modifiers) {
  if (modifiers == NoModifier || modifierOf(key)) return modifiers;
  const auto isGameKey = [this](const std::string& combo) {
    return isHotkey(combo) || std::ranges::any_of(std::array{"actionBars", "walking", "scripts"},
                                                  [&](const char* holder) { return isHeldBy(holder, combo); });
  };
  const std::string whole = keyComboOf(key, modifiers);
  // For example, with F1 a hotkey and Shift+F1 free, Shift and F1 give NoModifier, and the hotkey
  // works. If Shift+F1 is bound, Shift is kept. It is also kept if F1 alone belongs only to an
  // action, as isGameKey does not ask those.
  const bool isFree = !isGameKey(whole) && !keyboard().isBound(whole) && !InputRouter::the().writesText(key, modifiers);
  return isFree && isGameKey(keyComboOf(key, NoModifier)) ? int{NoModifier} : modifiers;
}

bool Keybind::isWriting(const std::string& combo) const { return isHeldBy("writing", combo); }

bool Keybind::isTakenFor(const KeyAction& action, const std::string& combo, ChatMode mode) {
  // Reserved keys are refused even before the action's own are looked at; an empty combination is
  // free, so a place can be cleared.
  if (isReserved(combo)) return true;
  if (combo.empty() || keys(action, mode, presets_.current()).has(combo)) return false;
  return std::ranges::any_of(actions(), [&](const auto& a) { return keys(*a, mode, presets_.current()).has(combo); });
}

}  // namespace qn
