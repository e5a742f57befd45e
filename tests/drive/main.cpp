// Starts the client off screen and lets a Lua file play it. The exit code is 0 when the file ends, 1 when it fails.
// With --live the clock is the real one and every frame is drawn, in a window if there is a display.

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <thread>

#include "client/client.h"
#include "engine/base/census.h"
#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"
#include "engine/base/log.h"
#include "engine/base/test_log.h"
#include "engine/game/session.h"
#include "engine/graphics/drawing_dry_run.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/module_loader.h"
#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/library/popup_menu.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/login_state.h"
#include "practice/stage.h"
#include "practice/test_client.h"
#include "tests/drive/census.h"
#include "tests/drive/measures.h"
#include "tests/drive/wrong_server.h"

namespace qn {
namespace {

/// How this start goes on from an earlier one: a restart and the next version each need a fresh process.
struct Start {
  std::string folder;     // for what the client and the world write
  int version = 0;        // the only one that is played; 0: those that the test names
  int port = 0;           // of the world
  std::int64_t time = 0;  // of the wall clock
  std::string state;      // of drive.lua
};

Start start;
std::vector<std::string> commandLine;  // without the driver's own options
std::optional<std::string> nextState;  // of the start that follows this one
std::vector<std::string> nextOptions;  // on its command line
bool keepsFolder = false, isFinished = false, hasFailed = false;

Ref<practice::Stage> stage;  // once a test has asked for it
int clientVersion = 860;

Ref<practice::Stage> openWorld(int port) {
  return make<practice::Stage>(practice::Server::Options{start.folder + "/world", Files::the().workFolder() + "made",
                                                         port,
                                                         std::filesystem::path(DRIVE_LIBRARY).parent_path() / "../.."});
}

/// The practice world, which lives in this process and waits behind a free port.
practice::Stage* world() {
  try {
    if (!stage) stage = openWorld(start.port);
  } catch (const std::exception&) {
    stage = openWorld(0);  // another program has its port
  }
  return stage.get();
}

constexpr const char* kDistribution = "/distribution-of-test.qnml";

/// Lays what the test has given over the distribution, with the present port of the web service in place of its usual.
void distribute() {
  const auto text = Files::the().read(kDistribution);
  if (!text) return;
  const std::string filled = fmt::format("{}.filled", kDistribution);
  Files::the().write(filled, replaceAll(*text, std::to_string(practice::kWebPort), std::to_string(world()->webPort())));
  Application::the().readDistribution(filled);
}

/// What the client reads, in a folder of the test's own: there it may install and update.
std::string copyOfClient() {
  namespace fs = std::filesystem;
  const fs::path source = fs::path(DRIVE_LIBRARY).parent_path() / "../..", copy = start.folder + "/copy";
  if (fs::create_directory(copy))
    for (const char* folder : {"data", "modules", "mods", "made"})
      fs::copy(source / folder, copy / folder, fs::copy_options::recursive);
  return copy;
}

/// Past the login window.
void enterGame(const std::string& character) {
  const practice::Server& server = world()->server();
  // Each version is another server to the player, who knows it by its host (see data/newest.qnml).
  if (session().clientVersion() != clientVersion) loginState().host = fmt::format("{}.example", clientVersion);
  session().setClientVersion(clientVersion);
  session().setProtocolVersion(protocolVersionOf(clientVersion));
  session().setServerKey(server.key());
  session().loginWorld({.account = practice::kAccount,
                        .password = practice::kPassword,
                        .worldName = practice::kWorldName,
                        .worldHost = practice::kHost,
                        .worldPort = server.port(),
                        .characterName = character});
}

/// A second player in the same world, whose client has no window.
Value join(const std::string& character, std::optional<int> version) {
  constexpr int kBetweenPings = 5000;  // ms
  const auto client =
      std::make_shared<practice::TestClient>(world()->port(), character, version.value_or(clientVersion));
  const Ref<Event> pings = cycleEvent(
      nullptr, [client] { client->send(request::Ping()); }, kBetweenPings);

  const auto send = [client](const std::string& name, const Value& fields) {
    const MessageKind* kind = findKind(requestKinds(), name);
    if (!kind) throw std::runtime_error("clients ask for nothing called " + name);
    OutputMessage out(client->line->dialect());
    practice::requireFields(*kind, fields);
    if (!writeMessage(out, *kind, fields)) throw std::runtime_error("this version has no request " + name);
    if (!client->line->send(out)) throw std::runtime_error("this player is not in the game");
  };
  const auto heard = [client](const std::string& name) {
    if (!findKind(eventKinds(), name)) throw std::runtime_error("the server says nothing called " + name);
    std::vector<Value> found;
    for (const auto& [said, fields] : client->heard)
      if (said == name) found.push_back(fields);
    return found;
  };
  const auto leave = [client, pings] {
    pings->cancel();
    client->send(request::SafeLogout());
  };
  return Record{{"send", toCallable(send)},
                {"heard", toCallable(heard)},
                {"forget", toCallable([client] { client->heard.clear(); })},
                {"leave", toCallable(leave)}};
}

bool isQuestionNew() {
  return std::ranges::any_of(root().children(), [](const Ref<Widget>& child) {
    const auto* window = dynamic_cast<const WindowWidget*>(child.get());
    return window && window->isShown() && !window->takesPresses();
  });
}

Widget* openMenu() {
  for (const Ref<Widget>& child : root().children())
    if (dynamic_cast<PopupMenu*>(child.get())) return child.get();
  return nullptr;
}

std::string readFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("there is no file " + path.string());
  return {std::istreambuf_iterator<char>(file), {}};
}

void finish(const std::string& failure) {
  if (!failure.empty()) {
    std::cerr << failure << '\n';
    Window::the().capture(std::filesystem::absolute("failed.png").string());
    hasFailed = true;
  }
  Application::the().holdOpen(false);
  isFinished = true;
  Application::the().exit();
}

/// Ends the client as a player would; the test's file is then played from its top again.
void startAgain(std::string state, bool withSameFolder, std::vector<std::string> options) {
  nextOptions = std::move(options);
  nextState = std::move(state);
  keepsFolder = withSameFolder;
  finish("");
}

/// Only returns when that fails.
void becomeNextStart() {
  std::vector<std::string> arguments = commandLine;
  arguments.erase(std::ranges::find(arguments, "--"), arguments.end());
  if (!nextOptions.empty()) arguments.push_back("--");
  arguments.insert(arguments.end(), nextOptions.begin(), nextOptions.end());
  arguments.push_back("--state=" + *nextState);
  arguments.push_back(fmt::format("--version={}", start.version));
  if (keepsFolder) {
    arguments.push_back("--folder=" + start.folder);
    arguments.push_back(fmt::format("--port={}", start.port));
    arguments.push_back(fmt::format("--time={}", unixTime()));
  }
  std::vector<char*> words;
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);
  ::close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);
  ::execv("/proc/self/exe", words.data());
  std::cerr << "The client could not be started again.\n";
}

/// The next start takes the place of this one, whatever its threads are doing after this many real microseconds.
void killIn(std::int64_t micros, std::string state) {
  if (const std::string faults = takeLogFaults(); !faults.empty()) return finish(faults);
  nextState = std::move(state);
  keepsFolder = true;
  start.port = world()->port();
  if (micros == 0) return becomeNextStart();
  std::thread([micros] {
    std::this_thread::sleep_for(std::chrono::microseconds(micros));
    becomeNextStart();
  }).detach();
}

/// Goes on with the test until it waits again.
int resume(lua_State* L) {
  lua_State* test = lua_tothread(L, 1);
  const int result = lua_resume(test, 0);
  if (result == LUA_YIELD) return 0;
  if (result == 0) {
    finish("");
  } else {
    luaL_traceback(L, test, lua_tostring(test, -1), 0);
    finish(lua_tostring(L, -1));
  }
  return 0;
}

void press(const std::string& combo, bool down) {
  auto& window = Window::the();
  std::vector<int> keys;
  int modifiers = 0;
  const std::string canonical = canonicalKeyCombo(combo);
  for (std::string_view part : split(canonical, '+')) {
    const int key = keyNamed(part);
    if (key == KeyUnknown) throw std::runtime_error("there is no key " + std::string(part));
    keys.push_back(key);
  }
  if (!down) std::ranges::reverse(keys);
  for (int key : keys) {
    const int bit = key == KeyCtrlCmd  ? CtrlModifier | PrimaryModifier
                    : key == KeyShift  ? ShiftModifier
                    : key == KeyAltOpt ? AltModifier
                    : key == KeyMeta   ? MetaModifier
                                       : 0;
    if (down) modifiers |= bit;
    window.simulateKey(key, modifiers, down);
  }
}

void write(const std::string& character) {
  auto& window = Window::the();
  const int key = keyNamed(character);
  if (key != KeyUnknown) window.simulateKey(key, 0, true);
  window.simulateText(character);
  if (key != KeyUnknown) window.simulateKey(key, 0, false);
}

std::vector<std::string> userFiles() {
  const std::string& folder = Files::the().writeFolder();
  std::vector<std::string> paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.is_regular_file()) paths.push_back(fromUtf8(entry.path().string().substr(folder.size() - 1)));
  std::ranges::sort(paths);
  return paths;
}

/// What the object's class and its bases describe.
Record describe(Object& object) {
  std::map<std::string, std::string> kinds;
  for (const Class* c = &object.classOf(); c; c = c->base())
    for (Name name : c->names()) {
      const Member& member = *c->find(name);
      kinds.emplace(name.text(), member.isOperation() ? "operation" : member.isSignal() ? "signal" : "property");
    }
  return {{"class", object.classOf().name().text()}, {"members", toValue(kinds)}};
}

/// A further file of the driver, beside drive.lua, as a function.
Value library(const std::string& name) {
  auto compiled = ScriptHost::the().compile(readFile(std::filesystem::path(DRIVE_LIBRARY).parent_path() / name), name);
  if (!compiled.function) throw std::runtime_error(compiled.error);
  return compiled.function;
}

Value hands() {
  auto& window = Window::the();
  lua_State* L = ScriptHost::the().state();
  lua_pushcfunction(L, resume);
  const Value resumed = lua::read(L, -1);
  lua_pop(L, 1);
  return Record{
      {"resume", resumed},
      {"library", toCallable(library)},
      {"later", toCallable([](Ref<Callable> callback, int ms) {
         scheduleEvent(
             nullptr, [callback] { callback->call({}); }, ms);
       })},
      {"move", toCallable([&](Point to) { window.simulateMove(to); })},
      {"button", toCallable([&](Point at, MouseButton button, bool down) { window.simulateMouse(at, button, down); })},
      {"wheel", toCallable([&](Point at, MouseWheel direction) { window.simulateWheel(at, direction); })},
      {"press", toCallable(press)},
      {"write", toCallable(write)},
      {"shot",
       toCallable([&](const std::string& file) { return window.capture(std::filesystem::absolute(file).string()); })},
      {"world", toCallable(world)},
      {"distribute", toCallable([](const std::string& text) {
         Files::the().write(kDistribution, text);
         distribute();
       })},
      {"enterGame", toCallable(enterGame)},
      {"join", toCallable(join)},
      {"wrongServer", toCallable(wrongServer)},
      {"menu", toCallable(openMenu)},
      {"isQuestionNew", toCallable(isQuestionNew)},
      {"setVersion", toCallable([](int version) { clientVersion = version; })},
      {"onlyVersion", start.version},
      {"state", start.state},
      {"startAgain", toCallable(startAgain)},
      {"killIn", toCallable(killIn)},
      {"skipFrames", toCallable([](bool on) { DrawingDryRun::skipsFrames = on; })},
      {"expectLog", toCallable(expectLog)},
      {"allowLog", toCallable(allowLog)},
      {"arguments", toCallable([] { return Application::the().arguments(); })},
      {"modules", toCallable([] { return ModuleLoader::the().modules(); })},
      {"describe", toCallable(describe)},
      {"holdOpen", toCallable([] { Application::the().holdOpen(true); })},
      {"writeInCopy", toCallable([](std::string path, std::string text) {
         return DiskFolder(start.folder + "/copy").write(path, text, Durability::Unsynced);
       })},
      {"measures", measures()},
      {"beginCensus", toCallable(Census::begin)},
      {"census", toCallable(takeCensus)},
      {"userFiles", toCallable(userFiles)},
      {"log", toCallable([] {
         std::vector<std::string> lines;
         for (const Log::Line& line : Log::the().lines()) lines.push_back(line.text);
         return lines;
       })},
  };
}

/// Runs the test as a coroutine of the client's own interpreter.
void play(const std::filesystem::path& path, const std::string& library) {
  auto& host = ScriptHost::the();
  auto compiled = host.compile(library, "drive.lua");
  if (!compiled.function) return finish(compiled.error);
  auto test = host.compile(readFile(path), path.filename().string());
  if (!test.function) return finish(test.error);
  const Value arguments[] = {hands(), test.function};
  compiled.function->call(arguments);
}

/// Takes the driver's own options out of those for the test.
void readStart(std::vector<std::string>& arguments) {
  std::erase_if(arguments, [](const std::string& argument) {
    const auto [name, value] =
        std::pair(argument.substr(0, argument.find('=')), argument.substr(argument.find('=') + 1));
    if (name == "--version")
      start.version = std::stoi(value);
    else if (name == "--folder")
      start.folder = value;
    else if (name == "--port")
      start.port = std::stoi(value);
    else if (name == "--time")
      start.time = std::stoll(value);
    else if (name == "--state")
      start.state = value;
    else
      return false;
    return true;
  });
  if (!start.folder.empty()) return;
  // Below the ports that the system hands out: no other program gets it during a restart.
  start.port = 10'000 + 2 * (::getpid() % 10'000);
  start.folder = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
  if (!::mkdtemp(start.folder.data())) throw std::runtime_error("no temporary folder");
}

int drive(const std::string& program, const std::string& file, std::vector<std::string> arguments) {
  readStart(arguments);
  commandLine = {program, file};
  commandLine.insert(commandLine.end(), arguments.begin(), arguments.end());
  watchLog();
  seedRandom(1);                               // monsters and citizens do the same in every run
  Log::the().setMinimumLevel(LogLevel::Info);  // what took long differs from run to run
  const bool isLive = std::ranges::count(arguments, "--live");
  DrawingDryRun::isOn = !isLive;
  ::setenv("PATH", start.folder.c_str(), 1);  // no test finds a browser to open
  ::setenv("SDL_AUDIODRIVER", "dummy", 0);
  std::optional<HeldClock> clock;
  if (!isLive) {
    clock.emplace();
    HeldClock::skip(std::max<std::int64_t>(start.time - unixTime() - 1, 0) * 1'000'000);
    while (unixTime() < start.time) HeldClock::skip(1000);  // to the very beginning of that second
  }

  Launch launch{
      .arguments = arguments, .writeFolder = start.folder + "/client", .offScreen = !isLive || !::getenv("DISPLAY")};
  if (std::ranges::count(arguments, "--copy")) launch.workFolder = copyOfClient();
  launch.program = start.folder + "/client/program";  // no update reaches the driver
  launch.opened = distribute;
  launch.started = [&] {
    try {
      play(file, readFile(DRIVE_LIBRARY));
    } catch (const std::exception& failure) {
      finish(failure.what());
    }
  };
  std::filesystem::create_directories(launch.writeFolder);
  const int result = runClient(launch);
  if (stage) {
    start.port = stage->port();
    stage->destroy();
  }

  const std::string faults = (isFinished ? "" : "The client ended before the test did.\n") + takeLogFaults();
  std::cerr << faults;
  const bool hasPassed = result == 0 && !hasFailed && faults.empty();
  if (std::error_code ignored; !(hasPassed && keepsFolder)) std::filesystem::remove_all(start.folder, ignored);
  if (!hasPassed || !nextState) return !hasPassed;
  becomeNextStart();
  return 1;
}

}  // namespace
}  // namespace qn

int main(int count, char** arguments) {
  if (count < 2) {
    std::cerr << "Name the Lua file that plays.\n";
    return 1;
  }
  return qn::drive(arguments[0], arguments[1], {arguments + 2, arguments + count});
}
