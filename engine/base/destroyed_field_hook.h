#pragma once

#include "engine/base/object.h"

namespace qn {

/// Called with each free field of an object that is destroyed; returns true when it takes the field over. A script's
/// function or table often refers back to the object, and only Lua's garbage collector can free such a cycle.
inline bool (*destroyedFieldHook)(Object& destroyed, Name name, const Value& value) = nullptr;

}  // namespace qn
