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

}  // namespace qn
