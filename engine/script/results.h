#pragma once

#include "engine/base/convert.h"

namespace qn {

/// What an operation with several results returns: `return several(name, description);`. A script gets each by itself,
/// as in `local name, description = ...`.
class Results : public Object {
 public:
  explicit Results(List values) : values(std::move(values)) {}
  const List values;
};

template <class... T>
Value several(const T&... results) {
  return Ref<Object>(make<Results>(List{toValue(results)...}));
}

}  // namespace qn
