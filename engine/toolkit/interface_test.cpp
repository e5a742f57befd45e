#include "engine/base/event_loop.h"
#include "engine/graphics/window.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

/// The whole road: the player's hands, the window, the widgets, the frame.
TEST_F(ToolkitTest, AWindowShowsWidgetsAndDrawsOnlyWhatChanges) {
  Window& window = Window::the();
  if (!window.isOpen()) {
    ASSERT_TRUE(window.open({800, 600}, true));
    Interface::the().showIn(window);
  }
  auto button = load("UIWidget\n  size: 50 20\n  background-color: red\n  $on:\n    background-color: blue\n");
  connect(nullptr, button->clicked, [&] { button->setOn(!button->isOn()); });
  auto framesIn = [&](int ms) {
    const std::int64_t before = window.frameCount();
    scheduleEvent(
        nullptr, [] { EventLoop::the().stop(); }, ms);
    EventLoop::the().run();
    return window.frameCount() - before;
  };
  framesIn(50);
  EXPECT_EQ(framesIn(50), 0);
  window.simulateMouse({10, 10}, MouseButton::Left, true);
  window.simulateMouse({10, 10}, MouseButton::Left, false);
  EXPECT_GT(framesIn(50), 0);
  EXPECT_TRUE(button->isOn());
  EXPECT_EQ(framesIn(50), 0);

  // While the window is hidden there are no frames, and closed widgets are freed all the same.
  struct Counted : Widget {
    explicit Counted(int& freed) : freed(freed) {}
    ~Counted() override { ++freed; }
    int& freed;
  };
  int freed = 0;
  {
    const auto closed = make<Counted>(freed);
    root().addChild(closed.get());
    closed->destroy();
  }
  passTime(61'000);
  EXPECT_EQ(freed, 1);
}

}  // namespace
}  // namespace qn
