#include "engine/graphics/keys.h"
#include "engine/modules/module_loader.h"
#include "engine/script/lua_values.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/toolkit/classes.h"
#include "modules/corelib/published.h"
#include "modules/corelib/string_pairs.h"

namespace qn::corelib {

namespace {

/// A signal that a script names: of one object, or of all objects of a class.
struct NamedSignal {
  Object* object = nullptr;
  Class* every = nullptr;
  const Member* member = nullptr;

  SlotList& slots() const { return every ? member->everySlot() : member->signalOf(*object); }
};

/// The signal whose owner and name are the script's first two arguments; none when it is a plain field.
std::optional<NamedSignal> signalAt(lua_State* L) {
  NamedSignal signal{lua::readObject(L, 1), lua::readClass(L, 1)};
  const Class* owner = signal.object ? &signal.object->classOf() : signal.every;
  if (owner) signal.member = owner->find(Name(lua::read(L, 2).asText()));
  if (!signal.member || !signal.member->isSignal()) return {};
  return signal;
}

/// connectSignal(object, name, handler, front) -> whether it is a signal of the engine; those hold functions only
int connectSignal(lua_State* L) {
  return lua::guarded(L, [&] {
    const auto signal = signalAt(L);
    const Ref<Callable> handler = lua::read(L, 3).callable();
    const bool front = lua_toboolean(L, 4);
    if (signal && handler) {
      if (signal->every)
        signal->member->connectEvery(*signal->every, handler, front);
      else
        signal->slots().add(signal->member->slotFor(handler), front);
    }
    lua_pushboolean(L, signal.has_value());
    return 1;
  });
}

/// disconnectSignal(object, name, handler) -> whether it is a signal of the engine; without a handler, all that scripts
/// have connected go
int disconnectSignal(lua_State* L) {
  return lua::guarded(L, [&] {
    const auto signal = signalAt(L);
    const Ref<Callable> handler = lua::read(L, 3).callable();
    if (signal) signal->slots().remove(handler.get(), signal->every);
    lua_pushboolean(L, signal.has_value());
    return 1;
  });
}

/// sourceOf(level) -> the file of the function this many calls out, or nothing
int sourceOf(lua_State* L) {
  lua_Debug place{};
  if (!lua_getstack(L, static_cast<int>(luaL_checkinteger(L, 1)), &place) || !lua_getinfo(L, "S", &place)) return 0;
  if (*place.source != '=' && *place.source != '@') return 0;
  lua_pushstring(L, place.source + 1);
  return 1;
}

/// widgetClass(name) -> the class record, or nothing
int findWidgetClass(lua_State* L) {
  Class* c = lua_type(L, 1) == LUA_TSTRING ? widgetClass(lua_tostring(L, 1)) : nullptr;
  if (c) lua::pushClass(L, *c);
  return c != nullptr;
}

Value findModule(const std::string& name) { return Value(ModuleLoader::the().find(name)); }

bool isModule(const std::string& name) {
  return std::ranges::any_of(ModuleLoader::the().modules(), [&](const auto& known) { return known.name == name; });
}

}  // namespace

Value libraryFunctions(ScriptHost& host) {
  const Value table = host.newTable();
  auto add = [&](const char* name, auto function) { host.setField(table, name, toCallable(std::function(function))); };
  add("findModule", findModule);
  add("isModule", isModule);
  add("loadModule", [](const std::string& name) { return ModuleLoader::the().load(name); });
  add("stackTrace", [&host] { return host.stackTrace(); });
  add("readFile", [](const std::string& path) { return Files::the().read(path); });
  add("fileExists", [](const std::string& path) { return Files::the().exists(path); });
  add("random", randomNumber);
  add("keyName", keyName);
  add("keyConstant", keyConstant);
  add("keyNamed", keyNamed);
  add("keyComboOf", keyComboOf);
  add("canonicalKeyCombo", canonicalKeyCombo);
  host.setField(table, "firstKey", int{FirstKey});
  host.setField(table, "lastKey", int{LastKey});
  add("encodeStringPairs", encodeStringPairs);
  add("decodeStringPairs", [](const std::string& text) { return decodeStringPairs(text); });

  const luaL_Reg functions[] = {{"connectSignal", connectSignal},
                                {"disconnectSignal", disconnectSignal},
                                {"sourceOf", sourceOf},
                                {"widgetClass", findWidgetClass}};
  lua_State* L = host.state();
  lua::push(L, table);
  for (const auto& [name, function] : functions) {
    lua_pushcfunction(L, function);
    lua_setfield(L, -2, name);
  }
  lua_pop(L, 1);
  return table;
}

}  // namespace qn::corelib
