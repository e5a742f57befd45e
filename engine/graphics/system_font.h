#pragma once

#include <string>

namespace qn {

/// A readable Latin font in the system's own folders, for a program without its data; empty when there is none.
std::string systemFont();

}  // namespace qn
