#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"

namespace qn {

/// Pixels from the top left, four bytes each: red, green, blue, alpha.
struct Picture {
  Size size;
  std::vector<std::uint8_t> rgba;

  /// A part of it, cut to what there is.
  Picture part(const Rect& area) const;
};

/// The size alone, from a file's first bytes.
std::optional<Size> pngSize(std::string_view file);
/// None for a damaged file, and for one that would need more memory than any picture of ours; `reason` then says why.
std::optional<Picture> readPng(std::string_view file, std::string* reason = nullptr);
std::string writePng(const Picture& picture);

}  // namespace qn
