// Benchmarks of the toolkit, each with its limit. The limits leave most of a 16 ms frame to the game; the graphics
// driver is not measured.

#include <benchmark/benchmark.h>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/scroll_bar.h"

namespace qn {
namespace {

/// A window of 1,750 widgets, all of them to be seen: 249 cells of 7 widgets, as in a bestiary or a market.
std::string windowLayout() {
  // Each Cell has itself and six widgets inside, so 249 of them and the window make 1,744. At 116
  // by 62 with a spacing of 1, 16 cells fit into a row of 1920, and the 16 rows end at 16 * 63 - 1
  // = 1007 of 1080 pixels: none falls outside the window.
  std::string layout = R"(
Cell < UIWidget
  background-color: #231f1a
  border-width: 1
  border-color: #54493a
  $hover:
    background-color: #372f26
  UIWidget
    id: icon
    size: 32 32
    anchors.left: parent.left
    anchors.top: parent.top
    margin: 3
    background-color: #85714f
    phantom: true
  UIWidget
    id: name
    height: 14
    anchors.left: icon.right
    anchors.right: parent.right
    anchors.top: parent.top
    margin: 3
    text: Dragon lord
    text-align: leftCenter
    phantom: true
  UIWidget
    id: count
    height: 14
    anchors.left: name.left
    anchors.right: name.right
    anchors.top: name.bottom
    text: 1,250
    text-align: leftCenter
    phantom: true
  UIWidget
    id: bar
    height: 4
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.bottom: parent.bottom
    margin: 3
    background-color: #0f0d0b
    UIWidget
      id: fill
      width: 40
      anchors.left: parent.left
      anchors.top: parent.top
      anchors.bottom: parent.bottom
      background-color: #d8483a
  UIWidget
    id: button
    size: 30 14
    anchors.right: parent.right
    anchors.bottom: bar.top
    text: Track
    $hover:
      color: #e6bb62
UIWidget
  id: window
  size: 1920 1080
  layout:
    type: grid
    cell-size: 116 62
    spacing: 1
)";
  // The two spaces make each Cell a child of the window, which has to stay the last block of the
  // text above.
  for (int i = 0; i < 249; ++i) layout += "  Cell\n";
  return layout;
}

// Handing over the size keeps the compiler from dropping the paint as unused work.
void settleAndPaint() { benchmark::DoNotOptimize(Interface::the().paint().size()); }

Ref<Widget> openWindow() {
  // The text is put together once, so later calls measure the loading and not the building of the
  // string.
  static const std::string layout = windowLayout();
  root().setSize({1920, 1080});
  return LayoutLoader::the().loadText(layout, &root(), "bench");
}

void createLayOutAndPaintAWindow(benchmark::State& state) {
  // One window is opened and destroyed before the timing, so that what happens once, such as
  // building the text, is not charged to the first round.
  openWindow()->destroy();
  for (auto _ : state) {
    Ref<Widget> window = openWindow();
    settleAndPaint();
    // Counting and tearing down stay outside the measured time. The window has to go in each
    // round, or the next would paint two; the local reference is dropped before the frame that
    // settles the removal.
    state.PauseTiming();
    state.counters["quads"] = static_cast<double>(Interface::the().paint().size() / 4);
    window->destroy();
    window = nullptr;
    settleAndPaint();
    state.ResumeTiming();
  }
  state.SetLabel("limit 2.4 ms");
}
BENCHMARK(createLayOutAndPaintAWindow)->Unit(benchmark::kMillisecond);

void moveTheMouse(benchmark::State& state) {
  const Ref<Widget> window = openWindow();
  settleAndPaint();
  int x = 0;
  for (auto _ : state) {
    // 37 and 1800 share no factor, so x passes through all 1,800 values before it repeats, while y
    // stays below 900 and thus within the rows of cells.
    x = (x + 37) % 1800;
    InputRouter::the().moveMouse({x, x / 2});
    settleAndPaint();
  }
  window->destroy();
  state.SetLabel("limit 0.05 ms");
}
BENCHMARK(moveTheMouse)->Unit(benchmark::kMillisecond);

void changeALabel(benchmark::State& state) {
  const Ref<Widget> window = openWindow();
  settleAndPaint();
  int count = 0;
  for (auto _ : state) {
    ++count;
    // 7 and 249 share no factor, so all cells get their turn: round 1 changes cell 7, round 36
    // cell 252 % 249 = 3. The number differs from round to round because setting an equal text
    // would cost next to nothing.
    window->children()[static_cast<std::size_t>(count * 7 % 249)]->find("count").setText(std::to_string(count * 977));
    settleAndPaint();
  }
  window->destroy();
  state.SetLabel("limit 0.05 ms");
}
BENCHMARK(changeALabel)->Unit(benchmark::kMillisecond);

void paintAStillScreen(benchmark::State& state) {
  const Ref<Widget> window = openWindow();
  settleAndPaint();
  // Nothing changes between the frames, so this is the price of finding out that there is nothing
  // to do.
  for (auto _ : state) settleAndPaint();
  window->destroy();
  state.SetLabel("limit 0.01 ms");
}
BENCHMARK(paintAStillScreen)->Unit(benchmark::kMillisecond);

/// Modules ask for sizes while they fill a list.
void fillAListAndAskForHeights(benchmark::State& state) {
  // One round fills the whole list. Asking for the height after each row forces a layout each
  // time; if that began again at the first row, 3,000 rows would cost about 4.5 million placements
  // instead of 3,000.
  for (auto _ : state) {
    const Ref<Widget> list = LayoutLoader::the().loadText(
        "UIWidget\n  width: 400\n  layout:\n    type: verticalBox\n    fit-children: true\n", &root(), "filled");
    for (int i = 0; i < 3000; ++i) {
      Widget::create("UIWidget", list.get())->setHeight(20);
      benchmark::DoNotOptimize(list->height());
    }
    list->destroy();
  }
  state.SetLabel("limit 16 ms");
}
BENCHMARK(fillAListAndAskForHeights)->Unit(benchmark::kMillisecond);

void scrollTenThousandRows(benchmark::State& state) {
  root().setSize({1920, 1080});
  // The style has to be known before the rows are created by its name.
  LayoutLoader::the().importStyle(R"(
Row < UIWidget
  height: 20
  background-color: #231f1a
  UIWidget
    id: name
    width: 200
    anchors.top: parent.top
    anchors.bottom: parent.bottom
    text: Somebody
  UIWidget
    id: level
    anchors.fill: parent
    margin-left: 200
    text: 250
)");
  const Ref<Widget> window = LayoutLoader::the().loadText(R"(
UIWidget
  size: 412 600
  UIScrollArea
    id: list
    size: 400 600
    vertical-scrollbar: bar
    layout: verticalBox
  UIScrollBar
    id: bar
    position: 400 0
    size: 12 600
    step: 60
    UIButton
      id: decrementButton
    UIButton
      id: incrementButton
    UIButton
      id: sliderButton
      anchors.centerIn: parent
)",
                                                          &root(), "list");
  for (int i = 0; i < 10'000; ++i) Widget::create("Row", &window->find("list"));
  // What the creation has put off is done here, before the timing starts.
  EventLoop::the().turn();
  settleAndPaint();
  auto& bar = window->find<ScrollBar>("bar");
  std::int64_t slowest = 0;  // one late frame is what a player sees
  for (auto _ : state) {
    const std::int64_t start = freshMicros();
    // When the wheel is not consumed, the list goes back to its top, so that rounds keep scrolling
    // however many the library asks for.
    if (!InputRouter::the().turnWheel({100, 100}, MouseWheel::Down)) bar.setValue(0);
    settleAndPaint();
    slowest = std::max(slowest, freshMicros() - start);
  }
  state.counters["slowest_ms"] = static_cast<double>(slowest) / 1000;
  // 10,000 rows of 20 pixels less the 600 that are seen make 199,400. Any other maximum means that
  // the rows were not laid out as intended, and the times would say nothing.
  if (bar.maximum() != 10'000 * 20 - 600) state.SkipWithError("the bar does not know its list");
  window->destroy();
  state.SetLabel("limit 4 ms");
}
BENCHMARK(scrollTenThousandRows)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
