// macro, hotkey, schedule and delay, as scripts call them.

#include "mods/game_bot/event_relay.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/scheduler.h"

namespace qn::game_bot {

namespace {

/// (timeout, [name, [hotkey,]] callback, [parent])
Macro& addMacro(ScriptSet& set, Arguments given) {
  // The comparison is negated so that NaN is refused along with everything below 1.
  const Value timeout = argumentAt(given, 0);
  if (!timeout.isNumber() || !(timeout.number() >= 1))
    throw std::runtime_error("Invalid timeout for macro: " + scriptText(timeout));
  // The callback's place tells which optional arguments were given. In (1000, "Heal", "F1",
  // callback, parent) it is found at 3, so the name is at 1, the hotkey at 2 and the parent at 4.
  // In (1000, callback) it is at 1, and name and hotkey stay empty.
  std::size_t at = 1;
  while (at < 3 && !argumentAt(given, at).isCallable()) ++at;
  const Value body = argumentAt(given, at);
  if (!body.isCallable()) throw std::runtime_error("Invalid callback for macro: " + scriptText(body));
  // Both are indexed directly, which the check above allows: a callback found at `at` means that
  // the arguments before it exist.
  const Value name = at > 1 ? given[1] : "", keys = at > 2 && !given[2].isNone() ? given[2] : "";
  if (!name.isText() || !keys.isText()) throw std::runtime_error("Invalid name or hotkey for macro");
  Widget* parent = at > 1 ? fromValue<Widget*>(argumentAt(given, at + 1)) : nullptr;
  return set.scheduler().addMacro(fromValue<std::int64_t>(timeout), name.text(), keys.text(), body.callable(), parent);
}

/// (keys, [name,] callback, [parent, [single]])
Hotkey* addHotkey(ScriptSet& set, Arguments given, bool single) {
  const bool isNamed = !argumentAt(given, 1).isCallable();
  const Value body = argumentAt(given, isNamed ? 2 : 1);
  const std::string name = isNamed ? fromValue<std::optional<std::string>>(argumentAt(given, 1)).value_or("") : "";
  // Reported through `misuse` with none as the result, whereas addMacro throws for a bad callback.
  if (!body.isCallable()) {
    set.misuse("Invalid callback for hotkey: " + scriptText(body));
    return nullptr;
  }
  return set.scheduler().addHotkey(argumentAt(given, 0).asText(), name, body.callable(),
                                   fromValue<Widget*>(argumentAt(given, 3)), single);
}

}  // namespace

void addTimerFunctions(ScriptSet& set) {
  set.define("macro", [&set](Arguments given) { return &addMacro(set, given); });
  set.define("hotkey", [&set](Arguments given) { return addHotkey(set, given, argumentAt(given, 4).isTrue()); });
  // The same as `hotkey` with `single` fixed to true, whatever the fifth argument says.
  set.define("singlehotkey", [&set](Arguments given) { return addHotkey(set, given, true); });
  set.define("schedule", [&set](std::int64_t ms, const Value& callback) { set.scheduler().schedule(ms, callback); });
  set.define("delay", [&set](std::int64_t ms) { set.delay(ms); });
  set.relay().hearKeys();
}

}  // namespace qn::game_bot
