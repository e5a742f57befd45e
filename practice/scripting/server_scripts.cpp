/*
 * Loads the Lua scripts of the world, gives them their table of names, and calls them when
 * something happens. `start` wires up the events and loads; `load` clears everything from before,
 * builds the globals, runs the files in order and then raises "startup". Logins, logouts, kills
 * and extended opcodes reach the registered events through `raise` or the opcode handler. Objects
 * for creatures and the state of each player's line are kept in the state of the creature itself,
 * while events, timers and stored values belong to this topic.
 */
#include "practice/scripting/server_scripts.h"

#include <set>

#include "engine/base/log.h"
#include "engine/protocol/channel.h"
#include "engine/script/script_host.h"
#include "practice/scripting/script_libraries.h"
#include "practice/scripting/script_objects.h"

namespace qn::practice {
namespace {

/// In the order in which they load.
constexpr const char* kScripts[] = {
    "mods/game_tasks/serverSIDE/lib/core/player.lua",
    "mods/game_tasks/serverSIDE/taskSystem.lua",
    "practice/scripting/task_opcode.lua",
    "modules/game_shop/serverSIDE/data/lib/json.lua",
    "modules/game_shop/serverSIDE/data/core/mounts.lua",
    "modules/game_shop/serverSIDE/data/scripts/game_shop.lua",
    "modules/game_shop/serverSIDE/data/scripts/game_shop_catalogue.lua",
    "modules/game_shop/serverSIDE/data/scripts/game_shop_names.lua",
    "modules/game_shop/serverSIDE/data/scripts/game_shop_deliveries.lua",
    "modules/game_shop/serverSIDE/data/scripts/game_shop_payments.lua",
};
constexpr const char* kSettingsFile = "script-settings.json";

// Kept in the creature's state, which is how `objectFor` finds the same object again.
struct Scripted {
  Ref<Object> object;
};

/// Of a player's present client.
struct Line {
  std::set<std::string> subscribed;  // names of events
  Channel channel;                   // joins the pieces of long JSON texts
};

// Runs work that a script may spoil. An exception is reported here and goes no further, so the
// next file or event handler still gets its turn.
void attempt(const char* what, const std::function<void()>& work) {
  try {
    CallStack stack;
    work();
  } catch (const std::exception& failure) {
    reportFailure(what, failure);
  }
}

void callScript(const Value& function, const List& arguments) {
  // An event registered without a handler gives a value that is not callable, and is passed over
  // in silence.
  if (function.isCallable()) attempt("a script of the world", [&] { function.callable()->call(arguments); });
}

}  // namespace

ServerScripts::ServerScripts(Options options) : options_(std::move(options)) {}
ServerScripts::~ServerScripts() = default;

void ServerScripts::destroy() {
  // The scripts' timers and events end first, while the topic is still whole.
  unload();
  Topic::destroy();
}

void ServerScripts::start() {
  // Without a folder of sources nothing is wired up, and `restartScripts` and `runScript` are not
  // offered either.
  if (options_.sources.place().empty()) return;
  hear(&ServerScripts::onExtendedOpcode);
  game().killed.add([this](Creature& dead, Creature* by) {
    // A death without a killer raises nothing, so handlers of "kill" can rely on both arguments.
    if (by) raise("kill", {objectFor(by), objectFor(&dead)});
  });
  offer("restartScripts", [this](const Value& settings) { load(settings.plain().record()); });
  offer("runScript", [this](const std::string& expression) {
    // The expression sees the same globals as the loaded files. Unlike in `attempt`, an error goes
    // to whoever called.
    const auto compiled = ScriptHost::the().compileExpression(expression, "a test", {}, globals_);
    if (!compiled.function) throw std::runtime_error(compiled.error);
    return compiled.function->call({}).plain();
  });

  Record settings;
  KeptFile(game().folder(), kSettingsFile).read([&](const Value& content) { settings = fromValue<Record>(content); });
  load(settings);
}

// Loading

void ServerScripts::load(const Record& settings) {
  // Makes a second load start afresh: otherwise events of the earlier run would still be heard
  // beside the new ones.
  unload();
  ScriptHost& host = ScriptHost::the();
  timers_ = make<Object>();
  globals_ = standardGlobals();
  playerOperations_ = host.newTable();
  // The table is both the scripts' `Player` and the one that `playerOperation` reads, so a
  // function that a script adds to it works on the player objects.
  host.setField(globals_, "Player", playerOperations_);
  host.setField(globals_, "Game", gameLibrary());
  host.setField(globals_, "db", databaseLibrary(game().database()));
  host.setField(globals_, "settings", settings);
  // Each file has its own attempt, so one that cannot be read or compiled does not stop those
  // after it. All of them need the globals set above.
  for (const char* path : kScripts) attempt("a script of the world", [&] { runFile(path); });
  // Only now, so that events registered by any of the files can hear it.
  raise("startup", {});
}

void ServerScripts::unload() {
  // Delayed calls hold functions of the old scripts, and their owner goes before the globals do.
  if (timers_) timers_->destroy();
  for (const Ref<ScriptEvent>& event : std::exchange(events_, {})) event->destroy();
  jsonHandlers_.clear();
  // The values for the whole server are emptied as well, so they do not outlast a restart of the
  // scripts.
  stored_ = {};
  globals_ = playerOperations_ = {};
}

void ServerScripts::runFile(const std::string& path) {
  const auto text = options_.sources.read(path);
  if (!text) throw std::runtime_error("cannot read " + path);
  // The path goes along as the name of the chunk, and the text runs with the shared globals
  // instead of the interpreter's.
  const auto compiled = ScriptHost::the().compile(*text, path, {}, globals_);
  if (!compiled.function) throw std::runtime_error(compiled.error);
  compiled.function->call({});
}

Value ServerScripts::gameLibrary() {
  const auto newEvent = [this](std::string name, std::string type) {
    return make<ScriptEvent>(*this, std::move(name), std::move(type));
  };
  const auto getPlayers = [this] {
    List players;
    for (const Ref<Player>& player : game().players()) players.push_back(objectFor(player.get()));
    return players;
  };
  const auto getPlayer = [this](const Value& who) {
    // A text is taken as a name, anything else as an id. The id of a monster gives nil, as does
    // that of nobody.
    Creature* found = who.isText() ? game().playerNamed(who.text()) : game().creature(fromValue<std::uint32_t>(who));
    return objectFor(found ? found->player() : nullptr);
  };
  const auto callLater = [this](std::int64_t ms, const Value& function) {
    // Owned by `timers_`, so that `unload` can end all waiting calls at once.
    scheduleEvent(
        timers_.get(), [function] { callScript(function, {}); }, ms);
  };
  Record library = gameDataLibrary(game(), options_.data);
  for (const auto& [name, operation] : Record{
           {"newEvent", toCallable(newEvent)},
           {"onExtendedJson", toCallable([this](std::uint8_t opcode, Value f) { jsonHandlers_[opcode] = f; })},
           {"getPlayers", toCallable(getPlayers)},
           {"getPlayer", toCallable(getPlayer)},
           {"callLater", toCallable(callLater)},
           {"getStored", toCallable([this](std::uint32_t key) { return stored_.get(key); })},
           {"setStored", toCallable([this](std::uint32_t key, std::int64_t value) { stored_.values[key] = value; })},
       })
    library.set(name, operation);
  return library;
}

// What scripts hold

Value ServerScripts::objectFor(Creature* creature) {
  if (!creature) return {};
  // Made on the first request and kept with the creature. Scripts can therefore compare two
  // objects to see whether they mean the same creature.
  Ref<Object>& object = creature->state<Scripted>().object;
  if (!object && creature->player()) object = make<ScriptPlayer>(*this, *creature);
  if (!object) object = make<ScriptCreature>(*this, *creature);
  return object;
}

Value ServerScripts::playerOperation(Name name) const {
  // Looked up at each use, so a function added to `Player` later also works on objects that
  // scripts hold already.
  return ScriptHost::the().field(playerOperations_, name.text().c_str());
}

// Events

void ServerScripts::add(ScriptEvent& event) {
  // Compared by address: registering the same event twice has no effect, while two events of one
  // name both count.
  if (std::ranges::count(events_, &event, &Ref<ScriptEvent>::get) == 0) events_.emplace_back(&event);
}

void ServerScripts::subscribe(Player& player, const std::string& eventName) {
  player.state<Line>().subscribed.insert(eventName);
}

void ServerScripts::raise(std::string_view type, const List& arguments) {
  // Goes through a copy, since a handler may register another event or restart the scripts, which
  // changes `events_` meanwhile.
  for (const Ref<ScriptEvent>& event : std::vector(events_))
    if (event->kind() == type) callScript(event->handler(), arguments);
}

void ServerScripts::login(Player& player) {
  // Starts each login without subscriptions or half-received texts. This has to come before the
  // event is raised, because that is where scripts can subscribe.
  Line& line = player.state<Line>() = {};
  for (const auto& [opcode, handler] : jsonHandlers_)
    line.channel.registerExtendedJsonOpcode(opcode, [this, &player](Object*, int opcode, const Value& data) {
      // The function is looked up when data arrive, so one that a script has set anew for the same
      // opcode is the one called.
      callScript(jsonHandlers_[opcode], {objectFor(&player), data});
    });
  raise("login", {objectFor(&player)});
}

void ServerScripts::logout(Player& player) { raise("logout", {objectFor(&player)}); }

void ServerScripts::onExtendedOpcode(Player& player, const request::SendExtendedOpcode& request) {
  Line& line = player.state<Line>();
  for (const Ref<ScriptEvent>& event : std::vector(events_))
    if (event->kind() == "extendedopcode" && line.subscribed.contains(event->name()))
      callScript(event->handler(), {objectFor(&player), request.extendedOpcode, request.text});
  // What a client sends may fail to parse; the attempt logs that, and the client keeps its line.
  attempt("a client's extended opcode",
          [&] { line.channel.onExtendedOpcode(nullptr, request.extendedOpcode, request.text); });
}

}  // namespace qn::practice
