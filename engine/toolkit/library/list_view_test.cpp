/*
 * Drives a list by clicks, keys and wheel turns and reads the result from the text of the row at a
 * given height. Each test first calls open, which loads the layout and records the selection
 * changes, and then show, which sets items numbered by a range and counts how often a row is
 * filled. With five rows of 20 in sight, the heights 0, 25, 45 and 99 stand for the first, second,
 * third and fifth row.
 */
#include "engine/toolkit/library/list_view.h"

#include "engine/base/held_clock.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

struct Spell {
  int id;
  std::string name;
};

class ListViewTest : public ToolkitTest {
 protected:
  /// 200 by 100, with rows of 20 and cells of 40 by 20.
  ListView& open(const std::string& more = {}) {
    // The text in more lands between the attributes of the list and its children, so it has to be
    // indented attribute lines.
    list = static_cast<ListView*>(load(R"(
TestedRow < UIWidget
  size: 40 20
  UICheckBox
    id: box
    size: 10 10
UIListView
  size: 200 100
  row-style: TestedRow
)" + more + R"(
  UIWidget
    id: viewport
    anchors.fill: parent
    clipping: true
    focusable: false
  UIScrollBar
    id: scrollBar
    size: 12 100
    anchors.right: parent.right
    UIButton
      id: decrementButton
    UIButton
      id: incrementButton
    UIButton
      id: sliderButton
)")
                                      .get());
    connect(nullptr, list->selectionChanged, [this](ListView&, const Value& key) { told.push_back(key); });
    return *list;
  }
  // The item with the id end is left out. Filling sets the check box both ways, since a recycled
  // row still has the state of its former item.
  void show(int first, int end, const char* search = "") {
    std::vector<Spell> spells;
    for (int id = first; id < end; ++id) spells.push_back({id, std::to_string(id)});
    list->setItems(
        std::move(spells), &Spell::id,
        [this](Widget& row, const Spell& spell) {
          row.setText(spell.name);
          row.find("box").setChecked(spell.id % 7 == 0);
          ++fills;
        },
        search);
  }
  Widget* rowAt(Point point) { return InputRouter::widgetAt(*list, point); }
  // The 30 lies to the right of the check box, which is 10 wide and would be hit instead of the
  // row.
  std::string textAt(int y) { return rowAt({30, y})->text(); }

  Ref<ListView> list;
  List told;
  int fills = 0;
};

TEST_F(ListViewTest, HasRowsOnlyForWhatIsInSight) {
  open();
  show(0, 100'000);
  EXPECT_LE(list->find("viewport").children().size(), 8u);
  EXPECT_EQ(rowAt({30, 25})->rect(), Rect(0, 20, 188, 20));
  // One turn of the wheel moves three lines, so only three rows get other items; the others keep
  // theirs and are not filled again.
  fills = 0;
  InputRouter::the().turnWheel({30, 30}, MouseWheel::Down);
  EXPECT_EQ(textAt(0), "3");
  EXPECT_EQ(fills, 3);
  // Far beyond the range, so the bar stops at its end: the last 5 of 100,000 items begin at 99995.
  list->find<ScrollBar>("scrollBar").setValue(1e9);
  EXPECT_EQ(textAt(0), "99995");
  EXPECT_EQ(textAt(99), "99999");

  show(0, 2);
  EXPECT_EQ(textAt(0), "0");
  EXPECT_EQ(rowAt({30, 25})->width(), 200);  // the bar has gone
  EXPECT_EQ(textAt(45), "");
  show(0, 100);
  list->setHeight(400);
  EXPECT_EQ(textAt(399), "19");
  EXPECT_EQ(logged, "");
}

TEST_F(ListViewTest, TheSelectionStaysWithItsItem) {
  open();
  show(0, 50);
  click({30, 45});
  EXPECT_EQ(list->selected<Spell>()->id, 2);
  // Without item 0 the selected item 2 moves up from the third row to the second.
  show(1, 50);
  EXPECT_TRUE(rowAt({30, 25})->isChecked());
  EXPECT_FALSE(rowAt({30, 45})->isChecked());
  show(3, 50);
  EXPECT_EQ(list->selected<Spell>(), nullptr);
  // Nothing has this key yet; it waits until the next items bring it, which then selects it and
  // scrolls it to the bottom row.
  list->selectKey(70);
  show(0, 90);
  EXPECT_EQ(textAt(99), "70");
  // The move of item 2 to another index told nothing, nor did the key 70 while it was waiting.
  EXPECT_EQ(told, (List{2, Value(), 70}));
  EXPECT_ANY_THROW(list->selected<int>());
}

TEST_F(ListViewTest, KeysMoveTheSelectionAndKeepItInSight) {
  // The first key only selects item 0, as nothing is selected before. The bar leaves 188 of the
  // width, so the grid has 4 columns of 40: Down leads from 1 to 5, and Page Down by 5 lines from
  // 5 to 25.
  const std::pair<const char*, std::vector<std::pair<int, int>>> cases[] = {
      {"", {{KeyDown, 0}, {KeyUp, 0}, {KeyRight, 0}, {KeyPageDown, 5}, {KeyEnd, 49}, {KeyDown, 49}, {KeyHome, 0}}},
      {"  grid: true",
       {{KeyRight, 0}, {KeyRight, 1}, {KeyUp, 1}, {KeyDown, 5}, {KeyPageDown, 25}, {KeyEnd, 49}, {KeyLeft, 48}}}};
  for (const auto& [more, steps] : cases) {
    {
      const InputRouter::InputScope byThePlayer(InputRouter::the());
      open(more).focus();
    }
    show(0, 50);
    for (const auto& [code, id] : steps) {
      key(code);
      ASSERT_EQ(list->selectedKey(), Value(id)) << more;
      const auto& rows = list->find("viewport").children();
      const Rect row = (*std::ranges::find_if(rows, &Widget::isChecked, &Ref<Widget>::operator*))->rect();
      EXPECT_EQ(list->rect().intersection(row), row);
    }
  }
}

TEST_F(ListViewTest, TellsWhatThePlayerDoesToAnItem) {
  std::string heard;
  connect(nullptr, open().rowCreated, [&](ListView& list, Widget& row) {
    connect(nullptr, row.find("box").checkChanged, [&](Widget& box, bool) {
      if (const Spell* spell = list.itemOf<Spell>(box)) heard += " check " + spell->name;
    });
  });
  connect(nullptr, list->activated, [&](ListView&, const Value& key) { heard += " open " + key.asText(); });
  connect(nullptr, list->menuRequested, [&] { heard += " menu " + list->selected<Spell>()->name; });
  show(0, 50);
  // Just far enough for item 24 to be the last in sight, so item 20 is at the top. Item 21 is
  // filled with a checked box, yet nothing is heard of it, because itemOf gives null during
  // filling.
  list->scrollTo(24);
  click({5, 5});
  click({30, 25});
  click({30, 25});
  click({30, 45}, MouseButton::Right);
  key(KeyEnter);
  EXPECT_EQ(heard, " check 20 open 21 menu 22 open 22");
}

TEST_F(ListViewTest, AClickIsNotMeantForWhatHasMovedUpSince) {
  const HeldClock clock;
  int first = 0, end = 5;
  connect(nullptr, open().rowCreated,
          [&](ListView&, Widget& row) { connect(nullptr, row.find("box").clicked, [&] { show(++first, end); }); });
  show(0, 5);
  // The first click removes item 0 and item 1 takes its place. The second comes too soon after
  // that: it is meant for item 0, which is no longer listed, so first stays 1.
  click({5, 5});
  click({5, 5});
  EXPECT_EQ(textAt(0), "1");
  HeldClock::skip(300'000);
  clickAnew({5, 5});
  EXPECT_EQ(textAt(0), "2");
  InputRouter::the().moveMouse({-1, -1});
  InputRouter::the().pressMouse({5, 5}, MouseButton::Left);
  show(3, 5);
  InputRouter::the().releaseMouse({5, 5}, MouseButton::Left);
  EXPECT_EQ(textAt(0), "3");

  show(first = 0, end = 50);
  HeldClock::skip(300'000);
  clickAnew({5, 25});
  // The clock stands still, but the wheel shows that the player has looked again, so the next
  // click counts at once.
  InputRouter::the().turnWheel({5, 25}, MouseWheel::Down);
  click({5, 25});
  EXPECT_EQ(first, 2) << "he has scrolled to another one";
}

TEST_F(ListViewTest, WhatIsReadStaysInPlaceWhenItemsComeAndGoAbove) {
  open();
  show(10, 60);
  // The item at index 20 is 30; as the last of five rows it leaves 26 at the top. That one has to
  // stay there while items before it come and go.
  list->scrollTo(20);
  const std::string before = textAt(0);
  show(9, 60);
  EXPECT_EQ(textAt(0), before);
  show(15, 45);
  EXPECT_EQ(textAt(0), before);
  show(70, 100);
  list->scrollTo(0);
  show(65, 100);
  EXPECT_EQ(textAt(0), "65") << "at the top, new ones are seen";
}

TEST_F(ListViewTest, BeginsAtItsTopWhenThePlayerSearches) {
  open();
  show(0, 60);
  click({5, 25});
  for (const char* search : {"fire", ""}) {
    list->scrollTo(40);
    // The search differs from the one before, so the list goes to its top although the items in
    // sight are still listed. The second call has the same search and keeps the place.
    show(0, 50, search);
    EXPECT_EQ(textAt(0), "0");
    list->scrollTo(40);
    const std::string before = textAt(0);
    show(0, 60, search);
    EXPECT_EQ(textAt(0), before) << "these are news";
  }
}

TEST_F(ListViewTest, SurvivesRowsThatChangeOrEndTheirList) {
  // The fill function replaces the very items that are being filled, and their type too. The list
  // has to drop the old round and end with the two rows of the inner call.
  open().setItems(std::vector<int>(100), std::identity(), [this](Widget&, int) { show(5, 7); });
  EXPECT_EQ(textAt(25), "6");
  EXPECT_EQ(list->find("viewport").children().size(), 2u);
  list->setItems(std::vector<int>(100), std::identity(), [this](Widget&, int) { list->destroy(); });
  EXPECT_TRUE(list->isDestroyed());
}

}  // namespace
}  // namespace qn
