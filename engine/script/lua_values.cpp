/*
 * Carries values between C++ and the Lua stack and calls script functions. push and read are the
 * two directions: plain values are copied, while script functions and tables become Function and
 * Table objects that keep the original in the registry through a Held. A C++ callable travels as a
 * closure around a userdata that owns one reference to it. prepare must run first, since it sets
 * the shared states and the registry entries that the rest looks up. Script calls go through call,
 * which turns a Lua error into a C++ exception with a traceback.
 */
#include "engine/script/lua_values.h"

#include <cmath>
#include <set>

#include "engine/base/record_keys.h"
#include "engine/script/lua_internal.h"
#include "engine/script/recursion_guard.h"

namespace qn::lua {

namespace {

// Places in the interpreter's registry; the addresses are the keys.
char kFunctions;  // C++ function -> closure
char kErrors;     // the error handler that adds a traceback

lua_State* mainState = nullptr;  // lives as long as the program
// The coroutine whose stack C++ is to use now. CoroutineScope switches it, and Function and Table
// read it at each use instead of keeping the state they were made with.
lua_State* runningState = nullptr;

/// A reference from C++ to a Lua value.
class Held {
 public:
  // luaL_ref pops the copy pushed here, so the caller's stack stays as it was. The identity is the
  // Lua object's address, equal for separate references to one function or table.
  Held(lua_State* L, int index) : identity_(lua_topointer(L, index)) {
    lua_pushvalue(L, index);
    reference_ = luaL_ref(L, LUA_REGISTRYINDEX);
  }
  // Uses the main state because the coroutine that made the reference may be gone by now; all of
  // them share one registry.
  ~Held() { luaL_unref(mainState, LUA_REGISTRYINDEX, reference_); }
  Held(const Held&) = delete;
  Held& operator=(const Held&) = delete;
  void push(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, reference_); }
  const void* identity() const { return identity_; }

 private:
  int reference_;
  const void* identity_;
};

class Function final : public Callable {
 public:
  Function(lua_State* L, int index) : held_(L, index) {}
  Value call(Arguments arguments) override {
    // When the guard cuts the call off, the script function does not run and the result is none.
    const RecursionGuard nesting(identity());
    if (nesting.isCutOff()) return {};
    lua_State* L = runningState;
    const int top = lua_gettop(L);
    if (!lua_checkstack(L, static_cast<int>(arguments.size()) + 4)) throw std::runtime_error("too many arguments");
    lua_Debug place;
    // The probe below reads both fields even when profiling is off and lua_getinfo has not filled
    // them.
    place.source = "";
    place.linedefined = 0;
    if (ProfileScope::isOn()) {
      held_.push(L);
      // The ">" makes lua_getinfo take the function off the stack, so it is pushed again for the
      // call.
      lua_getinfo(L, ">S", &place);
    }
    // Lua gives -1 as the line of a C function, which would become a huge unsigned number without
    // the lower bound.
    const ProfileScope probe(Work::Script, place.source, static_cast<unsigned>(std::max(place.linedefined, 0)));
    held_.push(L);
    for (const Value& argument : arguments) lua::push(L, argument);
    lua::call(L, static_cast<int>(arguments.size()), 1);
    // Read before the stack is cut back: a table or function gets its registry reference while the
    // slot still holds it.
    Value result = read(L, -1);
    lua_settop(L, top);
    return result;
  }
  const void* identity() const override { return held_.identity(); }
  void push(lua_State* L) const { held_.push(L); }

 private:
  Held held_;
};

class Table final : public ScriptTable {
 public:
  Table(lua_State* L, int index) : held_(L, index) {}
  Value content() const override {
    lua_State* L = runningState;
    held_.push(L);
    // The height before the table was pushed; both ways out return to it, also when contentAt
    // throws halfway through a walk.
    const int top = lua_gettop(L) - 1;
    try {
      Value content = contentAt(L, lua_gettop(L), 0);
      lua_settop(L, top);
      return content;
    } catch (...) {
      lua_settop(L, top);
      throw;
    }
  }
  const void* identity() const override { return held_.identity(); }
  void push(lua_State* L) const { held_.push(L); }

 private:
  // Copies a table and the tables within it. The result is a list as long as the keys arrive as 1,
  // 2, 3 and so on, and goes through tableOf otherwise. The depth limit also ends the walk of a
  // table that contains itself.
  static Value contentAt(lua_State* L, int index, int depth) {
    if (depth > 100 || !lua_checkstack(L, 4)) throw std::runtime_error("a table is nested too deeply");
    // Most tables are lists, whose keys come in their order.
    List list;
    // The cap bounds only the memory taken in advance; a longer list still grows.
    list.reserve(std::min<std::size_t>(lua_objlen(L, index), 4096));
    std::vector<std::pair<Value, Value>> pairs;
    for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1)) {
      Value content = lua_istable(L, -1) ? contentAt(L, lua_gettop(L), depth + 1) : read(L, -1);
      if (pairs.empty() && lua_type(L, -2) == LUA_TNUMBER && lua_tonumber(L, -2) == list.size() + 1.0) {
        list.push_back(std::move(content));
        continue;
      }
      // The first key out of sequence turns the list so far into pairs: after 1 and 2, a key "x"
      // gives pairs 1, 2 and "x". Later rounds find the list empty, and since pairs is no longer
      // empty, nothing is added to it again.
      for (Value& earlier : std::exchange(list, {})) pairs.emplace_back(pairs.size() + 1, std::move(earlier));
      pairs.emplace_back(read(L, -2), std::move(content));
    }
    // An empty table has no pairs and so becomes an empty list.
    return pairs.empty() ? Value(std::move(list)) : tableOf(std::move(pairs));
  }
  Held held_;
};

// Runs as the userdata's __gc and gives back the reference that pushCallable took.
int freeCallable(lua_State* L) {
  (*static_cast<Callable**>(lua_touserdata(L, 1)))->release();
  return 0;
}

/// upvalue 1: the C++ function
int callCallable(lua_State* L) {
  return guarded(L, [&] {
    auto* callable = *static_cast<Callable**>(lua_touserdata(L, lua_upvalueindex(1)));
    return answerWith(L, 1, [&](Arguments arguments) { return callable->call(arguments); });
  });
}

// A script's own function is pushed as itself, without a wrapper. For other callables the weak
// table returns the closure made earlier while a script still holds it, so the same callable
// compares equal in scripts.
void pushCallable(lua_State* L, Callable* callable) {
  if (auto* function = dynamic_cast<Function*>(callable)) return function->push(L);
  pushRegistry(L, &kFunctions);
  lua_pushlightuserdata(L, callable);
  lua_rawget(L, -2);
  if (lua_isnil(L, -1)) {
    lua_pop(L, 1);
    *static_cast<Callable**>(lua_newuserdata(L, sizeof callable)) = callable;
    callable->retain();
    lua_createtable(L, 0, 1);
    lua_pushcfunction(L, freeCallable);
    lua_setfield(L, -2, "__gc");
    lua_setmetatable(L, -2);
    // The closure takes the userdata as its upvalue, so the callable lives at least as long as the
    // closure.
    lua_pushcclosure(L, callCallable, 1);
    lua_pushlightuserdata(L, callable);
    lua_pushvalue(L, -2);
    lua_rawset(L, -4);
  }
  lua_remove(L, -2);
}

std::set<std::string>& passedOver() {
  static auto* folders = new std::set<std::string>;
  return *folders;
}

bool isPassedOver(std::string_view place) {
  return std::ranges::any_of(passedOver(), [&](const std::string& folder) { return place.starts_with(folder); });
}

/// The message of an error, with the place that helps whoever has written the script.
std::string withCallerPlace(lua_State* L, std::string message) {
  const std::size_t end = isPassedOver(message) ? message.find(": ") : message.npos;
  return end == message.npos ? message : callerPlace(L) + message.substr(end);
}

int addPlace(lua_State* L) {
  // Level 1 leaves this handler out of the traceback. An error that is not a string is returned
  // unchanged.
  if (lua_type(L, 1) == LUA_TSTRING) luaL_traceback(L, L, withCallerPlace(L, lua_tostring(L, 1)).c_str(), 1);
  return 1;
}

}  // namespace

lua_State* running() { return runningState; }

void passOver(const std::string& folder) { passedOver().insert(folder); }

// Walks from the innermost call outwards to the first line outside the passed-over folders. If
// there is none, the innermost script line has to do, and "lua" if no script is running.
std::string callerPlace(lua_State* L) {
  std::string innermost;
  lua_Debug frame{};
  for (int level = 0; lua_getstack(L, level, &frame); ++level) {
    lua_getinfo(L, "Sl", &frame);
    // C functions have no current line and are skipped.
    if (frame.currentline <= 0) continue;
    const std::string place = std::string(frame.short_src) + ":" + std::to_string(frame.currentline);
    if (!isPassedOver(place)) return place;
    if (innermost.empty()) innermost = place;
  }
  return innermost.empty() ? "lua" : innermost;
}

CoroutineScope::CoroutineScope(lua_State* L) : before_(std::exchange(runningState, L)) {}
CoroutineScope::~CoroutineScope() { runningState = before_; }

void prepare(lua_State* L) {
  mainState = runningState = L;
  prepareObjects(L);
  makeWeakTable(L, &kFunctions);
  lua_pushlightuserdata(L, &kErrors);
  lua_pushcfunction(L, addPlace);
  lua_rawset(L, LUA_REGISTRYINDEX);
}

void pushRegistry(lua_State* L, const void* key) {
  lua_pushlightuserdata(L, const_cast<void*>(key));
  lua_rawget(L, LUA_REGISTRYINDEX);
}

// The key goes onto the stack first, so that after the table is built the two lie as lua_rawset
// wants them. Weak values mean that an entry alone does not keep its closure or userdata alive.
void makeWeakTable(lua_State* L, const void* key) {
  lua_pushlightuserdata(L, const_cast<void*>(key));
  lua_newtable(L);
  lua_createtable(L, 0, 1);
  lua_pushliteral(L, "v");
  lua_setfield(L, -2, "__mode");
  lua_setmetatable(L, -2);
  lua_rawset(L, LUA_REGISTRYINDEX);
}

bool isScriptFunction(const Value& value) { return dynamic_cast<Function*>(value.callable()); }

void push(lua_State* L, const Value& value) {
  if (value.isNone()) return lua_pushnil(L);
  // Null needs a form of its own, because nil already stands for none; read turns a null light
  // userdata back into Null.
  if (value.isNull()) return lua_pushlightuserdata(L, nullptr);
  if (value.isFlag()) return lua_pushboolean(L, value.flag());
  if (value.isNumber()) return lua_pushnumber(L, value.number());
  if (value.isText()) return lua_pushlstring(L, value.text().data(), value.text().size());
  if (value.isObject()) return pushObject(L, value.object());
  if (value.isCallable()) return pushCallable(L, value.callable());
  if (value.isTable()) return static_cast<const Table*>(value.table())->push(L);
  // Each level of nesting leaves its table on the stack while its entries are pushed, so room is
  // asked for at every level.
  luaL_checkstack(L, 8, "a value is nested too deeply");
  if (value.isList()) {
    lua_createtable(L, static_cast<int>(value.list().size()), 0);
    int position = 0;
    for (const Value& entry : value.list()) {
      push(L, entry);
      // The position also advances for a none entry, which leaves a hole: with the second of three
      // entries none, 1 and 3 are filled.
      lua_rawseti(L, -2, ++position);
    }
    return;
  }
  const bool isNumbered = value.record().isNumbered();
  const int size = static_cast<int>(value.record().size());
  lua_createtable(L, isNumbered ? size : 0, isNumbered ? 0 : size);  // small numbers are then walked in their order
  for (const auto& [name, entry] : value.record()) {
    // Lua keeps the number 1 and the text "1" apart as keys, so a numbered record cannot simply
    // use its names.
    if (isNumbered)
      push(L, keyOf(value.record(), name));
    else
      lua_pushlstring(L, name.data(), name.size());
    push(L, entry);
    lua_rawset(L, -3);
  }
}

Value read(lua_State* L, int index) {
  switch (lua_type(L, index)) {
    case LUA_TBOOLEAN:
      return Value(lua_toboolean(L, index) != 0);
    case LUA_TNUMBER: {
      const double number = lua_tonumber(L, index);
      // 3.0 becomes the integer 3, while 2.5 stays a double. Below 9e15 a double holds whole
      // numbers exactly and the cast cannot overflow; infinity and NaN fail the test and stay
      // doubles.
      if (number == std::floor(number) && std::abs(number) < 9e15) return static_cast<std::int64_t>(number);
      return number;
    }
    case LUA_TSTRING: {
      std::size_t length = 0;
      // Reached only for real strings. On a number lua_tolstring would change the slot itself,
      // which breaks lua_next when the slot is its key.
      const char* text = lua_tolstring(L, index, &length);
      return std::string_view(text, length);
    }
    case LUA_TLIGHTUSERDATA:
      return lua_touserdata(L, index) ? Value() : Value(Null());
    case LUA_TUSERDATA:
      return readObject(L, index);
    case LUA_TFUNCTION:
      // One of our own closures is unwrapped to the callable inside, so a C++ function that went
      // through a script comes back as itself.
      if (lua_tocfunction(L, index) == callCallable) {
        lua_getupvalue(L, index, 1);
        Callable* callable = *static_cast<Callable**>(lua_touserdata(L, -1));
        lua_pop(L, 1);
        return Ref<Callable>(callable);
      }
      return Ref<Callable>(new Function(L, index));
    case LUA_TTABLE:
      return Ref<ScriptTable>(new Table(L, index));
    default:
      // Nil and coroutines end here as none.
      return {};
  }
}

void call(lua_State* L, int arguments, int results) {
  pushRegistry(L, &kErrors);
  // The handler has to lie below the function: with the function in slot 5 and two arguments, it
  // is pushed to 8 and moved to 8 - 2 - 1 = 5.
  const int errors = lua_gettop(L) - arguments - 1;
  lua_insert(L, errors);
  CallStack stack;
  if (lua_pcall(L, arguments, results, errors) != 0) {
    const char* text = lua_tostring(L, -1);
    // Copied before the stack is cut, after which Lua may free the string.
    std::string message = text ? text : "an error without a text";
    // Removes the handler as well, so after a failure the stack is as it was before the function
    // was pushed.
    lua_settop(L, errors - 1);
    throw std::runtime_error(message);
  }
  lua_remove(L, errors);
}

}  // namespace qn::lua
