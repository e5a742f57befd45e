// Objects and classes as scripts see them: userdata whose metatables look names up in the class's description.

#include "engine/base/destroyed_field_hook.h"
#include "engine/script/lua_internal.h"

namespace qn::lua {

namespace {

// Places in the interpreter's registry; the addresses are the keys.
char kObjects;     // object -> userdata, as long as a script holds it
char kMetatables;  // class -> metatable
char kInherited;   // marks a userdata's environment as the saved fields of its destroyed object

/// Whether the value is a userdata whose __newindex is `writer`. That tells objects, classes and other userdata apart.
bool isOurs(lua_State* L, int index, lua_CFunction writer) {
  if (lua_type(L, index) != LUA_TUSERDATA || !lua_getmetatable(L, index)) return false;
  lua_pushliteral(L, "__newindex");
  lua_rawget(L, -2);
  const bool ours = lua_tocfunction(L, -1) == writer;
  lua_pop(L, 2);
  return ours;
}

Object*& objectAt(lua_State* L, int index) { return *static_cast<Object**>(lua_touserdata(L, index)); }

/// Getters and destroy may still be called on a destroyed object.
bool isAllowedWhenDestroyed(std::string_view operation) {
  return operation.starts_with("get") || operation.starts_with("is") || operation.starts_with("has") ||
         operation == "destroy";
}

std::runtime_error destroyedError(const Object& object) {
  return std::runtime_error("this " + object.classOf().name().text() + " has been destroyed");
}

/// upvalue 1: the member, 2: its class, 3: the object when it is called as a name space, 4: the member's name
int callOperation(lua_State* L) {
  return guarded(L, [&] {
    auto* member = static_cast<const Member*>(lua_touserdata(L, lua_upvalueindex(1)));
    auto* owner = static_cast<const Class*>(lua_touserdata(L, lua_upvalueindex(2)));
    const bool bound = !lua_isnil(L, lua_upvalueindex(3));
    Object* self = bound ? objectAt(L, lua_upvalueindex(3)) : readObject(L, 1);
    if (!self || !self->classOf().isA(*owner))
      throw std::runtime_error("call this operation of " + owner->name().text() + " with \":\"");
    if (self->isDestroyed() && !isAllowedWhenDestroyed(lua_tostring(L, lua_upvalueindex(4))))
      throw destroyedError(*self);
    // Templates write "self:close()" whatever self is.
    const bool isBare = bound && readObject(L, 1) != self;
    return answerWith(L, isBare ? 1 : 2, [&](Arguments arguments) { return member->call(*self, arguments); });
  });
}

/// Pushes the saved fields of the destroyed object at this index, if it has any.
bool pushInherited(lua_State* L, int index) {
  lua_getfenv(L, index);
  lua_pushlightuserdata(L, &kInherited);
  lua_rawget(L, -2);
  const bool isThere = lua_toboolean(L, -1);
  lua_pop(L, isThere ? 1 : 2);
  return isThere;
}

/// Moves a destroyed object's field that could form a reference cycle to its userdata, where the garbage collector can
/// free it.
bool keepDestroyedField(Object& object, Name name, const Value& value) {
  const bool isOfScript = value.isTable() || isScriptFunction(value);
  lua_State* L = running();
  if ((!isOfScript && !value.isObject()) || !lua_checkstack(L, 12)) return false;
  const int top = lua_gettop(L), userdata = top + 2;
  pushRegistry(L, &kObjects);
  lua_pushlightuserdata(L, &object);
  lua_rawget(L, -2);
  const bool isHeld = !lua_isnil(L, userdata);
  if (isHeld) {
    if (!pushInherited(L, userdata)) {
      lua_newtable(L);
      lua_pushlightuserdata(L, &kInherited);
      lua_pushboolean(L, 1);
      lua_rawset(L, -3);
      lua_pushvalue(L, -1);
      lua_setfenv(L, userdata);
    }
    push(L, name.text());
    push(L, value);
    lua_rawset(L, -3);
  }
  lua_settop(L, top);
  return isOfScript || isHeld;
}

/// upvalue 1: the class's operations as closures, made when first asked for
int readField(lua_State* L) {
  return guarded(L, [&] {
    Object* object = objectAt(L, 1);
    std::size_t length = 0;
    const bool number = lua_type(L, 2) == LUA_TNUMBER;
    if (number) lua_pushvalue(L, 2);  // a number is read as its text, without changing the script's own key
    const char* text = lua_tolstring(L, number ? -1 : 2, &length);
    if (!text) return 0;
    const Name name(std::string_view(text, length));
    if (Value own = object->own(name); !own.isNone()) {
      push(L, own);
      return 1;
    }
    if (object->isDestroyed() && pushInherited(L, 1)) {
      lua_pushlstring(L, text, length);
      lua_rawget(L, -2);
      if (!lua_isnil(L, -1)) return 1;
    }
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(1));
    if (!lua_isnil(L, -1)) return 1;
    Class& c = object->classOf();
    const Member* member = c.find(name);
    if (!member) {
      push(L, c.field(name));
    } else if (!member->isOperation()) {
      push(L, member->read(*object));
    } else {
      lua_pushlightuserdata(L, const_cast<Member*>(member));
      lua_pushlightuserdata(L, &c);
      if (c.isNameSpace())
        lua_pushvalue(L, 1);
      else
        lua_pushnil(L);
      lua_pushlstring(L, text, length);
      lua_pushcclosure(L, callOperation, 4);
      if (c.isNameSpace()) return 1;  // bound to this one object, which a reload replaces
      lua_pushvalue(L, 2);
      lua_pushvalue(L, -2);
      lua_rawset(L, lua_upvalueindex(1));
    }
    return 1;
  });
}

int writeField(lua_State* L) {
  return guarded(L, [&] {
    const Value name = read(L, 2);
    if (!name.isText() && !name.isNumber()) throw std::runtime_error("a field's name must be a text");
    Object& object = *objectAt(L, 1);
    const Name field(name.asText());
    if (field.text().starts_with(' ')) throw std::runtime_error("a field's name cannot begin with a blank");
    if (object.isDestroyed())
      if (const Member* member = object.classOf().find(field); member && member->isProperty())
        throw destroyedError(object);
    object.set(field, read(L, 3));
    if (object.isDestroyed() && pushInherited(L, 1)) {
      push(L, field.text());
      lua_pushnil(L);
      lua_rawset(L, -3);
    }
    return 0;
  });
}

int describeObject(lua_State* L) {
  return guarded(L, [&] {
    push(L, objectAt(L, 1)->classOf().name().text());
    return 1;
  });
}

int freeObject(lua_State* L) {
  std::exchange(objectAt(L, 1), nullptr)->release();
  return 0;
}

void pushMetatable(lua_State* L, Class& c) {
  pushRegistry(L, &kMetatables);
  lua_pushlightuserdata(L, &c);
  lua_rawget(L, -2);
  if (lua_isnil(L, -1)) {
    lua_pop(L, 1);
    lua_createtable(L, 0, 5);
    lua_newtable(L);
    lua_pushcclosure(L, readField, 1);
    lua_setfield(L, -2, "__index");
    lua_pushcfunction(L, writeField);
    lua_setfield(L, -2, "__newindex");
    lua_pushcfunction(L, describeObject);
    lua_setfield(L, -2, "__tostring");
    lua_pushcfunction(L, freeObject);
    lua_setfield(L, -2, "__gc");
    lua_pushboolean(L, 0);
    lua_setfield(L, -2, "__metatable");
    lua_pushlightuserdata(L, &c);
    lua_pushvalue(L, -2);
    lua_rawset(L, -4);
  }
  lua_remove(L, -2);
}

/// What every class record has, like those that scripts make themselves; none for other names.
Value commonClassField(const Class& c, std::string_view name) {
  if (name == "__class") return c.name().text();
  if (name == "getClassName") return toCallable([&c] { return c.name().text(); });
  if (name != "create" && name != "internalCreate") return {};
  return toCallable([&c] {
    Ref<Object> object = c.create();
    if (!object) throw std::runtime_error("scripts cannot make a " + c.name().text());
    return object;
  });
}

int readClassField(lua_State* L) {
  return guarded(L, [&] {
    auto& c = **static_cast<Class**>(lua_touserdata(L, 1));
    const Name name(luaL_checkstring(L, 2));
    const Member* member = c.find(name);
    if (member && member->isSignal()) {
      push(L, member->everySlot().assigned(&c));
    } else if (const Value& field = c.field(name); !field.isNone()) {
      push(L, field);
    } else if (const Value common = commonClassField(c, name.text()); !common.isNone()) {
      push(L, common);
    } else if (member && member->isOperation()) {
      // For a class that redefines it: UIWidget.setHeight(self, height).
      lua_pushlightuserdata(L, const_cast<Member*>(member));
      lua_pushlightuserdata(L, &c);
      lua_pushnil(L);
      lua_pushvalue(L, 2);
      lua_pushcclosure(L, callOperation, 4);
    } else {
      lua_pushnil(L);
    }
    return 1;
  });
}

int writeClassField(lua_State* L) {
  return guarded(L, [&] {
    Class& c = **static_cast<Class**>(lua_touserdata(L, 1));
    const Name name(luaL_checkstring(L, 2));
    const Member* member = c.find(name);
    if (!member || !member->isSignal()) {
      c.setField(name, read(L, 3));
      return 0;
    }
    member->everySlot().assign(member->slotsFor(read(L, 3)), &c);
    return 0;
  });
}

}  // namespace

void prepareObjects(lua_State* L) {
  destroyedFieldHook = keepDestroyedField;
  makeWeakTable(L, &kObjects);
  lua_pushlightuserdata(L, &kMetatables);
  lua_newtable(L);
  lua_rawset(L, LUA_REGISTRYINDEX);
}

void pushObject(lua_State* L, Object* object) {
  pushRegistry(L, &kObjects);
  lua_pushlightuserdata(L, object);
  lua_rawget(L, -2);
  if (lua_isnil(L, -1)) {
    lua_pop(L, 1);
    *static_cast<Object**>(lua_newuserdata(L, sizeof object)) = object;
    object->retain();
    pushMetatable(L, object->classOf());
    lua_setmetatable(L, -2);
    lua_pushlightuserdata(L, object);
    lua_pushvalue(L, -2);
    lua_rawset(L, -4);
  }
  lua_remove(L, -2);
}

void pushClass(lua_State* L, Class& c) {
  *static_cast<Class**>(lua_newuserdata(L, sizeof(Class*))) = &c;
  lua_createtable(L, 0, 3);
  lua_pushcfunction(L, readClassField);
  lua_setfield(L, -2, "__index");
  lua_pushcfunction(L, writeClassField);
  lua_setfield(L, -2, "__newindex");
  lua_pushboolean(L, 0);
  lua_setfield(L, -2, "__metatable");
  lua_setmetatable(L, -2);
}

Object* readObject(lua_State* L, int index) { return isOurs(L, index, writeField) ? objectAt(L, index) : nullptr; }

Class* readClass(lua_State* L, int index) {
  return isOurs(L, index, writeClassField) ? *static_cast<Class**>(lua_touserdata(L, index)) : nullptr;
}

}  // namespace qn::lua
