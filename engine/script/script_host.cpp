/*
 * Sets up one Lua interpreter for the program and carries source text, values and errors between
 * it and C++. Text goes through `load`, which leaves either a function or a message on the stack;
 * `compile` turns that into a Compiled, and `runFile` turns a missing function into an exception.
 * The methods that move values work on the stack of `lua::running()`, so they can be called while
 * a script's coroutine is inside C++, and they leave that stack as high as they found it. What
 * scripts find in their libraries is decided once, in `openLibraries`, before any script runs.
 */
#include "engine/script/script_host.h"

#include <cstdlib>

#include "engine/base/clock.h"
#include "engine/script/lua_values.h"
#include "engine/system/files.h"

namespace qn {

namespace {

/// Reads source text only: compiled code could break the interpreter's memory.
int load(lua_State* L, std::string_view text, const std::string& source) {
  struct Piece {
    std::string_view rest;
  } piece{text};
  auto reader = [](lua_State*, void* data, std::size_t* size) -> const char* {
    auto& rest = static_cast<Piece*>(data)->rest;
    *size = rest.size();
    // Lua calls the reader until it gets no more text. The first call hands over everything and
    // leaves an empty view behind, so the second gives null and size 0. The size must be taken
    // before the exchange empties the view.
    return std::exchange(rest, {}).data();
  };
  return lua_loadx(L, reader, &piece, source.c_str(), "t");
}

// Stands in for both `load` and `loadstring`: text, chunk name (the text itself when left out)
// and, in fourth place, an environment table. The third argument is not looked at. A failure gives
// nil and the message instead of raising an error.
int loadText(lua_State* L) {
  std::size_t length = 0;
  const char* text = luaL_checklstring(L, 1, &length);
  const std::string source = luaL_optstring(L, 2, text);
  if (load(L, {text, length}, source) == 0) {
    if (lua_istable(L, 4)) {
      lua_pushvalue(L, 4);
      lua_setfenv(L, -2);
    }
    return 1;
  }
  lua_pushnil(L);
  lua_insert(L, -2);
  return 2;
}

/// What scripts may ask of their memory: how many kilobytes they use, and to have it cleaned up now.
int askMemory(lua_State* L) {
  const std::string_view wish = luaL_optstring(L, 1, "collect");
  if (wish == "count") {
    // The first call gives whole kilobytes, the second the bytes left over: 1536 bytes give 1 +
    // 512 / 1024 = 1.5.
    lua_pushnumber(L, lua_gc(L, LUA_GCCOUNT, 0) + lua_gc(L, LUA_GCCOUNTB, 0) / 1024.0);
    return 1;
  }
  if (wish == "collect") lua_gc(L, LUA_GCCOLLECT, 0);
  return 0;
}

/// os.time and os.date go by the program's wall clock, which tests run forward. Their upvalue is the interpreter's own.
int callOwn(lua_State* L) {
  // The wrapped function has to lie below its arguments, so it is pushed and moved to the bottom.
  // It then counts in the stack's height itself, hence the minus one.
  lua_pushvalue(L, lua_upvalueindex(1));
  lua_insert(L, 1);
  lua_call(L, lua_gettop(L) - 1, 1);
  return 1;
}
int osTime(lua_State* L) {
  if (!lua_isnoneornil(L, 1)) return callOwn(L);
  lua_pushnumber(L, static_cast<lua_Number>(unixTime()));
  return 1;
}
int osDate(lua_State* L) {
  if (lua_isnoneornil(L, 2)) {
    // Brings the stack to exactly one value, so that the time becomes the second argument. A
    // missing format turns into nil, for which the interpreter's own function takes its default.
    lua_settop(L, 1);
    lua_pushnumber(L, static_cast<lua_Number>(unixTime()));
  }
  tzset();  // the system's time zone may have changed
  return callOwn(L);
}

/// The interpreter's own libraries, without what reaches the system's files, commands or memory.
void openLibraries(lua_State* L) {
  const std::pair<const char*, lua_CFunction> libraries[] = {{"", luaopen_base},
                                                             {LUA_TABLIBNAME, luaopen_table},
                                                             {LUA_STRLIBNAME, luaopen_string},
                                                             {LUA_MATHLIBNAME, luaopen_math},
                                                             {LUA_BITLIBNAME, luaopen_bit},
                                                             {LUA_JITLIBNAME, luaopen_jit},
                                                             {LUA_OSLIBNAME, luaopen_os}};
  for (auto [name, open] : libraries) {
    lua_pushcfunction(L, open);
    lua_pushstring(L, name);
    lua_call(L, 1, 0);
  }
  // Removal and replacement come after the libraries are opened, because opening the base library
  // sets `dofile`, `loadfile` and `load` itself.
  for (const char* name : {"jit", "dofile", "loadfile"}) {
    lua_pushnil(L);
    lua_setglobal(L, name);
  }
  lua_pushcfunction(L, loadText);
  lua_setglobal(L, "load");
  lua_pushcfunction(L, loadText);
  lua_setglobal(L, "loadstring");
  lua_pushcfunction(L, askMemory);
  lua_setglobal(L, "collectgarbage");
  lua_getglobal(L, LUA_BITLIBNAME);
  lua_setglobal(L, "bit32");

  // Builds a new `os` table from chosen names instead of deleting from the old one, so whatever is
  // not copied, such as `os.execute`, is out of reach through it. During the loops the old table
  // lies just below the new one. The original `time` and `date` live on as the upvalue that
  // `callOwn` calls.
  lua_getglobal(L, "os");
  lua_newtable(L);
  for (const char* name : {"difftime", "clock"}) {
    lua_getfield(L, -2, name);
    lua_setfield(L, -2, name);
  }
  const std::pair<const char*, lua_CFunction> wallClock[] = {{"time", osTime}, {"date", osDate}};
  for (auto [name, function] : wallClock) {
    lua_getfield(L, -2, name);
    lua_pushcclosure(L, function, 1);
    lua_setfield(L, -2, name);
  }
  lua_setglobal(L, "os");
  lua_pop(L, 1);
}

#ifndef __has_feature
#define __has_feature(name) 0  // clang's way to tell of a sanitizer
#endif

lua_State* newInterpreter() {
#if defined(__SANITIZE_ADDRESS__) || __has_feature(address_sanitizer)
  // LeakSanitizer must see Lua's heap to find the objects that only scripts hold.
  auto allocate = [](void*, void* block, std::size_t, std::size_t size) -> void* {
    // Lua uses one function for all memory work: a null block with a size allocates, a block with
    // a size resizes, and size 0 frees and expects null.
    if (size) return std::realloc(block, size);
    std::free(block);
    return nullptr;
  };
  lua_State* L = lua_newstate(allocate, nullptr);
#else
  lua_State* L = luaL_newstate();
#endif
  openLibraries(L);
  // Scripts mostly call the engine, which compiled code does no faster, and compiling holds up frames for milliseconds.
  luaJIT_setmode(L, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);
  return L;
}

}  // namespace

ScriptHost& ScriptHost::the() {
  // Never deleted, so code that runs at the program's exit can still reach the interpreter.
  static auto* host = new ScriptHost;
  return *host;
}

ScriptHost::ScriptHost() : state_(newInterpreter()) { lua::prepare(state_); }

ScriptHost::Compiled ScriptHost::compile(std::string_view text, const std::string& source,
                                         const std::vector<std::string>& parameters, const Value& environment) {
  lua_State* L = lua::running();
  std::string whole;
  // Parameters become locals filled from the call's arguments: {"t", "n"} puts "local t,n = ... "
  // before the text. No line break is added, so the line numbers in error messages still fit the
  // caller's text.
  if (!parameters.empty()) whole = "local " + join(parameters, ",") + " = ... ";
  whole += text;
  const int top = lua_gettop(L);
  Compiled compiled;
  // The "=" tells Lua to show the source name as it is in messages, instead of quoting it as a
  // piece of code.
  if (load(L, whole, "=" + source) == 0) {
    if (environment.isTable()) {
      lua::push(L, environment);
      lua_setfenv(L, -2);
    }
    compiled.function = lua::read(L, -1).callable();
  } else {
    compiled.error = lua_tostring(L, -1);
  }
  // Drops the function or the message, whichever was left. Both have been taken over into
  // `compiled` by now; the message's characters belong to Lua and may vanish once it is off the
  // stack.
  lua_settop(L, top);
  return compiled;
}

// Inside the brackets only a single expression compiles: statements and an empty text give an
// error, and a call with several results is cut to its first.
ScriptHost::Compiled ScriptHost::compileExpression(std::string_view text, const std::string& source,
                                                   const std::vector<std::string>& parameters,
                                                   const Value& environment) {
  // The line break keeps a comment at the expression's end from hiding the bracket.
  return compile("return (" + std::string(text) + "\n)", source, parameters, environment);
}

Value ScriptHost::runFile(const std::string& path, const std::vector<std::string>& parameters, Arguments arguments) {
  const auto text = Files::the().read(path);
  if (!text) throw std::runtime_error("cannot read " + path);
  const Compiled file = compile(*text, path, parameters);
  // The path was given as the source name, so the message already tells the file and line.
  if (!file.function) throw std::runtime_error(file.error);
  return file.function->call(arguments);
}

Value ScriptHost::global(const char* name) {
  lua_State* L = lua::running();
  lua_getglobal(L, name);
  Value value = lua::read(L, -1);
  lua_pop(L, 1);
  return value;
}

void ScriptHost::setGlobal(const char* name, const Value& value) {
  lua_State* L = lua::running();
  lua::push(L, value);
  lua_setglobal(L, name);
}

void ScriptHost::publish(Class& c) {
  lua_State* L = lua::running();
  lua::pushClass(L, c);
  lua_setglobal(L, c.name().text().c_str());
}

Value ScriptHost::newTable(const Value& fallBack) {
  lua_State* L = lua::running();
  lua_newtable(L);
  // The other table becomes `__index` of a new metatable. It is asked at each lookup of a missing
  // name, so later changes to it are seen, while assignments land in the new table alone.
  if (!fallBack.isNone()) {
    lua_createtable(L, 0, 1);
    lua::push(L, fallBack);
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
  }
  Value table = lua::read(L, -1);
  lua_pop(L, 1);
  return table;
}

Value ScriptHost::field(const Value& table, const char* name) {
  lua_State* L = lua::running();
  lua::push(L, table);
  lua_pushstring(L, name);
  // A raw access skips metatables: a name that only the fallback of `newTable` has is not found
  // here. Lua does not check that the value is a table, so the caller must pass one.
  lua_rawget(L, -2);
  Value value = lua::read(L, -1);
  lua_pop(L, 2);
  return value;
}

void ScriptHost::setField(const Value& table, const char* name, const Value& value) {
  lua_State* L = lua::running();
  lua::push(L, table);
  lua_pushstring(L, name);
  lua::push(L, value);
  lua_rawset(L, -3);
  lua_pop(L, 1);
}

std::string ScriptHost::stackTrace() {
  lua_State* L = lua::running();
  luaL_traceback(L, L, nullptr, 0);
  std::string trace = lua_tostring(L, -1);
  lua_pop(L, 1);
  return trace;
}

std::string ScriptHost::callerPlace() { return lua::callerPlace(lua::running()); }
void ScriptHost::passOver(const std::string& folder) { lua::passOver(folder); }

// Coroutines share one heap, so the main state gives the figure for all of them, in whole
// kilobytes.
int ScriptHost::memoryInKilobytes() { return lua_gc(state_, LUA_GCCOUNT, 0); }

}  // namespace qn
