#include "mods/game_bot/macro.h"

#include "mods/game_bot/script_set.h"

namespace qn::game_bot {

namespace {

template <class T, auto Field>
auto read(T& task) {
  return task.*Field;
}
template <class T, auto Field, class Given>
void write(T& task, Given value) {
  task.*Field = std::move(value);
}

}  // namespace

Class& Macro::type() {
  static Class c =
      Class::of<Macro>("Macro", Task::type())
          .property("enabled", &Macro::isOn, &write<Macro, &Macro::enabled, bool>)
          .property("timeout", &read<Macro, &Macro::timeout>, &write<Macro, &Macro::timeout, std::int64_t>)
          .property("hotkey", &read<Macro, &Macro::hotkey>, &write<Macro, &Macro::hotkey, std::string>)
          .property("switch", &read<Macro, &Macro::switchWidget>, &write<Macro, &Macro::switchWidget, Widget*>)
          .property("icon", &read<Macro, &Macro::icon>, &write<Macro, &Macro::icon, Widget*>)
          .operation("callback", &Macro::execute)
          .operation("isOn", &Macro::isOn)
          .operation("isOff", [](Macro& macro) { return !macro.isOn(); })
          .operation("toggle", &Macro::toggle)
          .operation("setOn", [](Macro& macro, const Value& on) { macro.setOn(meansOn(on)); })
          .operation("setOff", [](Macro& macro, const Value& off) { macro.setOn(!meansOn(off)); });
  return c;
}

void Macro::setOn(bool on) {
  enabled = on;
  set().storage().child("_macros").set(name(), on);
  if (switchWidget) switchWidget->setOn(on);
  const Value state(on);
  if (icon) icon->call("setOn", {&state, 1});
}

bool Macro::execute() {
  const Value self(this);
  return run({&self, 1});
}

Class& Hotkey::type() {
  static Class c =
      Class::of<Hotkey>("Hotkey", Task::type())
          .property(
              "single", [](Hotkey& hotkey) { return hotkey.isSingle ? Value(true) : Value(); },
              &write<Hotkey, &Hotkey::isSingle, bool>)
          .property("switch", &read<Hotkey, &Hotkey::switchWidget>, &write<Hotkey, &Hotkey::switchWidget, Widget*>);
  return c;
}

void Hotkey::execute() {
  const std::int64_t now = set().now();
  if (run({})) lastExecution = now;
}

}  // namespace qn::game_bot
