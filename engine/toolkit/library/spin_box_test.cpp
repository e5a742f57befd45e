/*
 * Drives a spin box with simulated typing, clicks and wheel turns, then checks its text, its value
 * and the numbers it signals. The fixture builds each box from layout text, collects the signalled
 * values in a list and gives the box the focus. Tests empty that list with takeHeard() before the
 * steps whose signals they compare.
 */
#include "engine/toolkit/library/spin_box.h"

#include "engine/graphics/keys.h"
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
  // "0" and "2" stay as written although they are below 3, since more digits may follow; the value
  // is 3 meanwhile. "500" can only grow further out of range, so its text becomes 100 at once.
  for (const Case& c : {Case{"500", "100", 100}, Case{"0", "0", 3}, Case{"2", "2", 3}, Case{"1,5", "15", 15},
                        Case{"99999999999999999999999", "100", 100}, Case{"", "", 3}}) {
    box->setText({});
    type(c.typed);
    EXPECT_EQ(box->text(), c.shown) << c.typed;
    EXPECT_EQ(box->value(), c.value) << c.typed;
  }
  // The last case left the text empty; losing the focus writes out the least number.
  box->clearFocus();
  EXPECT_EQ(box->text(), "3");
}

TEST_F(SpinBoxTest, TakesAMinusWhereTheMinimumIsBelowZero) {
  auto box = makeBox("  minimum: -100\n  maximum: -10\n");
  type("-");
  EXPECT_EQ(box->writtenValue(), std::nullopt);
  type("5");
  EXPECT_EQ(box->text(), "-5");
  // -5 is above the maximum of -10, but the text stays because "-50" can still come of it.
  EXPECT_EQ(box->value(), -10);
  type("0-");
  EXPECT_EQ(box->text(), "-50");
  EXPECT_EQ(box->writtenValue(), -50);
  // This lifts the maximum from -10 to 0 too, so the minus is dropped and the 7 is cut to 0.
  box->setMinimum(0);
  box->setText({});
  type("-7");
  EXPECT_EQ(box->text(), "0");
}

TEST_F(SpinBoxTest, ButtonsAndWheelStepAndKnowTheEnds) {
  auto box = makeBox("  maximum: 3\n");
  takeHeard();
  // The box is 100 wide and 20 high, so x = 95 hits the buttons: "up" at y = 5, "down" at y = 15.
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
  // One below the largest number, a step of 10 must end at the maximum and not overflow.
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
  // Behind the 2 of "1,234". After the 9 the comma moves, and position 4 of "12,934" is again
  // right behind the typed digit.
  box->setCursorPosition(3);
  takeHeard();
  type("9");
  EXPECT_EQ(box->text(), "12,934");
  EXPECT_EQ(box->cursorPosition(), 4u);
  EXPECT_THAT(takeHeard(), ElementsAre(12934));
  type("9999");
  EXPECT_EQ(box->text(), "10,000,000");
  // Behind "10": the two backspaces leave only the six zeros, and a 7 before them makes 7,000,000.
  box->setCursorPosition(2);
  key(KeyBackspace);
  key(KeyBackspace);
  type("7");
  EXPECT_EQ(box->value(), 7'000'000);
}

}  // namespace
}  // namespace qn
