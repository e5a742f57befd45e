#pragma once

#include <functional>
#include <optional>

#include "engine/toolkit/library/button.h"

namespace qn {

class Table;

/// Where a cell is a combo box: one of its options.
struct TableOption {
  std::string text;
  Value data;

  /// Scripts write it as a list of these two.
  static TableOption ofValue(const Value& pair);
  Value asValue() const { return List{text, data}; }
};

/// What a cell shows. All of it may be left out.
struct TableCell {
  std::string text;
  Value sortvalue;  // what its row is sorted by; none: the text
  std::optional<std::string> style, id;
  std::optional<int> width, height, marginTop, marginBottom;
  std::optional<Color> color;
  Value coloredText;  // instead of the text: a record of a "text" with colour tags and the "color" of the rest
  std::vector<TableOption> comboBox;
};

struct TableHeading {
  std::string text;
  std::optional<int> width, height;
  std::function<void()> onClick;  // instead of sorting
};

/// A row of a table. Every second one has another background, which its style names as "even-background-color" and
/// "odd-background-color"; the first is odd.
class TableRow : public Widget {
  OBJECT(TableRow)
 public:
  Table* table() const { return table_.get(); }
  /// Its place from 1; also its id, as "row1".
  int rowId() const { return rowId_; }

 protected:
  void onFocusChange(bool focused, FocusReason reason) override;
  void paint(Painter& painter) override;

 private:
  friend class Table;
  void setPlace(int rowId);

  Weak<Table> table_;
  int rowId_ = 0;
  Color even_{0, 0, 0, 0}, odd_{0, 0, 0, 0};
};

/// The head of a column: a click sorts by it, another one the other way round.
class TableHeaderColumn : public Button {
  OBJECT(TableHeaderColumn)
 protected:
  bool onClick(Point point) override;
  /// Consumes moves while it is pressed, or they would drag the window behind it.
  bool onMouseMove(Point, Point) override { return isPressed(); }
};

/// Rows of cells below a row of headings. The rows stand in a widget of their own, the data space, which the layout
/// names beside the table as "table-data" and which is there from the next turn on. A row is chosen by giving it the
/// focus.
///
/// Columns count from 1, as scripts and stored settings know them.
class Table : public Widget {
  OBJECT(Table)
 public:
  enum Sorting : int { Ascending, Descending };

  void setTableData(Widget* dataSpace);
  Widget* dataSpace() const { return dataSpace_.get(); }

  /// Its children are the columns' heads.
  void setHeader(Widget* header);
  Widget* addHeader(const std::vector<TableHeading>& columns);
  void removeHeader();
  bool hasHeader() const { return bool(header_); }

  /// None, with a line in the log, while there is no data space.
  TableRow* addRow(const std::vector<TableCell>& cells, std::optional<int> height = {});
  /// Takes it out; it is not destroyed.
  void removeRow(TableRow* row);
  void clearData();
  const std::vector<Ref<TableRow>>& rows() const { return rows_; }

  void selectRow(TableRow* row);
  TableRow* selectedRow() const { return selected_.get(); }

  /// By which column the next sort() goes; 0: none. Without a direction, the same column again turns it round.
  void setSorting(int column, std::optional<Sorting> direction = {});
  /// Rows with equal values keep their order. Numbers stand before texts.
  void sort();
  /// Sorts again after every row that is added.
  void toggleSorting(bool on) { isSorting_ = on; }

  /// Without a header, which decides otherwise.
  void setColumnWidth(const std::vector<int>& widths);
  void setRowStyle(const std::string& style, bool onlyNew = false);
  void setColumnStyle(const std::string& style, bool onlyNew = false);
  void setHeaderRowStyle(const std::string& style);
  void setHeaderColumnStyle(const std::string& style);

  Signal<"onSelectionChange", Table&, TableRow*, TableRow*> selectionChanged;  // the chosen one, the one before

 protected:
  void onSetup() override;
  void onDestroy() override;

 private:
  Widget* addHeaderOfScript(const Value& columns);
  TableRow* addRowOfScript(const Value& cells, std::optional<int> height);
  int widthOf(std::size_t column) const;
  void makeCell(const TableCell& cell, std::size_t column, TableRow& row);
  void numberRows();
  void fitDataSpace();

  Weak<Widget> dataSpace_, header_;
  std::vector<Ref<TableRow>> rows_;
  std::vector<int> widths_;
  int defaultWidth_ = 80;
  std::string rowStyle_, columnStyle_, headerRowStyle_, headerColumnStyle_;
  Weak<TableRow> selected_;
  int sortColumn_ = -1;
  Sorting direction_ = Ascending;
  bool isSorting_ = false;
};

DESCRIBE(TableCell, text, sortvalue, style, id, width, height, marginTop, marginBottom, color, coloredText, comboBox)
DESCRIBE(TableHeading, text, width, height, onClick)

}  // namespace qn
