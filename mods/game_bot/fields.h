/*
 * Turns a pointer to a data member into a getter and a setter, with owner and value type deduced
 * from that pointer.
 */
#pragma once

#include "engine/base/class.h"

namespace qn::game_bot {

// Getter and setter of a plain member, for descriptions:
// `.property("timeout", &readField<&Macro::timeout>, &writeField<&Macro::timeout>)`

template <class>
struct MemberOf;
template <class Type, class Class>
struct MemberOf<Type Class::*> {
  using Owner = Class;
  using Given = Type;
};
// More specialised than the one above, so weak members take this and are set from a raw pointer.
template <class Type, class Class>
struct MemberOf<Weak<Type> Class::*> {
  using Owner = Class;
  using Given = Type*;
};

template <auto Field>
auto readField(typename MemberOf<decltype(Field)>::Owner& owner) {
  return owner.*Field;
}
template <auto Field>
void writeField(typename MemberOf<decltype(Field)>::Owner& owner, typename MemberOf<decltype(Field)>::Given value) {
  owner.*Field = std::move(value);
}

}  // namespace qn::game_bot
