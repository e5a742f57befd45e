/*
 * Checks attached effects and paperdolls by the colours of single pixels in a drawn map. The
 * fixture puts one creature on a meadow and registers a box as effect 1; each test takes copies of
 * it, attaches them and looks at the pixels where they should appear or be gone. The catalogues
 * outlive a test, so what is registered has to be cleared again.
 */
#include "engine/view/attached_effect.h"

#include "engine/view/creature_marks.h"
#include "engine/view/outfit_colors.h"
#include "engine/view/view_test.h"

namespace qn {
namespace {

using M = TestMap;

/// A bare figure at 100, 100, in the window's middle.
class AttachedEffectTest : public ViewTest {
 protected:
  // The members are initialized before this body runs, so the meadow and the creature are there
  // when the view is centred on them.
  AttachedEffectTest() {
    view = add<MapView>({0, 0, kWindow.width, kWindow.height});
    view->setCenter(M::at(100, 100));
    view->setHealthBarsDrawn(false);
    AttachedEffects::the().registerByThing(1, "box", M::kBox, ThingCategory::Item);
  }
  ~AttachedEffectTest() override { AttachedEffects::the().clear(); }
  // Offsets are in pixels from the creature, 32 to a square; each call takes a new shot.
  static Color colorAt(int dx, int dy) { return pixel(shot(), 240 + dx, 176 + dy); }

  static Creature& enterMeadow() {
    M::lay(M::at(90, 90), M::at(110, 110), {M::kGrass});
    return M::enter(4, "", M::at(100, 100));
  }
  Creature& creature = enterMeadow();
  Ref<MapView> view;
};

// A new effect lies under its owner, so the outfit's colour hides the box until it is set on top.
TEST_F(AttachedEffectTest, LiesOverOrUnderItsOwner) {
  const Ref<AttachedEffect> effect = AttachedEffects::the().effectById(1);
  ASSERT_TRUE(effect);
  // Each call gives a copy, so changing one leaves the registered settings as they are.
  EXPECT_NE(effect, AttachedEffects::the().effectById(1));
  Attachments::attach(creature, effect);
  EXPECT_EQ(colorAt(0, 0), outfitColor(0));
  effect->placement.setOnTop(true);
  // Raised by hand with the direction unchanged, so that the next shot shows the changed
  // placement.
  creature.turned(creature, creature.direction());
  EXPECT_EQ(colorAt(0, 0), M::kBrown);
  effect->placement.setDirectionOffset(creature.direction(), 32, 0, true);
  creature.turned(creature, creature.direction());
  EXPECT_EQ(colorAt(32, 0), M::kBrown);

  Object* owner = nullptr;
  connect(effect.get(), effect->detached, [&](Object& old) { owner = &old; });
  EXPECT_TRUE(Attachments::detach(creature, 1));
  EXPECT_EQ(owner, &creature);
  EXPECT_EQ(colorAt(32, 0), M::kGreen);
}

// The duration is set while the attached signal is heard, so the end must be scheduled after that
// signal. The tile is two squares to the right, hence 64 pixels.
TEST_F(AttachedEffectTest, EndsAfterItsTime) {
  const Ref<AttachedEffect> effect = AttachedEffects::the().effectById(1);
  connect(effect.get(), effect->attached, [&] { effect->duration = 40; });
  Tile& tile = *world().tile(M::at(102, 100));
  Attachments::attach(tile, effect);
  EXPECT_EQ(colorAt(64, 0), M::kBrown);
  pass(80);
  EXPECT_EQ(colorAt(64, 0), M::kGreen);
}

// The listener attaches another effect in the middle of clearing. That one has to stay, though it
// has the same id as the one just removed.
TEST_F(AttachedEffectTest, ClearingLeavesWhatComesMeanwhile) {
  const Ref<AttachedEffect> effect = AttachedEffects::the().effectById(1), next = AttachedEffects::the().effectById(1);
  Attachments::attach(creature, effect);
  connect(effect.get(), effect->detached, [&] { Attachments::attach(creature, next); });
  Attachments::clear(creature);
  EXPECT_EQ(Attachments::find(creature)->effects(), std::vector{next});
}

// Thing 0 gives the effect no figure, yet its parts are drawn, here one square to the left.
TEST_F(AttachedEffectTest, CompositesHaveNoLookOfTheirOwn) {
  const Ref<AttachedEffect> whole = AttachedEffects::the().registerByThing(2, "two boxes", 0, ThingCategory::Item);
  ASSERT_TRUE(whole);
  const Ref<AttachedEffect> part = AttachedEffects::the().effectById(1);
  part->placement.setOffset(-32, 0);
  Attachments::attach(*whole, part);
  Attachments::attach(creature, whole);
  EXPECT_EQ(colorAt(-32, 0), M::kBrown);
  EXPECT_FALSE(AttachedEffects::the().effectById(99));
}

// Each doll gets a head colour of its own after it was copied, so the pixel tells which of the two
// is worn.
TEST_F(AttachedEffectTest, PaperdollsAreWornOverTheOutfit) {
  Paperdolls::the().registerPaperdoll(3, M::kPerson)->settings.head = 60;
  for (int color : {60, 70}) {
    const Ref<Paperdoll> doll = Paperdolls::the().paperdollById(3);
    doll->settings.head = color;
    Paperdolls::attach(creature, doll);
    EXPECT_EQ(Paperdolls::of(creature).size(), 1u);  // the second takes the first one's place
    EXPECT_EQ(colorAt(0, 0), outfitColor(color));
  }
  Paperdolls::detach(creature, 3);
  EXPECT_EQ(colorAt(0, 0), outfitColor(0));
  Paperdolls::the().clear();
}

}  // namespace
}  // namespace qn
