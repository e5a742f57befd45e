#pragma once

#include <algorithm>

#include "engine/script/lua_values.h"
#include "engine/script/results.h"

// What lua_values.cpp and lua_objects.cpp need of each other.

namespace qn::lua {

/// Pushes what the registry holds under this key.
void pushRegistry(lua_State* L, const void* key);
/// Puts an empty table with weak values into the registry.
void makeWeakTable(lua_State* L, const void* key);
bool isScriptFunction(const Value& value);

void prepareObjects(lua_State* L);
void pushObject(lua_State* L, Object* object);

/// Calls C++ code with the script's arguments from this place of the stack on.
template <class F>
int answerWith(lua_State* L, int first, F&& code) {
  constexpr int kMost = 16;
  Value arguments[kMost];
  const int count = std::clamp(lua_gettop(L) - first + 1, 0, kMost);
  for (int i = 0; i < count; ++i) arguments[i] = read(L, first + i);
  CallStack stack;
  const Value answer = code(Arguments(arguments, static_cast<std::size_t>(count)));
  if (const auto* results = dynamic_cast<const Results*>(answer.object())) {
    luaL_checkstack(L, static_cast<int>(results->values.size()), "there are too many results");
    for (const Value& each : results->values) push(L, each);
    return static_cast<int>(results->values.size());
  }
  push(L, answer);
  return 1;
}

}  // namespace qn::lua
