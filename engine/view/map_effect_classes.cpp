// Effects, missiles and texts over the map as scripts make them: seen by this client alone.

#include "engine/script/script_host.h"
#include "engine/view/classes.h"
#include "engine/view/map_effects.h"

namespace qn {
namespace {

// Named only inside decltype, so it needs no body. Passing a member pointer lets the compiler
// deduce the class T, and the returned pointer spares it from needing a T by value.
template <class T, class F>
T* ownerOf(F T::*);

// The member pointer is a template argument, so neither accessor has to capture it. The type of
// the member expression is a reference, which is stripped so that the setter takes a plain value
// and can move it in.
template <auto Field>
void addField(Class& c, std::string_view name) {
  using T = std::remove_pointer_t<decltype(ownerOf(Field))>;
  using F = std::remove_cvref_t<decltype(std::declval<T>().*Field)>;
  // What property() returns is dropped, so the property has to be added to c itself.
  std::move(c).property(
      name, [](T& object) { return object.*Field; }, [](T& object, F value) { object.*Field = std::move(value); });
}

// Showing uses the fields as they are at that moment, and an id without an effect type shows
// nothing.
struct ScriptEffect : Object {
  std::uint16_t id = 0;
  Position position;
  void show() const { MapEffects::the().showEffect(position, id); }
  OBJECT(ScriptEffect)
};

// Set both ends before show(): equal squares, as in a new object, or different floors make nothing
// fly.
struct ScriptMissile : Object {
  std::uint16_t id = 0;
  Position from, to;
  void show() const { MapEffects::the().showMissile(from, to, id); }
  OBJECT(ScriptMissile)
};

// Showing it twice adds a second line to the same speech, and an empty text is ignored.
struct ScriptText : Object {
  std::string name, text;
  MessageMode mode = MessageMode::Say;
  Position position;
  void show() const { MapEffects::the().showSpeech(name, mode, text, position); }
  OBJECT(ScriptText)
};

// The class is built at the first call, and each later call gives the same one.
Class& ScriptEffect::type() {
  static Class c = [] {
    Class c = Class::of<ScriptEffect>("Effect", Object::type()).operation("show", &ScriptEffect::show);
    addField<&ScriptEffect::id>(c, "id");
    addField<&ScriptEffect::position>(c, "position");
    return c;
  }();
  return c;
}

Class& ScriptMissile::type() {
  static Class c = [] {
    Class c = Class::of<ScriptMissile>("Missile", Object::type()).operation("show", &ScriptMissile::show);
    addField<&ScriptMissile::id>(c, "id");
    addField<&ScriptMissile::from>(c, "from");
    addField<&ScriptMissile::to>(c, "to");
    return c;
  }();
  return c;
}

Class& ScriptText::type() {
  static Class c = [] {
    Class c = Class::of<ScriptText>("StaticText", Object::type()).operation("show", &ScriptText::show);
    addField<&ScriptText::name>(c, "name");
    addField<&ScriptText::text>(c, "text");
    addField<&ScriptText::mode>(c, "mode");
    addField<&ScriptText::position>(c, "position");
    return c;
  }();
  return c;
}

}  // namespace

void publishPassingClasses() {
  for (Class* c : {&ScriptEffect::type(), &ScriptMissile::type(), &ScriptText::type()}) ScriptHost::the().publish(*c);
}

}  // namespace qn
