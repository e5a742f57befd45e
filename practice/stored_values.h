#pragma once

#include <map>

#include "engine/base/convert.h"

namespace qn::practice {

/// Whole numbers under numeric keys, for the server's scripts. A character's are kept: `player.state<StoredValues>()`.
struct StoredValues {
  static constexpr const char* kKeptAs = "storage";
  static constexpr std::int64_t kUnwritten = -1;
  /// When a character's experience boost ends, in seconds since 1970.
  static constexpr std::uint32_t kBoostEnd = 693690;

  std::int64_t get(std::uint32_t key) const {
    const auto found = values.find(key);
    return found == values.end() ? kUnwritten : found->second;
  }

  std::map<std::uint32_t, std::int64_t> values;
};
DESCRIBE(StoredValues, values)

}  // namespace qn::practice
