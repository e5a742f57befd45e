/*
 * Reads script tables through the interpreter's stack, by raw access that skips metatables. The
 * table is pushed anew for each length or item, so changes between two calls are seen.
 */
#include "engine/script/script_lists.h"

#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"

namespace qn {

std::optional<List> itemsOf(const Value& value) {
  if (value.isList()) return value.list();
  if (!value.isTable()) return {};
  List items(lengthOfTable(value));
  for (std::size_t i = 0; i < items.size(); ++i) items[i] = itemOfTable(value, i);
  return items;
}

std::size_t lengthOfTable(const Value& table) {
  lua_State* L = ScriptHost::the().state();
  lua::push(L, table);
  const std::size_t length = lua_objlen(L, -1);
  lua_pop(L, 1);
  return length;
}

Value itemOfTable(const Value& table, std::size_t position) {
  lua_State* L = ScriptHost::the().state();
  lua::push(L, table);
  // Lua counts from 1: position 0 reads `t[1]`.
  lua_rawgeti(L, -1, static_cast<int>(position + 1));
  Value item = lua::read(L, -1);
  lua_pop(L, 2);
  return item;
}

}  // namespace qn
