/*
 * Checks how values become pixels in the bars. The progress bars are compared through the
 * rectangle they set in their looks, the stats bar through the sizes, texts and margins of
 * children that it finds by their ids. Rows of a table run on the same widgets one after the
 * other, so a row can depend on the state left by the one before.
 */
#include <cmath>

#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/library/stats_bar.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

TEST_F(ToolkitTest, AProgressBarFillsItsBackgroundOrItsPicture) {
  auto bar = make<ProgressBar>();
  auto picture = make<ImageProgressBar>();
  auto inverted = make<InvertedImageProgressBar>();
  // The casts give the list a single pointer type; without them it could not be deduced.
  for (ProgressBar* each :
       {bar.get(), static_cast<ProgressBar*>(picture.get()), static_cast<ProgressBar*>(inverted.get())}) {
    root().addChild(each);
    each->setSize({102, 12});
    each->setBackgroundBorder({1, 1, 1, 1});
  }
  struct Case {
    double value, minimum, maximum;
    Rect filled, fromRight;
  };
  // The border leaves 100 of 102 pixels. Half of them reach from 1, or from 1 + 100 - 50 = 51 when
  // filled from the right. A value of 0.1 still shows one pixel, values outside the range are
  // clamped, and an empty range (7 to 7) is full.
  for (const Case& c :
       {Case{50, 0, 100, {1, 1, 50, 10}, {51, 1, 50, 10}}, Case{30, 0, 60, {1, 1, 50, 10}, {51, 1, 50, 10}},
        Case{-5, 0, 100, {1, 1, 0, 10}, {101, 1, 0, 10}}, Case{0.1, 0, 100, {1, 1, 1, 10}, {100, 1, 1, 10}},
        Case{150, 0, 100, {1, 1, 100, 10}, {1, 1, 100, 10}}, Case{7, 7, 7, {1, 1, 100, 10}, {1, 1, 100, 10}}}) {
    for (ProgressBar* each :
         {bar.get(), static_cast<ProgressBar*>(picture.get()), static_cast<ProgressBar*>(inverted.get())})
      each->setValue(c.value, c.minimum, c.maximum);
    EXPECT_EQ(bar->looks().backgroundRect, c.filled);
    EXPECT_EQ(picture->looks().imageRect, c.filled);
    EXPECT_EQ(inverted->looks().imageRect, c.fromRight);
  }
  bar->setPercent(30);
  bar->setWidth(202);
  // The fill follows a new width: 30% of 202 - 2 pixels is 60.
  EXPECT_EQ(bar->looks().backgroundRect, Rect(1, 1, 60, 10));
  bar->setMaximum(20);
  EXPECT_EQ(bar->value(), 20);
}

TEST_F(ToolkitTest, AStatsBarShowsItsValueAndItsMarks) {
  const Ref<Widget> made = load(R"(
UIStatsBar
  size: 202 14
  statsbar-type: health
  statsbar-size: large
  statsbar-orientation: horizontal
  statsbar-text: true
  statsbar-grade: 4
  UIWidget
    id: bar
  UIWidget
    id: text
  UIWidget
    id: horizontalGrade
    UIWidget
      id: grade_border_top
    UIWidget
      id: grade_left_1
    UIWidget
      id: grade_left_2
    UIWidget
      id: grade_right_1
)");
  auto& bar = static_cast<StatsBar&>(*made);
  struct Case {
    double value, total;
    int width;
    std::string text;
  };
  // The last row relies on the others: a total of 0 leaves 0/300 standing.
  for (const Case& c : {Case{150, 300, 100, "150/300"}, Case{400, 300, 200, "300/300"}, Case{-5, 300, 0, "0/300"},
                        Case{7, 0, 0, "0/300"}}) {
    bar.setValue(c.value, c.total);
    EXPECT_EQ(bar.find("bar").width(), c.width);
    EXPECT_EQ(bar.find("text").text(), c.text);
  }
  // Percentages are not rounded up to a level: 99.3 is not yet _100 and 9.7 not yet _10. NaN ends
  // at the lowest level.
  for (auto [percent, level] : {std::pair(100., "_100"),
                                {99.3, "_95"},
                                {60., "_60"},
                                {50., "_30"},
                                {10., "_10"},
                                {9.7, "_4"},
                                {0., "_4"},
                                {NAN, "_4"}})
    EXPECT_STREQ(StatsBar::healthLevel(percent), level);
  Widget& grade = bar.find("horizontalGrade");
  EXPECT_FALSE(grade.isShown());
  bar.setGrade(4, Color::parse("red"));
  EXPECT_TRUE(grade.isShown());
  // Four parts of 200 pixels are 50 wide; each mark stands 3 before its multiple, at 47 and 97.
  EXPECT_EQ(grade.find("grade_left_1").margin().left, 47);
  EXPECT_EQ(grade.find("grade_left_2").margin().left, 97);
  EXPECT_EQ(grade.find("grade_right_1").margin().right, 47);
  bar.setGrade(3, Color::parse("red"));
  // Three parts need only two marks, one from each side.
  EXPECT_FALSE(grade.find("grade_left_2").isShown());
}

}  // namespace
}  // namespace qn
