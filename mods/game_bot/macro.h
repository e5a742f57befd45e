#pragma once

#include "engine/toolkit/widget.h"
#include "mods/game_bot/task.h"

namespace qn::game_bot {

/// A task that runs again and again while it is on.
class Macro : public Task {
  OBJECT(Macro)
 public:
  Macro(ScriptSet& set, std::string name, Ref<Callable> body) : Task(set, "macro", std::move(name), std::move(body)) {}

  bool isOn() const { return enabled; }
  /// Its switch, its icon and the set's storage follow.
  void setOn(bool on = true);
  void toggle() { setOn(!enabled); }
  /// Runs the body, which gets the macro. False when it is held back.
  bool execute();

  bool enabled = false;
  std::string storedAs;  // the name of its state: unlike its own, no other macro has it
  std::int64_t timeout = 0;
  std::string hotkey;
  Weak<Widget> switchWidget, icon;
};

/// A task that runs at a key: once for each press, or again while the key is held.
class Hotkey : public Task {
  OBJECT(Hotkey)
 public:
  Hotkey(ScriptSet& set, std::string name, Ref<Callable> body)
      : Task(set, "hotkey", std::move(name), std::move(body)) {}

  void execute();

  bool isSingle = false;
  Weak<Widget> switchWidget;
};

/// What `setOn(value)` of a script means: only false switches off.
inline bool meansOn(const Value& value) { return value != Value(false); }

}  // namespace qn::game_bot
