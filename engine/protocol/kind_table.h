#pragma once

#include "engine/protocol/catalog.h"

// The tables generated from catalog.h's lists: one for each direction, each in a file of its own, since they are slow
// to compile.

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
