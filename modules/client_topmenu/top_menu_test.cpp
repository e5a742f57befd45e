/*
 * Runs the bar beside a real game screen in a window of 1200 by 700 and judges it by rectangles,
 * visibility and what clicks do. The first test takes the bar from the login screen through both
 * view modes and back, with a turn of the event loop before each look that follows a change of
 * screen or mode. The others press the bar's buttons directly, without the input router.
 */
#include "modules/client_topmenu/top_menu.h"

#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/module_test.h"

namespace qn::client_topmenu {
namespace {

class TopMenuTest : public ModuleTest {
 protected:
  TopMenuTest() {
    // The rectangles in the tests follow from this size: a centred bar of 1020 leaves 90 on either
    // side.
    root().setSize({1200, 700});
    load({"client_topmenu", "game_interface"});
  }
  static TopMenu& menu() { return *loaded<TopMenu>(); }
  static bool isSeen(const char* id) { return root().descendantById(id)->isVisible(); }
  static int gameTop() { return loaded<GameInterface>()->rootPanel().rect().y; }
};

TEST_F(TopMenuTest, GivesWayToTheGame) {
  EXPECT_TRUE(isSeen("topMenu"));
  enter();
  EventLoop::the().turn();
  EXPECT_FALSE(isSeen("topMenu"));
  menu().toggle();
  EXPECT_EQ(gameTop(), 30);  // what lies at the game's top stays in reach
  menu().toggle();
  EXPECT_EQ(gameTop(), 0);
  setOption(&Options::showPing, true);
  session().pinged(300);
  EXPECT_EQ(root().descendantById("pingText")->text(), "Medium lag (300 ms)");
  EXPECT_TRUE(isSeen("ping"));
  EXPECT_FALSE(isSeen("fps"));

  loaded<GameInterface>()->setViewMode(ViewMode::Full);
  EventLoop::the().turn();
  EXPECT_EQ(menu().ui().rect(), (Rect{0, 0, 1200, 30}));
  EXPECT_EQ(gameTop(), 30);
  menu().toggle();
  EXPECT_EQ(gameTop(), 0);
  menu().toggle();
  EXPECT_EQ(gameTop(), 30);
  loaded<GameInterface>()->setViewMode(ViewMode::Framed);
  EventLoop::the().turn();
  EXPECT_FALSE(isSeen("topMenu"));
  EXPECT_EQ(gameTop(), 0);
  // Though hidden, the bar keeps the full width it had in the full view.
  EXPECT_EQ(menu().ui().rect(), (Rect{0, 0, 1200, 30}));

  loaded<GameInterface>()->setViewMode(ViewMode::Full);
  session().forceLogout();
  EventLoop::the().turn();
  EXPECT_TRUE(isSeen("topMenu"));
  EXPECT_EQ(menu().ui().rect(), (Rect{90, 0, 1020, 30}));
  // 680 is less than the 1020 of the centred bar, so it takes the whole width from 0.
  root().setSize({680, 430});  // as with a larger interface
  EXPECT_EQ(menu().ui().rect(), (Rect{0, 0, 680, 30}));
}

TEST_F(TopMenuTest, APhoneZoomsFromThePresentScale) {
  SystemServices::the().setDeviceType(DeviceType::Mobile);
  ModuleLoader::the().reloadAll();
  // Back to Desktop before any press: the zoom buttons come from the reload, not from the type at
  // the time of the click.
  SystemServices::the().setDeviceType(DeviceType::Desktop);
  Widget& in = *menu().getButton("zoomInButton");
  Widget& out = *menu().getButton("zoomOutButton");
  // A stored 0.0 counts as 1.0 here, hence 1.5; the others rise by 0.5 from what is stored. At 6.0
  // zooming in is disabled, at 1.5 zooming out.
  for (const auto& [before, zoomedIn] : {std::pair(0.0, 1.5), {2.0, 2.5}, {5.0, 5.5}, {5.5, 6.0}}) {
    setOption(&Options::hudScale, before);
    in.mouseReleased(in, in.rect().center(), MouseButton::Left);
    EXPECT_EQ(options().hudScale, zoomedIn);
    EXPECT_EQ(in.isEnabled(), zoomedIn < 6);
    EXPECT_EQ(out.isEnabled(), zoomedIn > 1.5);
  }
}

TEST_F(TopMenuTest, AButtonIsThereOnce) {
  std::string heard;
  const auto add = [&](const char* id, const char* action, bool front = false) -> Widget& {
    return menu().addToggleButton(owner.get(), {id, action, "", [&heard, action] { heard += action; }, {}, front});
  };
  Widget& options = add("options", "old");
  Widget& exit = add("exit", "exit", true);
  // The second "options" asks for the front, yet gets the old widget in its old place: "exit"
  // stays at position 0.
  EXPECT_EQ(&add("options", "new", true), &options);
  EXPECT_EQ(exit.parent()->childPosition(&exit), 0u);
  const Point inside = options.rect().center();
  options.mouseReleased(options, inside, MouseButton::Right);
  options.mouseReleased(options, inside, MouseButton::Middle);
  options.mouseReleased(options, {0, 0}, MouseButton::Left);
  // One of the three releases counts, and it runs the new action; the old one is gone.
  EXPECT_EQ(heard, "new");
}

}  // namespace
}  // namespace qn::client_topmenu
