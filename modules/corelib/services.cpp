/*
 * Puts the engine's services into the script host as global names. One table pairs each name with
 * an object, a record of functions or a single function; after it is set, the host goes on to the
 * publishers of widgets, game and keybinds. The small functions ahead of it adapt engine calls to
 * what scripts pass, filling in left-out arguments and bounding numbers.
 */
#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/game/published.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "engine/system/network_error.h"
#include "engine/system/settings.h"
#include "engine/system/sound.h"
#include "engine/system/system.h"
#include "engine/toolkit/published.h"
#include "modules/corelib/login_state.h"
#include "modules/corelib/published.h"

namespace qn::corelib {

namespace {

// The level comes from a script and may be any number, so it is brought into the range of the enum
// before the cast: -1 becomes 0, and anything above Fatal becomes Fatal.
void writeLog(int level, const std::string& text) {
  logText(static_cast<LogLevel>(std::clamp(level, 0, static_cast<int>(LogLevel::Fatal))), text);
}

// Without an indent, 0 is passed on.
std::string encodeJson(const Value& value, std::optional<int> indent) { return jsonEncode(value, indent.value_or(0)); }

std::string translateForScript(Arguments arguments) {
  // The first argument is the text and the rest are handed on as its values. A call without
  // arguments must be caught before arguments[0] is touched.
  return arguments.empty() ? "" : translate(arguments[0].asText(), arguments.subspan(1));
}

// The check runs when the event is requested, so a missing function raises its error in the call
// at fault and not later, when the event is due. The closure holds a reference to the callback
// until then.
std::function<void()> calling(Ref<Callable> callback) {
  if (!callback) throw std::runtime_error("an event needs a function to call");
  return [callback] { callback->call({}); };
}

// An event ends with the script set or module whose code made it, so it needs no owner here.
Ref<Event> runLater(Ref<Callable> callback, std::optional<std::int64_t> ms) {
  // A delay left out counts as 0 ms.
  return scheduleEvent(nullptr, calling(callback), ms.value_or(0));
}
Ref<Event> runNext(Ref<Callable> callback, bool front) { return addEvent(nullptr, calling(callback), front); }
Ref<Event> runAgain(Ref<Callable> callback, std::int64_t ms) {
  // A period of 0 or less is raised to 1 ms, so a repeating event always has some time between its
  // runs.
  return cycleEvent(nullptr, calling(callback), std::max<std::int64_t>(ms, 1));
}

}  // namespace

void publishServices(ScriptHost& host) {
  // Both "exit" and "quit" end in the same call. A name added here is visible to scripts as a
  // global, so renaming one breaks the scripts that use it.
  const std::pair<const char*, Value> services[] = {
      {"G", &loginState()},
      {"g_application", &Application::the()},
      {"Services", &Application::the().services()},
      {"Servers_init", toValue(Application::the().servers())},
      {"g_system", &SystemServices::the()},
      {"g_window", &Window::the()},
      {"g_sound", &Sound::the()},
      {"HTTP", &Http::the()},
      {"g_files", &Files::the()},
      {"g_settings", &settings()},
      {"g_log", Record{{"log", toCallable(writeLog)}}},
      {"g_clock", Record{{"millis", toCallable(clockMillis)},
                         {"freshMillis", toCallable(freshMillis)},
                         {"unixTime", toCallable(unixTime)},
                         {"formatLocalTime", toCallable(formatLocalTime)}}},
      {"json", Record{{"encode", toCallable(encodeJson)}, {"decode", toCallable(jsonDecode)}, {"null", Null()}}},
      {"base64", Record{{"encode", toCallable(base64Encode)}, {"decode", toCallable(base64Decode)}}},
      {"regexSearch", toCallable(regexSearch)},
      {"tr", toCallable(translateForScript)},
      {"translateNetworkError", toCallable(networkErrorText)},
      {"exit", toCallable([] { Application::the().exit(); })},
      {"quit", toCallable([] { Application::the().exit(); })},
      {"scheduleEvent", toCallable(runLater)},
      {"addEvent", toCallable(runNext)},
      {"cycleEvent", toCallable(runAgain)},
  };
  for (const auto& [name, service] : services) host.setGlobal(name, service);
  publishWidgets(host);
  publishGame(host);
  publishKeybind(host);
}

}  // namespace qn::corelib
