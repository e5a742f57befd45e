#pragma once

#include "engine/base/value.h"

namespace qn {

/// What a test can measure of the client's time, memory and drawing; drive.lua tells each function's use.
Value measures();

}  // namespace qn
