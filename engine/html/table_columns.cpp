/*
 * Divides the width of a table among its columns. Each column starts with its least width; then
 * those with a share, those with a given width and the free ones are raised towards their wishes,
 * in this order. What is still left goes to columns with cells, free ones first.
 */
#include "engine/html/table_columns.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace qn {

namespace {

// Rounding the running total instead of each part makes the parts add up to amount: 10 among three
// equal weights gives 3, 4 and 3.
void shareOut(std::span<int> lengths, int amount, const std::vector<double>& weights) {
  const double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
  if (amount <= 0 || sum <= 0) return;
  double due = 0;
  int given = 0;
  for (std::size_t i = 0; i < lengths.size(); ++i) {
    due += amount * weights[i] / sum;
    const int part = static_cast<int>(std::lround(due)) - given;
    given += part;
    lengths[i] += part;
  }
}

enum Kind { Share, Given, Free };

Kind kindOf(const TableColumn& column) { return column.share > 0 ? Share : column.isGiven ? Given : Free; }

}  // namespace

// Grows in proportion to the present lengths, or evenly if all are zero.
void grow(std::span<int> lengths, int amount) {
  std::vector<double> weights(lengths.begin(), lengths.end());
  if (std::ranges::all_of(weights, [](double weight) { return weight <= 0; })) std::ranges::fill(weights, 1);
  shareOut(lengths, amount, weights);
}

std::vector<int> divideWidth(const std::vector<TableColumn>& columns, int width) {
  std::vector<int> widths;
  for (const TableColumn& column : columns) widths.push_back(column.least);
  auto left = [&] { return width - std::accumulate(widths.begin(), widths.end(), 0); };

  std::vector<double> weights(columns.size());
  for (const Kind kind : {Share, Given, Free}) {
    for (std::size_t i = 0; i < columns.size(); ++i) {
      const double wish = kind == Share ? columns[i].share * width : columns[i].wish;
      weights[i] = kindOf(columns[i]) == kind ? std::max(wish - widths[i], 0.0) : 0;
    }
    const double wanted = std::accumulate(weights.begin(), weights.end(), 0.0);
    // If the least widths already exceed the table, left() is negative and nothing is added. Two
    // free columns of 20 that wish for 60 and 100 in a width of 100 lack 40 and 80; the 60 left
    // make them 40 and 60.
    shareOut(widths, std::min(left(), static_cast<int>(std::lround(wanted))), weights);
  }
  for (const Kind kind : {Free, Given, Share}) {
    std::vector<std::size_t> these;
    for (std::size_t i = 0; i < columns.size(); ++i)
      if (kindOf(columns[i]) == kind && columns[i].hasCells) these.push_back(i);
    if (these.empty()) continue;
    std::vector<int> parts;
    for (std::size_t i : these) parts.push_back(widths[i]);
    // The first kind that has cells takes everything, so later rounds add nothing.
    grow(parts, left());
    for (std::size_t i = 0; i < these.size(); ++i) widths[these[i]] = parts[i];
  }
  grow(widths, left());  // of empty columns
  return widths;
}

}  // namespace qn
