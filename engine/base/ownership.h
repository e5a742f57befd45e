#pragma once

#include "engine/base/object.h"

namespace qn {

/// The object is destroyed when its owner is: for what one module puts into the window of another. It has one owner
/// at a time; with none it stays.
void endWith(Object* owner, Object& owned);

}  // namespace qn
