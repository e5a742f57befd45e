#pragma once

#include <cstdint>
#include <initializer_list>

namespace qn {

/// The number of an imbuement's picture, for servers that send none. Five kinds of pictures have no imbuement there.
constexpr std::uint32_t getCorrectIconId(std::uint32_t imbuementId) {
  constexpr std::uint32_t kGrades = 3;
  std::uint32_t icon = imbuementId > 0 ? imbuementId : 1;
  for (std::uint32_t skipped : {16, 22, 43, 61, 79})
    if (icon >= skipped) icon += kGrades;
  return icon;
}

}  // namespace qn
