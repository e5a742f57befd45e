#pragma once

#include <lua.hpp>

#include "engine/base/class.h"

namespace qn::lua {

/// Puts a value on the interpreter's stack.
void push(lua_State* L, const Value& value);
/// The value at a place of the stack. Tables and functions stay the script's own.
Value read(lua_State* L, int index);
/// The object at a place of the stack, or none.
Object* readObject(lua_State* L, int index);

/// Prepares a fresh interpreter for the two above.
void prepare(lua_State* L);
void pushClass(lua_State* L, Class& c);
/// The class record at a place of the stack, or none.
Class* readClass(lua_State* L, int index);

/// Calls what lies on the stack below its arguments; throws the error with the place where it happened.
void call(lua_State* L, int arguments, int results);

// See ScriptHost.
std::string callerPlace(lua_State* L);
void passOver(const std::string& folder);

/// The coroutine whose call into C++ is running, else the main one. Whatever C++ runs meanwhile must run on it: the
/// interpreter does not survive an error in one coroutine after a call on another.
lua_State* running();

/// Sets the running coroutine for its scope.
class CoroutineScope {
 public:
  explicit CoroutineScope(lua_State* L);
  ~CoroutineScope();
  CoroutineScope(const CoroutineScope&) = delete;
  CoroutineScope& operator=(const CoroutineScope&) = delete;

 private:
  lua_State* before_;
};

/// For C functions of the interpreter: runs C++ code whose exceptions become the script's errors.
///
///     int add(lua_State* L) { return guarded(L, [&] { ...; return 1; }); }
template <class F>
int guarded(lua_State* L, F&& code) {
  try {
    const CoroutineScope entered(L);
    return code();
  } catch (const std::exception& failure) {
    luaL_where(L, 1);
    const bool hasPlace = std::string_view(failure.what()).starts_with(lua_tostring(L, -1));
    lua_pushstring(L, failure.what());
    if (!hasPlace) lua_concat(L, 2);
  }
  return lua_error(L);
}

}  // namespace qn::lua
