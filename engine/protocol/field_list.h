#pragma once

#include "engine/base/convert.h"

namespace qn {

/// The fields of a described struct that scripts see as a list: `Value asValue() const { return fieldList(*this); }`.
template <class T>
Value fieldList(const T& owner) {
  List list;
  for (const detail::Field& field : detail::fieldsOf<T>()) list.push_back(field.get(field.in(const_cast<T*>(&owner))));
  return list;
}

/// From such a list, or from a record: `static Perk ofValue(const Value& v) { return fromFieldList<Perk>(v); }`.
template <class T>
T fromFieldList(const Value& value) {
  T owner;
  const Value given = value.plain();
  if (!given.isList()) {
    detail::fieldsFrom(given, detail::fieldsOf<T>(), &owner);
    return owner;
  }
  const std::span<const detail::Field> fields = detail::fieldsOf<T>();
  for (std::size_t i = 0; i < std::min(fields.size(), given.list().size()); ++i)
    fields[i].set(fields[i].in(&owner), given.list()[i]);
  return owner;
}

}  // namespace qn
