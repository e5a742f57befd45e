#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qn {

/// The first bytes of a file in the tree of Files, or all of a shorter one; none when it cannot be read.
std::optional<std::string> readHead(std::string_view path, std::size_t count);

}  // namespace qn
