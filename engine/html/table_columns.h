#pragma once

#include <span>
#include <vector>

namespace qn {

/// What the cells of a table's column ask for.
struct TableColumn {
  int least = 0;          // what their content needs
  int wish = 0;           // on as few lines as possible, or the width that is given
  bool isGiven = false;   // in pixels
  double share = 0;       // or of the table
  bool hasCells = false;  // of its own, and not only parts of wider ones
};

/// Distributes a table's width. Every column gets its minimum; then columns with a percentage, those with a width in
/// pixels and the others get their preferred width, in this order and as far as it goes. The remainder goes to the last
/// of these kinds that exists.
std::vector<int> divideWidth(const std::vector<TableColumn>& columns, int width);

/// Distributes an amount in proportion to the lengths; equally when all are 0.
void grow(std::span<int> lengths, int amount);

}  // namespace qn
