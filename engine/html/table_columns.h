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

/// Divides a table's width. Everybody gets the least; then columns with a share, those with a width in pixels and the
/// others get what they wish, in this order and as far as it goes. What is left goes to the last kind that there is.
std::vector<int> divideWidth(const std::vector<TableColumn>& columns, int width);

/// Shares an amount among lengths, by what they are; when all are 0, equally.
void grow(std::span<int> lengths, int amount);

}  // namespace qn
