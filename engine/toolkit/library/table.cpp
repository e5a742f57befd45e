/*
 * Builds a table from a header and from rows of cells that live in a separate data widget, and
 * keeps track of the chosen row and the sort order. setTableData() has to come before the first
 * addRow(), and a header set earlier gives new cells their widths. The list of rows and the
 * children of the data widget are kept in the same order; after sorting or removing, the rows are
 * numbered again, which renews their ids and stripes. Focus on a row leads to selectRow(), and a
 * click on a head to setSorting() and sort().
 */
#include "engine/toolkit/library/table.h"

#include <algorithm>

#include "engine/base/event_loop.h"
#include "engine/graphics/painter.h"
#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/library/combo_box.h"

namespace qn {

namespace {

const Name kSortValue("sortvalue"), kColumn("colId"), kTable("table");

/// Its place in the table decides how wide it is, not the style.
void dress(Widget& widget, const std::string& style) {
  const int width = widget.width();
  widget.applyStyle(style);
  widget.setWidth(width);
}

/// A strict order also for values of several kinds.
bool isBefore(const Value& a, const Value& b) {
  // Numbers compare as numbers and come before everything else; the rest compares as text. So 9
  // stands before 10, but the text "10" before the text "9".
  if (a.isNumber() && b.isNumber()) return a.number() < b.number();
  if (a.isNumber() || b.isNumber()) return a.isNumber();
  return a.asText() < b.asText();
}

void showColored(Widget& cell, const Record& colored) {
  const Value& color = colored.get("color");
  // White when the record gives no colour as text.
  cell.setColoredText(colorMarkup(colored.get("text").asText(), color.isText() ? color.text() : "#ffffff"));
}

/// None for what is no list.
std::optional<List> listIn(const Value& value) {
  const Value plain = value.plain();
  return plain.isList() ? std::optional(plain.list()) : std::nullopt;
}

}  // namespace

TableOption TableOption::ofValue(const Value& pair) {
  const auto [text, data] = fromValue<std::array<Value, 2>>(pair);
  return {fromValue<std::string>(text), data};
}

// Rows and heads

Class& TableRow::type() {
  static Class c = Class::of<TableRow>("UITableRow", Widget::type())
                       .property("table", &TableRow::table)
                       .property("rowId", &TableRow::rowId)
                       .operation("updateBackgroundColor", [](TableRow& row) { row.repaint(); })
                       .property(
                           "evenBackgroundColor", [](TableRow& row) { return row.even_; },
                           [](TableRow& row, Color color) { row.even_ = color; })
                       .property(
                           "oddBackgroundColor", [](TableRow& row) { return row.odd_; },
                           [](TableRow& row, Color color) { row.odd_ = color; });
  return c;
}

void TableRow::setPlace(int rowId) {
  // Rows whose number stays the same stop here, so numberRows() can pass over the whole table and
  // repaint only those that moved.
  if (std::exchange(rowId_, rowId) == rowId) return;
  // The id follows the place and not the content: after sorting, "row2" is whichever row is now
  // second.
  setId("row" + std::to_string(rowId));
  repaint();
}

void TableRow::onFocusChange(bool focused, FocusReason) {
  // Losing the focus does not end the selection.
  if (const Ref<Table> table = table_.get(); table && focused) table->selectRow(this);
}

/// Below the background of its state, which may let it shine through.
void TableRow::paint(Painter& painter) {
  // Rows count from 1, so the first one takes the odd colour. A fully transparent colour is not
  // painted.
  if (const Color color = rowId_ % 2 ? odd_ : even_; color.a) painter.fill(rect(), color);
  Widget::paint(painter);
}

Class& TableHeaderColumn::type() {
  static Class c = Class::of<TableHeaderColumn>("UITableHeaderColumn", Button::type());
  return c;
}

bool TableHeaderColumn::onClick(Point) {
  // setHeader() stores the table and the column in these fields; a head without them does nothing
  // here.
  if (auto* table = dynamic_cast<Table*>(field(kTable).object()); table && !table->isDestroyed()) {
    // No direction is given, so a second click on the same head turns the order round.
    table->setSorting(static_cast<int>(field(kColumn).whole()));
    table->sort();
  }
  return false;
}

// The table

Class& Table::type() {
  static Class c =
      Class::of<Table>("UITable", Widget::type())
          .property("dataSpace", &Table::dataSpace)
          .property("tableData", &Table::dataSpace,
                    [](Table& table, const Value& data) {
                      if (!data.isText()) return table.setTableData(fromValue<Widget*>(data));
                      // Deferred, since the layout may declare that widget after the table.
                      addEvent(&table, [&table, id = data.text()] {
                        if (table.parent()) table.setTableData(table.parent()->childById(id));
                      });
                    })
          .operation("setHeader", &Table::setHeader)
          .operation("addHeader", &Table::addHeaderOfScript)
          .property("headerRow", [](Table& table) { return table.header_.get(); })
          .property("headerColumns",
                    [](Table& table) { return table.header_ ? table.header_->children() : std::vector<Ref<Widget>>(); })
          .operation("removeHeader", &Table::removeHeader)
          .operation("hasHeader", &Table::hasHeader)
          .operation("addRow", &Table::addRowOfScript)
          .operation("removeRow", &Table::removeRow)
          .operation("clearData", &Table::clearData)
          .property("rows", &Table::rows)
          .property("columns",
                    [](Table& table) {
                      // In spite of the name, this gives one list per row, with the cells of that
                      // row.
                      List cells;
                      for (const Ref<TableRow>& row : table.rows_) cells.push_back(toValue(row->children()));
                      return cells;
                    })
          .operation("updateRows", &Table::numberRows)
          .operation("selectRow", &Table::selectRow)
          .property("selectedRow", &Table::selectedRow)
          .operation("toggleSorting", &Table::toggleSorting)
          .operation("setSorting", &Table::setSorting)
          .operation("sort", &Table::sort)
          .property(
              "autoSort", [](Table& table) { return table.isSorting_; }, &Table::toggleSorting)
          // For the next sort()
          .property(
              "sortColumn", [](Table& table) { return table.sortColumn_; },
              [](Table& table, int column) { table.sortColumn_ = column; })
          .property(
              "sortType", [](Table& table) { return table.direction_; },
              [](Table& table, Sorting direction) { table.direction_ = direction; })
          .property(
              "columnWidth", [](Table& table) { return table.widths_; }, &Table::setColumnWidth)
          .property(
              "defaultColumnWidth", [](Table& table) { return table.defaultWidth_; },
              [](Table& table, int width) { table.defaultWidth_ = width; })
          .property(
              "rowStyle", [](Table& table) { return table.rowStyle_; }, &Table::setRowStyle)
          .property(
              "columnStyle", [](Table& table) { return table.columnStyle_; }, &Table::setColumnStyle)
          .property(
              "headerRowStyle", [](Table& table) { return table.headerRowStyle_; }, &Table::setHeaderRowStyle)
          .property(
              "headerColumnStyle", [](Table& table) { return table.headerColumnStyle_; }, &Table::setHeaderColumnStyle)
          .signal(&Table::selectionChanged);
  return c;
}

void Table::onSetup() {
  // A child "header" from the layout is adopted, and its heads then set the column widths.
  if (Widget* header = childById("header")) setHeader(header);
}

void Table::onDestroy() {
  rows_.clear();
  // The rows are children of the data widget and not of the table, so they have to be destroyed
  // explicitly.
  if (const Ref<Widget> data = dataSpace_.get()) data->destroyChildren();
}

void Table::setTableData(Widget* dataSpace) {
  dataSpace_ = Weak<Widget>(dataSpace);
  if (dataSpace) dataSpace->setAutoFocus(AutoFocus::None);  // a row is only chosen when somebody chooses it
  fitDataSpace();
}

/// It takes what the header leaves of the table's height.
void Table::fitDataSpace() {
  // A table 200 high with a header of 20 and a top margin of 5 leaves 175. Without a header
  // nothing is taken off for it.
  if (Widget* data = dataSpace_.get()) data->setHeight(height() - (header_ ? header_->height() : 0) - margin().top);
}

// Headings

void Table::setHeader(Widget* header) {
  // Destroys the former header and empties widths_, so that the widths read below start at the
  // first column.
  removeHeader();
  header_ = Weak<Widget>(header);
  if (!header) return;
  fitDataSpace();
  // The focused head is the one by which the rows are sorted.
  header->setAutoFocus(AutoFocus::None);
  // No head has the focus at first, so none looks like the sorted one.
  header->focusChild(nullptr, FocusReason::Other);
  int column = 0;
  // Columns count from 1, as setSorting() expects, whereas widths_ is indexed from 0. The loop
  // runs over a copy of the children.
  for (const Ref<Widget>& head : std::vector(header->children())) {
    head->setField(kColumn, ++column);
    head->setField(kTable, Value(this));
    widths_.push_back(head->width());
  }
}

Widget* Table::addHeader(const std::vector<TableHeading>& columns) {
  removeHeader();
  const Ref<Widget> header = Widget::createNeeded(headerRowStyle_, this);
  header->setId("header");
  for (const TableHeading& column : columns) {
    const Ref<Widget> head = Widget::createNeeded(headerColumnStyle_, header.get());
    if (column.width) head->setWidth(*column.width);
    if (column.height) head->setHeight(*column.height);
    head->setText(column.text);
    if (!column.onClick) continue;
    // The given handler replaces the default one instead of running beside it.
    head->clicked.replace();
    connect(head.get(), head->clicked, column.onClick);
  }
  // Comes last because it reads the widths of the finished heads.
  setHeader(header.get());
  return header.get();
}

Widget* Table::addHeaderOfScript(const Value& columns) {
  const auto given = listIn(columns);
  if (!given) {
    error("UITable:addHeaderRow - table columns must be provided in a table");
    return nullptr;
  }
  Widget* header = addHeader(fromValue<std::vector<TableHeading>>(*given));
  // A script's handler hears which head was clicked, like any other that it assigns.
  for (std::size_t i = 0; i < std::min(given->size(), header->children().size()); ++i)
    if (const Value& clicked = (*given)[i].record().get("onClick"); !clicked.isNone())
      header->children()[i]->set("onClick", clicked);
  return header;
}

void Table::removeHeader() {
  const Ref<Widget> header = header_.get();
  // Cleared before the header is destroyed, so anything that runs meanwhile, and fitDataSpace()
  // below, finds no header.
  header_ = {};
  widths_.clear();
  if (header) header->destroy();
  fitDataSpace();
}

void Table::setColumnWidth(const std::vector<int>& widths) {
  // While there is a header, its heads decide the widths and the call has no effect.
  if (!header_) widths_ = widths;
}

// Columns beyond the known widths take the default.
int Table::widthOf(std::size_t column) const { return column < widths_.size() ? widths_[column] : defaultWidth_; }

// Rows

TableRow* Table::addRow(const std::vector<TableCell>& cells, std::optional<int> height) {
  const Ref<Widget> data = dataSpace_.get();
  if (!data) {
    error("UITable:addRow - table data space has not been set, cannot add rows.");
    return nullptr;
  }
  const Ref<TableRow> row = fromValue<Ref<TableRow>>(Value(Widget::createNeeded(rowStyle_, data.get()).get()));
  // A weak link, so rows do not keep their table alive.
  row->table_ = Weak<Table>(this);
  if (height) row->setHeight(*height);
  // The cells come first, since sort() below reads the sort values stored in them.
  for (std::size_t i = 0; i < cells.size(); ++i) makeCell(cells[i], i, *row);
  rows_.push_back(row);
  row->setPlace(static_cast<int>(rows_.size()));
  // Each added row sorts the whole table again; sort() also replaces the number just given.
  if (isSorting_) sort();
  return row.get();
}

TableRow* Table::addRowOfScript(const Value& cells, std::optional<int> height) {
  const auto given = listIn(cells);
  if (!given) {
    error("UITable:addRow - table columns must be provided in a table.");
    return nullptr;
  }
  // A text given as the number 9 is converted to a string for showing, so the sort value has to
  // come from the original record.
  auto described = fromValue<std::vector<TableCell>>(*given);
  // A number that stands for the text is sorted as a number.
  for (std::size_t i = 0; i < described.size(); ++i)
    if (described[i].sortvalue.isNone()) described[i].sortvalue = (*given)[i].record().get("text");
  return addRow(described, height);
}

void Table::makeCell(const TableCell& cell, std::size_t column, TableRow& row) {
  const Ref<Widget> made = Widget::createNeeded(cell.style.value_or(columnStyle_), &row);
  if (cell.id) made->setId(*cell.id);
  // The cell's own width wins over that of its column.
  made->setWidth(cell.width.value_or(widthOf(column)));
  if (cell.height) made->setHeight(*cell.height);
  Borders margin = made->margin();
  margin.top = cell.marginTop.value_or(margin.top);
  margin.bottom = cell.marginBottom.value_or(margin.bottom);
  made->setMargin(margin);
  if (cell.color) made->change(&ComputedStyle::color, *cell.color);
  if (!cell.text.empty()) made->setText(cell.text);
  // Set after the plain text, which it replaces when both are given.
  if (!cell.coloredText.isNone()) showColored(*made, fromValue<Record>(cell.coloredText));
  const Value& sorted = cell.sortvalue;
  // The sort value is the given one, else the text, else 0. A cell with only coloured text thus
  // counts as 0 and sorts before all texts.
  made->setField(kSortValue, !sorted.isNone() ? sorted : cell.text.empty() ? Value(0) : Value(cell.text));
  // Options are dropped without a message if the style does not make a combo box.
  for (const TableOption& option : cell.comboBox)
    if (made->classOf().isA(ComboBox::type())) static_cast<ComboBox&>(*made).addOption(option.text, option.data);
}

void Table::removeRow(TableRow* row) {
  const auto found = std::ranges::find(rows_, row, &Ref<TableRow>::get);
  if (found == rows_.end()) return;
  // Holds the row through the steps below, since the list gives up its own reference.
  const Ref<TableRow> removed = *found;
  // Done while the row is still in the table, so handlers of selectionChanged receive it as the
  // former choice.
  if (row == selected_.get()) selectRow(nullptr);
  row->clicked.clear();
  // Without its table, a later focus on the removed row selects nothing.
  row->table_ = {};
  std::erase(rows_, removed);
  // The row is only taken out of its parent, whereas clearData() destroys the rows.
  if (row->parent()) row->parent()->removeChild(row);
  // Rows behind the gap move up: without the second of four, the third becomes 2 and the fourth 3.
  numberRows();
}

void Table::clearData() {
  // Resets the selection directly, so selectionChanged is not raised, unlike in removeRow().
  selected_ = {};
  rows_.clear();
  if (const Ref<Widget> data = dataSpace_.get()) data->destroyChildren();
}

void Table::numberRows() {
  for (std::size_t i = 0; i < rows_.size(); ++i) rows_[i]->setPlace(static_cast<int>(i) + 1);
}

void Table::selectRow(TableRow* row) {
  // Counted references keep both rows alive while the calls below run handlers. A null row clears
  // the selection.
  const Ref<TableRow> now(row), before(selected_.get());
  if (now == before) return;
  // Stored before the focus moves: focusing the row calls selectRow() again through
  // onFocusChange(), and that call must find the row already selected to end at once.
  selected_ = Weak<TableRow>(row);
  if (before) before->setChecked(false);
  if (now) now->setChecked(true);
  if (const Ref<Widget> data = dataSpace_.get()) data->focusChild(row, FocusReason::Other);
  selectionChanged(*this, now.get(), before.get());
}

// Sorting

void Table::setSorting(int column, std::optional<Sorting> direction) {
  Widget* header = header_.get();
  // A column without a head skips only the marking; it is still stored for the next sort().
  if (header && column > 0 && static_cast<std::size_t>(column) <= header->children().size())
    header->focusChild(header->children()[static_cast<std::size_t>(column) - 1].get(), FocusReason::Active);
  // Without a direction, a new column starts ascending, and the same column alternates: ascending,
  // descending, ascending. This compares with the old sortColumn_, which is therefore overwritten
  // last.
  if (direction)
    direction_ = *direction;
  else
    direction_ = column == sortColumn_ && direction_ == Ascending ? Descending : Ascending;
  sortColumn_ = column;
}

void Table::sort() {
  // 0 or less means that no column is chosen, and the rows keep their order.
  if (sortColumn_ <= 0) return;
  const auto column = static_cast<std::size_t>(sortColumn_) - 1;
  const auto valueOf = [column](const Ref<TableRow>& row) -> const Value& {
    // Stands in for the cell that a shorter row does not have. It is static because the function
    // returns a reference.
    static const Value none;
    return column < row->children().size() ? row->children()[column]->field(kSortValue) : none;
  };
  // Stable, so rows with equal values keep their earlier order. Descending swaps the arguments
  // instead of negating the result, which would put equal values before each other and break the
  // strict order that sorting needs.
  std::ranges::stable_sort(rows_, [&](const Ref<TableRow>& a, const Ref<TableRow>& b) {
    return direction_ == Ascending ? isBefore(valueOf(a), valueOf(b)) : isBefore(valueOf(b), valueOf(a));
  });
  if (Widget* data = dataSpace_.get()) {
    std::vector<Widget*> order;
    for (const Ref<TableRow>& row : rows_) order.push_back(row.get());
    // The data widget must follow the list, since the order of its children is separate from that
    // of rows_.
    data->reorderChildren(order);
  }
  numberRows();
}

// Styles

void Table::setRowStyle(const std::string& style, bool onlyNew) {
  rowStyle_ = style;
  // Rows that exist keep their style; only those made later use the new one.
  if (onlyNew) return;
  for (const Ref<TableRow>& row : rows_) row->applyStyle(style);
}

void Table::setColumnStyle(const std::string& style, bool onlyNew) {
  columnStyle_ = style;
  if (onlyNew) return;
  for (const Ref<TableRow>& row : rows_)
    for (const Ref<Widget>& cell : row->children()) dress(*cell, style);
}

void Table::setHeaderRowStyle(const std::string& style) {
  headerRowStyle_ = style;
  if (header_) header_->applyStyle(style);
  // The new style may change the height of the header, and with it the room left for the rows.
  fitDataSpace();
}

void Table::setHeaderColumnStyle(const std::string& style) {
  headerColumnStyle_ = style;
  if (!header_) return;
  // The heads keep their widths, so widths_ still matches them.
  for (const Ref<Widget>& head : header_->children()) dress(*head, style);
}

}  // namespace qn
