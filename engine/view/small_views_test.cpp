/*
 * Tests small widgets in an off-screen window, by the pixels they draw and the values they report.
 * Each test adds its widget to the root; those about time let it go by with pass(), which runs the
 * event loop.
 */
#include "engine/view/countdown.h"
#include "engine/view/line_graph.h"
#include "engine/view/particle_view.h"
#include "engine/view/view_test.h"

namespace qn {
namespace {

class SmallViewsTest : public ViewTest {};

TEST_F(SmallViewsTest, ProgressFillsClockwise) {
  const Ref<ProgressOverlay> overlay = add<ProgressOverlay>({0, 0, 40, 40});
  overlay->change(&ComputedStyle::background, Color{255, 0, 0});
  // One point in each eighth, clockwise from the top around the middle at 20, 20. At 37.5 percent
  // the first three are red and the others are not.
  constexpr Point kEighths[] = {{25, 5}, {35, 15}, {35, 25}, {25, 35}, {15, 35}, {5, 25}, {5, 15}, {15, 5}};
  for (int filled = 0; filled <= 8; ++filled) {
    overlay->setPercent(filled * 12.5);
    const Picture picture = shot();
    for (int i = 0; i < 8; ++i)
      EXPECT_EQ(pixel(picture, kEighths[i].x, kEighths[i].y).r == 255, i < filled) << filled << " " << i;
  }
  // Small fractions are kept unrounded, while 250 is cut to 100.
  overlay->setPercent(0.04);
  EXPECT_EQ(overlay->percent(), 0.04);
  overlay->setPercent(250);
  EXPECT_EQ(overlay->percent(), 100);
}

TEST_F(SmallViewsTest, ACountdownRunsByItself) {
  const Ref<Countdown> countdown = add<Countdown>({0, 0, 40, 40});
  int ends = 0;
  connect(countdown.get(), countdown->ended, [&] { ++ends; });
  EXPECT_EQ(countdown->percent(), 100);
  countdown->setDuration(150);
  countdown->start();
  pass(80);
  countdown->start();  // in the place of the first
  EXPECT_EQ(countdown->text(), "0.2");
  // Now 180 ms have gone by since the first start but only 100 since the second, so a first run of
  // 150 ms that still counted would have ended.
  pass(100);
  EXPECT_EQ(ends, 0);
  EXPECT_TRUE(countdown->isRunning());
  pass(120);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(countdown->percent(), 100);
  EXPECT_EQ(countdown->text(), "");

  countdown->setDuration(900'000);
  countdown->start();
  // Of 900 seconds 30 are left, shown whole; 25.5 later the 4.5 left are shown with a tenth.
  pass(870'000);
  EXPECT_EQ(countdown->text(), "30");
  pass(25'500);
  EXPECT_EQ(countdown->text(), "4.5");
}

TEST_F(SmallViewsTest, AGraphKeepsTheLatestValues) {
  const Ref<LineGraph> graph = add<LineGraph>({0, 0, 100, 50});
  EXPECT_EQ(graph->addLine(), 1);
  graph->addValue(7, 5);  // no such line
  for (double value : {-20.0, 5e9, 3.5}) graph->addValue(1, value);
  EXPECT_EQ(graph->range().low, -20);
  EXPECT_EQ(graph->range().high, 5e9);
  // Only 5e9 and 3.5 remain of the three values, so the low end rises from -20 to 3.5. More
  // capacity later does not bring -20 back.
  graph->setCapacity(2);
  EXPECT_EQ(graph->range().low, 3.5);
  graph->setCapacity(3600);
  EXPECT_EQ(graph->range().high, 5e9);
  graph->setLineColor(1, {255, 0, 0});
  graph->setLineWidth(1, 3);
  EXPECT_EQ(pixel(shot(), 50, 25).r, 255);  // from the top left to the bottom right
  for (int i = 0; i < 5000; ++i) graph->addValue(1, i);
  // Of the values 0 to 4999 the last 3600 are kept, and these begin at 1400.
  EXPECT_EQ(graph->range().low, 1400);
  shot();
}

TEST_F(SmallViewsTest, ParticlesComeAndGo) {
  ParticleEffects::the().read("effect rain\n  emitter:\n    rate: 200\n    life: 0.1 0.2\n    size: 4\n");
  const Ref<ParticleView> view = add<ParticleView>({0, 0, 100, 50});
  view->setEffect("rain");
  pass(150);
  EXPECT_GT(view->particleCount(), 3u);
  view->setEffect("unknown");
  // The unknown effect adds no particles, and the wait lets those still alive run out.
  pass(400);
  EXPECT_EQ(view->particleCount(), 0u);
  // The effects are shared by all tests of the process, so this one takes its own away.
  ParticleEffects::the().drop();
}

}  // namespace
}  // namespace qn
