/*
 * Checks that the drag icon follows the mouse only while shown, is reused from one drag to the
 * next and is not made when unwanted. A last test creates an action slot by its name and gives it
 * an item.
 */
#include "engine/view/drag_icon.h"

#include "engine/toolkit/classes.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/view/action_slot.h"
#include "engine/view/view_test.h"

namespace qn {
namespace {

class DragIconTest : public ViewTest {
 protected:
  DragIconTest() {
    for (Class* type : {&ItemView::type(), &ActionSlot::type()}) addWidgetClass(*type);
    LayoutLoader::the().importStyle("UIDragIcon < UIItem\n  size: 32 32\n  phantom: true\n");
  }
  // Both the flag and the icon are static and would outlive the test.
  ~DragIconTest() override {
    DragIcon::isWanted = true;
    DragIcon::destroy();
  }
  // Looks at the root's last child, which is where raise() leaves the icon.
  static ItemView* icon() {
    return root().children().empty() ? nullptr : dynamic_cast<ItemView*>(root().children().back().get());
  }
  const Ref<Item> coins = Item::create(TestMap::kCoin, 5);
};

TEST_F(DragIconTest, FollowsThePointerWhileItIsShown) {
  InputRouter::the().moveMouse({50, 60});
  DragIcon::display(*coins);
  ASSERT_TRUE(icon());
  EXPECT_EQ(icon()->item(), coins.get());
  EXPECT_TRUE(icon()->isVirtual());
  EXPECT_FALSE(icon()->isCountShown());
  EXPECT_EQ(icon()->position(), Point(50, 60));
  InputRouter::the().moveMouse({70, 80});
  EXPECT_EQ(icon()->position(), Point(70, 80));

  DragIcon::hide();
  // Hiding must cut the connection: the position stays at 70, 80.
  InputRouter::the().moveMouse({90, 90});
  EXPECT_FALSE(icon()->isVisible());
  EXPECT_EQ(icon()->position(), Point(70, 80));

  const ItemView* before = icon();
  DragIcon::display(*coins);
  // The same widget returns, now at the place the mouse reached while it was hidden.
  EXPECT_EQ(icon(), before);
  EXPECT_EQ(icon()->position(), Point(90, 90));
  DragIcon::destroy();
  EXPECT_FALSE(icon());
}

TEST_F(DragIconTest, IsNotMadeForPlayersWhoDoNotWantIt) {
  DragIcon::isWanted = false;
  DragIcon::display(*coins);
  // Both must also cope with an icon that was never made.
  DragIcon::hide();
  DragIcon::destroy();
  EXPECT_FALSE(icon());
}

TEST_F(DragIconTest, AnActionSlotShowsAnItem) {
  const auto slot = Widget::create<ItemView>("UIActionSlot", &root());
  ASSERT_TRUE(slot);
  slot->setItemId(TestMap::kBox);
  EXPECT_EQ(slot->itemId(), TestMap::kBox);
  // Asked for as an ItemView, it must still have the more special class.
  EXPECT_EQ(slot->classOf().name().text(), "UIActionSlot");
}

}  // namespace
}  // namespace qn
