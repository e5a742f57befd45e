#pragma once

#include <span>

namespace qn {

/// The client versions whose servers one can log in to, from the oldest to the newest: 860 stands for 8.60.
std::span<const int> supportedClientVersions();

}  // namespace qn
