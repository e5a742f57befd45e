/*
 * Gives C++ raw access to a table that lives in the interpreter. The methods push the table with a
 * PushedValue, work in the slots above it and leave it to the destructor to restore the stack, so
 * they can call one another. The functions at the end push a value or call into the interpreter to
 * learn how a script would name or write it.
 */
#include "engine/script/live_table.h"

#include <cmath>

#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"

namespace qn {

namespace {

/// A value on top of the interpreter's stack; the stack is as before when this ends.
class PushedValue {
 public:
  explicit PushedValue(const Value& value) : L(lua::running()), top_(lua_gettop(L)) {
    if (!lua_checkstack(L, 8)) throw std::runtime_error("scripts are nested too deeply");
    lua::push(L, value);
  }
  ~PushedValue() { lua_settop(L, top_); }
  PushedValue(const PushedValue&) = delete;
  PushedValue& operator=(const PushedValue&) = delete;

  int index() const { return top_ + 1; }
  // Declared ahead of top_, whose initializer already uses it.
  lua_State* const L;

 private:
  int top_;
};

}  // namespace

LiveTable::LiveTable() : table_(ScriptHost::the().newTable()) {}

LiveTable::LiveTable(const Value& table) : table_(table) {
  if (table.isTable()) return;
  if (!table.isList() && !table.isRecord()) throw WrongKind("a table", table);
  ScriptHost::the();  // the first call makes the interpreter
  // Pushing builds the new table, and reading it back takes a registry reference that outlives
  // this stack slot.
  const PushedValue made(table);
  table_ = lua::read(made.L, -1);
}

Value LiveTable::get(const Value& key) const {
  const PushedValue table(table_);
  lua::push(table.L, key);
  lua_rawget(table.L, table.index());
  return lua::read(table.L, -1);
}

void LiveTable::set(const Value& key, const Value& value) const {
  // lua_rawset raises a Lua error for a nil or NaN key, so both are turned down before anything is
  // pushed.
  if (key.isNone() || std::isnan(key.number())) throw WrongKind("a key", key);
  const PushedValue table(table_);
  lua::push(table.L, key);
  lua::push(table.L, value);
  lua_rawset(table.L, table.index());
}

LiveTable LiveTable::child(const Value& key) const {
  if (const Value known = get(key); known.isTable()) return LiveTable(known);
  LiveTable made;
  set(key, made.table_);
  return made;
}

std::vector<std::pair<Value, Value>> LiveTable::pairs() const {
  const PushedValue table(table_);
  lua_State* L = table.L;
  std::vector<std::pair<Value, Value>> all;
  // Popping one slot drops the value and leaves the key, from which lua_next goes on.
  for (lua_pushnil(L); lua_next(L, table.index()); lua_pop(L, 1)) all.emplace_back(lua::read(L, -2), lua::read(L, -1));
  return all;
}

std::size_t LiveTable::length() const {
  const PushedValue table(table_);
  return lua_objlen(table.L, table.index());
}

List LiveTable::items() const {
  const PushedValue table(table_);
  List all(lua_objlen(table.L, table.index()));
  for (std::size_t i = 0; i < all.size(); ++i) {
    lua_rawgeti(table.L, table.index(), static_cast<int>(i + 1));
    all[i] = lua::read(table.L, -1);
    lua_pop(table.L, 1);
  }
  return all;
}

void LiveTable::insert(std::size_t position, const Value& value) const {
  const PushedValue table(table_);
  // Goes from the end down so that no item is overwritten before it has moved: with 3 items and
  // position 2, 3 goes to 4, then 2 to 3.
  for (auto i = static_cast<int>(length()); i >= static_cast<int>(position); --i) {
    lua_rawgeti(table.L, table.index(), i);
    lua_rawseti(table.L, table.index(), i + 1);
  }
  set(position, value);
}

void LiveTable::remove(std::size_t position) const {
  const PushedValue table(table_);
  // The last round copies the nil behind the end: removing 2 of 3 items moves 3 to 2, then clears
  // 3.
  for (auto i = static_cast<int>(position), last = static_cast<int>(length()); i <= last; ++i) {
    lua_rawgeti(table.L, table.index(), i + 1);
    lua_rawseti(table.L, table.index(), i);
  }
}

std::string scriptMessage(const std::exception& failure) {
  const std::string_view text = failure.what();
  return std::string(text.substr(0, text.find("\nstack traceback:")));
}

const char* scriptTypeName(const Value& value) {
  const PushedValue pushed(value);
  // The name is a constant of the interpreter, so it stays valid after the value is popped.
  return luaL_typename(pushed.L, -1);
}

std::string scriptText(const Value& value) {
  static const auto* convert = new Ref<Callable>(ScriptHost::the().global("tostring").callable());
  return value.isText() ? value.text() : (*convert)->call({&value, 1}).asText();
}

}  // namespace qn
