/*
 * Changes a small world through events or by laying squares, then checks the map view by colours
 * in a picture of the window or by the places it reports. The fixture lays grass, puts the
 * character on it and lets the view follow, so that squares and pixels can be worked out from each
 * other. Where something moves, fades or passes, the tests let time go by before they look.
 * Shaders, options and map effects are shared between tests, so a test that changes them has to
 * put them back.
 */
#include "engine/view/map_view.h"

#include "engine/graphics/shaders.h"
#include "engine/graphics/window.h"
#include "engine/view/creature_marks.h"
#include "engine/view/map_options.h"
#include "engine/view/outfit_colors.h"
#include "engine/view/square_marks.h"
#include "engine/view/view_test.h"

namespace qn {
namespace {

using M = TestMap;

/// A meadow around the character, who stands in the window's middle, at 100, 100.
class MapViewTest : public ViewTest {
 protected:
  // The ground comes before the character, who needs a square to stand on. Noon and hidden bars
  // let the middle of a square show its plain colour.
  MapViewTest() {
    M::lay(M::at(85, 85), M::at(115, 115), {M::kGrass});
    M::enter(1, "", M::at(100, 100));
    view = add<MapView>({0, 0, kWindow.width, kWindow.height});
    view->follow(map.character.get());
    view->setHealthBarsDrawn(false);
    world().on(event::ChangeWorldTime{12, 0});
  }
  /// The middle of a square in the window, and what is to be seen there.
  static Point middle(int x, int y) { return {(x - 93) * 32 + 16, (y - 95) * 32 + 16}; }
  // Holds for squares of 32 pixels with the character at 100, 100; at another zoom only the
  // character's own square keeps its middle. Column 93 and row 95 are the first, so 103, 98 is
  // read at 336, 112. Each call takes a new picture.
  Color colorOf(int x, int y) {
    const Point at = middle(x, y);
    return pixel(shot(), at.x, at.y);
  }
  static int light(const Color& color) { return color.r + color.g + color.b; }
  // onSetup cannot be called from here directly. A derived struct may take its address, which has
  // the type of a member of MapView and so works on a plain MapView without a cast.
  void showTexts() {
    struct WithTexts : MapView {
      static void setUp(MapView& view) { (view.*&WithTexts::onSetup)(); }
    };
    WithTexts::setUp(*view);
  }
  /// The first such pixel in the window, line by line.
  template <class F>
  static Point find(F isWanted) {
    // Without a match the result is 0, 0, which looks the same as a match in the corner.
    const Picture picture = shot();
    for (int y = 0; y < kWindow.height; ++y)
      for (int x = 0; x < kWindow.width; ++x)
        if (isWanted(pixel(picture, x, y))) return {x, y};
    return {};
  }

  Ref<MapView> view;
};

TEST_F(MapViewTest, SquaresAreDrawnWhereAClickFindsThem) {
  M::lay(M::at(103, 98), M::at(103, 98), {M::kSand});
  EXPECT_EQ(colorOf(103, 98), M::kYellow);
  EXPECT_EQ(colorOf(102, 98), M::kGreen);
  EXPECT_EQ(view->positionAt(middle(103, 98)), M::at(103, 98));
  // Ten columns and three rows from the corner, 32 pixels each: 320, 96.
  EXPECT_EQ(view->tileRect(M::at(103, 98)), (Rect{320, 96, 32, 32}));
  EXPECT_FALSE(view->isInRange(M::at(120, 98)));
  EXPECT_FALSE(view->positionAt({-1, 5}));
  // What changes is seen at once.
  M::lay(M::at(103, 98), M::at(103, 98), {M::kGrass, M::kBox});
  EXPECT_EQ(colorOf(103, 98), M::kBrown);
}

TEST_F(MapViewTest, RoofsGoWhenTheyAreInTheWay) {
  // Seen one square further up and left.
  M::lay(M::at(97, 97, 6), M::at(99, 99, 6), {M::kRoof});
  EXPECT_EQ(colorOf(97, 97), M::kRed);
  // The roof at 98, 98 on floor 6 is drawn over 97, 97 of the floor below, so the click finds the
  // roof.
  EXPECT_EQ(view->positionAt(middle(97, 97)), M::at(98, 98, 6));
  M::enter(8, "Thief", M::at(97, 97));
  EXPECT_EQ(view->spectators().size(), 1u);  // nobody looks through a roof
  // At 100, 97 only a roof at 101, 98 would cover the thief, and the roofs end at 99.
  world().on(event::CreatureMove{8, M::at(100, 97)});
  EXPECT_EQ(view->spectators().size(), 2u);
  world().on(event::RemoveThing{M::at(100, 97), 1});

  M::lay(M::at(100, 100, 6), M::at(100, 100, 6), {M::kRoof});  // over the character
  const struct {
    FloorMode mode;
    bool isHidden;
  } cases[] = {{FloorMode::Normal, true}, {FloorMode::Locked, true}, {FloorMode::Always, false}};
  for (const auto& [mode, isHidden] : cases) {
    view->setFloorViewMode(mode);
    EXPECT_EQ(colorOf(97, 97), isHidden ? M::kGreen : M::kRed) << static_cast<int>(mode);
  }
  view->setFloorViewMode(FloorMode::Transparent);
  const Color through = colorOf(97, 97);
  // The roof has an opacity of 0.35, so the ground's green of 160 still gives 0.65 * 160 = 104;
  // the red comes from the roof.
  EXPECT_TRUE(through.r > 40 && through.g > 60) << through;
  EXPECT_EQ(view->positionAt(middle(97, 97)), M::at(97, 97));  // a click goes through as well
  view->setFloorViewMode(FloorMode::Normal);
  view->showOnlyFloor(6);
  EXPECT_EQ(colorOf(97, 97), M::kRed);
  // Floor 6 has nothing here, so the black with which the picture was cleared remains.
  EXPECT_EQ(colorOf(105, 100), (Color{0, 0, 0}));
}

// The second roof, over the character, makes the whole floor fade. After about 100 of 400 ms it is
// partly gone; another 450 ms are more than the rest, so the ground must then show its pure
// colour.
TEST_F(MapViewTest, FadingFloorsGoInAWhile) {
  M::lay(M::at(97, 97, 6), M::at(99, 99, 6), {M::kRoof});
  view->setFloorViewMode(FloorMode::Fade);
  view->setFloorFading(400);
  EXPECT_EQ(colorOf(97, 97), M::kRed);
  M::lay(M::at(100, 100, 6), M::at(100, 100, 6), {M::kRoof});
  pass(100);
  const Color half = colorOf(97, 97);
  EXPECT_TRUE(half.r > 0 && half.r < 200) << half;
  pass(450);
  EXPECT_EQ(colorOf(97, 97), M::kGreen);
}

// The view follows the character one square up, so the square left behind goes down from 160 to
// 192. In each turn it may only go forward, by a square at most, and more than 3 changes show that
// it glides.
TEST_F(MapViewTest, StepsNeverJump) {
  M::lay(M::at(100, 99), M::at(100, 99), {M::kGrass, M::kBox});  // the way leads over a box
  const Creature& creature = M::enter(7, "Rat", M::at(102, 100));
  world().on(event::CreatureMove{1, M::at(100, 99)});
  world().on(event::CreatureMove{7, M::at(103, 100)});
  int before = view->tileRect(M::at(100, 100))->y, steps = 0;
  // The time limit keeps a walk that does not end from holding up the test forever.
  for (const std::int64_t end = freshMillis() + 2000; creature.isWalking() && freshMillis() < end;) {
    EventLoop::the().turn(1);
    const int now = view->tileRect(M::at(100, 100))->y;
    const double passed = static_cast<double>(now - before);
    EXPECT_TRUE(passed >= 0 && passed <= 32) << passed;
    steps += now != before;
    before = now;
  }
  EXPECT_EQ(before, 192);  // a whole square further down
  EXPECT_GT(steps, 3);
}

// During a step a creature must be found where its picture still is, not where the event has sent
// it.
TEST_F(MapViewTest, ACreatureIsHitWhereItIsSeen) {
  Creature &rat = M::enter(7, "Rat", M::at(103, 100)), &bear = M::enter(8, "Bear", M::at(105, 100), M::kBear);
  pass(20);
  world().on(event::CreatureMove{7, M::at(104, 100)});
  pass(100);
  EXPECT_EQ(view->creatureAt(middle(103, 100)), &rat);  // still on its way
  pass(2000);
  EXPECT_FALSE(view->creatureAt(middle(103, 100)));
  // Whoever comes last stands before the others.
  world().on(event::CreatureMove{7, M::at(105, 100)});
  pass(2000);
  EXPECT_NE(colorOf(105, 100), M::kBrown);
  EXPECT_EQ(view->creatureAt(middle(105, 100)), &rat);
  // Two creatures share this square, so the rat's own stack position is needed to remove the rat
  // and not the bear.
  world().on(event::RemoveThing{M::at(105, 100), static_cast<std::uint8_t>(rat.stackPosition())});
  EXPECT_EQ(view->creatureAt(middle(105, 100)), &bear);
}

// The bear walks diagonally from 103, 101 to 104, 100 and so passes close by the rat, which must
// still be found on its own square.
TEST_F(MapViewTest, OfTwoThatPassEachOtherTheNearerOneIsHit) {
  Creature &rat = M::enter(7, "Rat", M::at(103, 100)), &bear = M::enter(8, "Bear", M::at(103, 101), M::kBear);
  pass(20);
  world().on(event::CreatureMove{8, M::at(104, 100)});
  pass(200);
  EXPECT_EQ(view->creatureAt(middle(103, 100)), &rat);
  pass(2000);
  EXPECT_EQ(view->creatureAt(middle(104, 100)), &bear);
}

// In the middle of a step the view lies between squares, and the limit must not cut off the column
// that is coming in or going out. Pixels beside both edges are read, once for each direction.
TEST_F(MapViewTest, TheVisibleSquaresFillTheMapDuringAStep) {
  view->setVisibleDimensionLimited(true);
  pass(20);
  for (const Position& next : {M::at(101, 100), M::at(100, 100)}) {
    world().on(event::CreatureMove{1, next});
    pass(100);
    const Picture picture = shot();
    for (int x : {1, kWindow.width - 2}) EXPECT_EQ(pixel(picture, x, 40), M::kGreen) << x;
    pass(2000);
  }
}

TEST_F(MapViewTest, ALargePictureEndsInTheDark) {
  // The limit is raised first, because the zoom cannot go beyond it.
  view->setMaxZoomOut(22);
  view->setKeepAspectRatio(false);
  view->setZoom(22);  // squares of 16 pixels
  const Picture picture = shot();
  const auto lightAt = [&](int x, int y) { return light(pixel(picture, x, y)); };
  const Point middle{kWindow.width / 2, kWindow.height / 2};
  for (const Point& way : {Point{1, 0}, Point{-1, 0}, Point{0, 1}, Point{0, -1}}) {
    const int known = way.x ? 7 * 16 : 5 * 16;  // pixels to the middle of the last square that is known during a step
    const auto at = [&](int pixels) { return lightAt(middle.x + way.x * pixels, middle.y + way.y * pixels); };
    // Ten pixels before the edge of the known nothing is darkened, at the edge the fade has begun,
    // and ten pixels further less than half of that light is left.
    EXPECT_EQ(at(known - 10), light(M::kGreen));
    EXPECT_LT(at(known), light(M::kGreen));
    EXPECT_LT(at(known + 10), at(known) / 2);
  }
}

// Both squares are emptied after the walk to 102. Column 93 is then 9 away and keeps the look
// remembered from before; column 98, only 4 away, must show that it is empty.
TEST_F(MapViewTest, WhatWasSeenStaysWhereTheServerTellsNoMore) {
  view->setKeepAspectRatio(false);
  // Half the height makes the squares smaller and the view wider, so that column 93 is still in it
  // after the walk.
  view->setSize({kWindow.width, kWindow.height / 2});
  M::lay(M::at(93, 98), M::at(93, 98), {M::kSand});
  M::lay(M::at(98, 98), M::at(98, 98), {M::kSand});
  // Needed before the walk: only a square that was painted once can be remembered.
  shot();
  for (const int x : {101, 102}) world().on(event::CreatureMove{1, M::at(x, 100)});
  pass(2000);
  for (const int x : {93, 98}) M::lay(M::at(x, 98), M::at(x, 98), {});
  const auto redAt = [&](int x) {
    const Point at = view->tileRect(M::at(x, 98))->center();
    return pixel(shot(), at.x, at.y).r;
  };
  // Any red at all is enough, since the dusk lies over a column so far out.
  EXPECT_GT(redAt(93), 0);
  EXPECT_EQ(redAt(98), 0) << "there is nothing anymore";
}

// Counts the pixels in the colours of the name and of a full bar. A plate cut off at an edge would
// have fewer than one in the open, so equal counts mean that it was moved inside whole.
TEST_F(MapViewTest, NamesAndBarsAreWholeAtEveryEdge) {
  view->setHealthBarsDrawn(true);
  Creature& bear = M::enter(7, "Elephant of the left", M::at(100, 98), M::kBear);
  const auto written = [&](const Position& at) {
    bear.healthPercentChanged(bear, 100, 100);  // drawn anew
    if (at != bear.position()) world().on(event::CreatureMove{7, at});
    pass(2000);
    const Picture picture = shot();
    int count = 0;
    for (int y = 0; y < kWindow.height; ++y)
      for (int x = 0; x < kWindow.width; ++x) {
        const Color color = pixel(picture, x, y);
        count += color == nameColor(100) || color == healthColor(100);
      }
    return count;
  };
  const int whole = written(M::at(100, 98));
  // Keeps the comparisons below from passing with nothing written at all.
  EXPECT_GT(whole, 50);
  for (const Position& at : {M::at(100, 95), M::at(100, 96), M::at(93, 99), M::at(107, 99), M::at(93, 95)})
    EXPECT_EQ(written(at), whole) << at.x << ", " << at.y;
}

// Column 92 is just left of the first one shown, so only the torch's light can reach the picture,
// not the torch itself.
TEST_F(MapViewTest, ALampBesideThePictureShinesIntoIt) {
  world().on(event::ChangeWorldTime{0, 0});
  const int dark = light(colorOf(93, 97));
  M::lay(M::at(92, 97), M::at(92, 97), {M::kGrass, M::kTorch});
  EXPECT_GT(light(colorOf(93, 97)), dark);
}

TEST_F(MapViewTest, LampsShineAtNight) {
  M::lay(M::at(95, 97), M::at(95, 97), {M::kGrass, M::kTorch});
  const int day = light(colorOf(96, 97));
  world().on(event::ChangeWorldTime{0, 0});
  view->setMinimumAmbientLight(0.01);
  const int near = light(colorOf(96, 97)), far = light(colorOf(105, 104));
  EXPECT_LT(far * 2, day);
  EXPECT_GT(near, far * 3 / 2);
  // A minimum of 1 makes night as bright as day. With the lights off nothing is darkened either,
  // although the minimum is then 0.
  view->setMinimumAmbientLight(1);
  EXPECT_EQ(light(colorOf(105, 104)), day);
  view->setMinimumAmbientLight(0);
  view->setLightsDrawn(false);
  EXPECT_EQ(light(colorOf(105, 104)), day);
}

// After 50 ms to settle, no frame may come while nothing changes. Water with phases of 40 ms could
// bring 5 in 200 ms; asking for 3 leaves room for a slow run.
TEST_F(MapViewTest, AStillMapIsNotDrawnAgain) {
  pass(50);
  const std::int64_t before = Window::the().frameCount();
  pass(100);
  EXPECT_EQ(Window::the().frameCount(), before);
  M::lay(M::at(102, 102), M::at(102, 102), {M::kWater});
  pass(200);
  EXPECT_GE(Window::the().frameCount(), before + 3);  // its two phases take 40 ms each
  // The water goes first, so that the frames counted next come from the shader's movement and not
  // from phases.
  M::lay(M::at(102, 102), M::at(102, 102), {M::kGrass});
  Shaders::the().add("Map - Running", "vec4 paint() { return picture() * fract(time); }");
  view->setShader("Map - Running");
  pass(50);
  const std::int64_t then = Window::the().frameCount();
  pass(200);
  EXPECT_GE(Window::the().frameCount(), then + 3);
  Shaders::the().clear();
}

TEST_F(MapViewTest, CreaturesWearTheirColors) {
  Creature& creature = M::enter(5, "", M::at(103, 100));
  Outfit outfit = creature.outfit();
  outfit.head = 60;
  creature.setOutfit(outfit);
  EXPECT_EQ(colorOf(103, 100), outfitColor(60));
  CreatureMarks::change(creature).areOutfitColorsDrawn = false;
  EXPECT_EQ(colorOf(103, 100), M::kWhite);

  const Rect square = *view->tileRect(M::at(103, 100));
  CreatureMarks::change(creature).frame = Color{255, 0, 0};
  // One pixel inside the left edge and halfway down, where the frame runs beside the figure.
  EXPECT_EQ(pixel(shot(), square.x + 1, square.y + 16), (Color{255, 0, 0}));
  world().on(event::RemoveThing{M::at(103, 100), 1});
  EXPECT_FALSE(CreatureMarks::find(creature)->frame);  // gone with the creature
  EXPECT_EQ(colorOf(103, 100), M::kGreen);
}

// After the step down, the lower edge of the old square is the upper edge of the new one, so the
// widget is still compared with the first rectangle. The 8 units allow for the height of the
// figure's head.
TEST_F(MapViewTest, AWidgetStandsOverItsCreature) {
  Creature& creature = M::enter(5, "Bear", M::at(103, 100));
  const Ref<Widget> information = make<Widget>();
  information->setSize({20, 10});
  information->change(&ComputedStyle::background, {0, 0, 255});
  CreatureMarks::change(creature).information = information;
  pass(40);
  const Rect square = *view->tileRect(M::at(103, 100));
  EXPECT_EQ(information->rect().center().x, square.center().x);
  EXPECT_NEAR(information->rect().bottom(), square.y, 8);
  world().on(event::CreatureMove{5, M::at(103, 101)});
  pass(600);
  EXPECT_EQ(information->rect().center().x, square.center().x);
  EXPECT_NEAR(information->rect().bottom(), square.bottom(), 8);
  world().on(event::RemoveThing{M::at(103, 101), 1});
  pass(40);
  // When its creature goes the widget is only hidden; beginning the world anew destroys it.
  EXPECT_FALSE(information->isVisible());
  world().begin(nullptr);
  EXPECT_TRUE(information->isDestroyed());
}

// The swizzle gbra puts green in the place of red, so 0, 160, 0 comes out as 160, 0, 0. A name
// that is not known must leave the picture as it is.
TEST_F(MapViewTest, ShadersColorTheWholePicture) {
  Shaders::the().add("Map - Swapped", "vec4 paint() { return picture().gbra; }");
  view->setShader("Map - Swapped");
  EXPECT_EQ(colorOf(105, 100), (Color{160, 0, 0}));
  view->setShader("Map - Unknown");
  EXPECT_EQ(colorOf(105, 100), M::kGreen);
  Shaders::the().clear();
}

TEST_F(MapViewTest, EffectsAndTextsPass) {
  world().on(event::AddThing{M::at(97, 103), 255, [] {
                               ThingData thing{.category = 2};
                               thing.effect = M::kPuff;
                               return thing;
                             }()});
  EXPECT_EQ(colorOf(97, 103), M::kWhite);
  MapEffects::the().showSpeech("Ann", MessageMode::Say, "Hello", M::at(100, 100));
  MapEffects::the().showSpeech("Ann", MessageMode::Say, "again", M::at(100, 100));
  // Same speaker, same square: the second message joins the first under one heading.
  ASSERT_EQ(MapEffects::the().speeches().size(), 1u);
  EXPECT_EQ(MapEffects::the().speeches()[0].text.text(), "Ann says:\nHello\nagain");
  // With the heading and the first two, these nine would make at least 12 lines, so older ones
  // have to be dropped.
  for (int i = 0; i < 9; ++i)
    MapEffects::the().showSpeech("Ann", MessageMode::Say, std::string(30, 'W') + std::string(30, 'M'), M::at(100, 100));
  EXPECT_LT(MapEffects::the().speeches()[0].text.lines().size(), 10u) << "she hides the map";
  pass(160);
  EXPECT_EQ(colorOf(97, 103), M::kGreen);
  MapEffects::the().clearTexts();
  EXPECT_TRUE(MapEffects::the().speeches().empty());
}

// The first yellow pixel stands for the place of the text. One square to the right must move it by
// exactly 32, 0. In the corner there is no room above, so the text is pushed inside; if it were
// not found at all, y would be 0 and the check would fail.
TEST_F(MapViewTest, SpeechStandsOverItsSpeakerInsideTheMap) {
  showTexts();
  const auto writtenAt = [&](const Position& at) {
    MapEffects::the().clearTexts();
    MapEffects::the().showSpeech("Ann", MessageMode::Say, "Hello everybody", at);
    return find([](const Color& color) { return color.r > 200 && color.g > 200 && color.b < 50; });
  };
  const Point over = writtenAt(M::at(99, 102));
  EXPECT_LT(over.y + 40, view->tileRect(M::at(99, 102))->y);
  EXPECT_EQ(writtenAt(M::at(100, 102)) - over, (Point{32, 0}));
  EXPECT_GE(writtenAt(M::at(93, 95)).y, 2);  // in the corner
  MapEffects::the().clearTexts();
}

// The speakers differ, so that their messages do not join, but the words are the same, so that
// each adds the same number of quads. One speech left out would break the count, even where they
// have to overlap.
TEST_F(MapViewTest, NothingThatIsSaidAtTheUpperEdgeIsLeftOut) {
  showTexts();
  const auto quads = [&] {
    view->compose();
    return view->quadCount();
  };
  const std::size_t silent = quads();
  MapEffects::the().showSpeech("Rat", MessageMode::MonsterSay, "Meep!", M::at(100, 95));
  const std::size_t each = quads() - silent;
  for (std::size_t count = 2; count <= 30; ++count) {  // at last there is no free place
    MapEffects::the().showSpeech("Rat " + std::to_string(count), MessageMode::MonsterSay, "Meep!", M::at(100, 95));
    ASSERT_EQ(quads() - silent, count * each);
  }
  MapEffects::the().clearTexts();
}

TEST_F(MapViewTest, NumbersOfALongFightStayAtItsSquare) {
  for (int hit = 0; hit < 20; ++hit) {
    MapEffects::the().showRisingText(M::at(101, 98), "100");
    const auto& all = MapEffects::the().risingTexts();
    EXPECT_LT(all.back().from, 5) << hit;
    for (const auto& other : std::span(all).first(all.size() - 1))
      EXPECT_GT(std::abs(other.lineAt(clockMillis()) - all.back().from), 0.99) << hit;
    pass(250);
  }
}

TEST_F(MapViewTest, EffectsFadeByWhoseTheyAre) {
  const auto show = [](int x, EffectSource source) {
    ThingData thing{.category = 2};
    thing.effect = M::kPuff;
    thing.source.emplace() = source;
    world().on(event::AddThing{M::at(x, 103), 255, thing});
  };
  const auto ground = colorOf(97, 103);
  MapOptions::set(&MapOptions::ownOpacity, 0.0);
  show(97, EffectSource::Own);
  show(98, EffectSource::Creature);
  EXPECT_EQ(colorOf(97, 103), ground);
  EXPECT_EQ(colorOf(98, 103), M::kWhite);
  MapOptions::set(&MapOptions::ownOpacity, 1.0);

  MapOptions::set(&MapOptions::isOneEffectASquare, true);
  show(98, EffectSource::Own);
  // The third effect replaces the one already at 98, so there are 2 and not 3.
  EXPECT_EQ(MapEffects::the().effects().size(), 2u);
  MapOptions::set(&MapOptions::isOneEffectASquare, false);
}

TEST_F(MapViewTest, SquaresCarryTextsUntilTheyAreForgotten) {
  Tile& tile = *world().tile(M::at(97, 97));
  SquareMarks::setText(tile, "HERE");
  SquareMarks::setCountdown(tile, 5000);
  EXPECT_EQ(SquareMarks::marked().size(), 1u);
  EXPECT_GT(SquareMarks::countdown(tile), 4000);
  SquareMarks::setCountdown(tile, 0);
  EXPECT_EQ(SquareMarks::countdown(tile), 0);

  auto& ground = dynamic_cast<Item&>(*tile.things().front());
  SquareMarks::markItem(ground, Color(0, 0, 136));
  SquareMarks::clear();
  // The entry for the square is still found after clear, but its text is gone.
  EXPECT_TRUE(SquareMarks::find(tile)->text.empty() && !SquareMarks::markOf(ground));

  // A new description of the square from the server ends its mark altogether.
  world().on(event::MapTiles{{{M::at(97, 97), {}}}});
  EXPECT_TRUE(SquareMarks::marked().empty());
}

TEST_F(MapViewTest, ZoomStaysInItsLimits) {
  int told = 0;
  connect(view.get(), view->zoomChanged, [&](int zoom) { told = zoom; });
  // The view starts as far out as it may go, so this changes nothing and no signal comes.
  view->zoomOut();
  EXPECT_EQ(told, 0);
  view->zoomIn();
  EXPECT_EQ(told, 10);
  view->setMaxZoomOut(513);
  view->setZoom(100);
  EXPECT_EQ(view->zoom(), 100);
  EXPECT_EQ(colorOf(100, 100), M::kWhite);  // the character, far out
  view->setZoom(513);
  shot();
  // A limit below the present zoom pulls the zoom down with it, and this is told like any other
  // change.
  view->setMaxZoomOut(11);
  EXPECT_EQ(told, 11);
  EXPECT_EQ(colorOf(101, 100), M::kGreen);

  // A wide map shows fewer rows, so that it has no more columns than are known. Each step is seen all the same.
  view->setKeepAspectRatio(false);
  view->setVisibleRangeLimited(true);
  view->setSize({kWindow.width, kWindow.height / 2});
  const int side = view->tileRect(M::at(100, 100))->width;
  view->zoomIn();
  EXPECT_GT(view->tileRect(M::at(100, 100))->width, side + 2);
  view->zoomOut();
  EXPECT_EQ(view->tileRect(M::at(100, 100))->width, side);
  // A step out beyond the limit must not be counted. Otherwise the step in after it would only use
  // that up, and the squares would keep their size.
  view->zoomOut();
  view->zoomIn();
  EXPECT_GT(view->tileRect(M::at(100, 100))->width, side + 2);
}

}  // namespace
}  // namespace qn
