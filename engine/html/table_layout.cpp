/*
 * Lays out tables, from the widget tree to the boxes of rows and cells. gridOf flattens the table
 * into rows and cells with their places, and gapsOf and columnsOf work on that grid.
 * measureColumns stops there and adds up the widths, while table goes on to divide the given
 * width, find the row heights and place everything. Widths must be settled before heights, because
 * a cell's height depends on the width it gets.
 */
#include <algorithm>
#include <numeric>

#include "engine/html/page_layout.h"
#include "engine/html/table_columns.h"

namespace qn {

namespace {

// Row and column are the cell's upper left place in the grid; rows and columns say how many it
// covers from there.
struct Cell {
  Widget* widget;
  std::size_t row, column, rows, columns;
};

// The widgets are borrowed from the table's tree, so a grid is only good while that tree stays as
// it is.
struct Grid {
  std::vector<Widget*> rows;
  std::vector<Cell> cells;
  std::size_t columns = 0;
};

/// The rows of a table, those inside of groups too, and where their cells stand.
Grid gridOf(Widget& table) {
  Grid grid;
  // The lambda gets itself as a parameter because it cannot name itself while its own type is
  // being deduced. A group is replaced by its rows, in the order of the tree.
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
    // A cell moves right past places that cells from above still cover. If the first cell of row 0
    // spans two rows, takenUntil[0] is 2, and in row 1 the first cell goes to column 1.
    for (const Ref<Widget>& child : grid.rows[row]->children()) {
      if (!PageLayout::isPlaced(*child)) continue;
      while (column < takenUntil.size() && takenUntil[column] > row) ++column;
      const BoxRules& rules = PageLayout::rules(*child);
      const auto columns = static_cast<std::size_t>(rules.columns);
      // A cell cannot reach below the last row: one that asks for 5 rows in row 1 of 3 gets 2.
      // Later code indexes the rows by this number without checking again.
      const std::size_t rows = std::min<std::size_t>(rules.rows, grid.rows.size() - row);
      grid.cells.push_back({child.get(), row, column, rows, columns});
      // The list has to be long enough before it is filled; the maximum keeps it from shrinking
      // after a short row.
      takenUntil.resize(std::max(takenUntil.size(), column + columns), 0);
      std::fill_n(takenUntil.begin() + static_cast<std::ptrdiff_t>(column), columns, row + rows);
      column += columns;
    }
  }
  grid.columns = takenUntil.size();
  return grid;
}

/// What lies between two cells, and between the outer ones and the table's edge.
struct Gaps {
  int x, y, edgeX, edgeY;
  // With 3 columns, a gap of 2 and an edge of 2 this is 2 * 2 + 2 * 2 = 8. Collapsed borders make
  // it negative, which leaves the columns more room.
  int across(std::size_t columns) const { return columns ? 2 * edgeX + x * static_cast<int>(columns - 1) : 0; }
  int down(std::size_t rows) const { return rows ? 2 * edgeY + y * static_cast<int>(rows - 1) : 0; }
};

Gaps gapsOf(const Widget& table, const Grid& grid) {
  const BoxRules& rules = PageLayout::rules(table);
  if (!rules.collapsesBorders) return {rules.columnGap, rules.rowGap, rules.columnGap, rules.rowGap};
  // Neighbours have one border together: they lie over each other by its width.
  int border = 0;
  // The left border stands for all sides, and the widest one counts for the whole table.
  for (const Cell& cell : grid.cells) border = std::max(border, cell.widget->looks().borderWidth.left);
  // The outer cells overlap the table's own border by no more than its width: with cell borders of
  // 2 and a table border of 1, cells overlap by 2 and the edge by 1.
  const int edge = std::min(border, table.looks().borderWidth.left);
  return {-border, -border, -edge, -edge};
}

/// What the cells ask for. Whatever width they name, they are not narrower than their content.
std::vector<TableColumn> columnsOf(const Grid& grid, int gap) {
  std::vector<TableColumn> columns(grid.columns);
  auto leastOf = [](const Cell& cell) { return PageLayout::contentWidth(*cell.widget); };
  auto wishOf = [&](const Cell& cell) { return std::max(PageLayout::naturalWidth(*cell.widget), leastOf(cell)); };
  // Cells of one column go first, so that the wider ones below only add what is still missing.
  for (const Cell& cell : grid.cells) {
    if (cell.columns > 1) continue;
    TableColumn& column = columns[cell.column];
    column.hasCells = true;
    column.least = std::max(column.least, leastOf(cell));
    if (const auto& width = PageLayout::rules(*cell.widget).width) column.share = std::max(column.share, width->share);
    // A cell with a width in pixels overrides the others of its column.
    const bool isGiven = PageLayout::givenWidth(*cell.widget, 0) > 0;
    // The first cell with a given width discards what the plain ones wished. After wishes of 80
    // and then a given 50 the column wishes 50, and a later plain 90 is ignored. isGiven may only
    // change after both of these lines.
    if (isGiven && !column.isGiven) column.wish = 0;
    if (isGiven || !column.isGiven) column.wish = std::max(column.wish, wishOf(cell));
    column.isGiven |= isGiven;
  }
  for (const Cell& cell : grid.cells) {
    if (cell.columns == 1) continue;
    std::vector<TableColumn*> these;
    // The width goes to the covered columns that have cells of their own. If there are none, the
    // second round takes just the first covered column and stops.
    for (const bool own : {true, false})
      for (std::size_t i = cell.column; i < cell.column + cell.columns && (own || these.empty()); ++i)
        if (columns[i].hasCells == own) these.push_back(&columns[i]);
    // The second parameter is the whole width wanted; what the columns already have is subtracted
    // here. Columns of 30 and 10 under a cell that wants 60 lack 20 and become 45 and 15.
    auto widen = [&](int TableColumn::*which, int missing) {
      std::vector<int> widths;
      for (const TableColumn* column : these) widths.push_back(column->*which);
      grow(widths, missing - std::accumulate(widths.begin(), widths.end(), 0));
      for (std::size_t i = 0; i < these.size(); ++i) these[i]->*which = widths[i];
    };
    // A wide cell also lies over the gaps between its columns, so these need not come from the
    // columns.
    const int gaps = gap * static_cast<int>(cell.columns - 1);
    widen(&TableColumn::least, leastOf(cell) - gaps);
    widen(&TableColumn::wish, wishOf(cell) - gaps);
  }
  // A given width of 50 may stand beside a cell whose content needs 70; the wish then rises to 70.
  for (TableColumn& column : columns) column.wish = std::max(column.wish, column.least);
  return columns;
}

}  // namespace

int PageLayout::measureColumns(Widget& table, bool least) {
  const Grid grid = gridOf(table);
  const Gaps gaps = gapsOf(table, grid);
  int width = gaps.across(grid.columns);
  for (const TableColumn& column : columnsOf(grid, gaps.x)) width += least ? column.least : column.wish;
  return width;
}

int PageLayout::table(Widget& widget, const Room& room) {
  const Grid grid = gridOf(widget);
  const Gaps gaps = gapsOf(widget, grid);
  std::vector<TableColumn> columns = columnsOf(grid, gaps.x);
  // Content has no say in equal columns: only widths in pixels and percentages remain.
  if (rules(widget).hasEqualColumns)
    for (TableColumn& column : columns) column.least = 0, column.wish = column.isGiven ? column.wish : 0;
  const std::vector<int> widths = divideWidth(columns, room.width - gaps.across(grid.columns));
  // Each entry after the first lies one gap past the end of a column. With an edge and gap of 2
  // and widths of 30 and 40 they are 2, 34 and 76, so a cell over both is 76 - 2 - 2 = 72 wide.
  std::vector<int> lefts(grid.columns + 1, gaps.edgeX);
  for (std::size_t i = 0; i < grid.columns; ++i) lefts[i + 1] = lefts[i] + widths[i] + gaps.x;

  auto widthOf = [&](const Cell& cell) { return lefts[cell.column + cell.columns] - lefts[cell.column] - gaps.x; };
  std::vector<int> heights(grid.rows.size(), 0);
  for (std::size_t row = 0; row < grid.rows.size(); ++row)
    heights[row] = boundHeight(*grid.rows[row], std::max(givenHeight(*grid.rows[row], -1), 0), -1);
  // Cells of a single row set the heights first; then those of several rows add only what their
  // rows lack together.
  for (const bool alone : {true, false})
    for (const Cell& cell : grid.cells) {
      if ((cell.rows == 1) != alone) continue;
      // A height that is given is the least one.
      const int height = std::max(givenHeight(*cell.widget, -1), contentHeight(*cell.widget, widthOf(cell)));
      // Two rows of 20 with a gap of 2 already offer 42, so a cell of 62 makes them grow by 20.
      int there = gaps.y * static_cast<int>(cell.rows - 1);
      for (std::size_t i = 0; i < cell.rows; ++i) there += heights[cell.row + i];
      grow({heights.data() + cell.row, cell.rows}, height - there);
    }
  const int used = std::accumulate(heights.begin(), heights.end(), gaps.down(heights.size()));
  grow(heights, room.height - used);

  std::vector<int> tops(grid.rows.size() + 1, gaps.edgeY);
  for (std::size_t i = 0; i < grid.rows.size(); ++i) tops[i + 1] = tops[i] + heights[i] + gaps.y;
  for (const Cell& cell : grid.cells) {
    const int height = tops[cell.row + cell.rows] - tops[cell.row] - gaps.y;
    // The place is relative to the row, which itself starts at the edge; hence the edge is taken
    // off and the top is 0.
    put(*cell.widget, {lefts[cell.column] - gaps.edgeX, 0, widthOf(cell), height}, room);
  }
  // The rows and their groups are as wide as the table, and placed by it.
  auto settle = [&](Widget& row, const Rect& box) {
    if (PageElement* element = PageElement::of(row))
      element->known = {LayoutPass::pass(), box.width, box.height, box.width, box.height};
    put(row, box, room);
  };
  // Without columns only the edge is left in the list, and the result could fall below 0.
  const int width = std::max(lefts.back() - gaps.x - gaps.edgeX, 0);
  // Rows are found by counting, so this walk relies on the order in which gridOf gathered them.
  std::size_t next = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const std::size_t first = next;
    const bool isGroup = rules(*child).display == DisplayKind::RowGroup;
    const int top = tops[first];
    if (isGroup)
      for (const Ref<Widget>& row : child->children())
        if (isPlaced(*row)) {
          // Rows in a group are placed relative to the group's top, not the table's.
          settle(*row, {0, tops[next] - top, width, heights[next]});
          ++next;
        }
    if (!isGroup) ++next;
    // An empty group has the same top before and after, and taking off the gap must not give it a
    // negative height.
    settle(*child, {room.x + gaps.edgeX, room.y + top, width, std::max(tops[next] - top - gaps.y, 0)});
  }
  // The last entry already has a gap behind the last row, which the edge replaces: tops of 2, 24
  // and 46 with a gap and edge of 2 give 46.
  return tops.back() - gaps.y + gaps.edgeY;
}

}  // namespace qn
