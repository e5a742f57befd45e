#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qn::game_store {

struct DescriptionLine {
  static constexpr int kStar = -1;  // a picture of its own

  std::string text;
  std::optional<int> icon = {};  // a cell of the sheet of inline icons
  friend bool operator==(const DescriptionLine&, const DescriptionLine&) = default;
};

/// Without markup and blank lines. A tag such as "{once}" at a line's start becomes its icon and its first words.
std::vector<DescriptionLine> descriptionLines(std::string_view text);

}  // namespace qn::game_store
