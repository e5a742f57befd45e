// Starts the client off screen and lets a Lua file play it. The exit code is 0 when the file ends, 1 when it fails.

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "client/client.h"
#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/graphics/driver_time.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/module_loader.h"
#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/system/temporary_folder.h"
#include "practice/stage.h"
#include "practice/test_client.h"

namespace qn {
namespace {

int exitCode = 0;
const TemporaryFolder folder;  // for what the client and the world write
Ref<practice::Stage> stage;    // once a test has asked for it
int clientVersion = 860;

/// The practice world, which lives in this process and waits behind a free port. A version holds for the next games.
practice::Stage* world(std::optional<int> version) {
  if (version) clientVersion = *version;
  if (!stage)
    stage = make<practice::Stage>(
        practice::Server::Options{folder.place() + "/world", Files::the().workFolder() + "made", 0});
  return stage.get();
}

/// Past the login window.
void enterGame(const std::string& character) {
  const practice::Server& server = world({})->server();
  session().setClientVersion(clientVersion);
  session().setProtocolVersion(protocolVersionOf(clientVersion));
  session().setServerKey(server.key());
  session().loginWorld({.account = practice::kAccount,
                        .password = practice::kPassword,
                        .worldName = "Practice",
                        .worldHost = practice::kHost,
                        .worldPort = server.port(),
                        .characterName = character});
}

/// A second player in the same world, whose client has no window.
Value join(const std::string& character) {
  if (!stage) throw std::runtime_error("there is no world to join");
  const auto client = std::make_shared<practice::TestClient>(stage->port(), character);
  return Record{{"walk", toCallable([client](Direction direction) { client->send(request::Walk{direction}); })}};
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
    exitCode = 1;
  }
  Application::the().holdOpen(false);
  Application::the().exit();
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

/// Kilobytes of it that are in use.
std::int64_t usedMemory() {
  std::ifstream file("/proc/self/statm");
  std::int64_t all = 0, resident = 0;
  file >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE) / 1024;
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

Value hands() {
  auto& window = Window::the();
  lua_State* L = ScriptHost::the().state();
  lua_pushcfunction(L, resume);
  const Value resumed = lua::read(L, -1);
  lua_pop(L, 1);
  return Record{
      {"resume", resumed},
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
      {"enterGame", toCallable(enterGame)},
      {"join", toCallable(join)},
      {"arguments", toCallable([] { return Application::the().arguments(); })},
      {"modules", toCallable([] { return ModuleLoader::the().modules(); })},
      {"describe", toCallable(describe)},
      {"holdOpen", toCallable([] { Application::the().holdOpen(true); })},
      {"work", toCallable(DriverTime::ownMicros)},
      {"frames", toCallable([&] { return window.frameCount(); })},
      {"memory", toCallable(usedMemory)},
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
  const Value argument = hands();
  compiled.function->call({&argument, 1});
  auto test = host.compile(readFile(path), path.filename().string());
  if (!test.function) return finish(test.error);
  auto start = host.compile("local hands, test = ... hands.resume(coroutine.create(test))", "drive");
  const Value arguments[] = {argument, test.function};
  start.function->call(arguments);
}

}  // namespace
}  // namespace qn

int main(int count, char** arguments) {
  if (count < 2) {
    std::cerr << "Name the Lua file that plays.\n";
    return 1;
  }
  setenv("PATH", qn::folder.place().c_str(), true);  // no test finds a browser to open
  qn::Launch launch;
  launch.arguments.assign(arguments + 2, arguments + count);
  launch.writeFolder = qn::folder.place() + "/client";
  launch.offScreen = true;
  launch.started = [&] {
    try {
      qn::play(arguments[1], qn::readFile(DRIVE_LIBRARY));
    } catch (const std::exception& failure) {
      qn::finish(failure.what());
    }
  };
  std::filesystem::create_directories(launch.writeFolder);
  const int result = qn::runClient(launch);
  if (qn::stage) qn::stage->destroy();
  return result ? result : qn::exitCode;
}
