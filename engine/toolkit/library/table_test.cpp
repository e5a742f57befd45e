/*
 * Clicks through a table and checks the resulting rows: sorting by the heads, choosing a row by
 * focus, and headers and cells made in code. The fixture loads a single window where header and
 * data space have fixed places, so click points follow from the sizes. A turn of the event loop
 * has to pass before rows can be added, because the table has no data space until then.
 */
#include "engine/toolkit/library/table.h"

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;

class TableTest : public ToolkitTest {
 protected:
  TableTest() {
    LayoutLoader::the().importStyle(R"(
Row < UITableRow
  height: 20
  layout: horizontalBox
  even-background-color: #111111
  odd-background-color: #222222
Cell < UILabel
  height: 20
ComboCell < UIComboBox
  height: 20
Head < UITableHeaderColumn
  size: 60 20
  focusable: true
)");
    const Ref<Widget> window = load(R"(
UIWidget
  size: 200 300
  UITable
    id: table
    size: 200 200
    row-style: Row
    column-style: Cell
    table-data: data
    UIWidget
      id: header
      size: 200 20
      layout: horizontalBox
      Head
      Head
        width: 100
  UIWidget
    id: data
    position: 0 20
    size: 200 1
    layout: verticalBox
)");
    table = &window->find<Table>("table");
  }
  /// Rows of a name and a number.
  void fill() {
    EventLoop::the().turn();
    int number = 10;
    // Gives Orc 9, Elf 8, Rat 7 and Elf 6. The text is initialised before the sortvalue, so both
    // get the same lowered number.
    for (const char* name : {"Orc", "Elf", "Rat", "Elf"})
      table->addRow({{.text = name}, {.text = std::to_string(--number), .sortvalue = number}});
  }
  // Reads the children of the data space and not rows(), so that it tells the order in which the
  // rows stand in the layout.
  std::string column(std::size_t at) const {
    std::string texts;
    for (const Ref<Widget>& row : table->dataSpace()->children()) texts += row->children()[at]->text() + " ";
    return texts;
  }
  Ref<Table> table;
};

TEST_F(TableTest, AHeadSortsByItsColumnAndThenTheOtherWayRound) {
  // No turn has passed yet, so there is no data space and the row is refused.
  expectLog("data space has not been set");
  EXPECT_EQ(table->addRow({}), nullptr);
  EXPECT_NE(logged.find("data space has not been set"), std::string::npos);
  fill();
  // The table's height of 200 less the header's 20.
  EXPECT_EQ(table->dataSpace()->height(), 180);
  EXPECT_EQ(table->rows()[0]->children()[1]->rect(), Rect(60, 20, 100, 20));
  click({10, 10});
  EXPECT_EQ(column(0), "Elf Elf Orc Rat ");
  EXPECT_EQ(column(1), "8 6 9 7 ");
  click({10, 10});
  EXPECT_EQ(column(0), "Rat Orc Elf Elf ");
  EXPECT_EQ(column(1), "7 9 8 6 ");  // equals keep their order
  // The first head ends at x 60, so this hits the second; a new column starts ascending.
  click({70, 10});
  EXPECT_EQ(column(1), "6 7 8 9 ");
  table->toggleSorting(true);
  EXPECT_EQ(table->addRow({{.text = "Bug"}, {.text = "none"}, {.text = "a third"}})->rowId(),
            5);                                             // texts behind numbers
  EXPECT_EQ(table->addRow({{.text = "Bug"}})->rowId(), 5);  // and what has no such cell between them
}

TEST_F(TableTest, ARowIsChosenByTheFocusAndForgottenWhenItGoes) {
  fill();
  std::vector<TableRow*> heard;
  connect(nullptr, table->selectionChanged, [&](TableRow* now, TableRow* before) {
    heard.push_back(now);
    heard.push_back(before);
  });
  TableRow* second = table->rows()[1].get();
  // The data space begins at y 20 and rows are 20 high, so y 50 lies in the second row.
  click({10, 50});
  EXPECT_TRUE(second->isChecked());
  table->selectRow(nullptr);
  click({10, 50});  // it still had the focus
  EXPECT_EQ(table->selectedRow(), second);
  // Drops the pairs from the first click and from selectRow(nullptr); those of the second click
  // and the removal remain.
  heard.erase(heard.begin(), heard.begin() + 4);
  table->removeRow(second);
  EXPECT_THAT(heard, ElementsAre(second, nullptr, nullptr, second));
  EXPECT_EQ(table->rows()[1]->id(), "row2");
  EXPECT_EQ(column(0), "Orc Rat Elf ");
  table->clearData();
  EXPECT_EQ(table->dataSpace()->children().size(), 0u);
  // No row was chosen any more, so clearing announced nothing.
  EXPECT_EQ(heard.size(), 4u);
}

TEST_F(TableTest, ItsOwnHeaderAndCellsOfEveryKind) {
  EventLoop::the().turn();
  LayoutLoader::the().importStyle("HeadRow < UIWidget\n  size: 200 30\n  layout: horizontalBox\n");
  table->setHeaderRowStyle("HeadRow");
  table->setHeaderColumnStyle("Head");
  bool isClicked = false;
  table->addHeader({{.text = "Name", .width = 50}, {.text = "Kind", .onClick = [&] { isClicked = true; }}});
  // 200 less the new header's 30; the 20 of the header from the layout no longer count.
  EXPECT_EQ(table->dataSpace()->height(), 170);
  // The first head is 50 wide, so x 60 hits "Kind".
  click({60, 10});
  EXPECT_TRUE(isClicked);
  auto* row = table->addRow({{.text = "a"}, {.style = "ComboCell", .comboBox = {{"One", 1}, {"Two", 2}}}}, 25);
  EXPECT_EQ(row->height(), 25);
  EXPECT_EQ(static_cast<ComboBox&>(*row->children()[1]).options().size(), 2u);
  table->setColumnWidth({10, 10});  // the header decides
  EXPECT_EQ(table->addRow({{.text = "b"}})->children()[0]->width(), 50);
}

}  // namespace
}  // namespace qn
