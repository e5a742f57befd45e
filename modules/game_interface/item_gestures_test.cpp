/*
 * Drives item views through the real input router and checks the requests that come out as text.
 * The fixture sets up two slots, from with a sword and to as the left hand, and the helpers press,
 * move and release over them. dragTo leaves the button down, so that a test can change the game or
 * the windows before dropAt lets go. Several tests change an item between press and release, since
 * the code must mean what lay there at the press.
 */
#include "modules/game_interface/item_gestures.h"

#include "engine/view/action_slot.h"
#include "modules/game_interface/item_picker.h"
#include "modules/game_interface/mouse_test.h"

namespace qn::game_interface {
namespace {

class ItemGesturesTest : public MouseTest {
 protected:
  ItemGesturesTest() {
    play(1525);
    // kFrom and kTo lie ten pixels inside these two corners, so the points must change together
    // with the slots.
    from = slotAt({10, 10});
    to = slotAt({60, 10});
    from->setItem(&inBag({kSword}));
    to->setSlotPosition(Position::ofSlot(InventorySlot::Left));
  }
  // The router is shared by the tests, so a button left down by one would still be down in the
  // next.
  ~ItemGesturesTest() override { router.releaseMouse({}, MouseButton::Left); }

  static Ref<ItemView> slotAt(Point point) {
    const auto slot = Widget::create<ItemView>("Item", &screen().rootPanel());
    slot->setPosition(point);
    return slot;
  }
  void dragTo(Point point) {
    router.moveMouse({});  // the hand comes from elsewhere: this is no double click
    router.pressMouse(kFrom, MouseButton::Left);
    // A short first step and then the whole way, as a hand would move.
    router.moveMouse(kFrom + Point{8, 0});
    router.moveMouse(point);
  }
  std::string dropAt(Point point) {
    router.releaseMouse(point, MouseButton::Left);
    return sent();
  }
  // The highlight is read from the border, as the slots expose no flag of their own here.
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
  // With this option a left click can use the item, so an empty answer also proves that the return
  // was not taken for a click.
  setOption(&Options::smartLeftClick, true);
  dragTo(kTo);
  router.moveMouse(kFrom);
  EXPECT_EQ(dropAt(kFrom), "") << "back where it was";

  const Ref<Widget> cover = Widget::create("MainWindow", &root());
  // The window spans x from 50 to 150: it covers kTo at 70 but leaves kFrom at 20 free for the
  // press.
  cover->setRect({50, 0, 100, 100});
  dragTo(kTo);
  EXPECT_EQ(dropAt(kTo), "") << "on a window over the slot";
  cover->destroy();

  dragTo(kTo);
  // The source goes away in the middle of the drag; the target must lose its light without any
  // further movement of the mouse.
  from->destroy();
  EXPECT_FALSE(isLit(*to));
  EXPECT_EQ(dropAt(kTo), "") << "its window has closed";
}

TEST_F(ItemGesturesTest, WhatHasLeftItsSquareIsNotMoved) {
  lay(at(101, 100), kSword);
  const Rect square = screen().mapPanel().tileRect(at(101, 100)).value();
  router.pressMouse(square.position() + Point{9, 9}, MouseButton::Left);
  router.moveMouse(kTo);
  // Without a drag under way, the empty answer below would prove nothing.
  ASSERT_TRUE(GameInterface::draggedThing(screen().mapPanel()));
  // The sword is taken away while it is being dragged, so there is nothing left to move.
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
  // The same slot and the same item as before; being virtual alone makes the difference.
  from->setVirtual(true);
  EXPECT_EQ(aimAt(kFrom), "");
  const auto action = make<ActionSlot>();
  screen().rootPanel().addChild(action.get());
  // The action slot lies exactly over the empty one and shows a sword, yet it is no target.
  action->setRect(to->rect());
  action->setItemId(kSword);
  EXPECT_EQ(aimAt(kTo), "");
  // A click on something unsuitable still ends the aiming.
  EXPECT_FALSE(screen().isAiming());
}

TEST_F(ItemGesturesTest, WhatLayUnderThePressIsMeant) {
  setOption(&Options::smartLeftClick, true);
  const auto pressThenLoot = [&] {
    router.pressMouse(kFrom, MouseButton::Left);
    // The coins enter at the front of the bag and push the sword from index 0 to 1. The view then
    // shows the coins, but the request must name the sword at its new place, z: 1.
    server(event::AddItem{0, 0, {kCoin, 5}});
    from->setItem(session().container(0)->item(0));
  };
  pressThenLoot();
  EXPECT_NE(dropAt(kFrom).find("z: 1}, stackPos: 255, itemId: " + std::to_string(kSword)), std::string::npos);

  from->setItem(session().container(0)->item(1));
  pass(1000);
  screen().startUseWith(*Item::create(kRune));
  // The same while aiming: the sword moves on from index 1 to 2 between press and release.
  pressThenLoot();
  EXPECT_NE(dropAt(kFrom).find("z: 2}, stackPos: 255, itemId: " + std::to_string(kSword)), std::string::npos);

  from->setItem(session().container(0)->item(2));
  router.pressMouse(kFrom, MouseButton::Left);
  // The pressed sword at index 2 is removed, so no request may be sent, not even for another item.
  server(event::RemoveItem{0, 2});
  EXPECT_EQ(dropAt(kFrom), "") << "it has gone";
}

TEST_F(ItemGesturesTest, AButtonThatIsDownAlreadyAimsAtNothing) {
  dragTo(kTo);
  screen().startUseWith(*Item::create(kRune));
  // Aiming began while the left button was down, so its release finishes the drag and the
  // crosshair stays.
  EXPECT_TRUE(dropAt(kTo).starts_with("move"));
  EXPECT_TRUE(screen().isAiming());

  router.pressKey(KeyEscape, 0);
  int picks = 0;
  ItemPicker picker;
  router.pressMouse(kFrom, MouseButton::Left);
  // The picker starts between press and release. That release is not its own and picks nothing;
  // the full click after it counts once.
  picker.start([&](const ItemPicker::Pick&) { ++picks; });
  dropAt(kFrom);
  EXPECT_EQ(picks, 0);
  router.pressMouse(kFrom, MouseButton::Left);
  dropAt(kFrom);
  EXPECT_EQ(picks, 1);
}

TEST_F(ItemGesturesTest, ADoubleClickBeginsAimingOnce) {
  const auto click = [&](MouseButton button = MouseButton::Left) {
    router.pressMouse(kFrom, button);
    router.releaseMouse(kFrom, button);
    return sent();
  };
  setOption(&Options::smartLeftClick, true);
  from->setItem(&inBag({kRune}));
  pass(1000);
  click();
  // The first click begins aiming. The second comes at once and must neither use the rune on
  // itself nor end the aiming; the third is a real pick.
  EXPECT_EQ(click(), "");
  EXPECT_TRUE(screen().isAiming());
  EXPECT_TRUE(click().starts_with("useWith"));

  screen().startUseWith(*Item::create(kRune));
  // The first right click only gives up the aiming, and it takes a second one to open the menu.
  click(MouseButton::Right);
  EXPECT_FALSE(screen().isAiming() || openMenu()) << "he gives up";
  click(MouseButton::Right);
  ASSERT_TRUE(openMenu());
  openMenu()->destroy();

  // By a key, he aims again and again at the same place.
  for (int shots = 0; shots < 2; ++shots) {
    screen().startUseWith(*Item::create(kRune));
    EXPECT_TRUE(click().starts_with("useWith"));
  }
}

TEST_F(ItemGesturesTest, EscapeEndsAimingAndNothingElse) {
  const auto press = [&](int key) {
    router.pressKey(key, 0);
    router.repeatKey(key, 0, 0);
    return sent();
  };
  screen().startUseWith(*Item::create(kRune));
  press('A');
  EXPECT_TRUE(screen().isAiming());
  int keys = 0;
  connect(from.get(), root().keyDown, [&] { ++keys; });
  for (const Point at : {kFrom, screen().mapPanel().rect().center()}) {
    EXPECT_FALSE(router.turnWheel(at, MouseWheel::Down));
    press(KeyMouseDown);
    // The comparison yields 0 over the slot and 1 over the map, so the key must get through
    // exactly once in the whole loop.
    EXPECT_EQ(keys, at != kFrom) << "a list at its end, then the map";
  }
  // The first Escape is used up by the aiming and sends nothing; the next one has its normal
  // effect.
  EXPECT_EQ(press(KeyEscape), "");
  EXPECT_FALSE(screen().isAiming());
  EXPECT_FALSE(router.mouseGrabber());
  EXPECT_EQ(press(KeyEscape), "cancelAttackAndFollow\n");
}

TEST_F(ItemGesturesTest, ADropBesideABagDoesNotGoIntoIt) {
  const auto drop = [&](const ItemData& nearest) {
    event::ContainerOpen open{.container = 1, .item = {kBag}, .name = "bag", .capacity = 8, .size = 2};
    open.items = {nearest, {kCoin, 1}};
    server(open);
    to->setItem(session().container(1)->item(0));
    to->setSlotPosition(session().container(1)->slotPosition(0));
    dragTo(kTo + Point{100, 100});
    // Drops by a direct call while the pointer is elsewhere, to test a drop that only comes near
    // the slot.
    screen().dropOn(*to, *from);
    const std::string request = sent();
    dropAt(kFrom);
    // If no move was sent, find gives npos and substr throws, so the test cannot pass by accident.
    return request.substr(request.find("toPos"));
  };
  // Next to a bag the item goes to z: 2, behind the two items there. Next to a sword it takes that
  // slot's own place, z: 0.
  EXPECT_TRUE(drop({kBag}).starts_with("toPos: {x: 65535, y: 257, z: 2}"));
  EXPECT_TRUE(drop({kSword}).starts_with("toPos: {x: 65535, y: 257, z: 0}"));
}

TEST_F(ItemGesturesTest, AnItemsTooltipComesAndGoesWithIt) {
  session().setFeature(Feature::GameItemTooltipV8, true);
  to->setTooltip("Left hand");
  to->setItemId(kSword);
  EXPECT_EQ(to->field("tooltip"), Value("Left hand"));

  ItemData told{kRune};
  // 50 + 1 + 29 fills a line of 80 exactly, the two spaces shrink to one, and the word of 90
  // stands alone although it is too long.
  told.tooltip.value = std::string(50, 'a') + "  " + std::string(29, 'b') + " c " + std::string(90, 'd');
  from->setItem(&inBag(told));
  // The pointer goes elsewhere first, so that coming to the slot is a change of hover.
  router.moveMouse(kTo);
  router.moveMouse(kFrom);
  EXPECT_EQ(from->field("tooltip").text(),
            std::string(50, 'a') + " " + std::string(29, 'b') + "\nc\n" + std::string(90, 'd'));
  from->clearItem();
  EXPECT_TRUE(from->field("tooltip").isNone());
}

}  // namespace
}  // namespace qn::game_interface
