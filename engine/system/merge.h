#pragma once

#include "engine/base/value.h"

namespace qn {

/// What two clients have made of one value since it was `before`: the changes of both, and ours where they contradict
/// each other. None stands for a missing value. Records are merged entry by entry, lists by what each has added to
/// them and taken away.
Value merged(const Value& before, const Value& ours, const Value& theirs);

}  // namespace qn
