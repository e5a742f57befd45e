#include "engine/toolkit/library/spin_box.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/stats_bar.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;

class SpinBoxTest : public ToolkitTest {
 protected:
  Ref<SpinBox> makeBox(const std::string& attributes) {
    const Ref<Widget> made = load("UISpinBox\n  size: 100 20\n  focusable: true\n" + attributes +
                                  "  UIWidget\n    id: up\n    size: 10 10\n    anchors.right: parent.right\n"
                                  "  UIWidget\n    id: down\n    size: 10 10\n    anchors.right: parent.right\n"
                                  "    anchors.bottom: parent.bottom\n");
    Ref<SpinBox> box(static_cast<SpinBox*>(made.get()));
    connect(nullptr, box->valueChanged, [this](SpinBox::Number value) { heard.push_back(value); });
    box->focus();
    return box;
  }
  std::vector<SpinBox::Number> takeHeard() { return std::exchange(heard, {}); }
  std::vector<SpinBox::Number> heard;
};

TEST_F(SpinBoxTest, WhatIsTypedStaysInRange) {
  auto box = makeBox("  minimum: 3\n  maximum: 100\n");
  EXPECT_EQ(box->text(), "3");
  type("15");  // in the place of what was there
  EXPECT_EQ(box->value(), 15);
  struct Case {
    std::string typed, shown;
    SpinBox::Number value;
  };
  for (const Case& c : {Case{"500", "100", 100}, Case{"0", "3", 3}, Case{"2", "2", 3}, Case{"1,5", "15", 15},
                        Case{"99999999999999999999999", "100", 100}, Case{"", "", 3}}) {
    box->setText({});
    type(c.typed);
    EXPECT_EQ(box->text(), c.shown) << c.typed;
    EXPECT_EQ(box->value(), c.value) << c.typed;
  }
  box->clearFocus();
  EXPECT_EQ(box->text(), "3");
}

TEST_F(SpinBoxTest, ButtonsAndWheelStepAndKnowTheEnds) {
  auto box = makeBox("  maximum: 3\n");
  takeHeard();
  click({95, 5});
  InputRouter::the().turnWheel({20, 5}, MouseWheel::Up);
  EXPECT_THAT(takeHeard(), ElementsAre(2, 3));
  EXPECT_FALSE(box->find("up").isEnabled());
  click({95, 15});
  EXPECT_EQ(box->text(), "2");
  EXPECT_TRUE(box->find("up").isEnabled());
  takeHeard();
  box->setValue(1, true);
  EXPECT_THAT(takeHeard(), ElementsAre());
  box->setMinimum(10);
  EXPECT_EQ(box->maximum(), 10);
  EXPECT_FALSE(box->find("up").isEnabled());
  EXPECT_FALSE(box->find("down").isEnabled());
  box->setMaximum(SpinBox::kMost);
  box->setValue(SpinBox::kMost - 1);
  box->setStep(10);
  box->upSpin();
  EXPECT_EQ(box->value(), SpinBox::kMost);
}

TEST_F(SpinBoxTest, ThousandsKeepTheCursorBehindItsDigit) {
  auto box = makeBox("  maximum: 10000000\n");
  box->setFormattedMode(true);
  type("1234");
  EXPECT_EQ(box->text(), "1,234");
  EXPECT_EQ(box->cursorPosition(), 5u);
  box->setCursorPosition(3);
  takeHeard();
  type("9");
  EXPECT_EQ(box->text(), "12,934");
  EXPECT_EQ(box->cursorPosition(), 4u);
  EXPECT_THAT(takeHeard(), ElementsAre(12934));
  type("9999");
  EXPECT_EQ(box->text(), "10,000,000");
}

TEST_F(ToolkitTest, OneMemberOfARadioGroupIsChecked) {
  auto first = load("UICheckBox\n  size: 20 20\n"), second = load("UICheckBox\n  position: 20 0\n  size: 20 20\n");
  auto group = make<RadioGroup>();
  group->addWidget(*first);
  group->addWidget(*second);
  std::vector<Widget*> heard;
  connect(nullptr, group->selectionChanged, [&](Widget* now, Widget* before) {
    heard.push_back(now);
    heard.push_back(before);
  });
  click({10, 10});
  click({10, 10});  // stays checked
  EXPECT_TRUE(first->isChecked());
  click({30, 10});
  EXPECT_FALSE(first->isChecked());
  group->removeWidget(*second);
  EXPECT_THAT(heard, ElementsAre(first.get(), nullptr, second.get(), first.get(), nullptr, second.get()));
  EXPECT_EQ(group->firstWidget(), first.get());
  group->destroy();
  click({10, 10});
  EXPECT_EQ(heard.size(), 6u);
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
  for (const Case& c : {Case{150, 300, 100, "150/300"}, Case{400, 300, 200, "300/300"}, Case{-5, 300, 0, "0/300"},
                        Case{7, 0, 0, "0/300"}}) {
    bar.setValue(c.value, c.total);
    EXPECT_EQ(bar.find("bar").width(), c.width);
    EXPECT_EQ(bar.find("text").text(), c.text);
  }
  for (auto [percent, level] :
       {std::pair(100., "_100"), {99.3, "_95"}, {60., "_60"}, {50., "_30"}, {10., "_10"}, {9.7, "_4"}, {0., "_4"}})
    EXPECT_STREQ(StatsBar::healthLevel(percent), level);
  Widget& grade = bar.find("horizontalGrade");
  EXPECT_FALSE(grade.isShown());
  bar.setGrade(4, Color::parse("red"));
  EXPECT_TRUE(grade.isShown());
  EXPECT_EQ(grade.find("grade_left_1").margin().left, 47);
  EXPECT_EQ(grade.find("grade_left_2").margin().left, 97);
  EXPECT_EQ(grade.find("grade_right_1").margin().right, 47);
  bar.setGrade(3, Color::parse("red"));
  EXPECT_FALSE(grade.find("grade_left_2").isShown());
}

}  // namespace
}  // namespace qn
