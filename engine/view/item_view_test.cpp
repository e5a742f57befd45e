/*
 * Tests the item view and the creature view through their setters, their signals and the pixels
 * they paint. Views are added at fixed places, so the pixel positions follow from the view's
 * corner and its enlargement.
 */
#include "engine/view/item_view.h"

#include "engine/view/attached_effect.h"
#include "engine/view/creature_view.h"
#include "engine/view/outfit_colors.h"
#include "engine/view/view_test.h"

namespace qn {
namespace {

using M = TestMap;

class ItemViewTest : public ViewTest {
 protected:
  // Connected before any test adds its own handler, so `changes` counts every signal of the view,
  // also those caused within a handler.
  ItemViewTest() {
    view = add<ItemView>({10, 10, 64, 64});
    connect(view.get(), view->itemChanged, [this] { ++changes; });
  }
  Ref<ItemView> view;
  int changes = 0;
};

TEST_F(ItemViewTest, TellsOfEveryChangeOnce) {
  view->setItemId(M::kCoin);
  view->setItemId(M::kCoin);
  EXPECT_EQ(changes, 1);
  view->setItemCount(3'000'000'000);  // a whole hunt's gold
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(view->itemCount(), 3'000'000'000);
  EXPECT_EQ(view->itemId(), M::kCoin);
  // All three empty the view: 0 and -1 are too small, 70'000 exceeds 16 bits. The kept count
  // survives, but an empty view still counts 0.
  for (int id : {-1, 0, 70'000}) {
    view->setItemId(M::kCoin);
    changes = 0;
    view->setItemId(id);
    EXPECT_EQ(changes, 1) << id;
    EXPECT_FALSE(view->item()) << id;
    EXPECT_EQ(view->itemCount(), 0) << id;
  }
}

TEST_F(ItemViewTest, KeepsAnIdThatTheGameDataLacks) {
  view->setItemId(9999);
  EXPECT_EQ(view->itemId(), 9999);
}

// The ids take over the 25 one after another, since setItemId leaves the kept count alone;
// clearItem sets it back to 1.
TEST_F(ItemViewTest, TheCountWaitsForTheNextId) {
  view->setItemCount(25);
  for (int id : {int{M::kCoin}, 9999, int{M::kCoin}}) view->setItemId(id);
  EXPECT_EQ(view->itemCount(), 25);
  view->clearItem();
  view->setItemId(M::kCoin);
  EXPECT_EQ(view->itemCount(), 1);
}

TEST_F(ItemViewTest, AHandlerMayEmptyItAgain) {
  // The clearing inside the signal sends a second one. That calls this handler again, but the view
  // is empty already, so hold returns without a third.
  connect(view.get(), view->itemChanged, [](ItemView& view) { view.clearItem(); });
  view->setItemId(M::kBox);
  EXPECT_FALSE(view->item());
  EXPECT_EQ(changes, 2);
}

// The view goes on with a copy that counts 7, and the item passed in keeps its 5.
TEST_F(ItemViewTest, AnItemOfTheGameStaysAsItIs) {
  const Ref<Item> item = Item::create(M::kCoin, 5);
  view->setItem(item.get());
  view->setItemCount(7);
  EXPECT_EQ(item->count(), 5);
  EXPECT_EQ(view->itemCount(), 7);
}

TEST_F(ItemViewTest, ShowsItAsLargeAsThereIsRoom) {
  view->setItemId(M::kBox);  // 16 pixels in the middle of 32
  const Picture picture = shot();
  // Enlarged twice in a view at 10, the box covers 26 to 57: 28 and 57 lie inside, 24 outside.
  EXPECT_EQ(pixel(picture, 28, 28), M::kBrown);
  EXPECT_EQ(pixel(picture, 57, 57), M::kBrown);
  EXPECT_NE(pixel(picture, 24, 42), M::kBrown);
}

TEST_F(ItemViewTest, OtherGameDataNeverShowInItsPlace) {
  view->setItemId(M::kGrass);
  EXPECT_EQ(pixel(shot(), 42, 42), M::kGreen);
  // Made while the first view still holds its grass. That view must stay green after another one
  // has painted sand.
  const TestMap loadedAgain;
  const Ref<ItemView> other = add<ItemView>({100, 10, 64, 64});
  other->setItemId(M::kSand);
  shot();
  pass(20);
  EXPECT_EQ(pixel(shot(), 42, 42), M::kGreen);
}

class CreatureViewTest : public ViewTest {};

TEST_F(CreatureViewTest, ShowsAnOutfitWithoutACreature) {
  const Ref<CreatureView> view = add<CreatureView>({10, 10, 64, 64});
  Outfit outfit;
  outfit.type = M::kPerson;
  outfit.head = 60;
  view->setOutfit(outfit);
  EXPECT_EQ(pixel(shot(), 42, 42), outfitColor(60));
  int heard = 0;
  // Connected to the creature that the view made itself. Hearing the next outfit proves that this
  // creature is changed, not replaced.
  connect(view.get(), view->creature()->outfitChanged, [&] { ++heard; });
  outfit.head = 20;
  view->setOutfit(outfit);
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(pixel(shot(), 42, 42), outfitColor(20));
  const Ref<AttachedEffect> box =
      AttachedEffects::the().registerByThing(1, "box", M::kBox, ThingCategory::Item)->copy();
  box->placement.setOnTop(true);
  Attachments::attach(*view->creature(), box);
  EXPECT_EQ(pixel(shot(), 42, 42), M::kBrown);
  Attachments::detach(*view->creature(), 1);
  EXPECT_EQ(pixel(shot(), 42, 42), outfitColor(20));
  // The registry is shared, so the entry would otherwise outlast this test.
  AttachedEffects::the().clear();
  view->setOutfit({});
  EXPECT_FALSE(view->creature());

  // Another's creature is not changed by what the view shows next.
  M::lay(M::at(100, 100), M::at(100, 100), {M::kGrass});
  Creature& bear = M::enter(9, "Bear", M::at(100, 100), M::kBear);
  view->setCreature(&bear);
  // The view must let go of the bear here instead of dressing it.
  view->setOutfit(outfit);
  EXPECT_EQ(bear.outfit().type, M::kBear);
}

}  // namespace
}  // namespace qn
