#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"
#include "engine/graphics/png.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/interface.h"
#include "engine/view/map_view.h"
#include "engine/view/test_map.h"

namespace qn {

/// A window off screen, whose pixels can be read, beside a small world.
class ViewTest : public testing::Test {
 protected:
  static constexpr Size kWindow{480, 352};  // the visible tiles, each as large as its sprites

  static void SetUpTestSuite() {
    ASSERT_TRUE(Window::the().open(kWindow, true));
    Interface::the().showIn(Window::the());
  }
  static void TearDownTestSuite() { Window::the().close(); }
  ViewTest() { allowLog("no font"); }
  void SetUp() override { EventLoop::the().turn(); }  // the clock is right again
  void TearDown() override { root().destroyChildren(); }

  /// What the window shows now.
  static Picture shot() {
    const auto path = std::filesystem::temp_directory_path() / ("view-" + std::to_string(::getpid()) + ".png");
    EXPECT_TRUE(Window::the().capture(path.string()));
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    std::filesystem::remove(path);
    return readPng(bytes).value_or(Picture());
  }
  static Color pixel(const Picture& picture, int x, int y) {
    const std::uint8_t* at = &picture.rgba[static_cast<std::size_t>(y * picture.size.width + x) * 4];
    return {at[0], at[1], at[2]};
  }
  /// Time goes by, with its frames.
  static void pass(int ms) {
    scheduleEvent(
        nullptr, [] { EventLoop::the().stop(); }, ms);
    EventLoop::the().run();
  }
  const HeldClock clock;

  template <class T>
  static Ref<T> add(const Rect& place) {
    Ref<T> widget = make<T>();
    root().addChild(widget);
    widget->setRect(place);
    return widget;
  }

  TestMap map;
};

inline std::ostream& operator<<(std::ostream& out, const Color& color) { return out << color.text(); }

}  // namespace qn
