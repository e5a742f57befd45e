/*
 * Drags a level splitter and checks that its bottom margin changes only when the event loop turns,
 * and then to the latest place.
 */
#include "engine/toolkit/library/splitter.h"

#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

TEST_F(ToolkitTest, ASplitterMovesOncePerTurnToTheLatestPlace) {
  auto widget = load(R"(
UISplitter
  height: 4
  anchors.left: parent.left
  anchors.right: parent.right
  anchors.bottom: parent.bottom
  margin-bottom: 100
)");
  auto& splitter = static_cast<Splitter&>(*widget);
  splitter.allowedMargin = [](int wanted) { return std::min(wanted, 300); };
  const Point grip = splitter.rect().center();
  InputRouter::the().pressMouse(grip, MouseButton::Left);
  InputRouter::the().moveMouse(grip - Point{0, 10});
  InputRouter::the().moveMouse(grip - Point{0, 50});
  // Both moves have only queued an event; the turn applies 100 + 50, and the first wish of 110 is
  // never seen.
  EXPECT_EQ(splitter.margin().bottom, 100);
  EventLoop::the().turn();
  EXPECT_EQ(splitter.margin().bottom, 150);
  InputRouter::the().moveMouse(grip - Point{0, 400});
  EventLoop::the().turn();
  // The pointer asks for 500, which the rule cuts to 300.
  EXPECT_EQ(splitter.margin().bottom, 300);
  InputRouter::the().releaseMouse(grip, MouseButton::Left);
}

}  // namespace
}  // namespace qn
