#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

TEST_F(ToolkitTest, AProgressBarFillsItsBackgroundOrItsPicture) {
  auto bar = make<ProgressBar>();
  auto picture = make<ImageProgressBar>();
  auto inverted = make<InvertedImageProgressBar>();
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
  for (const Case& c :
       {Case{50, 0, 100, {1, 1, 50, 10}, {51, 1, 50, 10}}, Case{30, 0, 60, {1, 1, 50, 10}, {51, 1, 50, 10}},
        Case{-5, 0, 100, {1, 1, 1, 10}, {100, 1, 1, 10}},  // where it begins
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
  EXPECT_EQ(bar->looks().backgroundRect, Rect(1, 1, 60, 10));
  bar->setMaximum(20);
  EXPECT_EQ(bar->value(), 20);
}

}  // namespace
}  // namespace qn
