#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/layout_loader.h"

namespace qn {

/// For tests of widgets: an empty root of 800 by 600, texts as layouts, and the player's hands.
class ToolkitTest : public testing::Test {
 protected:
  ToolkitTest() {
    root().setSize({800, 600});
    InputRouter::the().moveMouse({-1, -1});
    // Pictures and fonts are made while the program is set up: a test can do without.
    for (const char* part : {"no picture /images/", "no font"}) allowLog(part);
    Log::the().setHook([this](const Log::Line& line) {
      if (line.level >= LogLevel::Warning) logged += line.text + "\n";
    });
  }
  void TearDown() override {
    root().destroyChildren();
    Log::the().setHook({});
  }

  Ref<Widget> load(const std::string& layout, Widget* parent = &root()) {
    return LayoutLoader::the().loadText(layout, parent, "test.qnui");
  }
  /// The pointer comes from elsewhere: two such clicks are no double click.
  void clickAnew(Point at) {
    InputRouter::the().moveMouse({-1, -1});
    click(at);
  }
  void click(Point at, MouseButton button = MouseButton::Left) {
    InputRouter::the().pressMouse(at, button);
    InputRouter::the().releaseMouse(at, button);
  }
  void key(int code, int modifiers = 0) {
    InputRouter::the().pressKey(code, modifiers);
    InputRouter::the().repeatKey(code, modifiers, 0);
    InputRouter::the().releaseKey(code, modifiers);
  }
  void type(const std::string& text) {
    for (char c : text) {
      InputRouter::the().pressKey(toUpper({&c, 1})[0], 0);
      InputRouter::the().repeatKey(toUpper({&c, 1})[0], 0, 0);
      InputRouter::the().typeText({&c, 1});
      InputRouter::the().releaseKey(toUpper({&c, 1})[0], 0);
    }
  }

  std::string logged;  // warnings and errors
};

}  // namespace qn
