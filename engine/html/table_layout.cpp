#include <algorithm>
#include <numeric>

#include "engine/html/page_layout.h"

namespace qn {

namespace {

struct Cell {
  Widget* widget;
  std::size_t row, column, rows, columns;
};

struct Grid {
  std::vector<Widget*> rows;
  std::vector<Cell> cells;
  std::size_t columns = 0;
};

constexpr std::size_t kWidest = 100;

/// The rows of a table, those inside of groups too, and where their cells stand.
Grid gridOf(Widget& table) {
  Grid grid;
  auto gather = [&](auto& gather, Widget& in) -> void {
    for (const Ref<Widget>& child : in.children()) {
      if (!PageLayout::isPlaced(*child)) continue;
      if (PageLayout::rules(*child).display == DisplayKind::RowGroup)
        gather(gather, *child);
      else
        grid.rows.push_back(child.get());
    }
  };
  gather(gather, table);
  std::vector<std::size_t> takenUntil;  // by column: the first row below a cell of several rows
  for (std::size_t row = 0; row < grid.rows.size(); ++row) {
    std::size_t column = 0;
    for (const Ref<Widget>& child : grid.rows[row]->children()) {
      if (!PageLayout::isPlaced(*child)) continue;
      while (column < takenUntil.size() && takenUntil[column] > row) ++column;
      const BoxRules& rules = PageLayout::rules(*child);
      const auto columns = static_cast<std::size_t>(std::clamp(rules.columns, 1, int(kWidest)));
      const std::size_t rows = std::min<std::size_t>(std::max(rules.rows, 1), grid.rows.size() - row);
      grid.cells.push_back({child.get(), row, column, rows, columns});
      takenUntil.resize(std::max(takenUntil.size(), column + columns), 0);
      std::fill_n(takenUntil.begin() + static_cast<std::ptrdiff_t>(column), columns, row + rows);
      column += columns;
    }
  }
  grid.columns = takenUntil.size();
  return grid;
}

/// Shares what is missing among some of the rows, by their heights.
void grow(std::vector<int>& heights, std::size_t first, std::size_t count, int missing) {
  const auto begin = heights.begin() + static_cast<std::ptrdiff_t>(first),
             end = begin + static_cast<std::ptrdiff_t>(count);
  std::int64_t sum = std::accumulate(begin, end, std::int64_t(0));
  for (auto row = begin; row != end && missing > 0; ++row) {
    const std::int64_t weight = sum > 0 ? *row : 1, weights = sum > 0 ? sum : end - row;
    const auto part = static_cast<int>(missing * weight / weights);
    if (sum > 0) sum -= *row;
    *row += part;
    missing -= part;
  }
}

std::vector<int> widthsOf(const Grid& grid, bool least, int gap) {
  std::vector<int> widths(grid.columns, 0);
  for (const bool alone : {true, false})
    for (const Cell& cell : grid.cells) {
      if ((cell.columns == 1) != alone) continue;
      const int wanted = least ? PageLayout::leastWidth(*cell.widget) : PageLayout::naturalWidth(*cell.widget);
      const auto first = widths.begin() + static_cast<std::ptrdiff_t>(cell.column);
      const int there = std::accumulate(first, first + static_cast<std::ptrdiff_t>(cell.columns), 0) +
                        gap * static_cast<int>(cell.columns - 1);
      if (wanted > there) first[static_cast<std::ptrdiff_t>(cell.columns) - 1] += wanted - there;
    }
  return widths;
}

}  // namespace

std::vector<int> PageLayout::columnWidths(Widget& table, bool least) {
  return widthsOf(gridOf(table), least, rules(table).columnGap);
}

int PageLayout::table(Widget& widget, const Room& room) {
  const int gapX = rules(widget).columnGap, gapY = rules(widget).rowGap;
  const Grid grid = gridOf(widget);
  const auto count = static_cast<int>(grid.columns);
  const int free = std::max(room.width - gapX * (count + 1), 0);

  // As wide as their content; what is free or missing is shared by that, after the columns with a width of their own.
  std::vector<int> widths = widthsOf(grid, false, gapX);
  if (rules(widget).hasEqualColumns) std::ranges::fill(widths, 0);
  std::vector<bool> isFixed(grid.columns, false);
  for (const Cell& cell : grid.cells)
    if (const int given = givenWidth(*cell.widget, free); given >= 0 && cell.columns == 1) {
      if (rules(*cell.widget).width) widths[cell.column] = given;
      isFixed[cell.column] = true;
    }
  int sum = std::accumulate(widths.begin(), widths.end(), 0), flexible = 0;
  // "width: 100%" means: all that the others leave.
  for (const Cell& cell : grid.cells)
    if (const auto& width = rules(*cell.widget).width; width && cell.columns == 1 && sum > free) {
      const int now =
          std::max(widths[cell.column] - (sum - free), std::min(widths[cell.column], leastWidth(*cell.widget)));
      sum -= std::exchange(widths[cell.column], now) - now;
    }
  for (std::size_t i = 0; i < grid.columns; ++i) flexible += isFixed[i] ? 0 : widths[i] + 1;
  if (sum != free && flexible > 0) {
    const std::vector<int> least = sum > free ? widthsOf(grid, true, gapX) : std::vector<int>(grid.columns, 0);
    int rest = free - sum;
    for (std::size_t i = 0; i < grid.columns; ++i) {
      if (isFixed[i]) continue;
      const int weight = widths[i] + 1;
      const int part = static_cast<int>(std::int64_t(rest) * weight / flexible);
      const int now = std::max(widths[i] + part, std::min(least[i], widths[i]));
      rest -= now - widths[i];
      flexible -= weight;
      widths[i] = now;
    }
  }
  std::vector<int> lefts(grid.columns + 1, gapX);
  for (std::size_t i = 0; i < grid.columns; ++i) lefts[i + 1] = lefts[i] + widths[i] + gapX;

  auto widthOf = [&](const Cell& cell) { return lefts[cell.column + cell.columns] - lefts[cell.column] - gapX; };
  std::vector<int> heights(grid.rows.size(), 0);
  for (std::size_t row = 0; row < grid.rows.size(); ++row)
    heights[row] = boundHeight(*grid.rows[row], std::max(givenHeight(*grid.rows[row], -1), 0), -1);
  for (const bool alone : {true, false})
    for (const Cell& cell : grid.cells) {
      if ((cell.rows == 1) != alone) continue;
      const int height = heightAt(*cell.widget, widthOf(cell));
      int there = gapY * static_cast<int>(cell.rows - 1);
      for (std::size_t i = 0; i < cell.rows; ++i) there += heights[cell.row + i];
      grow(heights, cell.row, cell.rows, height - there);
    }
  const int used = std::accumulate(heights.begin(), heights.end(), gapY * static_cast<int>(heights.size() + 1));
  if (!heights.empty()) grow(heights, 0, heights.size(), room.height - used);

  std::vector<int> tops(grid.rows.size() + 1, gapY);
  for (std::size_t i = 0; i < grid.rows.size(); ++i) tops[i + 1] = tops[i] + heights[i] + gapY;
  for (const Cell& cell : grid.cells) {
    const int height = tops[cell.row + cell.rows] - tops[cell.row] - gapY;
    put(*cell.widget, {lefts[cell.column] - gapX, 0, widthOf(cell), height});
  }
  // The rows and their groups are as wide as the table, and placed by it.
  auto settle = [](Widget& row, const Rect& box) {
    if (PageElement* element = PageElement::of(row))
      element->known = {Arranger::pass(), box.width, box.height, box.width, box.height};
    put(row, box);
  };
  const int width = std::max(lefts.back() - 2 * gapX, 0);
  std::size_t next = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const std::size_t first = next;
    const bool isGroup = rules(*child).display == DisplayKind::RowGroup;
    const int top = tops[first];
    if (isGroup)
      for (const Ref<Widget>& row : child->children())
        if (isPlaced(*row)) {
          settle(*row, {0, tops[next] - top, width, heights[next]});
          ++next;
        }
    if (!isGroup) ++next;
    settle(*child, {room.x + gapX, room.y + top, width, std::max(tops[next] - top - gapY, 0)});
  }
  return tops.back();
}

}  // namespace qn
