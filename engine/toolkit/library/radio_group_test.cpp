/*
 * Clicks two check boxes side by side and records what their group reports, to show that a
 * repeated click changes nothing and that a destroyed group hears no more clicks.
 */
#include "engine/toolkit/library/radio_group.h"

#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;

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
  // Three reports as pairs of now and before; removing the chosen box accounts for the last, with
  // null as the new choice.
  EXPECT_THAT(heard, ElementsAre(first.get(), nullptr, second.get(), first.get(), nullptr, second.get()));
  EXPECT_EQ(group->firstWidget(), first.get());
  group->destroy();
  click({10, 10});
  EXPECT_EQ(heard.size(), 6u);
}

}  // namespace
}  // namespace qn
