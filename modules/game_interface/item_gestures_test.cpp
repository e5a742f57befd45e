#include "modules/game_interface/item_gestures.h"

#include "engine/view/action_slot.h"
#include "modules/game_interface/mouse_test.h"

namespace qn::game_interface {
namespace {

class ItemGesturesTest : public MouseTest {
 protected:
  ItemGesturesTest() {
    play(1525);
    from = slotAt({10, 10});
    to = slotAt({60, 10});
    from->setItem(&inBag({kSword}));
    to->setSlotPosition(Position::ofSlot(InventorySlot::Left));
  }
  ~ItemGesturesTest() override { router.releaseMouse({}, MouseButton::Left); }

  static Ref<ItemView> slotAt(Point point) {
    const auto slot = Widget::create<ItemView>("Item", &screen().rootPanel());
    slot->setPosition(point);
    return slot;
  }
  void dragTo(Point point) {
    router.pressMouse(kFrom, MouseButton::Left);
    router.moveMouse(kFrom + Point{8, 0});
    router.moveMouse(point);
  }
  std::string dropAt(Point point) {
    router.releaseMouse(point, MouseButton::Left);
    return sent();
  }
  static bool isLit(const Widget& slot) { return slot.looks().borderWidth.left > 0; }

  static constexpr Point kFrom{20, 20}, kTo{70, 20};
  InputRouter& router = InputRouter::the();
  Ref<ItemView> from, to;
};

TEST_F(ItemGesturesTest, TheSlotBelowLightsUpAndTakesTheItem) {
  dragTo(kTo);
  EXPECT_TRUE(isLit(*from) && isLit(*to));
  EXPECT_TRUE(dropAt(kTo).starts_with("move"));
  EXPECT_FALSE(isLit(*from) || isLit(*to));
}

TEST_F(ItemGesturesTest, ADragThatComesToNothingSendsNothing) {
  setOption(&Options::smartLeftClick, true);
  dragTo(kTo);
  router.moveMouse(kFrom);
  EXPECT_EQ(dropAt(kFrom), "") << "back where it was";

  const Ref<Widget> cover = Widget::create("MainWindow", &root());
  cover->setRect({50, 0, 100, 100});
  dragTo(kTo);
  EXPECT_EQ(dropAt(kTo), "") << "on a window over the slot";
  cover->destroy();

  dragTo(kTo);
  from->destroy();
  EXPECT_FALSE(isLit(*to));
  EXPECT_EQ(dropAt(kTo), "") << "its window has closed";
}

TEST_F(ItemGesturesTest, WhatHasLeftItsSquareIsNotMoved) {
  lay(at(101, 100), kSword);
  const Rect square = screen().mapPanel().tileRect(at(101, 100)).value();
  router.pressMouse(square.position() + Point{9, 9}, MouseButton::Left);
  router.moveMouse(kTo);
  ASSERT_TRUE(GameInterface::draggedThing(screen().mapPanel()));
  server(event::RemoveThing{at(101, 100), 1});
  EXPECT_EQ(dropAt(kTo), "");
}

TEST_F(ItemGesturesTest, OnlyItemsOfTheGameAreAimedAt) {
  const auto aimAt = [&](Point point) {
    screen().startUseWith(*Item::create(kRune));
    router.pressMouse(point, MouseButton::Left);
    return dropAt(point);
  };
  EXPECT_TRUE(aimAt(kFrom).starts_with("useWith"));
  from->setVirtual(true);
  EXPECT_EQ(aimAt(kFrom), "");
  const auto action = make<ActionSlot>();
  screen().rootPanel().addChild(action.get());
  action->setRect(to->rect());
  action->setItemId(kSword);
  EXPECT_EQ(aimAt(kTo), "");
  EXPECT_FALSE(screen().isAiming());
}

TEST_F(ItemGesturesTest, AnItemsTooltipComesAndGoesWithIt) {
  session().setFeature(Feature::GameItemTooltipV8, true);
  to->setTooltip("Left hand");
  to->setItemId(kSword);
  EXPECT_EQ(to->field("tooltip"), Value("Left hand"));

  ItemData told{kRune};
  told.tooltip.value = std::string(50, 'a') + "  " + std::string(29, 'b') + " c " + std::string(90, 'd');
  from->setItem(&inBag(told));
  router.moveMouse(kTo);
  router.moveMouse(kFrom);
  EXPECT_EQ(from->field("tooltip").text(),
            std::string(50, 'a') + " " + std::string(29, 'b') + "\nc\n" + std::string(90, 'd'));
  from->clearItem();
  EXPECT_TRUE(from->field("tooltip").isNone());
}

}  // namespace
}  // namespace qn::game_interface
