// The sandbox says which names a script sees without asking for them. It is no protection: `modules` leads to the whole
// client.

#include "engine/game/session.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/system.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/own_values.h"

namespace qn::game_bot {

namespace {

const std::string kFolder = "/mods/game_bot/functions/";

/// One of this folder's Lua files, which sees the client's global names and gets the sandbox.
void runOwnFile(ScriptSet& set, const std::string& name) {
  ScriptHost::the().runFile(kFolder + name, {"sandbox"}, {&set.names().asValue(), 1});
}

// Answers for a name looked up in `modules`. A module is handed over as it is, except
// client_terminal, for which scripts get a record with nothing but `addLine`.
Value moduleForSets(const Value&, const Value& name) {
  Module* module = ModuleLoader::the().find(name.text());
  if (!module || module->name() != "client_terminal") return Value(module);
  // Its commands run among the client's global names.
  const auto addLine = [terminal = Weak<Module>(module)](Arguments line) { terminal->call("addLine", line); };
  return Record{{"addLine", toCallable(addLine)}};
}

// The larger of the two differences, so a diagonal step counts as one: from (100, 100) to (103,
// 98) it is 3. The floor, `z`, is not looked at.
int distanceBetween(const LiveTable& a, const LiveTable& b) {
  const auto apart = [&](const char* axis) { return fromValue<double>(a.get(axis)) - fromValue<double>(b.get(axis)); };
  return fromValue<int>(std::max(std::abs(apart("x")), std::abs(apart("y"))));
}

void addBasics(ScriptSet& set) {
  const LiveTable& names = set.names();
  names.set("configDir", set.folder());
  // Taken once, when the sandbox is filled, unlike the functions that ask the session for the
  // character at each call.
  names.set("player", toValue(session().localPlayer()));
  names.set("modules", ScriptHost::the().newTable(toCallable(moduleForSets)));
  names.child("_websockets");
  names.child("Panels");

  set.define("saveConfig", [&set] { set.saveConfig(); });
  set.define("reload", [&set] { set.host().reload(); });
  set.define("keepByCharacter", [&set](const std::string& name) { set.own().keep(OwnValues::placeNamed(name)); });
  set.define("toolSettings", [&set](Arguments arguments) {  // the place, and tables of defaults
    const Value& place = arguments.empty() ? Value() : arguments[0];
    return set.own().settings(OwnValues::placeNamed(fromValue<std::string>(place)), arguments.subspan(1));
  });
  set.define("load", [&set](const std::string& text) { return Value(set.compile(text, "load")); });
  // Endings are appended to the list `_endings` among the set's names, so a later one does not
  // replace an earlier one. A call without a function adds nothing.
  set.define("onSetEnd", [&set](const Ref<Callable>& ending) {
    if (ending) set.names().child("_endings").append(Value(ending));
  });
  set.define("dofile", [&set](const std::string& name) { set.runFile(set.pathOf(name), name); });
  set.define("isMobile", [] { return SystemServices::the().isPhone(); });
  set.define("getDistanceBetween", distanceBetween);
  set.define("info", [&set](const Value& text) { set.info(scriptText(text)); });
  set.define("warn", [&set](const Value& text) { set.warn(scriptText(text)); });
  set.define("error", [&set](const Value& text) { set.error(scriptText(text)); });
}

}  // namespace

// Needs a running game, as addPlayersHand asks for the character, which throws without one. The
// order counts: services.lua runs before any function is defined here, while ui.lua and
// aliases.lua come last and so can use, or replace, all that the steps between have added.
void fillSandbox(ScriptSet& set) {
  ScriptHost::passOver(kFolder);
  runOwnFile(set, "services.lua");
  addBasics(set);
  addOwnHttp(set);
  addTimerFunctions(set);
  addCallbackFunctions(set);
  addWidgetFunctions(set);
  addToolFunctions(set);
  addMapFunctions(set);
  addPlayerFunctions(set);
  addPlayersHand(set);
  addNpcFunctions(set);
  addPanels(set);
  addConfigFunctions(set);
  addIconFunctions(set);
  addBotServer(set);
  runOwnFile(set, "ui.lua");
  runOwnFile(set, "aliases.lua");
}

}  // namespace qn::game_bot
