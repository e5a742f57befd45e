#pragma once

#include <string>

namespace qn {

/// Mistakes in calls of this folder's functions are told with the place of the call.
void passOver(const std::string& folder);

}  // namespace qn
