#pragma once

#include "engine/protocol/catalog.h"

// What catalog.h's lists become: one table for each direction, each made in a file of its own, since this is what takes
// the compiler's time.

namespace qn::detail {

template <class M>
constexpr MessageKind makeKind() {
  using T = typename M::Body;
  return {M::name,
          M::opcode,
          &M::exists,
          []() -> void* { return new T; },
          [](void* body) { delete static_cast<T*>(body); },
          &wireFieldsOf<T>,
          &fieldsOf<T>};
}

template <class... M>
std::span<const MessageKind> makeKinds(boost::mp11::mp_list<M...>) {
  static constexpr MessageKind kinds[] = {makeKind<M>()...};
  const MessageKind* next = kinds;
  ((kindSlot<typename M::Body> = next++), ...);
  return kinds;
}

}  // namespace qn::detail
