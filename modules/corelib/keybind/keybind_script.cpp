// Keybind as scripts know it: actions go by category and name, hotkeys by their place in the list, from 1.

#include "engine/base/ownership.h"
#include "engine/graphics/keys.h"
#include "engine/modules/module_loader.h"
#include "engine/toolkit/keyboard.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/corelib/published.h"

namespace qn::corelib {
namespace {

using Text = const std::string&;
using MaybeText = const std::optional<std::string>&;
using MaybeMode = std::optional<ChatMode>;

enum class Moment { Up = 1, Down, Press };

struct Callback {
  // Starts as 0, which is none of the moments, so an entry whose type stays unset is not bound to
  // anything.
  Moment type{};
  Ref<Callable> callback;
  bool alone = false;
};
DESCRIBE(Callback, type, callback, alone)

KeyPresets& presets() { return keybind().presets(); }

// Turns a script's optional mode into a valid one: none means the current mode, and a value
// outside the enum throws before it can reach keys or hotkeys.
ChatMode modeOf(MaybeMode mode) {
  if (mode && mode != ChatMode::On && mode != ChatMode::Off) throw std::runtime_error("there is no such chat mode");
  return mode.value_or(keybind().chatMode());
}

// The presets expect a name that exists when asked for keys, so a wrong one fails here with a
// message; no name means the preset in force.
std::string presetOf(MaybeText name) {
  if (name && !presets().has(*name)) throw std::runtime_error("there is no key preset " + *name);
  return name.value_or(presets().current());
}

template <class F>
Record byMode(F valueIn) {
  Record record{{"1", valueIn(ChatMode::On)}, {"2", valueIn(ChatMode::Off)}};
  record.setNumbered(true);
  return record;
}

// Actions

Ref<KeyAction> findAction(Text category, Text name) {
  for (const Ref<KeyAction>& action : keybind().actions())
    if (action->category() == category && action->name() == name) return action;
  return nullptr;
}

Ref<KeyAction> needAction(Text category, Text name) {
  const Ref<KeyAction> action = findAction(category, name);
  if (!action) throw std::runtime_error("there is no action [" + category + ": " + name + "]");
  return action;
}

/// A script's callbacks on whatever keys an action has. They end with the action, or with the script set.
class Binding : public Object {
 public:
  // Notes which code is running now, since later calls of bind() come from signals that other code
  // may raise.
  Binding(KeyAction& action, std::vector<Callback> callbacks, Widget& widget)
      : action_(&action), callbacks_(std::move(callbacks)), widget_(&widget), code_(CodeOwnerScope::code()) {}

  void start() {
    // The action rebinds only its own slots, so the binding listens for itself. It reads the keys
    // from the presets, so the order in which the two hear a signal does not matter.
    connect(this, presets().changed, [this] { bind(); });
    connect(this, keybind().chatModeChanged, [this] { bind(); });
    bind();
  }

 private:
  void bind() {
    // bound_ is emptied before anything is disconnected, so it holds no old slots even if the
    // function returns early below.
    for (const Ref<Slot>& slot : std::exchange(bound_, {})) slot->disconnect();
    if (!widget_ || !action_) return;
    // The new slots belong to the code that made the binding, not to the code that changed the
    // preset or the mode.
    const CodeOwnerScope code(code_.get());
    const KeyPair keys = keybind().keys(needed(action_.get()), keybind().chatMode(), presets().current());
    for (const Callback& entry : callbacks_) {
      if (!entry.callback) continue;
      if (!keys.primary.empty()) bind(entry, keys.primary);
      // Equal keys are bound once: F1 in both places would otherwise call the script twice for one
      // press.
      if (!keys.secondary.empty() && keys.secondary != keys.primary) bind(entry, keys.secondary);
    }
  }

  void bind(const Callback& entry, Text combo) {
    Widget& widget = needed(widget_.get());
    // Holds its own reference to the callback. The script gets the widget, then the numbers of the
    // event, and its result, taken as true or false, is the handler's answer.
    const auto run = [callback = entry.callback](Widget& sender, auto... numbers) {
      return callback->call(List{Value(&sender), Value(numbers)...}).isTrue();
    };
    if (entry.type == Moment::Up) bound_.push_back(keyboard().bindKeyUp(this, combo, run, widget, entry.alone));
    if (entry.type == Moment::Down) bound_.push_back(keyboard().bindKeyDown(this, combo, run, widget, entry.alone));
    if (entry.type == Moment::Press) bound_.push_back(keyboard().bindKeyPress(this, combo, run, widget));
  }

  Weak<KeyAction> action_;
  std::vector<Callback> callbacks_;
  Weak<Widget> widget_;
  Weak<Object> code_;
  std::vector<Ref<Slot>> bound_;
};

/// One text for both chat modes, or one under each mode.
KeyAction::Default defaultOf(const Value& given) {
  if (given.isNone() || given.isText()) return given.text().c_str();
  auto combos = fromValue<std::map<int, std::string>>(given);
  // The brackets create a missing mode as empty text: a table with only F1 under 1 gives F1 with
  // chat on and no key with chat off.
  return {combos[1].c_str(), combos[2].c_str()};
}

Record recordOf(const KeyAction& action) {
  return {{"category", action.category()},
          {"action", action.name()},
          {"keys", byMode([&](ChatMode mode) { return toValue(action.defaults().in(mode)); })},
          {"alone", action.isAlone()}};
}

// The place is a template argument, so that the two operations of the table share this body.
// Without a combination the place is emptied; true means that the key was taken from the other
// place.
template <Keybind::Place place>
bool setActionKey(Object&, Text category, Text name, MaybeText preset, MaybeText combo, MaybeMode mode) {
  return keybind().setKey(*needAction(category, name), place, combo.value_or(""), modeOf(mode), presetOf(preset));
}

KeyPair actionKeys(Object&, Text category, Text name, MaybeMode mode, MaybeText preset, bool forceDefault) {
  const Ref<KeyAction> action = needAction(category, name);
  // With forceDefault the preset's name is not looked at, so even an unknown one does not throw.
  return forceDefault ? action->defaults().in(modeOf(mode)) : keybind().keys(*action, modeOf(mode), presetOf(preset));
}

bool isComboUsed(Object&, Text combo, MaybeText category, MaybeText name, MaybeMode mode) {
  // Without both names the question is for something new, and hotkeys count as users; for a named
  // action they do not.
  if (!category || !name) return keybind().isTaken(combo, modeOf(mode));
  return keybind().isTakenFor(*needAction(*category, *name), combo, modeOf(mode));
}

// Hotkeys

KeyPair keyPairOf(MaybeText primary, MaybeText secondary) {
  return {canonicalKeyCombo(primary.value_or("")), canonicalKeyCombo(secondary.value_or(""))};
}

Record recordOf(const Hotkey& hotkey, std::size_t id) {
  return {{"action", toValue(hotkey.action)},
          {"data", toValue(hotkey.data)},
          {"primary", hotkey.keys.primary},
          {"secondary", hotkey.keys.secondary},
          {"hotkeyId", id}};
}

std::optional<Hotkey> findHotkey(std::size_t id, MaybeMode mode, Text preset) {
  const std::vector<Hotkey> hotkeys = presets().hotkeys(modeOf(mode), preset);
  // With three hotkeys, ids 1 to 3 become places 0 to 2; 0 and 4 give none. The lower bound also
  // keeps id - 1 from wrapping round.
  return id >= 1 && id <= hotkeys.size() ? std::optional(hotkeys[id - 1]) : std::nullopt;
}

/// Nothing happens at a place without a hotkey.
template <class F>
void changeHotkey(std::size_t id, MaybeMode mode, F change) {
  // Changes a copy of the list and hands it back whole, which works for the preset in force only,
  // since setHotkeys() takes no other. An id out of range returns before anything is stored.
  std::vector<Hotkey> hotkeys = presets().hotkeys(modeOf(mode));
  if (id < 1 || id > hotkeys.size()) return;
  change(hotkeys, hotkeys.begin() + static_cast<std::ptrdiff_t>(id - 1));
  presets().setHotkeys(modeOf(mode), hotkeys);
}

void newHotkey(Object&, HotkeyAction action, const HotkeyData& data, MaybeText primary, MaybeText secondary,
               MaybeMode mode) {
  std::vector<Hotkey> hotkeys = presets().hotkeys(modeOf(mode));
  hotkeys.push_back({action, data, keyPairOf(primary, secondary)});
  presets().setHotkeys(modeOf(mode), hotkeys);
}

void removeHotkey(Object&, std::size_t id, MaybeMode mode) {
  // Later hotkeys move up: when 2 of 3 is removed, the third becomes 2. To remove several by id,
  // begin with the highest.
  changeHotkey(id, mode, [](auto& all, auto hotkey) { all.erase(hotkey); });
}

void editHotkey(Object&, std::size_t id, HotkeyAction action, const HotkeyData& data, MaybeMode mode) {
  changeHotkey(id, mode, [&](auto&, auto hotkey) { *hotkey = {action, data, hotkey->keys}; });
}

void editHotkeyKeys(Object&, std::size_t id, MaybeText primary, MaybeText secondary, MaybeMode mode) {
  changeHotkey(id, mode, [&](auto&, auto hotkey) { hotkey->keys = keyPairOf(primary, secondary); });
}

Value hotkeyKeys(Object&, std::size_t id, MaybeText preset, MaybeMode mode) {
  const auto hotkey = findHotkey(id, mode, presetOf(preset));
  return hotkey ? Value(recordOf(*hotkey, id)) : toValue(KeyPair());
}

void performHotkey(Object&, std::size_t id, MaybeMode mode) {
  const auto hotkey = findHotkey(id, mode, presets().current());
  Module* performer = ModuleLoader::the().find("game_preset_hotkeys");
  if (hotkey && performer) performer->call("perform", List{toValue(hotkey->action), toValue(hotkey->data)});
}

Record allHotkeys(Object&) {
  return byMode([](ChatMode mode) {
    Record byPreset;
    for (Text preset : presets().names()) {
      List list;
      // The size is read before the record is added, so ids run 1, 2, 3 as findHotkey() expects.
      for (const Hotkey& hotkey : presets().hotkeys(mode, preset)) list.push_back(recordOf(hotkey, list.size() + 1));
      byPreset.append(preset, list);
    }
    return byPreset;
  });
}

// What scripts see as Keybind. An action lasts only as long as its owner, so each action of a
// script gets an owner object that is kept here, and remove() ends the action by ending that
// owner.
class ScriptKeybind : public Object {
  OBJECT(ScriptKeybind)

  void add(Text category, Text name, const Value& primary, const Value& secondary, bool alone) {
    const Ref<Object> owner = make<Object>();
    const Ref<KeyAction> action =
        keybind().add(owner.get(), {category, name, defaultOf(primary), defaultOf(secondary), alone});
    // A refused action is not in the list. Returning here matters when the name is taken: storing
    // the new owner could replace, under the same index, the one that keeps the first action
    // alive.
    if (findAction(category, name) != action) return;
    // The script's end ends the owner, and the owner's end the action.
    endWith(CodeOwnerScope::code(), *owner);
    endWith(owner.get(), *action);
    owners_[action->index()] = owner;
  }
  void remove(Text category, Text name) {
    // Taken out of the map first, then ended. Actions added by C++ code are not in owners_, so
    // scripts cannot remove them here.
    if (const auto entry = owners_.extract(category + "_" + name)) entry.mapped()->destroy();
  }
  void bind(Text category, Text name, std::vector<Callback> callbacks, Widget* widget) {
    const Ref<KeyAction> action = findAction(category, name);
    if (!action) return;
    const Ref<Binding> binding = make<Binding>(*action, std::move(callbacks), widget ? *widget : root());
    // One binding for each action: a new one replaces the last, which is ended before the new one
    // starts.
    unbind(category, name);
    endWith(action.get(), *binding);
    bindings_[action->index()] = binding;
    binding->start();
  }
  void unbind(Text category, Text name) {
    // Ends only the script's callbacks; the action and its own signals stay.
    if (const auto entry = bindings_.extract(category + "_" + name)) entry.mapped()->destroy();
  }

  // remove() and unbind() build this key by hand, so it must stay the same as KeyAction::index().
  std::map<std::string, Ref<Object>> owners_, bindings_;  // by the index of their action
};

Class& ScriptKeybind::type() {
  static Class c =
      Class::of<ScriptKeybind>("Keybind", Object::type())
          .nameSpace()
          .operation("new", &ScriptKeybind::add)
          .operation("delete", &ScriptKeybind::remove)
          .operation("bind", &ScriptKeybind::bind)
          .operation("unbind", &ScriptKeybind::unbind)
          .operation("getAction",
                     [](Object&, Text category, Text name) {
                       // An unknown action gives none instead of an error, so a script can ask
                       // whether one exists.
                       const Ref<KeyAction> action = findAction(category, name);
                       return action ? Value(recordOf(*action)) : Value();
                     })
          .property("defaultKeybinds",
                    [](Object&) {
                      Record all;
                      for (const auto& action : keybind().actions()) all.append(action->index(), recordOf(*action));
                      return all;
                    })
          .property(
              "chatMode", [](Object&) { return keybind().chatMode(); },
              [](Object&, ChatMode mode) { keybind().setChatMode(modeOf(mode)); })
          .operation("getKeybindKeys", actionKeys)
          .operation("setPrimaryActionKey", setActionKey<Keybind::Place::Primary>)
          .operation("setSecondaryActionKey", setActionKey<Keybind::Place::Secondary>)
          .operation("resetKeybindsToDefault", [](Object&, MaybeText preset) { keybind().resetKeys(presetOf(preset)); })
          .operation("isKeyComboUsed", isComboUsed)

          .property("presets", [](Object&) { return presets().names(); })
          .property("presetToIndex",
                    [](Object&) {
                      Record places;
                      // The first name gets 1, as the size is read before it is added.
                      for (Text name : presets().names()) places.append(name, places.size() + 1);
                      return places;
                    })
          .property("currentPreset", [](Object&) { return presets().current(); })
          .operation("newPreset", [](Object&, Text name) { return presets().add(name); })
          .operation("copyPreset", [](Object&, Text from, Text to) { return presets().copy(from, to); })
          .operation("renamePreset", [](Object&, Text from, Text to) { return presets().rename(from, to); })
          .operation("removePreset", [](Object&, Text name) { return presets().remove(name); })
          .operation("selectPreset", [](Object&, Text name) { return presets().select(name); })

          .property("hotkeys", allHotkeys)
          .operation("newHotkey", newHotkey)
          .operation("removeHotkey", removeHotkey)
          .operation("editHotkey", editHotkey)
          .operation("editHotkeyKeys", editHotkeyKeys)
          .operation("removeAllHotkeys", [](Object&, MaybeMode mode) { presets().setHotkeys(modeOf(mode), {}); })
          .operation("getHotkeyKeys", hotkeyKeys)
          .operation("hotkeyCallback", performHotkey);
  return c;
}

}  // namespace

// One object serves all scripts of the host, so they share its owners and bindings.
void publishKeybind(ScriptHost& host) {
  const std::pair<const char*, Value> globals[] = {
      {"Keybind", Ref<Object>(make<ScriptKeybind>())},
      {"CHAT_MODE", Record{{"ON", toValue(ChatMode::On)}, {"OFF", toValue(ChatMode::Off)}}},
      {"KEY_UP", toValue(Moment::Up)},
      {"KEY_DOWN", toValue(Moment::Down)},
      {"KEY_PRESS", toValue(Moment::Press)},
      {"HOTKEY_ACTION", Record{{"USE_YOURSELF", toValue(HotkeyAction::UseOnYourself)},
                               {"USE_CROSSHAIR", toValue(HotkeyAction::UseWithCrosshair)},
                               {"USE_TARGET", toValue(HotkeyAction::UseOnTarget)},
                               {"EQUIP", toValue(HotkeyAction::Equip)},
                               {"USE", toValue(HotkeyAction::Use)},
                               {"TEXT", toValue(HotkeyAction::WriteText)},
                               {"TEXT_AUTO", toValue(HotkeyAction::SendText)},
                               {"SPELL", toValue(HotkeyAction::CastSpell)}}},
  };
  for (const auto& [name, value] : globals) host.setGlobal(name, value);
}

}  // namespace qn::corelib
