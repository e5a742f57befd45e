/*
 * Checks the sound debug window through its widgets, in a running game. The fixture opens the
 * window and lays it out; the tests then pass handmade snapshots to show() and read back texts,
 * counts, sizes and margins. The expected numbers follow from the pools' limits, the smoothing
 * steps and the listener's tile.
 */
#include "modules/game_soundDebug/sound_debug.h"

#include "modules/module_test.h"

namespace qn::game_soundDebug {
namespace {

struct SoundDebugTest : ModuleTest {
  SoundDebugTest() {
    loadAll();
    play(1525);
    window().toggle();
    // Meters ignore readings until their bodies have a height, so the layout must run before the
    // tests.
    root().updateLayout();
  }
  static SoundDebug& window() { return *loaded<SoundDebug>(); }
  static const std::string& text(const char* id) { return root().find(id).text(); }
  static Widget& child(const char* parent, std::size_t index) { return *root().find(parent).children().at(index); }
  static std::ptrdiff_t shownIn(const char* parent) {
    return std::ranges::count_if(root().find(parent).children(), [](const auto& child) { return child->isShown(); });
  }
};

TEST_F(SoundDebugTest, CutsItsListsAndTellsSo) {
  SoundSnapshot snapshot{.audioEnabled = true, .masterVolume = 80, .masterActivity = 0.5, .totalSources = 20};
  snapshot.channels = {{.id = SoundKind::Item, .name = "Item", .activity = 0.4},
                       {.id = SoundKind::Event, .name = "Event", .enabled = false, .activity = 0.4}};
  for (int i = 0; i < 20; ++i)
    snapshot.sources.push_back({.name = "C:\\sounds\\a_very_long_name_of_thirty.ogg", .gain = 0.25, .looping = true});
  snapshot.events = {{.soundEffectId = 7, .distance = 2, .gain = 1, .ageMs = 1250}};
  window().show(snapshot);
  // The name is cut to 20 characters, the last being the tilde. Item and Event are equally active,
  // and the first listed is hot.
  EXPECT_EQ(text("headerLabel"), "master 80% | live 50% | 20 active | hot Item | lead a_very_long_name_of~");
  EXPECT_EQ(text("sourceSummaryLabel"), "18 visible of 20 active (+2 hidden)");
  // 1250 ms are 1.25 s, a tie that formatting rounds to the even digit, 1.2.
  EXPECT_EQ(text("eventSummaryLabel"), "1 recent bursts | latest - age 1.2s");
  EXPECT_EQ(shownIn("sourceList"), 18);
  EXPECT_EQ(child("sourceList", 0).find("title").text(), "a_very_long_name_of_thirty.~");
  EXPECT_EQ(child("sourceList", 0).find("meta").text(), "Direct  g:25%  pan:+0.00  loop");
  EXPECT_EQ(child("eventList", 0).find("title").text(), "effect_7");
  EXPECT_NEAR(child("eventList", 0).looks().opacity, 0.7, 0.01);
  EXPECT_EQ(child("metersPanel", 5).find("footer").text(), "100%");
  EXPECT_EQ(child("metersPanel", 6).find("footer").text(), "OFF");
}

TEST_F(SoundDebugTest, MovesItsMetersSmoothly) {
  Widget &meter = child("metersPanel", 0), &peak = meter.find("peak");
  const int height = meter.find("meterBody").height();
  // Closing clears the smoothed levels, so the steps below start from zero.
  window().close();
  window().toggle();
  SoundSnapshot snapshot{.audioEnabled = true, .masterActivity = 1};
  const auto fillAfterOne = [&] { return window().show(snapshot), meter.find("fill").height(); };
  fillAfterOne();
  EXPECT_NEAR(fillAfterOne(), 0.5775 * height, 2);
  EXPECT_EQ(peak.margin().bottom, height - peak.height());
  snapshot.masterActivity = 0;
  fillAfterOne();
  EXPECT_NEAR(peak.margin().bottom, 0.95 * height - peak.height(), 1);
}

TEST_F(SoundDebugTest, PlacesSoundsAroundTheCharacter) {
  SoundSnapshot snapshot{.audioEnabled = true};
  snapshot.items = {{.fileName = "/fire.ogg", .itemCount = 1, .position = {98, 100, 7}}, {.position = {98, 100, 6}}};
  for (int i = 0; i < 15; ++i) snapshot.events.push_back({.position = {107, 101, 7}});
  snapshot.events.push_back({.position = Position::inContainer(0, 1)});
  window().show(snapshot);
  // The item on floor 6 and the position in a container are left out of the first numbers.
  EXPECT_EQ(text("spatialSummaryLabel"),
            "preview +/- 5 sqm | z:7 | floor items 1/2 | opcode bursts 15/16 | overlay online");
  EXPECT_EQ(shownIn("soundFieldMarkerLayer"), 12 + 1);
  const int tile = child("soundFieldFloorLayer", 0).width();
  // The eight item markers come first in the layer, so index 8 is the first burst.
  const Widget& burst = child("soundFieldMarkerLayer", 8);
  // The column is held at 5 + 5 = 10, and one tile further down gives row 5 + 1 = 6.
  EXPECT_EQ(burst.margin().left, 10 * tile + (tile - burst.width()) / 2);
  EXPECT_EQ(burst.margin().top, 6 * tile + (tile - burst.height()) / 2);
  EXPECT_TRUE(burst.field("tooltip").text().ends_with("\npreview clamped to edge"));
}

}  // namespace
}  // namespace qn::game_soundDebug
