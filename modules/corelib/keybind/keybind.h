#pragma once

#include "engine/toolkit/widget.h"
#include "modules/corelib/keybind/key_presets.h"
#include "modules/modulelib/registry.h"

namespace qn {

/// Something that players reach by keys of their own choice.
class KeyAction : public Object {
 public:
  /// A default key: one for both chat modes, or one for each.
  struct Default {
    Default(const char* both) : chatOn(both), chatOff(both) {}
    Default(const char* chatOn, const char* chatOff) : chatOn(chatOn), chatOff(chatOff) {}
    std::string chatOn, chatOff;
  };
  struct Description {
    std::string category, name;  // as players read them in the list of keys
    Default primary = "", secondary = "";
    bool alone = false;        // single keys: pressed without modifiers, and heard at every release
    Widget* widget = nullptr;  // the keys only work while this has the focus; none: everywhere
  };

  explicit KeyAction(const Description& description);
  const std::string& category() const { return category_; }
  const std::string& name() const { return name_; }
  bool isAlone() const { return isAlone_; }
  const ActionKeys& defaults() const { return defaults_; }
  /// Under which the presets keep its keys.
  std::string index() const { return category_ + "_" + name_; }

  // Returning true consumes the key.

  Signal<"onKeyDown", KeyAction&> pressed;
  Signal<"onKeyUp", KeyAction&> released;
  Signal<"onKeyPress", KeyAction&, int> repeated;  // at the press and while it is held: for how long, in ms

 private:
  friend class Keybind;
  void bind(const KeyPair& keys);

  std::string category_, name_;
  bool isAlone_;
  ActionKeys defaults_;
  Weak<Object> owner_;
  Weak<Widget> widget_;
  std::vector<Ref<Slot>> bound_;
};

/// All actions whose keys the player can change.
///
///     keybind().add(this, {"Windows", "Show/hide skills", "Alt+S"}, [this] { toggle(); });
///
/// An action lasts as long as its owner. Its keys follow the preset and the chat mode.
class Keybind {
 public:
  Keybind();

  /// Refused, with a line in the log, when the name or a default key is taken: the action then never fires.
  Ref<KeyAction> add(Object* owner, const KeyAction::Description& description);
  template <class F>
  Ref<KeyAction> add(Object* owner, const KeyAction::Description& description, F whenPressed) {
    Ref<KeyAction> action = add(owner, description);
    connect(owner, action->pressed, std::move(whenPressed));
    return action;
  }
  /// By category, then by name.
  std::vector<Ref<KeyAction>> actions();

  ChatMode chatMode() const { return chatMode_; }
  void setChatMode(ChatMode mode);
  Signal<"onChatModeChange"> chatModeChanged;

  KeyPresets& presets() { return presets_; }
  KeyPair keys(const KeyAction& action, ChatMode mode, const std::string& preset);

  enum class Place { Primary, Secondary };
  /// True when the action had the key in its other place, which is empty now.
  bool setKey(const KeyAction& action, Place place, std::string_view combo, ChatMode mode, const std::string& preset);
  void resetKeys(const std::string& preset);

  /// Whether the player may not give the combination to anything new: an action or a hotkey of the preset in force has
  /// it, or it moves the character.
  bool isTaken(const std::string& combo, ChatMode mode);
  /// Whether an action has it by the player's own choice.
  bool isChosen(const std::string& combo, ChatMode mode);
  /// Like isTaken() for an action, which may have what it has already; hotkeys give way to actions.
  bool isTakenFor(const KeyAction& action, const std::string& combo, ChatMode mode);

  /// What else has keys and gives way to those that the player chooses, such as the slots of the action bars. A dialog
  /// tells him before he takes one.
  struct KeyHolder {
    std::function<bool(const std::string& combo, ChatMode mode)> has;
    std::string warning;
    std::string name;  // as the player knows it
  };
  Registry<KeyHolder> holders;
  /// Empty when nobody loses the key.
  std::string warningOf(const std::string& combo, ChatMode mode) const;
  /// What has the key: such a holder or an action; empty for a free one.
  std::string userOf(const std::string& combo, ChatMode mode);
  /// Whether a hotkey has it: in the hotkeys' window or in the key preset.
  bool isHotkey(const std::string& combo);
  /// Which of the held modifiers a key uses: all of them where its whole combination is bound to something, or works on
  /// the line that he has begun. If it is free, a slot's key, a hotkey or a walk key does what it does alone; no other
  /// key does.
  int usedModifiers(int key, int modifiers);
  /// Whether the chat's line is open and uses the key; the chat says so as the holder "writing".
  bool isWriting(const std::string& combo) const;

 private:
  bool isHeldBy(const char* holder, const std::string& combo) const;
  void dropEnded();
  void bindAll();
  /// Who has the combination by default, or none.
  const KeyAction* owner(const std::string& combo, ChatMode mode) const;
  bool isAllowed(const KeyAction& action) const;

  KeyPresets presets_;
  ChatMode chatMode_ = ChatMode::On;
  std::vector<Ref<KeyAction>> actions_;
};

Keybind& keybind();

}  // namespace qn
