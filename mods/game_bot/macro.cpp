/*
 * Gives scripts their view of macros and hotkeys, and runs the bodies of both through the run of
 * Task. A macro's state lives in several places: its own flag, the "_macros" table of the set's
 * storage, its switch and its icon. setOn brings them all in line, and toggle and the scripts'
 * setOn and setOff go through it.
 */
#include "mods/game_bot/macro.h"

#include "mods/game_bot/fields.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {

// Built at the first call and kept. setOff is the reverse of setOn, argument included: setOff()
// switches the macro off, setOff(false) switches it on.
Class& Macro::type() {
  static Class c = Class::of<Macro>("Macro", Task::type())
                       .property("enabled", &Macro::isOn, &writeField<&Macro::enabled>)
                       .property("timeout", &readField<&Macro::timeout>, &writeField<&Macro::timeout>)
                       .property("hotkey", &readField<&Macro::hotkey>, &writeField<&Macro::hotkey>)
                       .property("switch", &readField<&Macro::switchWidget>, &writeField<&Macro::switchWidget>)
                       .property("icon", &readField<&Macro::icon>, &writeField<&Macro::icon>)
                       .operation("callback", &Macro::execute)
                       .operation("isOn", &Macro::isOn)
                       .operation("isOff", [](Macro& macro) { return !macro.isOn(); })
                       .operation("toggle", &Macro::toggle)
                       .operation("setOn", [](Macro& macro, const Value& on) { macro.setOn(meansOn(on)); })
                       .operation("setOff", [](Macro& macro, const Value& off) { macro.setOn(!meansOn(off)); });
  return c;
}

// The flag is set first, so whatever the switch or the icon sets off already finds the new state.
// Both are held weakly and may be gone, hence the tests.
void Macro::setOn(bool on) {
  enabled = on;
  set().storage().child("_macros").set(storedAs, on);
  if (switchWidget) switchWidget->setOn(on);
  const Value state(on);
  if (icon) icon->call("setOn", {&state, 1});
}

bool Macro::execute() {
  const Value self(this);
  return run({&self, 1});
}

// `single` reads as no value rather than false when it is not set.
Class& Hotkey::type() {
  static Class c = Class::of<Hotkey>("Hotkey", Task::type())
                       .property(
                           "single", [](Hotkey& hotkey) { return hotkey.isSingle ? Value(true) : Value(); },
                           &writeField<&Hotkey::isSingle>)
                       .property("switch", &readField<&Hotkey::switchWidget>, &writeField<&Hotkey::switchWidget>);
  return c;
}

void Hotkey::execute() {
  // Taken before the body runs, so the time noted is that of the start. A run that was held back
  // leaves the last time as it was.
  const std::int64_t now = set().now();
  if (run({})) lastExecution = now;
}

}  // namespace qn::game_bot
