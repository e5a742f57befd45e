#pragma once

#include "engine/base/object.h"

namespace qn {

/// Is offered each free field of an object that is destroyed, and answers true for those that it takes. A script's
/// function or table in a field often holds the object in turn, and only the interpreter can end such a circle.
inline bool (*fieldHeir)(Object& destroyed, Name name, const Value& value) = nullptr;

}  // namespace qn
