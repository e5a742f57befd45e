#pragma once

#include <optional>
#include <string>

namespace qn {

/// A readable Latin font in the system's own folders, for a program without its data; empty when there is none.
std::string systemFont();

std::optional<std::string> readDiskFile(const std::string& diskPath);

}  // namespace qn
